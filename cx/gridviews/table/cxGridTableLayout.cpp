#include "cxGridTableLayout.h"

#include "cxGridTableLayoutColumns.h"
#include "cxGridTableLayoutRows.h"

namespace {

constexpr TPoint GroupHeadersOffset{6, 8}; // in the group-by box
constexpr int GroupHeaderGap = 4;
constexpr int FilterButtonGap = 4;

// Lays a table from its edges to its middle: what stands at the top and the bottom, then the columns, then
// the rows that still have room.
class TTableBuilder {
public:
    TTableBuilder(const TcxGridTableSettings& settings, TcxGridTableColumnBuilder& columns)
        : From_(settings), Columns_(columns) {
        Layout_->RowHeight = From_.RowHeight;
        Layout_->LineCount = From_.LineCount;
        Layout_->GridLines = From_.GridLines;
        Layout_->LevelIndent = From_.LevelIndent;
        Layout_->HasHorizontalBar = From_.NavigatorWidth > 0 && From_.ScrollBars.Height > 0;
        do
            PlaceParts();
        while (AddScrollBars());
    }

    std::shared_ptr<const TcxGridLayout> Build() {
        PlaceGroupHeaders();
        PlaceFooter();
        PlaceFilterBox();
        PlaceNavigator();
        PlaceRows();
        return Layout_;
    }

    int RowsFittingUpTo(int rowIndex) const { return Rows_.CountUpwards(rowIndex); }

private:
    // Parts

    void PlaceParts() {
        TRect room = From_.Room;
        room.Bottom -= Layout_->HasHorizontalBar ? From_.ScrollBars.Height : 0;
        room.Right -= Layout_->HasVerticalBar ? From_.ScrollBars.Width : 0;
        Layout_->Bounds = room;
        Layout_->GroupByBox = TakeTop(room, GroupByBoxHeight());
        Layout_->FilterBox = TakeBottom(room, FilterBoxHeight());
        Layout_->Indicator = room;
        room.Left = Layout_->Indicator.Right = std::min(room.Left + From_.IndicatorWidth, room.Right);
        Layout_->Scrollable = room;
        Layout_->DataWidth = Columns_.Fit(room.Width());
        Layout_->Header = TakeTop(room, Columns_.HeaderHeight());
        Layout_->RowsArea = room;
        ScrollSideways();
        PlaceColumns();
        Layout_->Footer.Bounds =
            TakeBottom(room, From_.HasFooter ? Rows_.FooterHeight() + SeparatorWidth() : 0);
        TakeTop(room, From_.NewItemRowHeight > 0 ? Rows_.NewItemRowHeight() : 0);
        Layout_->RowsArea = room;
    }

    // Header, rows and footer have the same left and right ends. An end with fixed bands stays in the view.
    void ScrollSideways() {
        const TRect& room = Layout_->RowsArea;
        Layout_->LeftPos = std::clamp(From_.LeftPos, 0, Layout_->MaxLeftPos());
        TRect& header = Layout_->Header;
        header.Left = room.Left - (Columns_.HasFixedLeft() ? 0 : Layout_->LeftPos);
        header.Right = room.Left + Layout_->DataWidth - Layout_->LeftPos;
        if (Columns_.HasFixedRight())
            header.Right = room.Left + std::min(Layout_->DataWidth, room.Width());
    }

    void PlaceColumns() {
        Layout_->Bands.clear();
        Layout_->Items.clear();
        Columns_.Place(*Layout_);
    }

    // A part may be higher than the room that is left; then it is cut.
    static TRect TakeTop(TRect& room, int height) {
        TRect part = room;
        room.Top = part.Bottom = std::min(room.Top + height, room.Bottom);
        return part;
    }
    static TRect TakeBottom(TRect& room, int height) {
        TRect part = room;
        room.Bottom = part.Top = std::max(room.Bottom - height, room.Top);
        return part;
    }

    // A bar that shows takes room, which may call for the other one.
    bool AddScrollBars() {
        const bool across = From_.ScrollBars.Height > 0 && Layout_->MaxLeftPos() > 0;
        const bool down = From_.ScrollBars.Width > 0 && (From_.ScrollsBeyondRows || !AllRowsFit());
        const bool isNew = (across && !Layout_->HasHorizontalBar) || (down && !Layout_->HasVerticalBar);
        Layout_->HasHorizontalBar |= across;
        Layout_->HasVerticalBar |= down;
        return isNew;
    }

    // Rows are only measured if there are few enough to fit at all.
    bool AllRowsFit() const {
        return From_.RowCount <= std::max(Layout_->RowsArea.Height() / From_.LowestRow, 1) &&
               Rows_.CountUpwards(From_.RowCount - 1) >= From_.RowCount;
    }

    int SeparatorWidth() const { return From_.Painter->FooterSeparatorWidth(); }

    // Group-by box, footer and filter box

    int GroupHeaderHeight() const { return From_.Painter->HeaderHeightFor(From_.GroupByLineHeight); }

    int GroupByBoxHeight() const {
        if (!From_.HasGroupByBox)
            return 0;
        if (From_.GroupColumns.empty())
            return From_.GroupByLineHeight + 6 + 2 * GroupHeadersOffset.Y;
        const int header = GroupHeaderHeight();
        return header / 2 * int(From_.GroupColumns.size() + 1) + header % 2 + 2 * GroupHeadersOffset.Y;
    }

