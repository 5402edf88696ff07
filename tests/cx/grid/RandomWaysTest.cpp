#include "GridFixture.h"
#include "cxGridBandedTableView.h"
#include "cxGridCardView.h"
#include "cxGridRecordDetails.h"

#include <random>

namespace {

// Someone who goes through tables, bands and cards by all keys, and scrolls in between.
class RandomWaysTest : public GridTest {
protected:
    int Below(int end) { return int(Random() % unsigned(end)); }

    template <class T>
    TcxCustomGridTableView* AddView(TComponent* parent) {
        auto* level = New<TcxGridLevel>(Grid.data());
        level->SetParentComponent(parent);
        auto* view = New<T>(Grid.data());
        view->SetParentComponent(Grid);
        level->SetGridView(view);
        for (int i = 0; i < 2; ++i)
            view->DataController()->SetItemValueType(view->CreateItem()->Index(),
                                                     ValueType<TcxStringValueType>());
        return view;
    }
    TcxCustomGridTableView* AddAnyView() {
        const int kind = Below(3);
        if (kind == 0)
            return AddView<TcxGridCardView>(Grid);
        TcxCustomGridTableView* view =
            kind == 1 ? AddView<TcxGridTableView>(Grid) : AddView<TcxGridBandedTableView>(Grid);
        if (auto* table = qobject_cast<TcxGridBandedTableView*>(view)) {
            TcxGridBand* band = table->Bands()->Add();
            for (TcxCustomGridTableItem* item : view->Items())
                band->MoveColumn(static_cast<TcxGridBandedColumn*>(item), {item->Index(), 0});
        }
        if (Below(2))
            AddView<TcxGridTableView>(view->Level());
        return view;
    }
    void AddRecords(TcxCustomGridTableView& view, int count) {
        TcxCustomDataController& data = *view.DataController();
        TcxDataUpdate update(data);
        data.ChangeStoredRecordCount(count);
        for (int i = 0; i < count; ++i) {
            data.ChangeValueAt(i, 0, QString("line\n").repeated(1 + Below(3) * Below(8)));
            data.ChangeValueAt(i, 1, QString::number(i * 7 % 4));
        }
        update.Close();
    }
    TcxCustomGridTableView& Focused() const {
        return static_cast<TcxCustomGridTableView&>(*Grid->FocusedView());
    }

    void Open() {
        Free(Grid);
        Grid = Add<TcxGrid>({0, 0, 400, 300});
        View = AddAnyView();
        View->OptionsView()->SetCellAutoHeight(Below(2));
        View->OptionsSelection()->SetCellSelect(Below(2));
        AddRecords(*View, 25);
        View->Items()[1]->SetSortOrder(TcxDataSortOrder(Below(3)));
        if (auto* column = qobject_cast<TcxGridColumn*>(View->Items()[1]); column && Below(3) == 0)
            column->SetGroupIndex(0);
        Show();
        View->Site()->SetFocus();
    }
    void Unfold() {
        desktop.Key(VK_ADD);
        auto* details = qobject_cast<TcxCustomGridTableView*>(
            Focused().Controller().FocusedRecord().Details().ActiveView());
        if (details && details->DataController()->StoredRecordCount() == 0)
            AddRecords(*details, 1 + Below(12));
    }
    void Scroll() {
        int position = Below(30);
        View->Controller().ScrollRecords(scTrack, position);
    }

    std::mt19937 Random{1};
    QPointer<TcxCustomGridTableView> View;
};

} // namespace

TEST_F(RandomWaysTest, SeesWhereHeHasGone) {
    static constexpr int keys[] = {VK_UP, VK_DOWN, VK_LEFT, VK_RIGHT, VK_HOME, VK_END, VK_NEXT, VK_PRIOR};
    for (int round = 0; round < 150; ++round) {
        Open();
        for (int step = 0; step < 30; ++step) {
            SCOPED_TRACE(testing::Message() << "round " << round << ", step " << step);
            const TcxCustomGridRecord before = Focused().Controller().FocusedRecord();
            if (const int way = Below(10); way == 0)
                Scroll();
            else if (way == 1)
                Unfold();
            else
                desktop.Key(keys[Below(int(std::size(keys)))], Below(3) ? TShiftState() : ssCtrl);
            desktop.Process();
            const TcxCustomGridRecord record = Focused().Controller().FocusedRecord();
            if (record == before)
                continue;
            ASSERT_TRUE(record);
            ASSERT_TRUE(Focused().Layout()->PlaceOfRow(record.RowIndex())) << "out of sight";
            ASSERT_TRUE(Focused().Site()->IsFocusedNow()) << "without the keys";
        }
    }
}
