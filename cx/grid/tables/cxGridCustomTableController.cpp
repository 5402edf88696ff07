#include "cxGridCustomTableController.h"

#include "Forms.h"
#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridSite.h"
#include "cxRecordMark.h"

TcxCustomGridTableController::TcxCustomGridTableController(TcxCustomGridTableView& view)
    : TcxCustomGridController(view), View_(view), Editing_(*this), Selection_(*this), Dragging_(*this) {}

// The row

TcxCustomGridRecord TcxCustomGridTableController::FocusedRecord() const {
    const TcxCustomDataController* data = View_.DataController();
    if (data->Editing().NewRowIsFocused())
        return View_.ViewData().NewItemRecord();
    return data->CurrentRowIndex() < 0 ? TcxCustomGridRecord()
                                       : TcxCustomGridRecord(&View_, data->CurrentRowIndex());
}

// The data know a group by its first record.
qint64 TcxCustomGridTableController::FocusedRecordId() const {
    const TcxCustomDataController& data = *View_.DataController();
    const int record = data.CurrentRecordIndex();
    return record == -1 || FocusedRecord().IsGroupingRow() ? cxNewRowId : data.Provider().RecordId(record);
}

bool TcxCustomGridTableController::HasFocusedCells() const {
    return View_.OptionsSelection()->CellSelect() && FocusedRecord().HasDataCells();
}

bool TcxCustomGridTableController::FocusRecord(const TcxCustomGridRecord& record) {
    if (!record)
        return false;
    if (record.GridView() != &View_)
        return record.GridView()->Controller().FocusRecord(record);
    if (!record.BelongsToNewItemRow())
        return MoveFocusToRow(record.RowIndex());
    TcxCustomDataController* data = View_.DataController();
    const bool stays = record.IsFocusedRecord();
    return WhileAlive(
               &View_, [&] { return stays || Leave(TcxGridLeave::Record); },
               [&] {
                   if (!stays || !data->Editing().InEditState()) // else a record of another view is edited
                       data->EnsureBrowseMode();
               },
               [&] { data->Editing().SetNewRowFocused(true); }, [&] { View_.ChangeGridFocus(true); }) &&
           data->Editing().NewRowIsFocused();
}

bool TcxCustomGridTableController::MoveFocusToRow(int rowIndex) {
    const bool wasFocused = View_.IsGridFocusedView();
    const bool stays = IsInRow(rowIndex);
    return WhileAlive(
        &View_, [&] { return stays || GoToRow(rowIndex); },
        [&] {
            if (FocusedRecord())
                View_.ChangeGridFocus(true);
        },
        [&] {
            if (stays || (!wasFocused && View_.IsGridFocusedView()))
                ScrollRecordIntoView(View_.DataController()->CurrentRowIndex());
        });
}

bool TcxCustomGridTableController::IsInRow(int rowIndex) const {
    const TcxCustomDataController& data = *View_.DataController();
    return rowIndex == data.CurrentRowIndex() && !data.Editing().NewRowIsFocused();
}

// Saving what is edited may move the rows: `target` finds the row again.
bool TcxCustomGridTableController::GoToRow(int rowIndex) {
    TcxCustomDataController* data = View_.DataController();
    const TcxRecordMark target(*data, rowIndex);
    int row = -1;
    return WhileAlive(
        &View_, [&] { return Leave(TcxGridLeave::Record); }, [&] { row = target.FindRow(*data); },
        [&] { return (row >= 0 || rowIndex < 0) && data->MoveToRow(row); });
}

// The editor's value has been saved by now. The editor closes when another record has the focus, and stays
// when its record only has another row.
void TcxCustomGridTableController::FocusedRowMoved(bool scrolls) {
    WhileAlive(
        &View_,
        [&] {
            if (!Editing_.IsInItsRecord())
                Editing_.LeaveRecord();
        },
        [&] {
            if (scrolls && FollowsFocus_)
                ScrollRecordIntoView(View_.DataController()->CurrentRowIndex());
        },
        [&] { Editing_.Place(); }, [&] { Editing_.TakeUpRecord(); }, [&] { Editing_.ShowEditAlways(); });
}

