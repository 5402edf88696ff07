#include "cxGridTableLayout.h"

namespace {

// Lays a table from its edges to its middle: what stands at the top and the bottom, then the columns, then
// the rows that still have room.
class TTableBuilder {
public:
    explicit TTableBuilder(const TcxGridTableSettings& settings) : From_(settings) {}

    std::shared_ptr<const TcxGridLayout> Build() {
        Layout_->DataWidth = DataWidth();
        ReserveScrollBars();
        PlaceParts();
        PlaceColumns();
        PlaceRows();
        return Layout_;
    }

private:
    int Indents() const { return From_.GroupLevels * From_.LevelIndent; }

    int DataWidth() const {
        int width = From_.Columns.empty() ? 0 : Indents();
        for (const auto& column : From_.Columns)
            width += column.Width;
        return width;
    }

    int RowsThatFit(const TRect& bounds) const {
        return std::max((bounds.Height() - From_.HeaderHeight) / From_.RowHeight, 1);
    }

    // A bar that shows takes room, which may call for the other one.
    void ReserveScrollBars() {
        TRect& bounds = Layout_->Bounds = From_.Room;
        for (int round = 0; round < 2; ++round) {
            const bool across = Layout_->DataWidth > bounds.Width();
            const bool down = From_.RowCount > RowsThatFit(bounds);
            bounds.Bottom = From_.Room.Bottom - (across ? From_.ScrollBars.Height : 0);
            bounds.Right = From_.Room.Right - (down ? From_.ScrollBars.Width : 0);
        }
    }

    void PlaceParts() {
        Layout_->Header = Layout_->RowsArea = Layout_->Bounds;
        Layout_->RowsArea.Top = Layout_->Header.Bottom = Layout_->Bounds.Top + From_.HeaderHeight;
    }

    void PlaceColumns() {
        Layout_->LeftPos = std::clamp(From_.LeftPos, 0, Layout_->MaxLeftPos());
        int left = Layout_->RowsArea.Left - Layout_->LeftPos;
        int indents = Indents(); // stand before the first column's cells, but below its header
        for (const auto& column : From_.Columns) {
            TcxGridItemPlace& place = Layout_->Items.emplace_back();
            place.Item = column.Item;
            place.CellLeft = left + std::exchange(indents, 0);
            place.CellRight = place.CellLeft + column.Width;
            place.Header.Item = column.Item;
            place.Header.Bounds = {left, Layout_->Header.Top, place.CellRight, Layout_->Header.Bottom};
            place.Header.Text = place.Header.Bounds.Inflated(-3, -3);
            left = place.CellRight;
        }
    }

    void PlaceRows() {
        Layout_->RowCount = From_.RowCount;
        Layout_->VisibleRowCount = std::min(RowsThatFit(Layout_->Bounds), std::max(From_.RowCount, 1));
        Layout_->MaxTopRow = std::max(From_.RowCount - Layout_->VisibleRowCount, 0);
        Layout_->TopRow = std::clamp(From_.TopRow, 0, Layout_->MaxTopRow);
        int top = Layout_->RowsArea.Top;
        for (int row = Layout_->TopRow; row < From_.RowCount && top < Layout_->RowsArea.Bottom; ++row) {
            TcxGridRowPlace place = From_.Row(row);
            place.Bounds = TRect::Bounds(Layout_->RowsArea.Left - Layout_->LeftPos, top, Layout_->DataWidth,
                                         From_.RowHeight);
            place.Content = place.Bounds;
            place.Content.Left += place.Level * From_.LevelIndent;
            place.Cells = place.Content;
            top = place.Bounds.Bottom;
            Layout_->Rows.push_back(std::move(place));
        }
    }

    const TcxGridTableSettings& From_;
    std::shared_ptr<TcxGridLayout> Layout_ = std::make_shared<TcxGridLayout>();
};

} // namespace

std::shared_ptr<const TcxGridLayout> BuildTableLayout(const TcxGridTableSettings& settings) {
    return TTableBuilder(settings).Build();
}
