#include "Edits.h"
#include "FormText.h"
#include "GridFixture.h"
#include "cxGridViews.h"

namespace {

// Slots that remember which of them were told of a change.
class TTestStyles : public TcxStyles {
    Q_OBJECT

public:
    std::vector<int> Changed;

protected:
    void StyleChanged(int index) override { Changed.push_back(index); }
};

class TTestSheet : public TcxCustomStyleSheet {
    Q_OBJECT

public:
    Q_INVOKABLE TTestSheet() = default;
    TTestStyles& Slots() const { return *static_cast<TTestStyles*>(StylesObject()); }

protected:
    Owned<TcxCustomStyles> MakeStyles() override { return NewOwned<TTestStyles>(this); }
};

using TIndexes = std::vector<int>;

} // namespace

class StylesTest : public testing::Test {
protected:
    TcxStyle* AddStyle() { return static_cast<TcxStyle*>(Repository->CreateStyle(ClassOf<TcxStyle>::Of())); }
    TTestSheet* AddSheet() {
        return static_cast<TTestSheet*>(Repository->CreateStyleSheet(ClassOf<TTestSheet>::Of()));
    }

    Owned<TcxStyleRepository> Repository = NewOwned<TcxStyleRepository>(nullptr);
    Owned<TTestStyles> Styles = NewOwned<TTestStyles>(nullptr);
    Owned<TTestStyles> Others = NewOwned<TTestStyles>(nullptr);
};

TEST_F(StylesTest, AssignWhatIsSetAndForgetWhatIsDefault) {
    TcxStyle* style = AddStyle();
    Styles->SetStyle(4, style);
    Styles->Changed.clear();
    style->SetColor(clRed);
    style->Font()->SetSize(20);
    EXPECT_EQ(style->AssignedValues(), cxStyles::svColor | cxStyles::svFont);
    EXPECT_EQ(Styles->Changed, (TIndexes{4, 4}));
    style->SetColor(clDefault);
    EXPECT_EQ(style->AssignedValues(), cxStyles::svFont);

    TcxStyle* copy = AddStyle();
    copy->Assign(style);
    EXPECT_EQ(copy->Font()->Size(), 20);
    EXPECT_EQ(copy->AssignedValues(), cxStyles::svFont);
    copy->ResetValues();
    EXPECT_EQ(copy->AssignedValues(), TcxStyleValues());
}

TEST_F(StylesTest, LetGoOfStylesThatAreFreed) {
    TcxStyle* style = AddStyle();
    Styles->SetStyle(3, style);
    Styles->SetStyle(5, style);
    Others->SetStyle(3, style);
    Styles->SetStyle(5, nullptr); // it still is in slot 3
    Styles->Changed.clear();
    Others->Changed.clear();
    Free(style);
    EXPECT_EQ(Styles->GetStyle(3), nullptr);
    EXPECT_EQ(Others->GetStyle(3), nullptr);
    EXPECT_EQ(Styles->Changed, TIndexes{3});
    EXPECT_EQ(Others->Changed, TIndexes{3});
    EXPECT_TRUE(Repository->Styles().empty());

    TcxStyle* next = AddStyle();
    Others->SetStyle(1, next);
    Others.reset();
    next->SetColor(clRed);
    Styles->SetStyle(1, next);
    Repository.reset();
    EXPECT_EQ(Styles->GetStyle(1), nullptr);
}

