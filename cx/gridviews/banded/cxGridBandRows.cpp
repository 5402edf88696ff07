#include "cxGridBandRows.h"

#include "cxGridBandedColumn.h"

// A row

std::vector<TcxGridBandedColumn*> TcxGridBandRow::VisibleColumns() const {
    std::vector<TcxGridBandedColumn*> visible;
    std::ranges::copy_if(Columns, std::back_inserter(visible), &TcxGridBandedColumn::Visible);
    return visible;
}

bool TcxGridBandRow::IsVisible() const {
    return std::ranges::any_of(Columns, &TcxGridBandedColumn::Visible);
}

int TcxGridBandRow::LineCount() const {
    int count = 1;
    for (const TcxGridBandedColumn* column : VisibleColumns())
        count = std::max(count, column->Position()->LineCount());
    return count;
}

// All rows

std::vector<const TcxGridBandRow*> TcxGridBandRows::Visible() const {
    std::vector<const TcxGridBandRow*> visible;
    for (const TcxGridBandRow& row : Rows_)
        if (row.IsVisible())
            visible.push_back(&row);
    return visible;
}

int TcxGridBandRows::LineCount() const {
    int count = 0;
    for (const TcxGridBandRow* row : Visible())
        count += row->LineCount();
    return count;
}

int TcxGridBandRows::IndexOfVisible(int row) const {
    const auto visible = Visible();
    return row < int(visible.size()) ? int(visible[row] - Rows_.data()) : int(Rows_.size());
}

TcxGridBandRows::TPlace TcxGridBandRows::PlaceOf(const TcxGridBandedColumn* column) const {
    for (size_t row = 0; row < Rows_.size(); ++row) {
        const auto& columns = Rows_[row].Columns;
        if (const auto found = std::ranges::find(columns, column); found != columns.end())
            return {int(row), int(found - columns.begin())};
    }
    return {};
}

void TcxGridBandRows::InsertRow(int index) {
    Rows_.emplace(Rows_.begin() + std::clamp(index, 0, int(Rows_.size())));
}

// The column leaves its old place only after it is in the new one, so that `place` doesn't shift.
void TcxGridBandRows::PutColumn(TcxGridBandedColumn* column, TPlace place) {
    TPlace old = PlaceOf(column);
    place.Row = std::clamp(place.Row, 0, int(Rows_.size()));
    if (place.Row == int(Rows_.size()))
        Rows_.emplace_back();
    auto& columns = Rows_[place.Row].Columns;
    place.Col = std::clamp(place.Col, 0, int(columns.size()));
    columns.insert(columns.begin() + place.Col, column);
    if (old.Row == place.Row && old.Col >= place.Col)
        ++old.Col;
    RemoveAt(old);
}

void TcxGridBandRows::RemoveColumn(const TcxGridBandedColumn* column) {
    RemoveAt(PlaceOf(column));
}

void TcxGridBandRows::RemoveAt(TPlace place) {
    if (place.Row < 0)
        return;
    auto& columns = Rows_[place.Row].Columns;
    columns.erase(columns.begin() + place.Col);
    if (columns.empty())
        Rows_.erase(Rows_.begin() + place.Row);
}

void TcxGridBandRows::Rearrange(std::vector<TWantedPlace> columns) {
    std::ranges::stable_sort(columns, {}, &TWantedPlace::Place);
    Rows_.clear();
    int row = -1;
    for (const TWantedPlace& wanted : columns) {
        if (std::exchange(row, wanted.Place.Row) != wanted.Place.Row)
            Rows_.emplace_back();
        Rows_.back().Columns.push_back(wanted.Column);
    }
}
