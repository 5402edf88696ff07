#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"

// Changes

void TcxCustomGridView::NoteChange(TcxGridChanges changes) {
    if (IsBeingLoaded() || IsBeingDestroyed())
        return;
    TcxCustomGrid* grid = Grid();
    const bool isHeld = grid && grid->IsChangeLockActive();
    if (Working_ && !isHeld) { // a handler that changes something in every pass mustn't block input
        LateChanges_ |= changes;
        if (Site_)
            Site_->Invalidate();
        return;
    }
    (isHeld ? HeldChanges_ : Changes_) |= changes;
    if (!grid)
        return;
    if (!(changes & gcSize))
        return grid->RequestPass();
    // A view with more or less to show may need another size. Its master holds that back by itself, since
    // this view may be laid out before the end of the lock.
    if (TcxCustomGridView* master = OwningMasterView())
        master->NoteChange(gcSize);
    else
        grid->PostGridLayoutChange();
}

void TcxCustomGridView::EndHolding(bool apply) {
    const TcxGridChanges held = std::exchange(HeldChanges_, {});
    if (apply && held)
        NoteChange(held);
}

void TcxCustomGridView::PostRectInvalidation(const TRect& rect) {
    if (Site_ && !rect.Empty())
        Site_->InvalidateArea(rect);
}

void TcxCustomGridView::LockViewUpdates() {
    if (Grid())
        Grid()->LockChanges();
    DataController()->BeginUpdate();
}

// `view` is null when it has gone; its grid must be unlocked all the same.
static void Unlock(TcxCustomGridView* view, const QPointer<TcxCustomGrid>& grid, bool isSilent) {
    InAnyCase(
        [&] {
            if (view)
                view->DataController()->EndUpdate();
        },
        [&] {
            if (grid)
                isSilent ? grid->UnlockDiscardingChanges() : grid->UnlockApplyingChanges();
        });
}

void TcxCustomGridView::UnlockViewUpdates() {
    Unlock(this, Grid(), /*isSilent*/ false);
}

void TcxCustomGridView::UnlockViewUpdatesSilently() {
    Unlock(this, Grid(), /*isSilent*/ true);
}

TcxGridViewUpdate::TcxGridViewUpdate(TcxCustomGridView& view, bool isSilent)
    : View_(view), Grid_(view.Grid()), IsSilent_(isSilent), Gone_(&view) {
    View_.LockViewUpdates();
}

TcxGridViewUpdate::~TcxGridViewUpdate() {
    try {
        Close();
    } catch (...) { // another exception is on its way, else Close() would have been called
    }
}

void TcxGridViewUpdate::Close() {
    if (std::exchange(Open_, false))
        Unlock(Gone_.Fired() ? nullptr : &View_, Grid_, IsSilent_);
}

// The picture

void TcxCustomGridView::EnsureLayout() {
    if (Working_ || !Site_)
        return;
    if (LateChanges_)
        NoteChange(std::exchange(LateChanges_, {}));
    if (Changes_ | HeldChanges_)
        LayOut();
}

void TcxCustomGridView::LayOut() {
    if (Working_ || !Site_)
        return;
    const TcxHeldValue<bool> working(this, Working_, true);
    const TcxGridChanges changes = std::exchange(Changes_, {}) | std::exchange(HeldChanges_, {});
    const bool anew = bool(changes & (gcLayout | gcSize | gcScroll));
    const std::shared_ptr<const TcxGridLayout> old = Layout_;
    if (anew) {
        std::shared_ptr<const TcxGridLayout> made;
        const bool placed = WhileAlive(
            this, [&] { made = MakeLayout(LayoutRoom()); },
            [&] {
                Layout_ = made;
                LaidOut_ |= bool(changes & (gcLayout | gcSize)); // not when the user only scrolls
                Site_->RefreshScrollBars();
            },
            [&] { PlaceDetails(); });
        if (!placed)
            return;
    }
    WhileAlive(
        this,
        [&] { // before any part of the new picture is invalidated: scrolling would move such areas along
            const bool onlyScrolled = changes == gcScroll && old && !Site_->IsPainting();
            if (changes && !(onlyScrolled && ScrollPixels(*old)))
                Site_->Invalidate();
        },
        [&] {
            if (anew)
                LayoutReplaced();
        },
        [&] {
            if (anew && !old)
                SeenFirst();
        });
}

