#include "FormText.h"
#include "GridFixture.h"
#include "Handlers.h"
#include "cxControlScrollBar.h"
#include "cxGridCardView.h"
#include "cxGridRecordDetails.h"
#include "cxGridViews.h"
#include "cxGrids.h"

TEST(CardLayout, FlowsDownColumnsOrAlongRows) {
    TcxGridCardViewSettings settings;
    settings.Room = {0, 0, 500, 300};
    settings.CardHeight = 60;
    settings.CardCount = 100;
    settings.Card = [](int) { return TcxGridCardSettings(); };
    auto layout = BuildCardLayout(settings);
    const auto places = [&](auto side) {
        std::vector<int> result;
        for (const TcxGridRowPlace& card : layout->Rows)
            if (const int place = card.Bounds.*side; std::ranges::count(result, place) == 0)
                result.push_back(place);
        return result;
    };
    EXPECT_EQ(layout->CardsPerStrip(), 4);
    EXPECT_EQ(places(&TRect::Left), std::vector({7, 223, 439}));
    EXPECT_EQ(layout->Rows.size(), 12u);
    EXPECT_EQ(layout->VisibleRowCount, 8);
    EXPECT_EQ(layout->MaxTopRow, 92);

    settings.HasColumns = false;
    layout = BuildCardLayout(settings);
    EXPECT_EQ(places(&TRect::Left), std::vector({7, 214}));
    EXPECT_EQ(places(&TRect::Top), std::vector({7, 83, 159, 235}));
    EXPECT_EQ(layout->Rows.size(), 8u);
    EXPECT_EQ(layout->VisibleRowCount, 8);
}

// A grid of cards: a name and a number on each.
class GridCardsTest : public GridTest {
protected:
    GridCardsTest() { MakeCards(); }
    void MakeCards() { // over the table
        Cards = New<TcxGridCardView>(Form.get());
        Cards->SetParentComponent(Grid);
        for (const char* caption : {"Name", "Number"}) {
            TcxGridCardViewRow* row = Cards->CreateRow();
            row->SetCaption(caption);
            Data().SetItemValueType(row->Index(), ValueType<TcxStringValueType>());
        }
        Table->Level()->SetGridView(Cards);
        TcxDataUpdate update(Data());
        Data().ChangeStoredRecordCount(40);
        for (int i = 0; i < 40; ++i)
            Data().ChangeValueAt(i, 0, QStringLiteral("Player %1").arg(i));
        update.Close();
        Show();
    }
    TcxCustomDataController& Data() const { return *Cards->DataController(); }
    TcxGridCardViewRow* Row(int index) const {
        return static_cast<TcxGridCardViewRow*>(Cards->Items()[index]);
    }

    QPointer<TcxGridCardView> Cards;
};

TEST_F(GridCardsTest, LeadTheKeysThroughTheirLinesAndThroughTheCards) {
    desktop.Click(Cards->Site()->Handle(), {50, 20});
    const auto expect = [&](int record, int item) {
        EXPECT_EQ(Data().CurrentRowIndex(), record);
        EXPECT_EQ(Cards->Controller().FocusedItem(), item < 0 ? nullptr : Row(item));
    };
    const int perColumn = Cards->Layout()->CardsPerStrip();
    const struct {
        int Key, Record, Item;
        TShiftState Shift = {};
    } steps[] = {
        {VK_DOWN, 0, 1},
        {VK_DOWN, 0, 0}, // around
        {VK_END, 0, 1},
        {VK_END, 39, 1, ssCtrl},
        {VK_HOME, 0, 1, ssCtrl},
        {VK_ESCAPE, 0, -1},
        {VK_DOWN, 1, -1},
        {VK_RIGHT, 1 + perColumn, -1},
        {VK_RIGHT, 1 + 2 * perColumn, -1}, // scrolls
        {VK_LEFT, 1 + perColumn, -1},
        {VK_F2, 1 + perColumn, 0},
        {VK_ESCAPE, 1 + perColumn, -1},
        {VK_END, 39, -1},
        {VK_RIGHT, 39, -1},
        {VK_HOME, 0, -1},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.Key);
        desktop.Key(step.Key, step.Shift);
        expect(step.Record, step.Item);
    }
    Cards->Controller().StoreTopRecordIndex(1);
    Cards->Controller().MoveFocusToRow(perColumn); // the last of its column
    desktop.Key(VK_LEFT);                          // it comes to the top of the next one
    expect(0, -1);
    Cards->SetLayoutDirection(ldVertical);
    desktop.Process();
    const int perRow = Cards->Layout()->CardsPerStrip();
    desktop.Key(VK_DOWN);
    expect(perRow, -1);
    desktop.Key(VK_RIGHT);
    expect(perRow + 1, -1);
    desktop.Key(VK_UP);
    expect(1, -1);
}

