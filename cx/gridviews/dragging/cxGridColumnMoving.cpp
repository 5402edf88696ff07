#include "cxGridColumnMoving.h"

#include "Bitmap.h"
#include "Guards.h"
#include "cxGridCustomizationForm.h"
#include "cxGridSite.h"
#include "cxGridTableLayoutHeaders.h"
#include "cxGridTablePainting.h"
#include "cxGridTableView.h"

namespace {

// Before a header, or behind the last one.
template <class T, class F>
TRect EdgeAt(const std::vector<T>& headers, int zone, F boundsOf) {
    if (zone < int(headers.size()))
        return boundsOf(headers[zone]);
    TRect last = boundsOf(headers.back());
    last.Left = last.Right;
    return last;
}

// The index after something was taken out of the list.
int WithoutItself(int index, int own) {
    return own >= 0 && own < index ? index - 1 : index;
}

// Also one in the customization form, which the layout doesn't have.
TcxGridHeaderPlace PressedHeader(TcxGridTableView& view, const TcxGridHitTest& press) {
    const auto layout = view.Layout();
    const auto* form = view.Controller().CustomizationForm();
    if (form && press.Container == TcxGridContainer::CustomizationForm) {
        const TRect item = form->PressedItemBounds(press.HitCode);
        const TPoint corner = view.Site()->ScreenToClient(item.TopLeft());
        return PlaceHeader(view.ViewLookAndFeelPainter(), {.Item = press.Item},
                           TRect::Bounds(corner.X, corner.Y, item.Width(), item.Height()));
    }
    for (const TcxGridHeaderPlace& header : layout->GroupHeaders)
        if (press.Container == TcxGridContainer::GroupByBox && header.Item == press.Item)
            return header;
    const TcxGridItemPlace* place = layout->PlaceOf(press.Item);
    return place ? place->Header : TcxGridHeaderPlace();
}

TcxGridDraggedPicture PictureOfHeader(TcxGridTableView& view, const TcxGridHitTest& press) {
    TcxGridHeaderPlace header = PressedHeader(view, press);
    if (header.Bounds.Empty())
        return {};
    const TPoint corner = header.Bounds.TopLeft();
    for (TRect* part : {&header.Bounds, &header.Text, &header.SortMark, &header.FilterButton, &header.Glyph})
        *part = part->Moved(-corner.X, -corner.Y);
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(header.Bounds.Width(), header.Bounds.Height());
    TcxCanvas canvas(bitmap->Canvas());
    TcxGridTablePainting(view, *view.Layout(), canvas).PaintDraggedHeader(header, press.Container);
    return {bitmap->Image(), press.Pos - corner};
}

} // namespace

TcxGridColumnHeaderMovingObject::TcxGridColumnHeaderMovingObject(TcxGridTableView& view,
                                                                 const TcxGridHitTest& press)
    : TcxCustomGridMovingObject(view), Press_(press), Column_(press.Item) {}

TcxGridColumn* TcxGridColumnHeaderMovingObject::Column() const {
    return static_cast<TcxGridColumn*>(Column_.data());
}

void TcxGridColumnHeaderMovingObject::StartDragging() {
    if (TcxGridTableCustomizationForm* form = View()->Controller().CustomizationForm())
        form->ShowColumns();
    TcxCustomGridMovingObject::StartDragging();
}

TcxGridDraggedPicture TcxGridColumnHeaderMovingObject::TakePicture() {
    return PictureOfHeader(*View(), Press_);
}

// Finding the place

bool TcxGridColumnHeaderMovingObject::FindPlace(TPoint point) {
    Place_ = {};
    if (!Column_)
        return false;
    const auto layout = View()->Layout();
    TcxGridTableCustomizationForm* form = View()->Controller().CustomizationForm();
    if (form && form->Covers(Control().ClientToScreen(point)))
        Place_ = {TcxGridContainer::CustomizationForm, -1};
    else if (const int level = layout->GroupByZoneAt(point); level >= 0)
        Place_ = {TcxGridContainer::GroupByBox, level};
    else if (const int zone = HeaderZoneAt(point); zone >= 0)
        Place_ = {TcxGridContainer::Header, zone};
    return Place_.Container != TcxGridContainer::None;
}

int TcxGridColumnHeaderMovingObject::HeaderZoneAt(TPoint point) {
    return View()->Layout()->HeaderZoneAt(point);
}

// A column that is dropped beside itself stays where it is.
bool TcxGridColumnHeaderMovingObject::ChangesPosition() const {
    if (!Column_)
        return false;
    switch (Place_.Container) {
    case TcxGridContainer::Header:
        return MayLandAt(Place_.Zone) &&
               (!Column()->Visible() || Press_.Container == TcxGridContainer::GroupByBox ||
                ChangesHeaderPosition(Place_.Zone));
    case TcxGridContainer::GroupByBox: {
        const int level = Column()->GroupIndex();
        return level < 0 || Place_.Zone < level || Place_.Zone > level + 1;
    }
    case TcxGridContainer::None:
    case TcxGridContainer::CustomizationForm:
    case TcxGridContainer::Footer:
        return false;
    }
    return false;
}

