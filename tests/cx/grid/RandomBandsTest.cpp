#include "BandedFixture.h"

#include <random>

// Any changes of places, bands, columns and styles in any order, beside lists of lists that do the same step
// by step.

namespace {

using TRow = std::vector<TcxGridBandedColumn*>;

struct TPlainBand {
    TcxGridBand* Band;
    std::vector<TRow> Rows;

    bool Take(TcxGridBandedColumn* column) { // true: its row went, too
        for (size_t i = 0; i < Rows.size(); ++i)
            if (std::erase(Rows[i], column) > 0 && Rows[i].empty()) {
                Rows.erase(Rows.begin() + i);
                return true;
            }
        return false;
    }
    void MoveToRow(TcxGridBandedColumn* column, int row) {
        const int old = column->Position()->RowIndex();
        if (row == old)
            return;
        if (Take(column) && old < row)
            --row;
        row = std::min(row, int(Rows.size()));
        if (row == int(Rows.size()))
            Rows.emplace_back();
        Rows[row].push_back(column);
    }
    void MoveToCol(TcxGridBandedColumn* column, int col) {
        TRow& row = Rows[column->Position()->RowIndex()];
        const int old = column->Position()->ColIndex();
        row.erase(row.begin() + old);
        if (old < col)
            --col;
        row.insert(row.begin() + std::min(col, int(row.size())), column);
    }
};

} // namespace

TEST_F(BandedTest, FollowsAnyChangesOfPlaces) {
    std::mt19937 random(20);
    const auto below = [&](int count) { return int(random() % unsigned(count)); };
    std::vector<TPlainBand> bands;
    std::vector<TcxGridBandedColumn*> columns;
    std::vector<QPointer<TcxStyle>> styles;
    const auto bandOf = [&](const TcxGridBandedColumn* column) -> TPlainBand* {
        const auto found = std::ranges::find(bands, column->Position()->Band(), &TPlainBand::Band);
        return found == bands.end() ? nullptr : &*found;
    };
    Show();
    for (int step = 0; step < 3000; ++step) {
        TcxGridBandedColumn* column = columns.empty() ? nullptr : columns[below(int(columns.size()))];
        TPlainBand* band = column ? bandOf(column) : nullptr;
        const int act = below(100);
        if (!column || (act < 5 && columns.size() < 12)) {
            columns.push_back(Bands->CreateColumn());
            columns.back()->SetCaption(QString::number(step));
            if (TPlainBand* joined = bandOf(columns.back())) {
                if (joined->Rows.empty())
                    joined->Rows.emplace_back();
                joined->Rows[0].push_back(columns.back());
            }
        } else if (act < 8) {
            if (band)
                band->Take(column);
            std::erase(columns, column);
            Free(column);
        } else if (act < 13 && bands.size() < 5) {
            bands.push_back({AddBand({}, TcxGridBandFixedKind(below(3))), {}});
        } else if (act < 15 && !bands.empty()) {
            const auto gone = bands.begin() + below(int(bands.size()));
            Free(gone->Band);
            bands.erase(gone);
        } else if (act < 20 && !bands.empty()) {
            bands[below(int(bands.size()))].Band->SetVisible(below(2) == 0);
        } else if (act < 23) {
            column->SetVisible(below(3) != 0);
        } else if (act < 26 && band) {
            auto* style = New<TcxStyle>(Form.get());
            band->Band->Styles()->SetContent(style);
            column->Styles()->SetContent(below(2) ? style : nullptr);
            styles.emplace_back(style);
        } else if (act < 28 && !styles.empty()) {
            Free(styles[below(int(styles.size()))]);
        } else if (act < 40) {
            const int target = below(int(bands.size()) + 2) - 1;
            const bool isOther = target != column->Position()->BandIndex();
            if (band && isOther)
                band->Take(column);
            column->Position()->SetBandIndex(target);
            if (target >= 0 && target < int(bands.size()) && isOther) {
                auto& rows = bands[target].Rows;
                if (rows.empty())
                    rows.emplace_back();
                rows[0].push_back(column);
            }
        } else if (band && act < 70) {
            const int row = below(6);
            band->MoveToRow(column, row);
            column->Position()->SetRowIndex(row);
        } else if (band) {
            const int col = below(8);
            band->MoveToCol(column, col);
            column->Position()->SetColIndex(col);
        }
        if (step % 50 == 0)
            desktop.Process();

        size_t visible = 0;
        for (const TPlainBand& plain : bands) {
            std::vector<TRow> rows;
            for (const TcxGridBandRow& row : plain.Band->Rows().All())
                rows.push_back(row.Columns);
            ASSERT_EQ(rows, plain.Rows) << "step " << step;
            if (plain.Band->Visible())
                for (const TRow& row : rows)
                    visible += std::ranges::count_if(row, &TcxGridColumn::Visible);
        }
        ASSERT_EQ(Bands->VisibleItems().size(), visible);
        const TcxCustomGridTableItem* focused = Bands->Controller().FocusedItem();
        ASSERT_TRUE(!focused || focused->IsVisibleForLayout()) << "step " << step;
    }
}

