#include "Edits.h"
#include "GridFixture.h"
#include "Handlers.h"
#include "cxGridBandedTableView.h"
#include "cxGridRecordDetails.h"
#include "cxGridSite.h"

#include <QMetaProperty>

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
        ExpectAgreement(*Table);
    }
    void ExpectAgreement(const TcxGridTableView& view) {
        const TcxGridEditingController& editing = view.Controller().Editing();
        ASSERT_EQ(bool(editing.Edit()), bool(editing.EditingItem()));
        if (editing.Edit()) {
            ASSERT_EQ(editing.EditingItem(), view.Controller().FocusedItem());
        }
        ASSERT_EQ(view.Site()->TabStop(), !editing.Edit() && view.IsGridFocusedView());
        ASSERT_EQ(GetCapture(), NoWindow);
        const auto layout = view.Layout();
        ASSERT_EQ(view.Controller().TopRecordIndex(), layout->TopRow);
        ASSERT_EQ(view.Controller().LeftPos(), layout->LeftPos);
    }

    std::mt19937 Random{1};
    std::vector<TRecord> Records;
    QPointer<TEdit> Other;
};

// The same with all settings, groups and details, and with texts of all kinds.
class RandomTableTest : public RandomUserTest {
protected:
    RandomTableTest() {
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(Table->Level());
        auto* pattern = New<TcxGridTableView>(Form.get());
        pattern->SetParentComponent(Grid);
        level->SetGridView(pattern);
        pattern->CreateColumn()->SetCaption("Place");
        pattern->DataController()->SetItemValueType(0, ValueType<TcxStringValueType>());
        pattern->OptionsData()->DeletingConfirmation = false;
        pattern->OptionsCustomize()->SetColumnFiltering(false);
        FillTable();
    }

    void FillTable() {
        Long = AddColumn("", ValueType<TcxStringValueType>());
        Table->OptionsCustomize()->SetColumnFiltering(false);
        Table->OptionsData()->DeletingConfirmation = false;
        Table->Filtering()->SetCustomizeDialog(false);
        Table->NavigatorButtons()->Filter()->SetVisible(false);
        for (int record = 0; record < 30; ++record)
            for (const TcxCustomGridTableItem* item : {Name, Long})
                Data().ChangeValueAt(record, item->Index(), AnyText());
    }

    QString AnyText() {
        static const QString texts[] = {"",
                                        "Ann",
                                        QStringLiteral("\u00c5sa \u017dofia"),
                                        QStringLiteral("\u65e5\u672c\u8a9e"),
                                        QStringLiteral("\u05e2\u05d1\u05e8\u05d9\u05ea"),
                                        QStringLiteral("\U0001F0A1\U0001F0A2"),
                                        "two\nlines\r\nor\tthree",
                                        QString("ten thousand ").repeated(800)};
        return texts[Below(int(std::size(texts)))];
    }

    void ChangeSetting() {
        const std::vector<TPersistent*> all = {Table->OptionsView(),      Table->OptionsView(),
                                               Table->OptionsSelection(), Table->OptionsBehavior(),
                                               Table->OptionsData(),      Table->OptionsCustomize(),
                                               Table->Preview()};
        TPersistent* options = all[size_t(Below(int(all.size())))];
        const int first = TPersistent::staticMetaObject.propertyCount();
        const QMetaProperty property =
            options->metaObject()->property(first + Below(options->metaObject()->propertyCount() - first));
        // Lists and questions would wait for an answer.
        Changed = property.name();
        if (Changed == "ColumnFiltering" || Changed == "DeletingConfirmation" || Changed.endsWith("Color"))
            return;
        if (property.isEnumType())
            property.write(options, property.enumerator().value(Below(property.enumerator().keyCount())));
        else if (property.metaType() == QMetaType::fromType<bool>())
            property.write(options, Below(2) == 0);
        else if (property.metaType() == QMetaType::fromType<int>())
            property.write(options, Below(2) * (15 + Below(30)));
    }

    virtual void ChangeTable() {
        TcxGridColumn* column = Table->ColumnAt(Below(int(Table->Items().size())));
        const int row = Below(std::max(Data().RowTotal(), 1));
        TcxCustomGridRecord record = Table->ViewData().RecordAt(row);
        Changed = "column " + QByteArray::number(column->Index());
        const int kind = Below(12);
        Changed += " in kind " + QByteArray::number(kind);
        switch (kind) {
        case 0:
            return column->SetGroupIndex(Below(4) - 2);
        case 1:
            return column->SetSortOrder(TcxDataSortOrder(Below(3)));
        case 2:
            return column->SetVisible(Below(3) != 0);
        case 3:
            return column->SetWidth(Below(500));
        case 4:
            return column->SetCaption(AnyText().left(40));
        case 5:
            return Table->Preview()->SetColumn(Below(2) ? Long.data() : nullptr);
        case 6:
            return Grid->LookAndFeel()->SetKind(TcxLookAndFeelKind(Below(3)));
        case 7:
            if (Data().StoredRecordCount() > 0)
                Data().ChangeValueAt(Below(Data().StoredRecordCount()), Name->Index(), AnyText());
            return;
        case 8:
            return record.Unfold(/*recurse*/ Below(4) == 0);
        case 9:
            if (auto* details = qobject_cast<TcxGridTableView*>(record.Details().ActiveView()))
                details->DataController()->ChangeStoredRecordCount(Below(6));
            return;
        case 10:
        case 11:
            return column->SetPropertiesClass(
                RegisteredEditProperties().ClassAt(Below(RegisteredEditProperties().Count())));
        }
    }

