#include "BandedFixture.h"
#include "FormText.h"
#include "cxGridViews.h"
#include "cxGrids.h"

// Where columns stand in bands, and what moves them.

TEST_F(BandedTest, MovesColumnsWithinABand) {
    TcxGridBand* band = AddBand("Band");
    std::map<QString, TcxGridBandedColumn*> columns;
    for (const char* caption : {"A", "B", "C"})
        columns[caption] = AddTo(band, caption);
    const struct {
        const char* Column;
        void (TcxGridBandedColumnPosition::*Set)(int);
        int Index;
        QString Result;
    } steps[] = {
        {"A", &TcxGridBandedColumnPosition::SetColIndex, 2, "B A C"},
        {"A", &TcxGridBandedColumnPosition::SetColIndex, 3, "B C A"},
        {"A", &TcxGridBandedColumnPosition::SetRowIndex, 1, "B C / A"},
        {"C", &TcxGridBandedColumnPosition::SetRowIndex, 5, "B / A / C"},
        {"B", &TcxGridBandedColumnPosition::SetRowIndex, 2, "A / C B"},
        {"B", &TcxGridBandedColumnPosition::SetColIndex, 0, "A / B C"},
        {"B", &TcxGridBandedColumnPosition::SetColIndex, 1, "A / B C"},
        {"A", &TcxGridBandedColumnPosition::SetRowIndex, 7, "B C / A"},
        {"A", &TcxGridBandedColumnPosition::SetRowIndex, -1, "B C / A"},
        {"C", &TcxGridBandedColumnPosition::SetBandIndex, 7, "B / A"},
    };
    for (const auto& [caption, set, index, result] : steps) {
        (columns[caption]->Position()->*set)(index);
        EXPECT_EQ(Arrangement(band), result) << caption << index;
    }
    const TcxGridBandedColumn* lost = columns["C"];
    EXPECT_EQ(lost->Position()->BandIndex(), -1);
    EXPECT_EQ(lost->Position()->RowIndex(), -1);
    EXPECT_EQ(lost->Position()->ColIndex(), -1);
    EXPECT_FALSE(lost->IsVisibleForLayout());
}

// Names come in any order in a form, and each column names places that others only make.
TEST_F(BandedTest, ReadsWritesAndCopiesTheArrangementOfColumns) {
    InitGrids();
    InitGridViews();
    const QString text = R"(object Form: TForm
  object Grid: TcxGrid
    object View: TcxGridBandedTableView
      Bands = <
        item
          Caption = 'Player'
          Options.Moving = False
        end
        item
          Caption = 'Table'
          FixedKind = fkLeft
          Width = 200
        end>
      OptionsView.BandHeaderLineCount = 2
      object C: TcxGridBandedColumn
        Position.BandIndex = 0
        Position.ColIndex = 1
        Position.LineCount = 2
        Position.RowIndex = 1
      end
      object D: TcxGridBandedColumn
        Position.BandIndex = 0
        Position.ColIndex = 1
        Position.RowIndex = 0
      end
      object B: TcxGridBandedColumn
        Position.BandIndex = 0
        Position.ColIndex = 0
        Position.RowIndex = 1
      end
      object Nowhere: TcxGridBandedColumn
      end
      object A: TcxGridBandedColumn
        Position.BandIndex = 0
        Position.ColIndex = 0
        Position.RowIndex = 0
      end
      object E: TcxGridBandedColumn
        Position.BandIndex = 1
        Position.ColIndex = 0
        Position.RowIndex = 0
      end
    end
    object Level: TcxGridLevel
      GridView = View
    end
  end
end
)";
    const Owned<TForm> form(New<TForm>(nullptr));
    ReadFormText(text, form.get());
    auto* view = qobject_cast<TcxGridBandedTableView*>(form->FindComponent("View"));
    const auto arrangement = [](const TcxGridBandedTableView& table) {
        for (TcxCustomGridTableItem* item : table.Items())
            if (!item->Name().isEmpty())
                item->SetCaption(item->Name());
        QStringList bands;
        for (const TcxGridBand* band : table.Bands()->All())
            bands << Arrangement(band);
        return bands.join(" | ");
    };
    const QStringList written = WriteFormText(form.get()).split('\n');
    for (const QString& line : text.split('\n'))
        EXPECT_TRUE(written.contains(line)) << line.toStdString();
    EXPECT_EQ(arrangement(*view), "A D / B C | E");
    QString visible;
    for (const TcxCustomGridTableItem* item : view->VisibleItems())
        visible += item->Caption();
    EXPECT_EQ(visible, "EADBC");

    auto* copy = New<TcxGridBandedTableView>(form.get());
    copy->Assign(view);
    EXPECT_EQ(arrangement(*copy), "A D / B C | E");
    EXPECT_EQ(copy->Bands()->BandAt(1)->Width(), 200);
    EXPECT_EQ(copy->Items()[3]->VisibleIndex(), -1);
}

