#include "GridFixture.h"
#include "cxMRUEdit.h"

TEST_F(GridTest, ShowsScrollsSortsAndEditsManyRecords) {
    Fill(100000);
    Show();
    EXPECT_EQ(Table->Layout()->Rows.front().Record.RowIndex(), 0);

    desktop.Wheel(Site(), {50, 100}, -WheelNotch);
    EXPECT_EQ(Table->Layout()->TopRow, 3);

    desktop.Click(Site(), Table->Layout()->PlaceOf(Number)->Header.Bounds.TopLeft() + TPoint{20, 5});
    EXPECT_EQ(Data().ValueAt(Data().FillRowInfo(99999).RecordIndex, Number->Index()), TVariant(99999));

    desktop.Click(Site(), CellPoint(5, Name));
    desktop.Key(VK_END);
    desktop.Type("!");
    desktop.Key(VK_RETURN);
    const int record = Data().FillRowInfo(5).RecordIndex;
    EXPECT_EQ(VarToStr(Data().ValueAt(record, Name->Index())), QStringLiteral("Player %1!").arg(record));
}

// The edit in the cell is only lent to the column.
TEST_F(GridTest, RemembersWhatWasEnteredInAColumn) {
    Fill(5);
    Name->SetPropertiesClassName("TcxMRUEditProperties");
    auto& properties = *static_cast<TcxMRUEditProperties*>(Name->Properties());
    properties.ImmediateDropDown = false;
    Show();
    for (const int row : {0, 1}) {
        desktop.Click(Site(), CellPoint(row, Name));
        desktop.Key(VK_END);
        desktop.Type("!");
        desktop.Key(VK_RETURN);
    }
    desktop.Click(Site(), CellPoint(3, Number));
    EXPECT_EQ(properties.LookupItems()->ToStringList(), (QStringList{"Player 1!", "Player 0!"}));
}

// Digits that are cut off without a mark would leave a number that is wrong.
TEST_F(GridTest, ShowsNoOtherNumberWhereOneDoesNotFit) {
    UseTestFont(false); // in which all characters look alike
    Fill(1);
    TcxDataSummary& summary = *Data().Summary();
    for (auto* items : std::initializer_list<TcxDataSummaryItems*>{summary.FooterSummaryItems(),
                                                                   summary.DefaultGroupSummaryItems()}) {
        auto* sum = static_cast<TcxDataSummaryItem*>(items->Add());
        sum->AttachToItem(Number);
        sum->SetKind(skSum);
        sum->SetPosition(spFooter);
    }
    Table->OptionsView()->SetFooter(true);
    Table->OptionsView()->SetGroupFooters(gfAlwaysVisible);
    Name->SetGroupIndex(0);
    Table->ViewData().UnfoldAll();
    Show();
    const auto look = [&](int number) {
        Data().ChangeValueAt(0, Number->Index(), number);
        desktop.Process();
        return desktop.Picture(Form->Handle());
    };
    std::map<int, QImage> whole;
    for (int number = 1234567; number > 0; number /= 10)
        whole[number] = look(number);
    for (int width = 35; width < 45; ++width) {
        Number->SetWidth(width);
        const QImage cut = look(1234567);
        const auto layout = Table->Layout();
        const TcxGridRowPlace& row = layout->Rows.back();
        for (const TRect& place : {layout->CellBounds(row, layout->Items.back()),
                                   row.Footers[0].Cells[0].Bounds, layout->Footer.Cells[0].Bounds}) {
            const TPoint corner = Table->Site()->ClientToScreen(place.TopLeft()) - Form->ClientOrigin();
            const QRect inside(corner.X, corner.Y + 3, place.Width() - 4, place.Height() - 6);
            for (const auto& [number, picture] : whole)
                EXPECT_NE(picture.copy(inside), cut.copy(inside)) << number << " in " << width;
        }
    }
}

