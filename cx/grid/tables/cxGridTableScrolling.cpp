#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridSite.h"

// Which records are seen. Data that hold only some of their records at a time are asked first.

int TcxCustomGridTableController::RowsSeen() const {
    return View_.Layout() ? View_.Layout()->VisibleRowCount : 1;
}

// Handlers are called when the new picture is in place.
void TcxCustomGridTableController::StoreTopRecordIndex(int index) {
    const DestroyGuard gone(&View_);
    View_.EnsureLayout();
    if (gone.Fired())
        return;
    if (const auto layout = View_.Layout())
        index = std::clamp(index, 0, layout->MaxTopRow);
    if (std::exchange(TopRecordIndex_, index) == index)
        return;
    WhileAlive(
        &View_, [&] { View_.NoteChange(gcScroll); }, [&] { View_.EnsureLayout(); },
        [&] { View_.OnTopRecordIndexChanged(&View_); });
}

// With fewer records less can be scrolled, and something else may lie under the mouse.
void TcxCustomGridTableController::LayoutReplaced() {
    const int top = View_.Layout()->TopRow;
    WhileAlive(
        &View_,
        [&] {
            if (std::exchange(TopRecordIndex_, top) != top)
                View_.OnTopRecordIndexChanged(&View_);
        },
        [&] {
            if (HotCell_.IsHot())
                HotCell_.Track(HitUnderMouse());
        });
}

// The focused record is seen, unless the program has scrolled to another one.
void TcxCustomGridTableController::SeenFirst() {
    if (TopRecordIndex_ == 0)
        ScrollRowIntoView(View_.DataController()->CurrentRowIndex());
}

TcxGridHitTest TcxCustomGridTableController::HitUnderMouse() const {
    TcxGridHitTest hit = View_.Layout()->HitTestAt(View_.Site()->ScreenToClient(GetCursorPos()));
    hit.GridView = &View_;
    return hit;
}

// Also scrolls the masters to their records, unless the user is in other details of theirs. The row for a new
// record is always seen: for it only the masters scroll.
void TcxCustomGridTableController::ScrollRecordIntoView(int rowIndex) {
    const QPointer<TcxCustomGridView> focused = View_.Grid() ? View_.Grid()->FocusedView() : nullptr;
    const auto isInOtherDetailsOf = [&](const TcxCustomGridView& view) {
        return focused && focused != &View_ && focused->IsDetailOf(view);
    };
    if (isInOtherDetailsOf(View_))
        return;
    const auto scrollMasters = [&] {
        for (TcxCustomGridTableView* detail = &View_; detail;) {
            auto* master = qobject_cast<TcxCustomGridTableView*>(detail->OwningMasterView());
            if (!master || isInOtherDetailsOf(*master) || detail->Controller().KeepsStill_ ||
                !detail->CountsAsVisible())
                return;
            const int row = detail->MasterRowIndex();
            const bool alive = WhileAlive(
                master, [&] { master->EnsureLayout(); },
                [&] { master->Controller().ScrollRowIntoView(row); });
            detail = alive ? master : nullptr;
        }
    };
    WhileAlive(
        &View_, [&] { View_.EnsureLayout(); }, [&] { ScrollRowIntoView(rowIndex); }, scrollMasters);
}

void TcxCustomGridTableController::ScrollItemIntoView(TcxCustomGridTableItem* item) {
    if (item && !View_.IsBeingLoaded())
        ScrollRecordIntoView(FocusedRecord().RowIndex());
}

void TcxCustomGridTableController::ScrollRowIntoView(int rowIndex) {
    const auto layout = View_.Layout();
    if (!layout || rowIndex < 0)
        return;
    if (rowIndex < TopRecordIndex_)
        StoreTopRecordIndex(rowIndex);
    else if (rowIndex >= TopRecordIndex_ + layout->VisibleRowCount)
        StoreTopRecordIndex(rowIndex - View_.RowsFittingUpTo(rowIndex) + 1);
}

// Scrolls to what the user opens, as far as there is room for it below its record or group, wherever saving
// has moved that.
void TcxCustomGridTableController::OpenRecord(TcxCustomGridRecord record, bool deep) {
    const bool isFocused = record.IsFocusedRecord(); // `mark` can't find a new record
    const TcxGridRecordMark mark(record);
    int row = -1;
    const auto lastOpened = [&] { // of the rows of a group, or those that have room
        const int level = View_.ViewData().RecordAt(row).RowLevel();
        int last = row;
        while (last + 1 < row + RowsSeen() && View_.ViewData().RecordAt(last + 1).RowLevel() > level)
            ++last;
        return last;
    };
    WhileAlive(
        &View_, [&] { record.Unfold(deep); }, [&] { View_.EnsureLayout(); },
        [&] { row = (isFocused ? FocusedRecord() : mark.Find()).RowIndex(); },
        [&] { ScrollRowIntoView(lastOpened()); }, [&] { ScrollRecordIntoView(row); });
}