TEST_F(GridCardsTest, AreSizedByTheirEdges) {
    const HWND site = Cards->Site()->Handle();
    const TRect edge = Cards->Layout()->CardSizingEdges[0];
    const TPoint press{(edge.Left + edge.Right) / 2, 100};
    desktop.Press(site, press);
    desktop.MoveTo(site, {press.X - 30, 100});
    EXPECT_EQ(Cards->OptionsView()->CardWidth(), 170);
    desktop.MoveTo(site, {press.X + 900, 100}); // no further than where it can be caught again
    EXPECT_LT(Cards->Layout()->CardSizingEdges[0].Left, Cards->Layout()->Bounds.Right);
    EXPECT_GT(Cards->OptionsView()->CardWidth(), 300);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Cards->OptionsView()->CardWidth(), 200);
    desktop.Release(site, press);
}

// Also where there is room for a single column.
TEST_F(GridCardsTest, LeadToTheNextColumnBeyondTheView) {
    Cards->OptionsView()->SetCardWidth(900);
    desktop.Process();
    desktop.Click(Cards->Site()->Handle(), {50, 20});
    const int perColumn = Cards->Layout()->CardsPerStrip();
    for (const int row : {perColumn, 2 * perColumn}) {
        desktop.Key(VK_RIGHT);
        EXPECT_EQ(Data().CurrentRowIndex(), row);
    }
    desktop.Key(VK_LEFT);
    EXPECT_EQ(Data().CurrentRowIndex(), perColumn);
}

// Data that hold only some of their records know the place themselves.
TEST_F(GridCardsTest, ScrollTheirDataByColumns) {
    struct TPartOfData : TcxGridDataController {
        int ScrollPosition() const override { return Place; }
        bool SetScrollPosition(int position) override {
            Place = position;
            return true;
        }
        int Place = 500;
    };
    struct TCardsOfPart : TcxGridCardView {
        Owned<TcxCustomDataController> MakeDataController() override { return NewOwned<TPartOfData>(this); }
    };
    auto* cards = New<TCardsOfPart>(Form.get());
    cards->SetParentComponent(Grid);
    Cards->Level()->SetGridView(cards);
    cards->CreateRow();
    cards->DataController()->ChangeStoredRecordCount(40);
    desktop.Process();
    int place = 0;
    cards->HandleScroll(sbHorizontal, scLineDown, place);
    EXPECT_EQ(place, 500 + cards->Layout()->CardsPerStrip());
    cards->HandleScroll(sbHorizontal, scLineUp, place);
    EXPECT_EQ(place, 500);
}

TEST_F(GridCardsTest, ScrollOnlyWhereTheyDoNotFit) {
    Cards->SetLayoutDirection(ldVertical);
    Cards->OptionsView()->SetNavigator(true);
    desktop.Process();
    EXPECT_TRUE(Cards->Site()->VScrollBar()->Visible());
    Data().ChangeStoredRecordCount(2);
    desktop.Process();
    EXPECT_FALSE(Cards->Site()->VScrollBar()->Visible());
    EXPECT_TRUE(Cards->Site()->HScrollBar()->Visible()); // beside the navigator
}

TEST_F(GridCardsTest, LeaveRoomForTheirCaptionsInEachStyle) {
    const auto testFont = qScopeGuard([] { UseTestFont(true); });
    UseTestFont(false);
    auto* style = New<TcxStyle>(Form.get());
    style->Font()->SetSize(20);
    Cards->Styles()->SetContentOdd(style);
    desktop.Process();
    const auto captionWidth = [&](int card) {
        return Cards->Layout()->PlaceOfRow(card)->Lines[0].Caption.Width();
    };
    EXPECT_GT(captionWidth(1), captionWidth(0) + 20);
    EXPECT_EQ(captionWidth(2), captionWidth(0));
}

// Also from within a card.
TEST_F(GridCardsTest, AreSelectedUpToTheLastOne) {
    Cards->OptionsSelection()->SetMultiSelect(true);
    desktop.Click(Cards->Site()->Handle(), {50, 20});
    Cards->Controller().PutFocusedItem(Row(0));
    desktop.Key(VK_END, ssShift);
    EXPECT_EQ(Data().Selection().SelectedRowCount(), 40);
}

TEST_F(GridCardsTest, AreScrolledByAPulledFocus) {
    Cards->OptionsBehavior()->PullFocusing = true;
    const HWND site = Cards->Site()->Handle();
    desktop.Press(site, {50, 20});
    desktop.MoveTo(site, {450, 50});
    desktop.Wait(100);
    const int reached = Data().CurrentRowIndex();
    EXPECT_GT(reached, 5);
    desktop.MoveTo(site, {-20, 50});
    desktop.Wait(30);
    EXPECT_LT(Data().CurrentRowIndex(), reached);
    desktop.Release(site, {-20, 50});
    const int released = Data().CurrentRowIndex();
    desktop.Wait(100);
    EXPECT_EQ(Data().CurrentRowIndex(), released);
}