TEST_F(GridTest, IsScrolledByAPulledFocus) {
    Fill(100);
    Table->OptionsBehavior()->PullFocusing = true;
    Show();
    desktop.Press(Site(), CellPoint(0, Name));
    desktop.MoveTo(Site(), {50, 500});
    desktop.Wait(300);
    desktop.Release(Site(), {50, 500});
    EXPECT_GT(Data().CurrentRowIndex(), 20);
}

TEST_F(GridTest, TellsTheWholeTextOfANarrowCellUntilItIsEdited) {
    Fill(5);
    Name->SetWidth(40);
    Table->OptionsBehavior()->CellHints = true;
    Show();
    const auto hint = [] {
        for (const HWND window : ChildWindows(NoWindow))
            if (IsWindowVisible(window) && WindowParams(window).MouseTransparent)
                return FindControl(window)->Text();
        return QString();
    };
    desktop.MoveTo(Site(), CellPoint(1, Name));
    EXPECT_EQ(hint(), "Player 1");
    desktop.MoveTo(Site(), CellPoint(2, Name));
    EXPECT_EQ(hint(), "Player 2");
    desktop.Activate(NoWindow); // another program's window may lie there
    desktop.Wait(20);
    EXPECT_EQ(hint(), "");
    desktop.MoveTo(Site(), CellPoint(1, Name));
    EXPECT_EQ(hint(), "");
    desktop.Activate(Form->Handle());
    desktop.MoveTo(Site(), CellPoint(2, Name));
    EXPECT_EQ(hint(), "Player 2");
    desktop.Click(Site(), CellPoint(2, Name));
    EXPECT_EQ(hint(), "");
    const auto layout = Table->Layout();
    desktop.MoveTo(Site(), layout->CellBounds(*layout->PlaceOfRow(2), layout->Items[0]).TopLeft());
    EXPECT_EQ(hint(), ""); // beside the editor, which is smaller than its cell
    desktop.MoveTo(Site(), CellPoint(1, Name));
    EXPECT_EQ(hint(), "Player 1");
    desktop.Type("x"); // perhaps beneath the hint
    EXPECT_EQ(hint(), "");
    desktop.Key(VK_ESCAPE);
    desktop.Key(VK_ESCAPE);

    Data().ChangeValueAt(1, Name->Index(), QString("Player ").repeated(99));
    Table->Preview()->SetColumn(Name);
    Table->Preview()->SetVisible(true);
    desktop.Process();
    desktop.MoveTo(Site(), Table->Layout()->PlaceOfRow(1)->Preview.TopLeft() + TPoint{40, 5});
    EXPECT_EQ(hint(), QString("Player ").repeated(99));
}

TEST_F(GridTest, TellsTheTextOfACellThatTheFooterCovers) {
    Fill(100);
    Table->OptionsBehavior()->CellHints = true;
    Table->OptionsView()->SetFooter(true);
    Show();
    const int middle = CellPoint(3, Name).Y;
    Grid->SetHeight(Grid->Height() - (Table->Layout()->RowsArea.Bottom - middle));
    desktop.Process();
    for (const int row : {2, 3}) {
        const TPoint point = CellPoint(row, Name) - TPoint{0, 3};
        EXPECT_EQ(Table->Controller().HintAt(Table->HitTestAt(point)).has_value(), row == 3);
    }
}