TEST_F(BandedTest, KeepsTheArrangementInAStoredLayout) {
    for (const char* caption : {"One", "Two", "Three"})
        AddBand(caption);
    TcxGridBand* one = Bands->Bands()->BandAt(0);
    TcxGridBand* two = Bands->Bands()->BandAt(1);
    for (const char* caption : {"A", "B", "C"})
        AddTo(one, caption);
    AddTo(one, "D", 1)->Position()->SetLineCount(3);
    AddTo(two, "E");

    struct TStored {
        IcxStoredObject* Object;
        std::vector<std::pair<QString, TVariant>> Values;
    };
    std::vector<TStored> layout;
    const auto store = [&](IcxStoredObject* object) {
        TStored& stored = layout.emplace_back(object);
        for (const QString& name : object->ListStoredProperties())
            stored.Values.emplace_back(name, object->ReadStoredProperty(name));
    };
    const auto children = Bands->ListStoredChildren();
    ASSERT_EQ(children.front().Name, "Bands");
    for (TcxGridBand* band : Bands->Bands()->ListStoredChildren())
        store(band);
    for (size_t i = 1; i < children.size(); ++i)
        store(dynamic_cast<IcxStoredObject*>(children[i].Object));
    EXPECT_EQ(layout[1].Object->StoredObjectName(), "Band1");

    Bands->ColumnAt(0)->Position()->SetRowIndex(9);
    Bands->ColumnAt(1)->Position()->SetBandIndex(1);
    Bands->ColumnAt(3)->Position()->SetLineCount(1);
    two->SetIndex(0);
    two->SetVisible(false);
    two->SetWidth(50);
    one->SetCaption("Other");
    for (const auto& [object, values] : layout)
        for (const auto& [name, value] : values)
            object->WriteStoredProperty(name, value);
    Bands->ReapplyStoredPositions();
    EXPECT_EQ(Arrangement(one), "A B C / D");
    EXPECT_EQ(Arrangement(two), "E");
    EXPECT_EQ(one->Caption(), "One");
    EXPECT_EQ(two->Index(), 1);
    EXPECT_TRUE(two->Visible());
    EXPECT_EQ(two->Width(), 0);
    EXPECT_EQ(Bands->ColumnAt(3)->Position()->LineCount(), 3);

    EXPECT_EQ(Bands->Bands()->CreateStoredChild("TcxGridColumn"), nullptr);
    TcxGridBand* more = Bands->Bands()->CreateStoredChild("TcxGridBand");
    more->WriteStoredProperty("Index", 99);
    EXPECT_EQ(more->Index(), 3);
}

TEST_F(BandedTest, ShowsFixedBandsAtTheSides) {
    for (const auto& [caption, kind] : {std::pair("1", fkNone), {"2", fkRight}, {"3", fkLeft}, {"4", fkNone}})
        AddTo(AddBand(caption, kind), caption);
    const auto shown = [&] {
        QString captions;
        for (const TcxGridBand* band : Bands->Bands()->Visible())
            captions += band->Caption();
        captions += ' ';
        for (const TcxCustomGridTableItem* column : Bands->VisibleItems())
            captions += column->Caption();
        return captions;
    };
    EXPECT_EQ(shown(), "3142 3214");
    Bands->Bands()->BandAt(3)->SetIndex(0);
    EXPECT_EQ(shown(), "3412 3241");
    Bands->Bands()->BandAt(0)->SetVisible(false);
    EXPECT_EQ(shown(), "312 321");
}

// A handler that hears of it may not be told of a column that isn't seen.
TEST_F(BandedTest, SendsTheFocusOnFromAHiddenBand) {
    TcxGridBand* first = AddBand();
    TcxGridBand* second = AddBand();
    TcxGridBandedColumn* a = AddTo(first, "A");
    TcxGridBandedColumn* b = AddTo(second, "B");
    Show();
    a->ChangeFocusedState(true);
    first->SetVisible(false);
    EXPECT_EQ(Bands->Controller().FocusedItem(), b);
    first->SetVisible(true);
    Free(second);
    EXPECT_EQ(Bands->Controller().FocusedItem(), a);
    EXPECT_EQ(b->Position()->BandIndex(), -1);
    EXPECT_EQ(Bands->VisibleItems(), std::vector<TcxCustomGridTableItem*>{a});
    EXPECT_EQ(Bands->CreateColumn()->Position()->Band(), first);
}

TEST_F(BandedTest, StylesComeFromTheBandBeforeTheView) {
    TcxGridBand* band = AddBand();
    TcxGridBandedColumn* column = AddTo(band, "A");
    const auto style = [&](TColor color) {
        auto* made = New<TcxStyle>(Form.get());
        made->SetColor(color);
        return made;
    };
    const auto content = [&] { return column->Styles()->ItemContentAttributes({}).Color; };
    Bands->Styles()->SetContent(style(clRed));
    EXPECT_EQ(content(), clRed);
    band->Styles()->SetContent(style(clBlue));
    EXPECT_EQ(content(), clBlue);
    column->Styles()->SetContent(style(clGreen));
    EXPECT_EQ(content(), clGreen);

    Bands->Styles()->SetBandHeader(style(clRed));
    EXPECT_EQ(band->Styles()->HeaderParams().Color, clRed);
    band->Styles()->OnGetHeaderStyle = [&](TcxGridBandedTableView*, TcxGridBand* asked, TcxStyle*& given) {
        EXPECT_EQ(asked, band);
        given = column->Styles()->Content();
    };
    EXPECT_EQ(band->Styles()->HeaderParams().Color, clGreen);
}