// The item

void TcxCustomGridTableController::FocusByDefault(TcxCustomGridTableItem* item) {
    WhileAlive(
        &View_, [&] { PutFocusedItem(item); }, [&] { ItemIsChosen_ = FocusedItem_ != item; });
}

bool TcxCustomGridTableController::PutFocusedItem(TcxCustomGridTableItem* item) {
    if (item && !item->FocusingAllowed())
        return false;
    ItemIsChosen_ = true;
    if (item == FocusedItem_)
        return WhileAlive(&View_, [&] { ScrollItemIntoView(item); });
    const DestroyGuard gone(&View_);
    const QPointer heldItem = item;
    if (!Leave(TcxGridLeave::Cell) || gone.Fired())
        return false;
    const QPointer<TcxCustomGridTableItem> prior = std::exchange(FocusedItem_, heldItem);
    if (View_.IsBeingLoaded() || View_.IsBeingDestroyed())
        return true;
    return WhileAlive(
               &View_,
               [&] {
                   if (prior)
                       prior->EndIncSearch();
               },
               [&] { ScrollItemIntoView(FocusedItem_); },
               [&] {
                   RepaintFocusedCell(prior);
                   RepaintFocusedCell(FocusedItem_);
                   if (!prior || !FocusedItem_)
                       View_.ReevaluateNavigators();
               },
               [&] { View_.OnFocusedItemChanged(&View_, prior, FocusedItem_); },
               [&] { Editing_.ShowEditAlways(); }) &&
           FocusedItem_ == heldItem;
}

void TcxCustomGridTableController::RepaintFocusedCell(const TcxCustomGridTableItem* item) {
    const auto layout = View_.Layout();
    const TcxGridItemPlace* place = layout ? layout->PlaceOf(item) : nullptr;
    const TcxCustomGridRecord record = FocusedRecord();
    if (const TcxGridRowPlace* row = place && record ? layout->PlaceOfRow(record.RowIndex()) : nullptr)
        View_.PostRectInvalidation(layout->FocusBounds(*row, *place));
}

std::vector<TcxCustomGridTableItem*> TcxCustomGridTableController::ItemsInFocusOrder() const {
    return View_.VisibleItems();
}

// The first item behind this one that can take the focus. If this one isn't among `items`: the first of all.
static TcxCustomGridTableItem* FocusableBehind(const TcxCustomGridTableItem* item,
                                               std::vector<TcxCustomGridTableItem*> items, bool forward) {
    if (!forward)
        std::ranges::reverse(items);
    const auto place = std::ranges::find(items, item);
    const auto next = std::find_if(place == items.end() ? items.begin() : place + 1, items.end(),
                                   std::mem_fn(&TcxCustomGridTableItem::FocusingAllowed));
    return next == items.end() ? nullptr : *next;
}

bool TcxCustomGridTableController::FocusItemBehind(const TcxCustomGridTableItem* item, bool forward) {
    TcxCustomGridTableItem* next = FocusableBehind(item, ItemsInFocusOrder(), forward);
    return next && PutFocusedItem(next);
}

// The item that gets the focus from one that is removed: the next one, else the one before.
TcxCustomGridTableItem*
TcxCustomGridTableController::FocusableItemBeside(const TcxCustomGridTableItem* item) const {
    TcxCustomGridTableItem* next = FocusableBehind(item, View_.Items(), /*forward*/ true);
    return next ? next : FocusableBehind(item, View_.Items(), /*forward*/ false);
}

bool TcxCustomGridTableController::AdvanceFocusedCell(bool forward) {
    const DestroyGuard gone(&View_);
    if (HasFocusedCells() && StepFocusedItem(forward))
        return true;
    if (gone.Fired() || !View_.OptionsBehavior()->FocusCellOnCycle)
        return false;
    const bool moved = View_.DataController()->Editing().NewRowIsFocused()
                           ? PassEndOfNewItemRow()
                           : StepRecord(forward, /*select*/ true);
    auto* view = moved ? qobject_cast<TcxCustomGridTableView*>(View_.Grid()->FocusedView()) : nullptr;
    return view && view->Controller().HasFocusedCells() &&
           view->Controller().FocusEdgeItem(/*last*/ !forward);
}