TEST_F(StylesTest, FallBackToSheets) {
    TTestSheet *a = AddSheet(), *b = AddSheet();
    a->Slots().SetStyle(0, AddStyle());
    a->Slots().SetStyle(2, AddStyle());
    b->Slots().SetStyle(2, AddStyle());
    b->Slots().SetStyle(5, AddStyle());
    Styles->SetStyleSheet(a);
    EXPECT_EQ(Styles->GetStyle(0), a->Slots().GetStyle(0));
    Styles->Changed.clear();
    Styles->SetStyleSheet(b);
    EXPECT_EQ(Styles->Changed, (TIndexes{0, 2, 5}));

    // A chain, which must not close
    b->Slots().SetStyleSheet(a);
    EXPECT_EQ(Styles->GetStyle(0), a->Slots().GetStyle(0));
    a->Slots().SetStyleSheet(b);
    EXPECT_EQ(a->Slots().StyleSheet(), nullptr);
    a->Slots().SetStyleSheet(a);
    EXPECT_EQ(a->Slots().StyleSheet(), nullptr);
    Styles->Changed.clear();
    a->Slots().SetStyle(7, AddStyle());
    EXPECT_EQ(Styles->Changed, TIndexes{7});

    // One of another kind
    auto* foreign = New<TcxGridTableViewStyleSheet>(Repository.get());
    Styles->SetStyleSheet(foreign);
    EXPECT_EQ(Styles->StyleSheet(), b);

    Free(b);
    EXPECT_EQ(Styles->StyleSheet(), nullptr);
    EXPECT_EQ(Styles->GetStyle(2), nullptr);
}

TEST_F(StylesTest, LiveInRepositories) {
    TcxStyle* style = AddStyle();
    EXPECT_THROW(style->SetParentComponent(style), EInvalidOperation);
    EXPECT_EQ(style->Repository(), Repository.get());
    const Owned<TcxStyleRepository> other = NewOwned<TcxStyleRepository>(nullptr);
    style->SetRepository(other.get());
    EXPECT_TRUE(Repository->Styles().empty());
    EXPECT_EQ(other->Styles().size(), 1u);

    TTestSheet* sheet = AddSheet();
    sheet->SetName("Sheet1");
    EXPECT_EQ(sheet->Caption(), "Sheet1");
    sheet->SetCaption("Red and white");
    EXPECT_TRUE(sheet->StoresProperty("Caption"));
    sheet->SetCaption("sheet1");
    EXPECT_FALSE(sheet->StoresProperty("Caption"));
}

// In a grid

class GridStylesTest : public GridTest {
protected:
    TcxStyle* AddStyle(TColor color, const char* name = "") {
        auto* style = New<TcxStyle>(Form.get());
        if (*name)
            style->SetName(name);
        if (color != clDefault)
            style->SetColor(color);
        return style;
    }
    TcxViewParams Cell(int row, TcxGridCellSelection selection = TcxGridCellSelection::None) const {
        return Table->Styles()->DataCellAttributes(Table->ViewData().RecordAt(row), Name, selection);
    }
};

TEST_F(GridStylesTest, TakeEachValueFromTheNearestThatHasIt) {
    Fill(4);
    TcxStyle *ofTable = AddStyle(clRed), *even = AddStyle(clGreen), *ofEvent = AddStyle(clBlue);
    ofTable->Font()->SetSize(30);
    ofTable->SetTextColor(clYellow);
    EXPECT_EQ(Cell(0).Color, clWindow);
    EXPECT_EQ(Cell(0).Font, Grid->Font());

    Table->Styles()->SetContent(ofTable);
    EXPECT_EQ(Cell(0).Color, clRed);
    EXPECT_EQ(Cell(0).Font, ofTable->Font());
    Table->Styles()->SetContentEven(even);
    EXPECT_EQ(Cell(0).Color, clGreen);
    EXPECT_EQ(Cell(0).Font, ofTable->Font());
    EXPECT_EQ(Cell(1).Color, clRed);

    Name->Styles()->OnGetContentStyle = [&](TcxCustomGridTableView*, const TcxCustomGridRecord& record,
                                            TcxCustomGridTableItem*, TcxStyle*& style) {
        if (record.RowIndex() == 2)
            style = ofEvent;
    };
    EXPECT_EQ(Cell(2).Color, clBlue);
    EXPECT_EQ(Cell(2).TextColor, clYellow);

    // A selected cell keeps its font
    EXPECT_EQ(Cell(2, TcxGridCellSelection::Active).Color, clHighlight);
    EXPECT_EQ(Cell(2, TcxGridCellSelection::Inactive).Color, clBtnFace);
    EXPECT_EQ(Cell(2, TcxGridCellSelection::Active).Font, ofTable->Font());

    // A header without a style of its own has the table's
    Table->Styles()->SetHeader(ofEvent);
    EXPECT_EQ(Name->Styles()->HeaderParams().Color, clBlue);
    Name->Styles()->SetHeader(even);
    EXPECT_EQ(Name->Styles()->HeaderParams().Color, clGreen);

    // A preview has the column's colours, but blue letters
    Name->Styles()->OnGetContentStyle = {};
    Name->Styles()->SetContent(ofEvent);
    Table->Preview()->SetColumn(Name);
    EXPECT_EQ(Cell(1).Color, clBlue);
    EXPECT_EQ(Cell(1).TextColor, clBlue);
    Table->Styles()->SetPreview(even);
    EXPECT_EQ(Cell(1).Color, clGreen);
}