    void TypeAnything() {
        Changed = "typing";
        desktop.Type(AnyText().left(5));
        const int key = Below(2) ? VK_DELETE : VK_INSERT;
        desktop.Key(key, Below(2) ? ssCtrl : TShiftState());
    }

    // On red, which shows through where nothing is painted.
    QImage PaintedAnew() {
        const std::function<void(TWinControl&)> invalidate = [&](TWinControl& control) {
            if (auto* site = qobject_cast<TcxGridSite*>(&control))
                site->DrawingCanvas().FillColor(site->ClientRect(), clRed);
            control.Invalidate();
            for (int i = 0; i < control.ControlCount(); ++i)
                if (auto* child = qobject_cast<TWinControl*>(control.Controls(i)))
                    invalidate(*child);
        };
        invalidate(*Form);
        desktop.Process();
        return desktop.Picture(Form->Handle());
    }

    void ExpectRightPictures();

    QPointer<TcxGridColumn> Long;
    QByteArray Changed;
};

// And with bands.
class RandomBandedTest : public RandomTableTest {
protected:
    RandomBandedTest() {
        TcxGridLevel* level = Grid->ActiveLevel();
        Free(Table);
        auto* table = New<TcxGridBandedTableView>(Form.get());
        Table = table;
        Table->SetParentComponent(Grid);
        level->SetGridView(Table);
        for (const char* caption : {"One", "Two", "Three", "Four"})
            table->Bands()->Add()->SetCaption(caption);
        Name = AddColumn("Name", ValueType<TcxStringValueType>());
        Number = AddColumn("Number", ValueType<TcxIntegerValueType>());
        Fill(30);
        FillTable();
        for (int i = 0; i < 4; ++i)
            AddColumn(QString::number(i), ValueType<TcxIntegerValueType>());
        desktop.Process();
    }

    void ChangeTable() override {
        if (Below(2) == 0)
            return RandomTableTest::ChangeTable();
        auto* table = static_cast<TcxGridBandedTableView*>(Table.data());
        TcxGridBand* band = table->Bands()->BandAt(Below(table->Bands()->Count()));
        TcxGridBandedColumnPosition& place = *table->ColumnAt(Below(int(table->Items().size())))->Position();
        const int kind = Below(9);
        Changed = "band " + QByteArray::number(band->Index()) + " in kind " + QByteArray::number(kind);
        switch (kind) {
        case 0:
            return band->SetFixedKind(TcxGridBandFixedKind(Below(3)));
        case 1:
            return band->SetWidth(Below(2) * Below(300));
        case 2:
            return band->SetVisible(Below(3) != 0);
        case 3:
            return band->SetIndex(Below(table->Bands()->Count()));
        case 4:
            return band->SetCaption(AnyText().left(40));
        case 5:
            return place.SetBandIndex(band->Index());
        case 6:
            return place.SetRowIndex(Below(3));
        case 7:
            return place.SetColIndex(Below(3));
        case 8:
            return place.SetLineCount(Below(4));
        }
    }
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

void RandomTableTest::ExpectRightPictures() {
    TSilentErrors silent;
    for (int step = 0; step < 2000; ++step) {
        Changed.clear();
        switch (Below(5)) {
        case 0:
            Attempt([&] { ChangeSetting(); });
            break;
        case 1:
            Attempt([&] { ChangeTable(); });
            break;
        case 2:
            TypeAnything();
            break;
        default:
            UseAnything();
        }
        desktop.Process();
        SCOPED_TRACE(QStringLiteral("step %1 %2").arg(step).arg(Changed).toStdString());
        ExpectAgreement(*Table);
        ASSERT_FALSE(HasFatalFailure());
        const QImage shown = desktop.Picture(Form->Handle());
        const QImage anew = PaintedAnew();
        if (shown != anew && qEnvironmentVariableIsSet("SAVE_PICTURES")) {
            shown.save(qEnvironmentVariable("SAVE_PICTURES") + "-shown.png");
            anew.save(qEnvironmentVariable("SAVE_PICTURES") + "-anew.png");
        }
        ASSERT_EQ(shown, anew);
    }
}

TEST_F(RandomTableTest, LooksRightWhateverIsChanged) {
    ExpectRightPictures();
}

TEST_F(RandomBandedTest, LooksRightWhateverIsChanged) {
    ExpectRightPictures();
}

TEST_F(RandomUserTest, HandlersMayDoAnything) {
    const auto editor = [&] { return Table->Controller().Editing().Edit(); };
    const auto properties = [&] { return Name->Properties(); };
    const auto styles = [&] { return Table->Styles(); };
    using TView = TcxGridTableView;
    const std::vector<THandledEvent> events = {
        EventOf(Table, "OnCanSelectRecord", &TView::OnCanSelectRecord),
        EventOf(Table, "OnCellClick", &TView::OnCellClick),
        EventOf(Table, "OnEditing", &TView::OnEditing),
        EventOf(Table, "OnInitEdit", &TView::OnInitEdit),
        EventOf(Table, "OnEditChanged", &TView::OnEditChanged),
        EventOf(Table, "OnEditValueChanged", &TView::OnEditValueChanged),
        EventOf(properties, "OnValidate", &TcxCustomEditProperties::OnValidate),
        EventOf(styles, "OnGetContentStyle", &TcxCustomGridTableViewStyles::OnGetContentStyle),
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
        Name->SetPropertiesClassName("TcxTextEditProperties");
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