// Saves the new record and begins the next one.
bool TcxCustomGridTableController::PassEndOfNewItemRow() {
    TcxCustomDataController* data = View_.DataController();
    return Leave(TcxGridLeave::Record) && WhileAlive(&View_, [&] { data->Editing().SetNewRowFocused(true); });
}

void TcxCustomGridTableController::ItemLeaves(TcxCustomGridTableItem* item) {
    const DestroyGuard gone(&View_);
    if (Editing_.EditingItem() == item) {
        try {
            Leave(TcxGridLeave::Cell);
        } catch (const std::exception&) { // an invalid text is lost with its item
        }
        if (!gone.Fired())
            Leave(TcxGridLeave::Gone);
    }
    if (gone.Fired() || FocusedItem_ != item)
        return;
    FocusedItem_ = nullptr;
    if (!View_.IsBeingDestroyed())
        FocusByDefault(FocusableItemBeside(item));
}

// The view

void TcxCustomGridTableController::CloseEditing() {
    const DestroyGuard gone(&View_);
    if (!Leave(TcxGridLeave::Form) && !gone.Fired()) // also when another view gets the focus
        throw EAbort();
}

void TcxCustomGridTableController::SiteGotFocus() {
    Editing_.ShowEditAlways();
}

void TcxCustomGridTableController::ViewGoes() {
    StopPulling();
    Dragging_.End();
    Editing_.Discard();
}

void TcxCustomGridTableController::SiteLostFocus() {
    if (View_.IsGoing())
        return;
    Editing_.StopWaiting();
    const TForm* form = GetParentForm(View_.Site());
    const bool closed = form && !form->Visible();
    if (closed && form->ModalResult == mrCancel) // then nothing is saved
        return;
    const TcxHeldValue<bool> leaving(&View_, KeepsStill_, true);
    WhileAlive(
        &View_, [&] { Leave(closed ? TcxGridLeave::Form : TcxGridLeave::Grid); },
        [&] { View_.DataController()->Editing().FinishEditing(); });
}

// The outermost first: each may move its details.
static void LayOutMasters(const TcxCustomGridView& view) {
    if (TcxCustomGridView* master = view.OwningMasterView())
        WhileAlive(
            master, [=] { LayOutMasters(*master); }, [=] { master->EnsureLayout(); });
}

// Details that are seen stay where they are, as the user may have pressed them. Others come into sight: the
// program leads him there, or saving their master has moved them away.
void TcxCustomGridTableController::ViewGotFocus() {
    if (!View_.OwningMasterView() || !WhileAlive(&View_, [&] { LayOutMasters(View_); }))
        return;
    const TcxGridSite* site = View_.Site();
    if (!site || !site->CanFocus() || site->IsParked())
        ScrollRecordIntoView(View_.DataController()->CurrentRowIndex());
}

void TcxCustomGridTableController::ViewLostFocus() {
    TcxCustomDataController* data = View_.DataController();
    if (data->Editing().NewRowIsFocused())
        data->Editing().SetNewRowFocused(false);
    else if (View_.OptionsSelection()->MultiSelect() &&
             View_.OptionsSelection()->UnselectFocusedRecordOnExit &&
             data->Selection().SelectedRowCount() == 1 &&
             data->Selection().SelectedRowIndex(0) == data->CurrentRowIndex())
        data->Selection().ClearSelection();
}

void TcxCustomGridTableController::DetailViewFocused(TcxCustomGridView& detail) {
    const TcxHeldValue<bool> follows(&View_, FollowsFocus_, false);
    if (const int row = detail.MasterRowIndex(); !IsInRow(row))
        GoToRow(row);
}
