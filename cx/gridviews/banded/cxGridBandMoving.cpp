#include "cxGridBandMoving.h"

#include "Bitmap.h"
#include "Guards.h"
#include "cxGridBandedCustomizationForm.h"
#include "cxGridBandedTablePainting.h"
#include "cxGridBandedTableView.h"
#include "cxGridSite.h"
#include "cxGridTableLayoutHeaders.h"

namespace {

constexpr int DropMargin = 20; // above and below headers

TRect RightEdge(TRect place) {
    place.Left = place.Right;
    return place;
}

TRect HeaderOrBounds(const TcxGridBandPlace& band) {
    return band.Header.Empty() ? band.Bounds : band.Header;
}

TRect RoomOf(const TcxGridLayout& layout, const TcxGridBand& band) {
    return band.FixedKind() == fkNone ? layout.Scrollable : layout.Bounds;
}

} // namespace

// Columns: finding the place

TcxGridBandedColumnHeaderMovingObject::TcxGridBandedColumnHeaderMovingObject(TcxGridBandedTableView& view,
                                                                             const TcxGridHitTest& press)
    : TcxGridColumnHeaderMovingObject(view, press) {}

TcxGridBandedColumn* TcxGridBandedColumnHeaderMovingObject::Column() const {
    return static_cast<TcxGridBandedColumn*>(TcxGridColumnHeaderMovingObject::Column());
}

int TcxGridBandedColumnHeaderMovingObject::HeaderZoneAt(TPoint point) {
    Zone_ = {};
    const auto layout = View()->Layout();
    const TcxGridHitTest hit = layout->HeaderHitTestAt(point, DropMargin);
    if (const auto* column = static_cast<TcxGridBandedColumn*>(hit.Item.data())) {
        const TcxGridItemPlace& place = *layout->PlaceOf(column);
        const auto row = column->Position()->VisiblePlace();
        const bool isBehind = point.X >= (place.Left + place.CellRight) / 2;
        Zone_ = {column->Position()->Band(), {row.Row, row.Col + isBehind}};
    } else if (hit.HitCode == ghtBand && hit.Band) {
        auto* band = BandOf(hit);
        const int rows = int(band->Rows().Visible().size());
        Zone_ = {band, {std::min(hit.Index + 1, rows), 0}, /*IsNewRow*/ true};
    }
    return Zone_.Band ? 0 : -1;
}

bool TcxGridBandedColumnHeaderMovingObject::MayLandAt(int) const {
    const TcxGridBand* own = Column()->Position()->Band();
    const auto isClosed = [](const TcxGridBand* band) { return band && band->Options()->HoldOwnColumnsOnly; };
    return Zone_.Band && (Zone_.Band == own || (!isClosed(Zone_.Band) && !isClosed(own)));
}

bool TcxGridBandedColumnHeaderMovingObject::ChangesHeaderPosition(int) const {
    if (Zone_.Band != Column()->Position()->Band())
        return true;
    const auto [row, col] = Column()->Position()->VisiblePlace();
    const auto isBeside = [](int index, int own) { return index == own || index == own + 1; };
    if (!Zone_.IsNewRow)
        return Zone_.Place.Row != row || !isBeside(Zone_.Place.Col, col);
    const bool isAlone = Zone_.Band->Rows().Visible()[row]->VisibleColumns().size() == 1;
    return !isAlone || !isBeside(Zone_.Place.Row, row);
}

TRect TcxGridBandedColumnHeaderMovingObject::HeaderPlace(int) const {
    const auto layout = View()->Layout();
    const TcxGridBandPlace* band = layout->PlaceOfBand(Zone_.Band);
    if (!band)
        return layout->Header;
    const auto [row, col] = Zone_.Place;
    if (Zone_.IsNewRow) {
        TRect rows = band->Bounds;
        rows.Top = row > 0 && row <= int(band->Rows.size()) ? band->Rows[row - 1].Bottom
                                                            : rows.Top + band->Header.Height();
        return rows;
    }
    const auto columns = Zone_.Band->Rows().Visible()[row]->VisibleColumns();
    const bool isLast = col == int(columns.size());
    const TcxGridItemPlace* place = layout->PlaceOf(columns[isLast ? col - 1 : col]);
    return !place ? layout->Header : isLast ? RightEdge(place->Header.Bounds) : place->Header.Bounds;
}