bool TcxGridColumnHeaderMovingObject::ChangesHeaderPosition(int zone) const {
    const int own = Column()->VisibleIndex();
    return zone < own || zone > own + 1;
}

std::optional<TRect> TcxGridColumnHeaderMovingObject::PlaceToPointAt() const {
    if (!ChangesPosition())
        return {};
    return Place_.Container == TcxGridContainer::Header ? HeaderPlace(Place_.Zone) : GroupPlace(Place_.Zone);
}

TRect TcxGridColumnHeaderMovingObject::HeaderPlace(int zone) const {
    const auto layout = View()->Layout();
    return layout->Items.empty() ? layout->Header
                                 : EdgeAt(layout->Items, zone,
                                          [](const TcxGridItemPlace& place) { return place.Header.Bounds; });
}

// The header of each further group stands a little lower.
TRect TcxGridColumnHeaderMovingObject::GroupPlace(int zone) const {
    const auto layout = View()->Layout();
    if (layout->GroupHeaders.empty()) {
        const TRect& box = layout->GroupByBox;
        return {box.Left + 6, box.Top + 8, box.Right, box.Bottom - 8};
    }
    TRect place = EdgeAt(layout->GroupHeaders, zone, std::mem_fn(&TcxGridHeaderPlace::Bounds));
    if (zone == int(layout->GroupHeaders.size()))
        return place.Moved(2, 0);
    place.Left -= 2;
    return zone == 0 ? place : place.Moved(0, -place.Height() / 4);
}

bool TcxGridColumnHeaderMovingObject::CanRemove() const {
    if (!Column_ || !View())
        return false;
    if (Press_.Container == TcxGridContainer::GroupByBox)
        return Column()->GroupingAllowed();
    return Press_.Container == TcxGridContainer::Header && Column()->HidingAllowed() &&
           (View()->OptionsCustomize()->ColumnHiding || View()->Controller().CustomizationForm());
}

// Dropping

void TcxGridColumnHeaderMovingObject::Drop() {
    if (!Column_ || !Column_->GridView())
        return;
    const auto state = [this] {
        return std::tuple(Column()->GroupIndex(), Column()->Visible(), HeaderPosition());
    };
    const auto before = state();
    const bool changes = ChangesPosition();
    const DestroyGuard gone(View());
    const bool isGrouped = Press_.Container == TcxGridContainer::GroupByBox;
    if ((isGrouped || Place_.Container == TcxGridContainer::GroupByBox) &&
        (!View()->Controller().Leave(TcxGridLeave::Record) || !Column_)) // its record changes groups, too
        return;
    {
        TcxGridViewUpdate update(*View());
        if (changes && Place_.Container == TcxGridContainer::Header)
            DropOnHeader();
        else if (changes)
            DropOnGroups();
        else if (Place_.Container == TcxGridContainer::None ||
                 Place_.Container == TcxGridContainer::CustomizationForm)
            Remove();
        update.Close();
    }
    if (gone.Fired() || !Column_ || state() == before)
        return;
    const bool regrouped = std::get<0>(before) != Column()->GroupIndex();
    WhileAlive(
        View(),
        [&] {
            if (regrouped)
                View()->Controller().ScrollRecordIntoView(View()->DataController()->CurrentRowIndex());
        },
        [&] {
            if (Column_)
                View()->OnColumnPosChanged(View(), Column());
        });
}

void TcxGridColumnHeaderMovingObject::DropOnHeader() {
    MoveToHeaderZone(Place_.Zone);
    if (Column_ && Press_.Container == TcxGridContainer::GroupByBox && Column()->GroupingAllowed())
        Column()->SetGroupIndex(-1);
    if (Column_)
        Column()->SetVisible(true);
}

void TcxGridColumnHeaderMovingObject::MoveToHeaderZone(int zone) {
    const auto visible = View()->VisibleItems();
    const int all = int(View()->Items().size());
    const int target = zone < int(visible.size()) ? visible[zone]->Index() : all;
    Column()->MoveToIndex(WithoutItself(target, Column()->Index()));
}

void TcxGridColumnHeaderMovingObject::DropOnGroups() {
    if (!Column()->GroupingAllowed())
        return;
    Column()->SetGroupIndex(WithoutItself(Place_.Zone, Column()->GroupIndex()));
    if (Column_ && View()->OptionsCustomize()->ColumnHidingOnGrouping && Column()->HidingAllowed())
        Column()->SetVisible(false);
}

void TcxGridColumnHeaderMovingObject::Remove() {
    if (!CanRemove())
        return;
    if (Press_.Container == TcxGridContainer::Header)
        return Column()->SetVisible(false);
    const bool showsAgain =
        Place_.Container != TcxGridContainer::CustomizationForm && Column()->WasVisibleBeforeGrouping();
    Column()->SetGroupIndex(-1);
    if (Column_ && showsAgain)
        Column()->SetVisible(true);
}