    void PlaceGroupHeaders() {
        Layout_->GroupByText = Layout_->GroupByBox.Inflated(-2, -2);
        Layout_->GroupByText.Left += GroupHeadersOffset.X;
        if (Layout_->GroupByBox.Empty())
            return;
        const int height = GroupHeaderHeight();
        TPoint corner = Layout_->GroupByBox.TopLeft() + GroupHeadersOffset;
        for (const TcxGridColumnSettings& column : From_.GroupColumns) {
            const TRect bounds =
                TRect::Bounds(corner.X, corner.Y, HeaderBestFit(From_.Painter, column), height);
            Layout_->GroupHeaders.push_back(PlaceHeader(From_.Painter, column, bounds));
            corner = {bounds.Right + GroupHeaderGap, bounds.Top + height / 2};
        }
    }

    void PlaceFooter() {
        TcxGridFooterPlace& footer = Layout_->Footer;
        if (footer.Bounds.Empty())
            return;
        footer.Bounds.Left = Layout_->Header.Left;
        footer.Bounds.Right = Layout_->Header.Right;
        footer.Separator = footer.Bounds;
        footer.Separator.Bottom = footer.Bounds.Top + SeparatorWidth();
        Rows_.PlaceFooterCells(footer);
    }

    TSize CustomizeButtonSize() const {
        if (From_.CustomizeText.Width == 0)
            return {};
        const TcxPainter painter = From_.Painter;
        const int around = 4 + 2 * (painter->ButtonFrameSize(cxbsNormal) + painter->ButtonCaptionIndent());
        return {From_.CustomizeText.Width + around, From_.CustomizeText.Height + around};
    }

    int FilterBoxHeight() const {
        if (!From_.HasFilterBox)
            return 0;
        int buttons = CustomizeButtonSize().Height;
        if (From_.HasFilter)
            buttons = std::max(
                {buttons, From_.Painter->CloseButtonSize().Height, From_.Painter->FilterCheckSize().Height});
        return std::max(From_.FilterLineHeight + 4 + 6, buttons + 2 * FilterButtonGap);
    }

    void PlaceFilterBox() {
        if (Layout_->FilterBox.Empty())
            return;
        TRect room = Layout_->FilterBox;
        const auto place = [&](int left, TSize size) {
            return TRect::Bounds(left, (room.Top + room.Bottom - size.Height) / 2, size.Width, size.Height);
        };
        if (From_.HasFilter) {
            const TcxPainter painter = From_.Painter;
            Layout_->FilterCloseButton = place(room.Left + FilterButtonGap, painter->CloseButtonSize());
            Layout_->FilterActivateButton =
                place(Layout_->FilterCloseButton.Right + FilterButtonGap, painter->FilterCheckSize());
            room.Left = Layout_->FilterActivateButton.Right + FilterButtonGap;
        }
        const TSize customize = CustomizeButtonSize();
        if (customize.Width > 0) {
            Layout_->FilterCustomizeButton = place(room.Right - FilterButtonGap - customize.Width, customize);
            room.Right = Layout_->FilterCustomizeButton.Left - FilterButtonGap;
        }
        Layout_->FilterText = {room.Left + 5, room.Top + 2, room.Right - 5, room.Bottom - 2};
    }

    void PlaceNavigator() {
        if (From_.NavigatorWidth == 0 || !Layout_->HasHorizontalBar)
            return;
        const TRect& bounds = Layout_->Bounds;
        Layout_->Navigator = {bounds.Left, bounds.Bottom,
                              std::min(bounds.Left + From_.NavigatorWidth, bounds.Right),
                              bounds.Bottom + From_.ScrollBars.Height};
    }

    // Rows

    void PlaceRows() {
        const TRect& area = Layout_->RowsArea;
        if (From_.NewItemRowHeight > 0)
            Layout_->Rows.push_back(Rows_.PlaceNewItemRow(area.Top - Rows_.NewItemRowHeight()));
        Layout_->RowCount = From_.RowCount;
        if (From_.RowCount == 0 || area.Empty())
            return;
        Layout_->MaxTopRow = std::max(From_.RowCount - Rows_.CountUpwards(From_.RowCount - 1), 0);
        Layout_->TopRow = std::clamp(From_.TopRow, 0, Layout_->MaxTopRow);
        Layout_->VisibleRowCount = 0;
        int top = area.Top;
        for (int row = Layout_->TopRow; row < From_.RowCount && top < area.Bottom; ++row) {
            const TcxGridRowPlace& place = Layout_->Rows.emplace_back(Rows_.PlaceRow(row, top));
            top = place.Bounds.Bottom;
            if (top <= area.Bottom && !place.AreDetailsCut)
                ++Layout_->VisibleRowCount;
        }
        Layout_->VisibleRowCount = std::max(Layout_->VisibleRowCount, 1);
    }

    const TcxGridTableSettings& From_;
    TcxGridTableColumnBuilder& Columns_;
    std::shared_ptr<TcxGridLayout> Layout_ = std::make_shared<TcxGridLayout>();
    TcxGridTableRowBuilder Rows_{From_, *Layout_};
};

} // namespace

std::shared_ptr<const TcxGridLayout> BuildTableLayout(const TcxGridTableSettings& settings,
                                                      TcxGridTableColumnBuilder& columns) {
    return TTableBuilder(settings, columns).Build();
}

int TableRowsFittingUpTo(const TcxGridTableSettings& settings, TcxGridTableColumnBuilder& columns,
                         int rowIndex) {
    return TTableBuilder(settings, columns).RowsFittingUpTo(rowIndex);
}