TRect TcxCustomGridView::LayoutRoom() const {
    const int frame = Site_->FrameThickness();
    return Site_->GetAreaRect().Inflated(-frame, -frame);
}

TSize TcxCustomGridView::ShownScrollBars() const {
    const TScrollStyle shown = OptionsView()->ScrollBars();
    const TSize size = GetSystemScrollBarSize();
    return {shown == ssBoth || shown == ssVertical ? size.Width : 0,
            shown == ssBoth || shown == ssHorizontal ? size.Height : 0};
}

TcxGridHitTest TcxCustomGridView::HitTestAt(TPoint point) {
    EnsureLayout();
    if (const TcxGridDetailsArea* details = DetailsAreaAt(point))
        return details->HitTestAt(point);
    TcxGridHitTest hit;
    if (Layout_ && !ShowsWhatLeaves_)
        hit = Layout_->HitTestAt(point);
    hit.GridView = this;
    return hit;
}

// Details

// Views whose records have been scrolled away are hidden.
void TcxCustomGridView::PlaceDetails() {
    std::vector<QPointer<TcxCustomGridView>> shown;
    for (const TcxGridDetailsArea& details : std::exchange(Details_, {}))
        shown.push_back(details.ShownView());
    const auto layout = Layout_;
    const DestroyGuard guard(this);
    for (const TcxGridRowPlace& row : layout->Rows) {
        if (row.Details.Empty() || !row.Record)
            continue;
        TcxGridDetailsArea details(row.Record);
        details.Place(row.Details, layout->RowsArea);
        if (guard.Fired())
            return;
        std::erase(shown, details.ShownView());
        Details_.push_back(std::move(details));
    }
    for (const auto& view : shown)
        if (view && !guard.Fired())
            view->ShowSite(nullptr);
}

TcxGridDetailsSize TcxCustomGridView::MeasureDetails(const TcxCustomGridRecord& master, TSize room) const {
    return TcxGridDetailsArea(master).MeasureIn(room);
}

void TcxCustomGridView::TrackDetailTabs(std::optional<TPoint> point) {
    for (TcxGridDetailsArea& details : Details_)
        details.TrackMouse(point);
}

const TcxGridDetailsArea* TcxCustomGridView::DetailsAreaAt(TPoint point) const {
    const auto found = std::ranges::find_if(Details_, [&](const TcxGridDetailsArea& details) {
        return details.Layout().Bounds.Contains(point) && Layout_->RowsArea.Contains(point);
    });
    return found == Details_.end() ? nullptr : &*found;
}

// The height of the first row, and of all that stands above and below the rows. No view gets less.
int TcxCustomGridView::LeastHeight(int width) {
    constexpr int ample = 2000;
    const auto layout = MakeLayout({0, 0, width, ample});
    const TcxGridRowPlace* first = layout->FirstRow();
    return (first ? first->Content.Bottom : layout->RowsArea.Top) + ample - layout->RowsArea.Bottom;
}

TcxGridDetailsSize TcxCustomGridView::MeasureIn(TSize room) {
    NeedSite();
    room.Height = std::max(room.Height, 0);
    auto layout = MakeLayout({0, 0, room.Width, room.Height});
    const TcxGridRowPlace* first = layout->FirstRow();
    if (first ? first->Content.Bottom > layout->RowsArea.Bottom : layout->RowsArea.Empty()) {
        room.Height = std::max(room.Height, LeastHeight(room.Width));
        layout = MakeLayout({0, 0, room.Width, room.Height});
    }
    const bool cut = layout->VisibleRowCount < layout->RowCount;
    const int rowsBottom =
        layout->FirstRow() ? layout->Rows.back().Bounds.Bottom : layout->RowsArea.Top + layout->RowHeight;
    const int below = room.Height - layout->RowsArea.Bottom;
    return {{room.Width, cut ? room.Height : std::min(rowsBottom + below, room.Height)}, cut};
}

void TcxCustomGridView::PaintSite(TcxCanvas& canvas) {
    const TcxHeldValue<bool> working(this, Working_, true);
    if (!Layout_ || ShowsWhatLeaves_)
        return canvas.FillColor(Site_->GetInnerArea(), ViewLookAndFeelPainter()->StdContentColor());
    const DestroyGuard guard(this);
    for (const TcxGridDetailsArea& details : std::vector(Details_))
        if (!guard.Fired())
            details.Paint(canvas);
    if (!guard.Fired())
        PaintOn(canvas);
}
