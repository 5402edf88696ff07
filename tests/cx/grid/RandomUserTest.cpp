#include "Edits.h"
#include "GridFixture.h"
#include "Handlers.h"

#include <random>

namespace {

// Someone who uses a table without a plan, and knows what must come of it.
class RandomUserTest : public GridTest {
protected:
    struct TRecord {
        QString Name;
        int Number;
    };

    RandomUserTest() {
        Other = Add<TEdit>({0, 280, 100, 300});
        Fill(30);
        Table->OptionsCustomize()->SetColumnFiltering(false); // its lists wait for an answer
        for (int i = 0; i < 30; ++i)
            Records.push_back({Text(i, Name), Text(i, Number).toInt()});
        Show();
    }

    int Below(int end) { return int(Random() % unsigned(end)); }
    QString Text(int record, const TcxCustomGridTableItem* item) const {
        return VarToStr(Data().ValueAt(record, item->Index()));
    }
    TPoint AnyPoint() { return {Below(400), Below(300)}; }
    TShiftState AnyShift() {
        return Below(4) == 0 ? TShiftState(Below(2) ? ssCtrl : ssShift) : TShiftState();
    }

    void UseAnything() {
        static constexpr int keys[] = {VK_UP,   VK_DOWN, VK_LEFT,  VK_RIGHT,  VK_HOME,   VK_END,
                                       VK_NEXT, VK_TAB,  VK_PRIOR, VK_RETURN, VK_ESCAPE, VK_F2};
        switch (Below(8)) {
        case 0:
            return desktop.Click(Form->Handle(), AnyPoint(), Below(8) ? mbLeft : mbRight, AnyShift());
        case 1:
            return desktop.Drag(Form->Handle(), AnyPoint(), AnyPoint());
        case 2:
            return desktop.Wheel(Form->Handle(), AnyPoint(), Below(2) ? WheelNotch : -WheelNotch);
        case 3:
            return desktop.DoubleClick(Form->Handle(), AnyPoint());
        case 4:
            return desktop.Wait(Below(700));
        default:
            return desktop.Key(keys[Below(int(std::size(keys)))], AnyShift());
        }
    }

    // Types a value into a cell that is seen, and leaves it in some way.
    void EditCell() {
        const auto layout = Table->Layout();
        if (layout->Rows.empty() || layout->Items.empty())
            return;
        const TcxGridRowPlace& row = layout->Rows[Below(int(layout->Rows.size()))];
        const QPointer item = layout->Items[Below(int(layout->Items.size()))].Item;
        Table->Controller().Editing().Close(false);
        if (!row.Record.HasDataCells() || !Table->Controller().FocusRecord(row.Record) ||
            !Table->Controller().PutFocusedItem(item))
            return;
        Table->Site()->SetFocus();
        TRecord& record = Records[Data().CurrentRecordIndex()];
        const QString text = QString::number(Below(1000));
        desktop.Type(text);
        const int ways[] = {VK_RETURN, VK_DOWN, VK_UP, VK_NEXT, VK_ESCAPE};
        const int way = ways[Below(5)];
        desktop.Key(way);
        if (way == VK_ESCAPE)
            return;
        if (item == Name)
            record.Name = text;
        else
            record.Number = text.toInt();
        Data().Editing().PostEditing();
    }

    void ExpectOrder() {
        // The records are those of the model, and all that the controls say of them fits together.
        ASSERT_EQ(Data().StoredRecordCount(), int(Records.size()));
        for (int i = 0; i < int(Records.size()); ++i) {
            ASSERT_EQ(Text(i, Name), Records[i].Name) << i;
            ASSERT_EQ(Text(i, Number).toInt(), Records[i].Number) << i;
        }
        const TcxGridEditingController& editing = Table->Controller().Editing();
        ASSERT_EQ(bool(editing.Edit()), bool(editing.EditingItem()));
        if (editing.Edit()) {
            ASSERT_EQ(editing.EditingItem(), Table->Controller().FocusedItem());
        }
        ASSERT_EQ(Table->Site()->TabStop(), !editing.Edit());
        ASSERT_EQ(GetCapture(), NoWindow);
        const auto layout = Table->Layout();
        ASSERT_EQ(Table->Controller().TopRecordIndex(), layout->TopRow);
        ASSERT_EQ(Table->Controller().LeftPos(), layout->LeftPos);
    }