TRect TcxGridBandedColumnHeaderMovingObject::ArrowRoom() const {
    return IsOverHeaders() ? RoomOf(*View()->Layout(), *Zone_.Band)
                           : TcxGridColumnHeaderMovingObject::ArrowRoom();
}

// Columns: dropping

std::vector<int> TcxGridBandedColumnHeaderMovingObject::HeaderPosition() const {
    const TcxGridBandedColumnPosition& position = *Column()->Position();
    return {position.BandIndex(), position.RowIndex(), position.ColIndex()};
}

// Hidden rows and columns keep their places.
void TcxGridBandedColumnHeaderMovingObject::MoveToHeaderZone(int) {
    const TcxGridBandRows& rows = Zone_.Band->Rows();
    const int row = rows.IndexOfVisible(Zone_.Place.Row);
    if (Zone_.IsNewRow)
        return Zone_.Band->MoveColumn(Column(), {row, 0}, /*toNewRow*/ true);
    const auto columns = rows.All()[row].VisibleColumns();
    const int col = Zone_.Place.Col < int(columns.size()) ? rows.PlaceOf(columns[Zone_.Place.Col]).Col
                                                          : int(rows.All()[row].Columns.size());
    Zone_.Band->MoveColumn(Column(), {row, col});
}

// Bands

namespace {

// Where the header that was pressed lies.
TcxGridBandPlace PressedBand(TcxGridBandedTableView& view, const TcxGridHitTest& press) {
    if (press.Container != TcxGridContainer::CustomizationForm) {
        const TcxGridBandPlace* place = view.Layout()->PlaceOfBand(press.Band);
        return place ? *place : TcxGridBandPlace();
    }
    const auto* form = view.Controller().CustomizationForm();
    if (!form)
        return {};
    const TRect item = form->PressedItemBounds(press.HitCode);
    const TPoint corner = view.Site()->ScreenToClient(item.TopLeft());
    const TRect bounds = TRect::Bounds(corner.X, corner.Y, item.Width(), item.Height());
    TcxGridBandPlace place;
    place.Band = press.Band;
    place.Header = bounds;
    place.Text = PlaceHeader(view.ViewLookAndFeelPainter(), {}, bounds).Text;
    return place;
}

TcxGridDraggedPicture PictureOfBand(TcxGridBandedTableView& view, const TcxGridHitTest& press) {
    TcxGridBandPlace place = PressedBand(view, press);
    if (place.Header.Empty())
        return {};
    const TPoint corner = place.Header.TopLeft();
    for (TRect* part : {&place.Header, &place.Text})
        *part = part->Moved(-corner.X, -corner.Y);
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(place.Header.Width(), place.Header.Height());
    TcxCanvas canvas(bitmap->Canvas());
    TcxGridBandedTablePainting(view, *view.Layout(), canvas).PaintDraggedHeader(place);
    return {bitmap->Image(), press.Pos - corner};
}

} // namespace

TcxGridBandHeaderMovingObject::TcxGridBandHeaderMovingObject(TcxGridBandedTableView& view,
                                                             const TcxGridHitTest& press)
    : TcxCustomGridMovingObject(view), Press_(press), Band_(BandOf(press)) {}

TcxGridBandedTableView* TcxGridBandHeaderMovingObject::Table() const {
    return static_cast<TcxGridBandedTableView*>(View());
}

void TcxGridBandHeaderMovingObject::StartDragging() {
    if (auto* form = Table()->Controller().CustomizationForm())
        static_cast<TcxGridBandedTableCustomizationForm*>(form)->ShowBands();
    TcxCustomGridMovingObject::StartDragging();
}

TcxGridDraggedPicture TcxGridBandHeaderMovingObject::TakePicture() {
    return Band_ ? PictureOfBand(*Table(), Press_) : TcxGridDraggedPicture();
}

