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