    std::mt19937 Random{1};
    std::vector<TRecord> Records;
    QPointer<TEdit> Other;
};

} // namespace

TEST_F(RandomUserTest, FindsNothingThatIsWrong) {
    TSilentErrors silent;
    for (int step = 0; step < 3000 && !HasFatalFailure(); ++step) {
        SCOPED_TRACE(step);
        if (Below(3) == 0)
            EditCell();
        else
            UseAnything();
        desktop.Process();
        ExpectOrder();
    }
}

TEST_F(RandomUserTest, HandlersMayDoAnything) {
    const auto editor = [&] { return Table->Controller().Editing().Edit(); };
    using TView = TcxGridTableView;
    const std::vector<THandledEvent> events = {
        EventOf(Table, "OnCanSelectRecord", &TView::OnCanSelectRecord),
        EventOf(Table, "OnCellClick", &TView::OnCellClick),
        EventOf(Table, "OnEditing", &TView::OnEditing),
        EventOf(Table, "OnInitEdit", &TView::OnInitEdit),
        EventOf(Table, "OnEditChanged", &TView::OnEditChanged),
        EventOf(Table, "OnFocusedItemChanged", &TView::OnFocusedItemChanged),
        EventOf(Table, "OnFocusedRecordChanged", &TView::OnFocusedRecordChanged),
        EventOf(Table, "OnSelectionChanged", &TView::OnSelectionChanged),
        EventOf(Table, "OnTopRecordIndexChanged", &TView::OnTopRecordIndexChanged),
        EventOf(Table, "OnLeftPosChanged", &TView::OnLeftPosChanged),
        EventOf(Table, "OnColumnHeaderClick", &TView::OnColumnHeaderClick),
        EventOf(Table, "OnColumnPosChanged", &TView::OnColumnPosChanged),
        EventOf(Table, "OnColumnSizeChanged", &TView::OnColumnSizeChanged),
        EventOf(Table, "OnKeyDown", &TcxCustomGridView::OnKeyDown),
        EventOf(Table, "OnMouseDown", &TcxCustomGridView::OnMouseDown),
        EventOf(Table, "OnMouseUp", &TcxCustomGridView::OnMouseUp),
    };
    const TDeeds deeds = {
        {"frees the view", [&] { Free(Table.data()); }},
        {"frees the column", [&] { Free(Name.data()); }},
        {"hides the column", [&] { Name->SetVisible(false); }},
        {"deletes the records", [&] { Table->DataController()->ChangeStoredRecordCount(0); }},
        {"sorts", [&] { Number->SetSortOrder(soDescending); }},
        {"moves the focus", [&] { Table->Controller().MoveFocusToRow(7); }},
        {"closes the editor", [&] { Table->Controller().Editing().Close(true); }},
        {"opens the editor", [&] { Table->Controller().Editing().ShowEdit(); }},
        {"groups", [&] { Number->SetGroupIndex(0); }},
    };
    TryHandlers(events, DeedsTo(Grid, Other, deeds), [&](TBadHandler& handler) {
        if (Table)
            Free(Table.data());
        if (Grid)
            Free(Grid.data());
        Form->Show();
        MakeGrid();
        Table->OptionsSelection()->SetMultiSelect(true);
        Name->SetWidth(300);
        Fill(30);
        desktop.Process();
        const TPoint cell = CellPoint(3, Name), other = CellPoint(5, Name);
        const TRect header = Table->Layout()->PlaceOf(Name)->Header.Bounds;
        const HWND window = Form->Handle();
        handler.Bind();
        handler.MayStaySilent(); // some deeds keep the others from happening
        desktop.Click(window, cell);
        desktop.Type("ab");
        desktop.Key(VK_RETURN);
        desktop.Key(VK_NEXT);
        desktop.Key(VK_NEXT);
        desktop.Key(VK_RIGHT);
        desktop.Click(window, other);
        desktop.Key(VK_ESCAPE);
        desktop.Click(window, {header.Left + 20, header.Top + 5});
        desktop.Drag(window, {header.Left + 20, header.Top + 5}, {header.Right + 60, header.Top + 5});
        desktop.Drag(window, {header.Right - 1, header.Top + 5}, {header.Right - 40, header.Top + 5});
        EXPECT_EQ(GetCapture(), NoWindow);
        if (Table && editor()) {
            EXPECT_TRUE(editor()->Parent());
        }
    });
}