// Someone drags and clicks without a plan, while the program changes bands and settings.
TEST_F(BandedTest, LooksRightWhateverIsDone) {
    std::mt19937 random(26);
    const auto below = [&](int count) { return int(random() % unsigned(count)); };
    for (const auto& [caption, kind] :
         {std::pair("L", fkLeft), {"M", fkNone}, {"N", fkNone}, {"R", fkRight}}) {
        TcxGridBand* band = AddBand(caption, kind);
        for (int i = 0; i < 3; ++i)
            AddTo(band, caption + QString::number(i), i / 2)->SetWidth(30 + below(60));
    }
    Data().ChangeStoredRecordCount(20);
    for (int i = 0; i < 20; ++i)
        Data().ChangeValueAt(i, 1 + below(11), "text");
    Bands->OptionsCustomize()->SetColumnFiltering(false); // its lists wait for an answer
    Bands->OptionsCustomize()->ItemGrouping = false;
    Bands->OptionsCustomize()->BandHiding = true;
    Bands->OptionsView()->SetGroupByBox(false);
    Show();
    const auto anyPoint = [&] { return TPoint{below(400), below(below(3) ? 130 : 300)}; };
    const auto change = [&](int kind) {
        TcxGridBand* band = Bands->Bands()->BandAt(below(Bands->Bands()->Count()));
        TcxGridBandedColumn* column = Bands->ColumnAt(below(int(Bands->Items().size())));
        TcxGridBandedTableOptionsView& options = *Bands->OptionsView();
        const std::function<void()> changes[] = {
            [&] { band->SetVisible(below(8) != 0); },
            [&] { band->SetFixedKind(TcxGridBandFixedKind(below(3))); },
            [&] { band->SetWidth(below(2) * below(200)); },
            [&] { band->SetIndex(below(4)); },
            [&] { band->ApplyBestFit(); },
            [&] { column->SetVisible(below(8) != 0); },
            [&] { column->Position()->SetBandIndex(below(4)); },
            [&] { column->Position()->SetRowIndex(below(4)); },
            [&] { column->Position()->SetLineCount(below(4)); },
            [&] { column->SetGroupIndex(below(15) == 0 ? 0 : -1); },
            [&] { options.SetColumnAutoWidth(below(2)); },
            [&] { options.SetBandHeaders(below(9)); },
            [&] { options.SetBandHeaderLineCount(below(3)); },
            [&] { options.SetFixedBandSeparatorWidth(below(6)); },
            [&] { options.SetHeader(below(15)); },
            [&] { options.SetIndicator(below(2)); },
            [&] { options.SetNewItemRow(below(2)); },
        };
        changes[kind % std::size(changes)]();
    };
    for (int step = 0; step < 1500 && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        const int act = below(100);
        if (act < 30)
            desktop.Drag(Site(), anyPoint(), anyPoint());
        else if (act < 35)
            desktop.DoubleClick(Site(), anyPoint());
        else if (act < 45)
            desktop.Click(Site(), anyPoint());
        else if (act < 50)
            Bands->Controller().SetLeftPos(below(300));
        else
            change(below(1000));
        desktop.Process();
        ASSERT_EQ(GetCapture(), NoWindow);
        ExpectRightPicture();
        const auto layout = Bands->Layout();
        ASSERT_EQ(layout->Items.size(), Bands->VisibleItems().size());
        for (const TcxGridItemPlace& item : layout->Items) {
            const auto* column = static_cast<const TcxGridBandedColumn*>(item.Item.data());
            ASSERT_EQ(layout->Bands[item.Band].Band, column->Position()->Band());
            ASSERT_EQ(item.BandRow, column->Position()->VisiblePlace().Row);
        }
    }
}