TEST_F(GridCardsTest, StandBelowTheRecordThatTheyDetail) {
    TcxGridLevel* top = Cards->Level();
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(top);
    top->SetGridView(Table);
    level->SetGridView(Cards);
    Fill(3);
    TcxCustomGridRecord master = Table->ViewData().RecordAt(0);
    master.Unfold();
    desktop.Process();
    TcxCustomGridView* details = master.Details().ActiveView();
    const int empty = details->Site()->Height();
    details->DataController()->ChangeStoredRecordCount(1);
    desktop.Process();
    EXPECT_EQ(details->Site()->Height(), empty);
    EXPECT_EQ(details->Layout()->Rows.size(), 1u);
}

TEST_F(GridCardsTest, EditAndTitleTheirLines) {
    const HWND site = Cards->Site()->Handle();
    const auto middle = [&](int record, int line) {
        const TRect value = Cards->Layout()->PlaceOfRow(record)->Lines[line].Value;
        return TPoint{(value.Left + value.Right) / 2, (value.Top + value.Bottom) / 2};
    };
    desktop.Click(site, middle(1, 0));
    ASSERT_TRUE(Cards->Controller().Editing().Edit());
    desktop.Key('A', ssCtrl);
    desktop.Type("Ann");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Data().ValueAt(1, 0).ToText(), "Ann");

    Row(0)->SetKind(rkCaption);
    EXPECT_NE(Cards->Controller().FocusedItem(), Row(0));
    desktop.Process();
    desktop.Click(site, middle(2, 0));
    EXPECT_EQ(Data().CurrentRowIndex(), 2);
    EXPECT_FALSE(Cards->Controller().Editing().Edit());
}

TEST_F(GridCardsTest, NameTheirEmptyLinesWhateverTheEditor) {
    Row(0)->Options()->SetShowCaption(false);
    Data().ChangeValueAt(0, 0, TVariant::Null());
    const auto seen = [&](const char* properties) {
        Row(0)->SetPropertiesClassName(properties);
        desktop.Process();
        return desktop.Picture(Form->Handle()).copy();
    };
    const QImage text = seen("TcxTextEditProperties");
    for (const char* properties : {"TcxDateEditProperties", "TcxTimeEditProperties", "TcxCalcEditProperties"})
        EXPECT_EQ(seen(properties), text) << properties;
}

TEST_F(GridCardsTest, FrameTheFocusedLineAndLetHandlersDrawCaptions) {
    const auto edge = [&] { // of the first line, left of its caption; a frame is dotted
        desktop.Process();
        const TPoint corner = Cards->Layout()->PlaceOfRow(0)->Lines[0].Caption.TopLeft();
        return std::pair(desktop.Pixel(Cards->Site()->Handle(), corner + TPoint{0, 5}),
                         desktop.Pixel(Cards->Site()->Handle(), corner + TPoint{0, 6}));
    };
    Cards->Site()->SetFocus();
    Data().MoveToRow(0);
    for (const bool invert : {true, false}) {
        Cards->OptionsSelection()->SetInvertSelect(invert);
        Cards->Controller().PutFocusedItem(Row(1));
        const auto plain = edge();
        Cards->Controller().PutFocusedItem(Row(0));
        EXPECT_NE(edge(), plain) << invert;
    }
    Row(0)->OnCustomDrawCell = [](TcxCustomGridTableView*, TcxCanvas& canvas,
                                  const TcxGridTableDataCellViewInfo& cell, bool& done) {
        done = cell.Kind == ghtCardRowCaption;
        if (done)
            canvas.FillColor(cell.Bounds, cell.Text == "Name:" ? clRed : clBlue);
    };
    Cards->Controller().PutFocusedItem(Row(1));
    Cards->Site()->Invalidate();
    EXPECT_EQ(edge().first, QColor(Qt::red));
}