// Also that of a column which is only seen in the group-by box.
TEST_F(GridStylesTest, ChangeTheRoomThatHeadersNeed) {
    UseTestFont(false);
    Fill(4);
    Show();
    const int usual = Table->Layout()->Header.Height();
    TcxStyle* style = AddStyle(clDefault);
    style->Font()->SetSize(30);
    Name->Styles()->SetHeader(style);
    desktop.Process();
    const int large = Table->Layout()->Header.Height();
    EXPECT_GT(large, usual);
    Name->SetGroupIndex(0);
    Name->SetVisible(false);
    desktop.Process();
    EXPECT_EQ(Table->Layout()->Header.Height(), usual);
    EXPECT_EQ(Table->Layout()->GroupHeaders[0].Bounds.Height(), large);
}

TEST_F(GridStylesTest, ChangeTheRoomThatSumsOfGroupsNeed) {
    UseTestFont(false);
    Fill(4);
    auto* sum = static_cast<TcxDataSummaryItem*>(Data().Summary()->DefaultGroupSummaryItems()->Add());
    sum->AttachToItem(Number);
    sum->SetKind(skCount);
    sum->SetPosition(spFooter);
    Name->SetGroupIndex(0);
    Table->OptionsView()->SetGroupFooters(gfAlwaysVisible);
    Show();
    const auto height = [&] {
        desktop.Process();
        return Table->Layout()->Rows.front().Footers.front().Bounds.Height();
    };
    const int usual = height();
    TcxStyle* style = AddStyle(clDefault);
    style->Font()->SetSize(30);
    Table->Styles()->OnGetFooterStyle = [&](TcxCustomGridTableView*, const TcxCustomGridRecord& record,
                                            TcxCustomGridTableItem*,
                                            TcxStyle*& answer) { answer = record ? style : nullptr; };
    Table->PostSizeChange();
    EXPECT_GT(height(), usual + 20);
}

TEST_F(GridStylesTest, ChangeTheRoomOfTheFooterWhereItHasSums) {
    UseTestFont(false);
    auto* sum = static_cast<TcxDataSummaryItem*>(Data().Summary()->FooterSummaryItems()->Add());
    sum->AttachToItem(Number);
    sum->SetPosition(spFooter);
    Table->OptionsView()->SetFooter(true);
    Show();
    const auto height = [&] {
        desktop.Process();
        return Table->Layout()->Footer.Bounds.Height();
    };
    const int usual = height();
    TcxStyle* style = AddStyle(clDefault);
    style->Font()->SetSize(30);
    Name->Styles()->SetFooter(style);
    EXPECT_EQ(height(), usual);
    Number->Styles()->SetFooter(style); // though the sum has no text yet
    EXPECT_GT(height(), usual + 20);
}

TEST_F(GridStylesTest, ChangeTheRoomThatRowsNeed) {
    UseTestFont(false);
    Fill(4);
    Show();
    const auto rowHeight = [&] {
        desktop.Process();
        return Table->Layout()->Rows.front().Bounds.Height();
    };
    const int usual = rowHeight();
    Grid->Font()->SetSize(20);
    const int large = rowHeight();
    EXPECT_GT(large, usual);
    TcxStyle* style = AddStyle(clDefault);
    style->Font()->SetSize(30);
    Number->Styles()->SetContent(style);
    EXPECT_GT(rowHeight(), large);
    Free(style);
    EXPECT_EQ(rowHeight(), large);
}

