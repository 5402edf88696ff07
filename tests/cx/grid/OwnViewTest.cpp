#include "GridFixture.h"
#include "cxGridDataCells.h"

namespace {

class TListItem : public TcxCustomGridTableItem {
    Q_OBJECT

public:
    Q_INVOKABLE TListItem() = default;
};

// What a program writes for a view of its own: the picture. This one has a line of text for each record.
class TListView : public TcxCustomGridTableView {
    Q_OBJECT

public:
    ClassOf<TcxCustomGridTableItem> ItemClass() const override {
        return ClassOf<TcxCustomGridTableItem>::Of<TListItem>();
    }
    int RowsFittingUpTo(int) override { return 1; }
    void DescribeScrollBar(TScrollBarKind) override {}
    void HandleScroll(TScrollBarKind, TScrollCode, int&) override {}

protected:
    std::shared_ptr<const TcxGridLayout> MakeLayout(const TRect& room) override {
        const auto layout = std::make_shared<TcxGridLayout>();
        layout->Bounds = layout->Scrollable = layout->RowsArea = room;
        TcxGridItemPlace& item = layout->Items.emplace_back();
        item.Item = Items().front();
        item.CellRight = room.Right;
        for (int i = 0; i < DataController()->RowTotal(); ++i) {
            TcxGridRowPlace& row = layout->Rows.emplace_back();
            row.Record = ViewData().RecordAt(i);
            row.Bounds = row.Cells = {room.Left, room.Top + 30 * i, room.Right, room.Top + 30 * i + 30};
        }
        layout->RowCount = layout->VisibleRowCount = int(layout->Rows.size());
        return layout;
    }
    void PaintOn(TcxCanvas& canvas) override {
        TcxGridDataCells cells(*this, canvas);
        TcxGridDataCellRoom room;
        for (const TcxGridRowPlace& row : Layout()->Rows) {
            room.Bounds = row.Cells;
            if (cells.Make(row.Record, Items().front(), room))
                cells.Paint();
        }
    }
};

} // namespace

// All else it has from the base.
TEST_F(GridTest, ShowsViewsThatDrawOnlyTheirRecords) {
    auto* list = New<TListView>(Form.get());
    list->SetParentComponent(Grid);
    Table->Level()->SetGridView(list);
    auto* item = static_cast<TListItem*>(list->CreateItem());
    list->DataController()->SetItemValueType(item->Index(), ValueType<TcxStringValueType>());
    list->DataController()->ChangeStoredRecordCount(3);
    auto* style = New<TcxStyle>(Form.get());
    style->SetColor(clYellow);
    list->Styles()->SetContent(style);
    Show();
    const HWND site = list->Site()->Handle();
    desktop.Click(site, {50, 45});
    desktop.Type("Ann");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(VarToStr(list->DataController()->ValueAt(1, item->Index())), "Ann");
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(site, {200, 75}), QColor(Qt::yellow));
}

#include "OwnViewTest.moc"