// Rows that grow with their texts have room for all of them; others say by a hint what they cut off.
TEST_F(GridTest, WrapsTextsOnlyWhereRowsGrowWithThem) {
    TcxGridColumn* notes = AddColumn("Notes", ValueType<TcxStringValueType>());
    Fill(1);
    for (const TcxGridColumn* column : {Name.data(), notes})
        Data().ChangeValueAt(0, column->Index(), "aaa bbb ccc ddd");
    Number->SetVisible(false);
    Table->Preview()->SetColumn(notes);
    Table->Preview()->SetVisible(true);
    Table->Preview()->SetMaxLineCount(0);
    Table->Preview()->SetLeftIndent(0);
    Table->OptionsBehavior()->CellHints = true;
    TcxGridTableOptionsView& options = *Table->OptionsView();
    options.SetCellAutoHeight(true);
    Show();
    const auto isCut = [&](int row, TRect TcxGridRowPlace::*part) {
        const TPoint point = (Table->Layout()->PlaceOfRow(row)->*part).TopLeft() + TPoint{25, 5};
        return Table->Controller().HintAt(Table->HitTestAt(point)).has_value();
    };
    for (const TcxGridLines lines : {glBoth, glNone, glVertical, glHorizontal})
        for (int width = 40; width <= 160; ++width) {
            options.SetGridLines(lines);
            Name->SetWidth(width);
            desktop.Process();
            ASSERT_FALSE(isCut(0, &TcxGridRowPlace::Cells)) << lines << ", " << width;
            ASSERT_FALSE(isCut(0, &TcxGridRowPlace::Preview)) << lines << ", " << width;
        }
    Name->SetWidth(100);
    options.SetNewItemRow(true);
    desktop.Process();
    const auto layout = Table->Layout();
    EXPECT_FALSE(RoomOfCell(*Table, *layout, *layout->PlaceOfRow(-1), layout->Items[0]).Multiline);
    options.SetDataRowHeight(25);
    desktop.Process();
    EXPECT_TRUE(isCut(0, &TcxGridRowPlace::Cells));
}

TEST_F(GridTest, WrapsSumsWhereItWrapsCaptions) {
    Fill(5);
    auto* sum = static_cast<TcxDataSummaryItem*>(Data().Summary()->FooterSummaryItems()->Add());
    sum->AttachToItem(Number);
    sum->SetKind(skCount);
    sum->SetPosition(spFooter);
    sum->SetFormat("all of them: 0");
    TcxGridTableOptionsView& options = *Table->OptionsView();
    options.SetFooter(true);
    Number->SetWidth(90);
    Show();
    const int line = Table->Layout()->Footer.Bounds.Height();
    options.SetItemCaptionAutoHeight(true);
    desktop.Process();
    EXPECT_EQ(Table->Layout()->Footer.Bounds.Height(), line + 20);
    Number->SetWidth(200);
    desktop.Process();
    EXPECT_EQ(Table->Layout()->Footer.Bounds.Height(), line);
}

TEST_F(GridTest, DrawsLinesBetweenPreviewsThatStandAlone) {
    Fill(5);
    Table->Preview()->SetColumn(Name);
    Table->Preview()->SetVisible(true);
    Table->OptionsView()->SetColumnAutoWidth(true);
    Table->OptionsView()->SetGridLineColor(clRed);
    for (TcxGridColumn* column : {Name, Number})
        column->SetVisible(false);
    Show();
    for (const TcxGridPreviewPlace place : {ppBottom, ppTop}) {
        Table->Preview()->SetPlace(place);
        desktop.Process();
        const int bottom = Table->Layout()->PlaceOfRow(0)->Bounds.Bottom;
        EXPECT_EQ(desktop.Pixel(Site(), {100, bottom - 1}), QColor(Qt::red)) << place;
    }
}

TEST_F(GridTest, MarksANewRecordUnlikeOneThatIsEdited) {
    Fill(3);
    Table->OptionsView()->SetIndicator(true);
    Show();
    const auto mark = [this] {
        desktop.Process();
        const TRect item = Table->Layout()->IndicatorBounds(*Table->Layout()->PlaceOfRow(1));
        const TPoint corner = Form->ScreenToClient(Table->Site()->ClientToScreen(item.TopLeft()));
        return desktop.Picture(Form->Handle()).copy(corner.X, corner.Y, item.Width(), item.Height());
    };
    desktop.Click(Site(), CellPoint(1, Name));
    desktop.Type("x");
    const QImage edited = mark();
    Data().Editing().CancelEditing();
    desktop.Key(VK_INSERT);
    ASSERT_EQ(Data().RowTotal(), 4);
    EXPECT_NE(mark(), edited);
}
