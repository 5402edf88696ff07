#include "cxGridEditing.h"

#include "Forms.h"
#include "Guards.h"
#include "cxGridCustomTableView.h"
#include "cxGridSite.h"
#include "cxGridTableItem.h"

namespace {

constexpr int Parked = 30000; // out of sight, with focus and keys

// What moves through the grid also while a cell is edited.
bool IsGridKeyWhileEditing(int key) {
    static constexpr int keys[] = {VK_TAB, VK_ESCAPE, VK_PRIOR, VK_NEXT, VK_UP, VK_DOWN, VK_INSERT};
    return std::find(std::begin(keys), std::end(keys), key) != std::end(keys);
}

} // namespace

bool TcxGridEditingController::ShowEdit() {
    return Open([this](TcxCustomEdit& edit) { edit.ActivateInplace(EditData_); });
}

bool TcxGridEditingController::ShowEditByKey(QChar key) {
    return Open([&](TcxCustomEdit& edit) { edit.ActivateInplaceByKey(key, EditData_); });
}

bool TcxGridEditingController::ShowEditByMouse(TShiftState shift, TPoint point) {
    return Open([&](TcxCustomEdit& edit) { edit.ActivateInplaceByMouse(shift, point, EditData_); });
}

bool TcxGridEditingController::Open(const std::function<void(TcxCustomEdit&)>& activate) {
    TcxCustomGridTableView& view = Controller_.View();
    TcxCustomGridTableItem* item = Controller_.FocusedItem();
    const TcxCustomGridRecord record = Controller_.FocusedRecord();
    const DestroyGuard guard(&view);
    if (!item || !record.HasDataCells() || !Close(/*accept*/ true) || guard.Fired())
        return false;
    const QPointer<TcxCustomEdit> edit = Edits_.EditForProperties(item->EffectiveProperties());
    Edit_ = edit;
    Item_ = item;
    EditData_.reset();
    edit->OnEditing = [this](QObject*, bool& allow) {
        allow = Item_ && Controller_.View().DataController()->Editing().CanEditItem(Item_->Index());
    };
    edit->OnKeyDown = [this](QObject*, int& key, TShiftState shift) { HandleKey(key, shift); };
    edit->OnHostKeyDown = [this](QObject*, int& key, TShiftState shift) { HandleHostKey(key, shift); };
    edit->OnPostEditValue = [this](QObject*) { PostValue(); };
    edit->OnExit = [this](QObject*) { Close(/*accept*/ true); };
    edit->OnFocusSwitched = [this](QObject*) { Controller_.View().Site()->FocusSwitched(); };
    const bool open = WhileAlive(
        &view, [&] { edit->SetParent(view.Site()); }, [&] { Place(); },
        [&] {
            edit->HoldChangeEvents(); // loading the value is no change
            edit->SetEditValue(view.DataController()->ValueAt(record.DataRecordIndex(), item->Index()));
        },
        [&] {
            if (edit)
                edit->ReleaseChangeEvents(/*firePending*/ false);
        },
        [&] {
            if (edit && Edit_ == edit)
                activate(*edit);
        });
    return open && Edit_;
}

void TcxGridEditingController::PostValue() {
    if (!Edit_ || !Item_ || !Edit_->Edited())
        return;
    const QPointer<TcxCustomEdit> edit = Edit_;
    WhileAlive(
        &Controller_.View(),
        [&] {
            Controller_.View().DataController()->Editing().PutEditValue(Item_->Index(), edit->EditValue(),
                                                                        TcxEditedForm::Value);
        },
        [&] {
            if (edit)
                edit->SetModified(false);
        });
}

bool TcxGridEditingController::Close(bool accept) {
    if (!Edit_ || Closing_)
        return true;
    TcxCustomGridTableView& view = Controller_.View();
    const DestroyGuard guard(&view);
    const TcxHeldValue<bool> closing(&view, Closing_, true);
    if (accept) {
        if (!Edit_->DeactivateInplace() || guard.Fired())
            return false;
        view.DataController()->Editing().FinishEditing();
        if (guard.Fired())
            return false;
    } else {
        Edit_->SetModified(false); // else leaving it checks its text
    }
    const QPointer<TcxCustomEdit> edit = std::exchange(Edit_, nullptr);
    TcxCustomGridTableItem* item = std::exchange(Item_, nullptr);
    if (!edit)
        return true;
    if (item)
        edit->OwnProperties()->CopyListItemsTo(*item->EffectiveProperties());
    if (guard.Fired() || !edit)
        return !guard.Fired();
    // While OnExit runs the edit still has the focus, but ActiveControl is already who gets it.
    const TForm* form = GetParentForm(view.Site());
    if (form && form->ActiveControl() && edit->ContainsControl(form->ActiveControl()) &&
        view.Site()->CanFocus())
        view.Site()->SetFocus();
    if (!guard.Fired() && edit)
        edit->SetParent(nullptr);
    return !guard.Fired();
}

void TcxGridEditingController::Place() {
    if (!Edit_)
        return;
    const auto layout = Controller_.View().Layout();
    const TcxGridItemPlace* item = layout ? layout->PlaceOf(Item_) : nullptr;
    const TcxGridRowPlace* row = item ? layout->PlaceOfRow(Controller_.FocusedRecord().RowIndex()) : nullptr;
    TRect bounds = row ? layout->CellBounds(*row, *item) : TRect();
    if (bounds.Empty() || bounds.Left < layout->RowsArea.Left || bounds.Top < layout->RowsArea.Top)
        Edit_->SetLeft(Parked);
    else
        Edit_->SetBoundsRect(bounds.Intersected(layout->RowsArea));
}

// Keys

void TcxGridEditingController::HandleKey(int& key, TShiftState) {
    switch (key) {
    case VK_RETURN:
        key = 0;
        Close(/*accept*/ true);
        break;
    case VK_ESCAPE: {
        if (Edit_ && Edit_->Edited())
            key = 0;
        Close(/*accept*/ false);
        break;
    }
    }
}

void TcxGridEditingController::HandleHostKey(int& key, TShiftState shift) {
    if (IsGridKeyWhileEditing(key))
        Controller_.HandleKeyDown(key, shift);
}