// When only some records are loaded at a time, others come in at the ends.
void TcxCustomGridTableController::ScrollTo(int topRow) {
    TcxCustomDataController* data = View_.DataController();
    WhileAlive(
        &View_, [&] { View_.EnsureLayout(); },
        [&] {
            const auto layout = View_.Layout();
            const int excess = layout ? topRow - std::clamp(topRow, 0, layout->MaxTopRow) : 0;
            if (excess != 0 && data->HasRecordsBeyond(/*forward*/ excess > 0) &&
                !data->Editing().EditStateFlags().testFlag(esInserting))
                data->ScrollGridModeBuffer(excess);
        },
        [&] { StoreTopRecordIndex(topRow); });
}

// If only some records are loaded, the view scrolls when the thumb is let go. Else the end of the bar is the
// end of the records, however high their rows are.
void TcxCustomGridTableController::ScrollRecords(TScrollCode code, int& position) {
    const bool isSome = View_.DataController()->InGridMode();
    const bool waits = code == scTrack && isSome;
    if ((code == scTrack || code == scPosition) && !isSome && position > ScrollPosition() &&
        position + RowsSeen() >= ScrollRange())
        position = ScrollRange() - 1;
    const auto scroll = [&] {
        switch (code) {
        case scLineUp:
        case scLineDown:
            return ScrollByLine(/*forward*/ code == scLineDown);
        case scPageUp:
        case scPageDown:
            return ScrollByPage(/*forward*/ code == scPageDown);
        case scPosition:
        case scTrack:
        case scTop:
        case scBottom:
            return waits ? void() : SetScrollPosition(position);
        case scEndScroll:
            return;
        }
    };
    if (WhileAlive(&View_, scroll) && !waits)
        position = ScrollPosition();
}

void TcxCustomGridTableController::ScrollByRecords(bool forward) {
    const DestroyGuard gone(&View_);
    if (!View_.DataHooks().ScrollRecords(forward) && !gone.Fired())
        ScrollTo(TopRecordIndex_ + (forward ? 1 : -1));
}

// One row stays in sight.
void TcxCustomGridTableController::ScrollByPage(bool forward) {
    const DestroyGuard gone(&View_);
    if (View_.DataHooks().ScrollPage(forward) || gone.Fired())
        return;
    const int fitting = forward ? RowsSeen() : View_.RowsFittingUpTo(TopRecordIndex_);
    if (!gone.Fired())
        ScrollTo(TopRecordIndex_ + (forward ? 1 : -1) * std::max(fitting - 1, 1));
}

// The range has one row more at each end beyond which there are records to load.
int TcxCustomGridTableController::ScrollPosition() const {
    const int position = View_.DataHooks().ScrollPosition();
    const int top = View_.Layout() ? View_.Layout()->TopRow : TopRecordIndex_;
    return position >= 0 ? position : top + View_.DataController()->HasRecordsBeyond(/*forward*/ false);
}

int TcxCustomGridTableController::ScrollRange() const {
    const int range = View_.DataHooks().ScrollRange();
    const TcxCustomDataController* data = View_.DataController();
    return range >= 0
               ? range
               : (View_.Layout() ? View_.Layout()->RowCount : 0) + data->HasRecordsBeyond(/*forward*/ false) +
                     data->HasRecordsBeyond(/*forward*/ true);
}

bool TcxCustomGridTableController::ScrollsBeyondRows() const {
    const TcxCustomDataController* data = View_.DataController();
    return View_.DataHooks().ScrollRange() > RowsSeen() || data->HasRecordsBeyond(/*forward*/ false) ||
           data->HasRecordsBeyond(/*forward*/ true);
}

void TcxCustomGridTableController::SetScrollPosition(int position) {
    const DestroyGuard gone(&View_);
    if (!View_.DataHooks().SetScrollPosition(position) && !gone.Fired())
        ScrollTo(position - View_.DataController()->HasRecordsBeyond(/*forward*/ false));
}

// Drags scroll over the first and the last record that is seen.
TcxScrollDirection TcxCustomGridTableController::DragScrollDirectionAt(const TcxGridHitTest& hit) const {
    const auto layout = View_.Layout();
    if (!layout || layout->Rows.empty() || !hit.Record || hit.Record.RowIndex() < 0)
        return TcxScrollDirection::None;
    if (hit.Record.RowIndex() == TopRecordIndex_)
        return TcxScrollDirection::Up;
    return hit.Record == layout->Rows.back().Record ? TcxScrollDirection::Down : TcxScrollDirection::None;
}

void TcxCustomGridTableController::ScrollStep(TcxScrollDirection direction) {
    WhileAlive(
        &View_, [&] { ScrollByRecords(/*forward*/ direction == TcxScrollDirection::Down); },
        [&] {
            if (View_.Site())
                View_.Site()->Update();
        });
}
