#include "GridFixture.h"
#include "cxGridBandedTableView.h"
#include "cxGridCardView.h"

namespace {

// People sorted by their names, in a table, a banded table or cards. Who is written anew gets another place
// as soon as the user presses elsewhere, and all behind him move up.
class PressedCellTest : public GridTest {
protected:
    enum TKind { Rows, Bands, Cards, KindCount };
    enum { Done, Name };

    void Show(TKind kind) {
        if (kind == Bands) {
            auto* bands = New<TcxGridBandedTableView>(Form.get());
            bands->Bands()->Add();
            View = bands;
        } else if (kind == Cards) {
            View = New<TcxGridCardView>(Form.get());
        } else {
            View = New<TcxGridTableView>(Form.get());
        }
        View->SetParentComponent(Grid);
        for (const TcxValueType* type : {ValueType<TcxBooleanValueType>(), ValueType<TcxStringValueType>()}) {
            TcxCustomGridTableItem* item = View->CreateItem();
            item->setProperty("Width", 150);
            View->DataController()->SetItemValueType(item->Index(), type);
        }
        Item(Done)->SetPropertiesClassName("TcxCheckBoxProperties");
        Grid->ActiveLevel()->SetGridView(View);
        const char* people[] = {"Ann Berg", "Bob Cole", "Cem Dane", "Dan Eyre"};
        View->DataController()->ChangeStoredRecordCount(int(std::size(people)));
        for (int i = 0; i < int(std::size(people)); ++i)
            View->DataController()->ChangeValueAt(i, Name, people[i]);
        Item(Name)->SetSortOrder(soAscending);
        GridTest::Show();
    }
    TcxCustomGridTableItem* Item(int index) const { return View->Items()[index]; }
    HWND Site() const { return View->Site()->Handle(); }
    TPoint At(int row, int character) const {
        const auto layout = View->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), *layout->PlaceOf(Item(Name)));
        return {cell.Left + 4 + 10 * character, (cell.Top + cell.Bottom) / 2};
    }
    QString Stored(int record, int item = Name) const {
        return VarToStr(View->DataController()->ValueAt(record, item));
    }

    TcxCustomGridTableView* View = nullptr;
};

} // namespace

TEST_F(PressedCellTest, ADoubleClickIsForTheWordThatWasSeen) {
    for (int kind = 0; kind < KindCount; ++kind) {
        SCOPED_TRACE(kind);
        Show(TKind(kind));
        desktop.DoubleClick(Site(), At(0, 0));
        desktop.Type("Zoe");
        desktop.DoubleClick(Site(), At(2, 4));
        desktop.Type("Wolf");
        desktop.Click(Site(), At(0, 0));
        EXPECT_EQ(Stored(0), "Zoe Berg");
        EXPECT_EQ(Stored(2), "Cem Wolf");
    }
}

TEST_F(PressedCellTest, TwoRightClicksAreForTheSameRecord) {
    Show(Rows);
    desktop.DoubleClick(Site(), At(0, 0));
    desktop.Type("Zoe");
    const TPoint place = At(2, 4);
    for (int i = 0; i < 2; ++i) {
        desktop.Press(Site(), place, mbRight);
        desktop.Release(Site(), place, mbRight);
        EXPECT_EQ(Stored(View->Controller().FocusedRecord().DataRecordIndex()), "Cem Dane");
    }
}

// The first press brings all of the column into sight.
TEST_F(PressedCellTest, SoItIsInAColumnThatWasCutOff) {
    Show(Rows);
    Grid->SetBounds(0, 0, 260, 300);
    desktop.Process();
    desktop.DoubleClick(Site(), At(2, 1));
    desktop.Type("Kim");
    desktop.Click(Site(), At(0, 0));
    EXPECT_EQ(Stored(2), "Kim Dane");
}

// Selecting all of a text brings its end into sight.
TEST_F(PressedCellTest, SoItIsInATextThatWasCutOff) {
    Show(Rows);
    Item(Name)->setProperty("Width", 40); // "Bob"
    desktop.Process();
    desktop.DoubleClick(Site(), At(1, 0));
    desktop.Type("Kim");
    desktop.Click(Site(), At(0, 0));
    EXPECT_EQ(Stored(1), "Kim Cole");
}

// Who holds the button for long makes no double click.
TEST_F(PressedCellTest, ALaterPressIsForWhatLiesThereThen) {
    Show(Rows);
    desktop.DoubleClick(Site(), At(0, 0));
    desktop.Type("Zoe");
    const TPoint place = At(2, 4);
    desktop.Press(Site(), place);
    desktop.Wait(400);
    desktop.Release(Site(), place);
    desktop.Wait(200);
    desktop.Press(Site(), place);
    desktop.Release(Site(), place);
    EXPECT_EQ(Stored(View->Controller().FocusedRecord().DataRecordIndex()), "Dan Eyre");
}

TEST_F(PressedCellTest, ADoubleClickTurnsNoOtherCheckBox) {
    for (int kind = 0; kind < KindCount; ++kind) {
        SCOPED_TRACE(kind);
        Show(TKind(kind));
        desktop.DoubleClick(Site(), At(0, 0));
        desktop.Type("Zoe");
        const auto layout = View->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(2), *layout->PlaceOf(Item(Done)));
        desktop.DoubleClick(Site(), {(cell.Left + cell.Right) / 2, (cell.Top + cell.Bottom) / 2});
        desktop.Click(Site(), At(0, 0));
        EXPECT_EQ(Stored(3, Done), "");
    }
}