bool TcxGridBandHeaderMovingObject::FindPlace(TPoint point) {
    TcxGridTableCustomizationForm* form = Table()->Controller().CustomizationForm();
    const bool isOverForm = form && form->Covers(Control().ClientToScreen(point));
    Position_ = isOverForm || !Band_ ? -1 : PositionAt(point);
    return isOverForm || Position_ >= 0;
}

// Before the first band whose middle lies behind the point, as far as the band is seen.
int TcxGridBandHeaderMovingObject::PositionAt(TPoint point) const {
    const auto layout = Table()->Layout();
    const TRect headers = layout->Bands.empty() ? layout->Header : HeaderOrBounds(layout->Bands.front());
    if (point.X < layout->RowsArea.Left || point.X >= layout->Bounds.Right ||
        point.Y < headers.Top - DropMargin || point.Y >= headers.Bottom + DropMargin)
        return -1;
    const auto endsBefore = [&](const TcxGridBandPlace& band) {
        const int middle = (band.Bounds.Left + band.Bounds.Right) / 2;
        const int seen =
            band.IsFixed ? middle : std::clamp(middle, layout->Scrollable.Left, layout->Scrollable.Right);
        return seen <= point.X;
    };
    return int(std::ranges::find_if_not(layout->Bands, endsBefore) - layout->Bands.begin());
}

bool TcxGridBandHeaderMovingObject::ChangesPosition() const {
    if (!Band_ || Position_ < 0)
        return false;
    const auto [first, end] = Table()->Bands()->VisibleRange(Band_->FixedKind());
    if (Position_ < first || Position_ > end)
        return false;
    const int own = Band_->VisibleIndex();
    return own < 0 || Position_ < own || Position_ > own + 1;
}

std::optional<TRect> TcxGridBandHeaderMovingObject::PlaceToPointAt() const {
    if (!ChangesPosition())
        return {};
    const auto layout = Table()->Layout();
    if (layout->Bands.empty())
        return layout->Header;
    const auto [first, end] = Table()->Bands()->VisibleRange(Band_->FixedKind());
    const bool isBehind = Position_ == end && Position_ > first;
    const size_t beside = std::min(size_t(Position_ - isBehind), layout->Bands.size() - 1);
    const TRect header = HeaderOrBounds(layout->Bands[beside]);
    return isBehind || Position_ > int(beside) ? RightEdge(header) : header;
}

TRect TcxGridBandHeaderMovingObject::ArrowRoom() const {
    return RoomOf(*Table()->Layout(), *Band_);
}

bool TcxGridBandHeaderMovingObject::CanRemove() const {
    return Table() && Band_ && Press_.Container != TcxGridContainer::CustomizationForm && Band_->CanHide() &&
           (Table()->OptionsCustomize()->BandHiding || Table()->Controller().CustomizationForm());
}

void TcxGridBandHeaderMovingObject::Drop() {
    const bool isRemoved = Position_ < 0 && CanRemove();
    if (!isRemoved && !ChangesPosition())
        return;
    TcxGridBandedTableView* view = Table();
    const int index = isRemoved ? Band_->Index() : TargetIndex();
    WhileAlive(
        view,
        [&] {
            TcxGridViewUpdate update(*view);
            Band_->SetIndex(index);
            Band_->SetVisible(!isRemoved);
            update.Close();
        },
        [&] {
            if (Band_)
                view->OnBandPosChanged(view, Band_);
        });
}

// The index among all bands: beside a visible one with the same FixedKind, but before or behind them all if
// it comes to an end.
int TcxGridBandHeaderMovingObject::TargetIndex() const {
    const auto visible = Table()->Bands()->Visible();
    const int end = Table()->Bands()->VisibleRange(Band_->FixedKind()).second;
    int index = Table()->Bands()->Count();
    if (Position_ == 0)
        index = 0;
    else if (Position_ < end)
        index = visible[Position_]->Index();
    else if (Position_ < int(visible.size()))
        index = visible[Position_ - 1]->Index() + 1;
    return Band_->Index() < index ? index - 1 : index;
}