TEST_F(GridCardsTest, KeepTheirSettings) {
    TcxGridCardViewOptionsView& options = *Cards->OptionsView();
    options.SetCardWidth(10);
    options.SetCardBorderWidth(0);
    options.SetSeparatorWidth(-3);
    options.SetCaptionWidth(-5);
    EXPECT_EQ(options.CardWidth(), 40);
    EXPECT_EQ(options.CardBorderWidth(), 1);
    EXPECT_EQ(options.SeparatorWidth(), 0);
    EXPECT_EQ(options.CaptionWidth(), 0);
    Cards->WriteStoredProperty("CardWidth", 120);
    EXPECT_EQ(Cards->ReadStoredProperty("CardWidth"), TVariant(120));

    Row(1)->SetKind(rkCaption);
    Cards->SetLayoutDirection(ldVertical);
    InitGrids();
    InitGridViews();
    Grid->SetName("Grid");
    Table->SetName("Table");
    Cards->Level()->SetName("Level");
    Cards->SetName("Cards");
    const auto copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(Form.get()), copy.get());
    const auto* read = qobject_cast<TcxGridCardView*>(copy->FindComponent("Cards"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->OptionsView()->CardWidth(), 120);
    EXPECT_EQ(read->LayoutDirection(), ldVertical);
    EXPECT_EQ(static_cast<TcxGridCardViewRow*>(read->Items()[1])->Kind(), rkCaption);
}

TEST_F(GridCardsTest, TakeOverOnlyPicturesThatTablesHave) {
    TcxGridCardViewBackgroundBitmaps& pictures = *Cards->BackgroundBitmaps();
    pictures.CardBorder()->SetSize(3, 3);
    Table->BackgroundBitmaps()->Content()->SetSize(5, 5);
    Table->BackgroundBitmaps()->FilterBox()->SetSize(5, 5);
    Cards->SetBackgroundBitmaps(Table->BackgroundBitmaps());
    EXPECT_EQ(pictures.Content()->Width(), 5);
    EXPECT_TRUE(pictures.CaptionRow()->Empty());
    EXPECT_FALSE(pictures.CardBorder()->Empty());
    const auto other = NewOwned<TcxGridCardView>(nullptr);
    Cards->SetBackgroundBitmaps(other->BackgroundBitmaps());
    EXPECT_TRUE(pictures.Content()->Empty());
    EXPECT_TRUE(pictures.CardBorder()->Empty());
}

// Whatever a handler does while cards are measured, painted or walked through.
class GridCardEventsTest : public GridCardsTest {
protected:
    void Try(const std::vector<THandledEvent>& events) {
        const TDeeds deeds =
            DeedsTo(Grid, Other,
                    {{"frees the view", [this] { Free(Cards.data()); }},
                     {"frees a row", [this] { Free(Cards->Items()[1]); }},
                     {"deletes all records", [this] { Data().ChangeStoredRecordCount(0); }},
                     {"sizes the cards", [this] { Cards->OptionsView()->SetCardWidth(150); }},
                     {"turns the way", [this] { Cards->SetLayoutDirection(ldVertical); }},
                     {"scrolls", [this] { Cards->Controller().StoreTopRecordIndex(5); }}});
        TryHandlers(events, deeds, [this](TBadHandler& handler) {
            MakeForm();
            Other = Add<TEdit>({0, 280, 50, 300});
            MakeGrid();
            MakeCards();
            Row(0)->SetKind(rkCaption);
            Cards->OptionsView()->SetCellAutoHeight(true);
            handler.Bind();
            Cards->PostSizeChange();
            desktop.Process();
            if (Cards && Cards->Site())
                desktop.Click(Cards->Site()->Handle(), {150, 50});
            for (const int key : {VK_DOWN, VK_ESCAPE, VK_RIGHT, VK_RIGHT, VK_LEFT, VK_END})
                desktop.Key(key);
        });
    }
    QPointer<TEdit> Other;
};

TEST_F(GridCardEventsTest, MayDoAnything) {
    const auto styles = [this] { return Cards->Styles(); };
    const auto row = [this] { return Row(1)->Styles(); };
    Try({EventOf(styles, "OnGetCaptionRowStyle", &TcxGridCardViewStyles::OnGetCaptionRowStyle),
         EventOf(styles, "OnGetCardBorderStyle", &TcxGridCardViewStyles::OnGetCardBorderStyle),
         EventOf(styles, "OnGetRowCaptionStyle", &TcxGridCardViewStyles::OnGetRowCaptionStyle),
         EventOf(styles, "OnGetContentStyle", &TcxGridCardViewStyles::OnGetContentStyle),
         EventOf(row, "row's OnGetCaptionStyle", &TcxGridCardViewRowStyles::OnGetCaptionStyle),
         EventOf(Cards, "OnCustomDrawCell", &TcxGridCardView::OnCustomDrawCell),
         EventOf(Cards, "OnFocusedItemChanged", &TcxGridCardView::OnFocusedItemChanged),
         EventOf(Cards, "OnFocusedRecordChanged", &TcxGridCardView::OnFocusedRecordChanged),
         EventOf(Cards, "OnTopRecordIndexChanged", &TcxGridCardView::OnTopRecordIndexChanged)});
}