// Which goes when nobody works with it any more.
TEST_F(GridStylesTest, SurviveHandlersThatFreeWhatIsDrawn) {
    Fill(1);
    const QPointer<TcxGridTableView> table = Table;
    Table->Styles()->OnGetContentStyle = [&](TcxCustomGridTableView* view, const TcxCustomGridRecord&,
                                             TcxCustomGridTableItem*, TcxStyle*&) { Free(view); };
    Cell(0, TcxGridCellSelection::Active);
    Form->Show();
    desktop.Process();
    EXPECT_FALSE(table);
}

// The table is asked after the column has said what it has.
TEST_F(GridStylesTest, TakeNothingFromAStyleThatALaterHandlerFrees) {
    Fill(1);
    QPointer<TcxStyle> style;
    Table->Styles()->OnGetContentStyle = [&](TcxCustomGridTableView*, const TcxCustomGridRecord&,
                                             TcxCustomGridTableItem*, TcxStyle*&) { Free(style); };
    const std::pair<const char*, std::function<void()>> uses[] = {
        {"column", [&] { Name->Styles()->SetContent(style); }},
        {"its handler",
         [&] {
             Name->Styles()->OnGetContentStyle = [&](TcxCustomGridTableView*, const TcxCustomGridRecord&,
                                                     TcxCustomGridTableItem*,
                                                     TcxStyle*& given) { given = style; };
         }},
    };
    for (const auto& [name, use] : uses) {
        style = AddStyle(clDefault);
        style->Font()->SetSize(30);
        use();
        EXPECT_EQ(Cell(0).Font, Grid->Font()) << name;
        EXPECT_FALSE(style) << name;
    }
}

// The passes that follow from it leave room for input.
TEST_F(GridStylesTest, MayBeAskedOfHandlersThatChangeSomethingEachTime) {
    auto* edit = Add<TEdit>({0, 280, 200, 300});
    Fill(4);
    int calls = 0;
    Table->Styles()->OnGetContentStyle = [&](TcxCustomGridTableView*, const TcxCustomGridRecord&,
                                             TcxCustomGridTableItem*,
                                             TcxStyle*&) { Name->SetWidth(100 + ++calls % 2); };
    Show();
    edit->SetFocus();
    desktop.Type("still here");
    EXPECT_EQ(edit->Text(), "still here");
    EXPECT_GT(calls, 0);
}

TEST_F(GridStylesTest, AreStoredWithTheForm) {
    InitGridViews();
    Grid->SetName("Grid");
    Table->Level()->SetName("Level");
    Table->SetName("Table");
    Name->SetName("NameColumn");
    Number->SetName("NumberColumn");
    auto* repository = New<TcxStyleRepository>(Form.get());
    repository->SetName("Repository");
    TcxStyle *red = AddStyle(clRed, "Red"), *blue = AddStyle(clBlue, "Blue");
    red->SetRepository(repository);
    blue->SetRepository(repository);
    auto* sheet = New<TcxGridTableViewStyleSheet>(Form.get());
    sheet->SetName("Sheet");
    sheet->SetRepository(repository);
    sheet->Styles()->SetHeader(blue);
    sheet->Styles()->SetContent(blue);
    Table->Styles()->SetStyleSheet(sheet);
    Table->Styles()->SetContent(red);

    const QString text = WriteFormText(Form.get());
    EXPECT_TRUE(text.contains("Styles.Content = Red"));
    EXPECT_EQ(text.count("Styles.Header"), 1); // what the sheet says isn't the view's own

    const Owned<TForm> copy(New<TForm>(nullptr));
    ReadFormText(text, copy.get());
    const auto* view = qobject_cast<TcxGridTableView*>(copy->FindComponent("Table"));
    EXPECT_EQ(view->Styles()->Content()->Color(), clRed);
    EXPECT_EQ(view->Styles()->Header()->Color(), clBlue);
    EXPECT_EQ(view->Styles()->Content()->Repository(), copy->FindComponent("Repository"));
}

#include "StylesTest.moc"
