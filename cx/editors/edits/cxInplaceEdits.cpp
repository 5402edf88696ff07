#include "cxInplaceEdits.h"

#include "Forms.h"
#include "Input.h"
#include "Pointer.h"

TcxCustomEdit* TcxInplaceEditList::EditForProperties(TcxCustomEditProperties* properties) {
    auto found =
        std::ranges::find_if(Items_, [&](const TItem& item) { return item.Properties == properties; });
    if (found == Items_.end()) {
        Owned<TcxCustomEdit> edit(properties->EditControlClass().New(nullptr, /*isInplace*/ true));
        edit->SetVisible(false);
        Items_.push_back({properties, std::move(edit)});
        found = Items_.end() - 1;
    }
    TcxCustomEdit* edit = found->Edit.get();
    edit->WithoutEvents([&] { edit->OwnProperties()->Assign(properties); });
    return edit;
}

TcxCustomEdit* TcxInplaceEditList::EditForPropertiesClass(ClassOf<TcxCustomEditProperties> propertiesClass) {
    for (const TItem& item : Items_)
        if (item.Edit->CurrentProperties()->metaObject() == propertiesClass.MetaObject())
            return item.Edit.get();
    const Owned<TcxCustomEditProperties> prototype(propertiesClass.New(nullptr));
    Owned<TcxCustomEdit> edit(prototype->EditControlClass().New(nullptr, /*isInplace*/ true));
    return Items_.emplace_back(TItem{edit->OwnProperties(), std::move(edit)}).Edit.get();
}

void TcxInplaceEditList::ReturnListItems(const TcxCustomEdit& edit) {
    for (const TItem& item : Items_)
        if (item.Edit.get() == &edit && item.Properties)
            edit.OwnProperties()->CopyListItemsTo(*item.Properties);
}

void TcxInplaceEditList::DiscardEdit(const TcxCustomEditProperties* properties) {
    std::erase_if(Items_, [&](const TItem& item) { return item.Properties == properties; });
}

// While OnExit runs the edit still has the focus, but ActiveControl is already the control that gets it.
// SetActiveControl leaves a window in the background there.
void ReturnFocusToHost(const TcxCustomEdit& edit, TWinControl* host) {
    TForm* form = GetParentForm(host);
    if (form && edit.ContainsControl(form->ActiveControl()) && host->CanFocus())
        form->SetActiveControl(host);
}

// The edit over its cell

void TcxCustomEdit::ShowCellValue(const TVariant& value) {
    const TcxHeldValue<bool> unlocked(this, ValueLocked_, false);
    const TcxHeldValue<bool> byHost(this, UserEditing_, false);
    const TcxHeldValue<bool> notOfUser(this, TellingOfUser_, false);
    WithoutEvents([&] { SetEditValue(value); });
}

void TcxCustomEdit::ActivateInplace(std::shared_ptr<TcxCustomEditData>&) {
    const auto focus = [this] {
        if (HandleAllocated() && CanFocus())
            SetFocus();
    };
    if (!WhileAlive(
            this, [this] { SetVisible(true); }, focus, [this] { SyncDisplayWithEditValue(); }))
        return;
    if (CurrentProperties()->AutoSelect())
        SelectAllText();
    else
        ScrollToStart();
    SetModified(false);
    Flags_ = {};
}

// The key that began the editing is typed into the edit.
void TcxCustomEdit::ActivateInplaceByKey(QChar key, std::shared_ptr<TcxCustomEditData>& editData) {
    if (WhileAlive(this, [&] { ActivateInplace(editData); }) && ResendsActivationChar(key))
        InnerOrSelf()->Perform({.Msg = WM_CHAR, .Char = key});
}

// The press that began the editing goes to the edit, too. `point` is in the coordinates of the parent.
void TcxCustomEdit::ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                           std::shared_ptr<TcxCustomEditData>& editData) {
    TakeSecondClick(); // forgets the first click in another cell
    ScrollToStart();   // from where the cell is painted
    NoteSeenText();
    if (!WhileAlive(this, [&] { ActivateInplace(editData); }))
        return;
    const bool pressed = shift.testFlag(ssLeft);
    TWinControl* target = this;
    TPoint place = point - TPoint{Left(), Top()};
    if (InnerControl() && InnerEditShown() && InnerControl()->BoundsRect().Contains(place)) {
        target = InnerControl();
        place = place - TPoint{target->Left(), target->Top()};
        if (pressed) // the press counts where the text was painted
            ScrollToStart();
        else if (!CurrentProperties()->AutoSelect())
            PutCaretAt(place);
    }
    if (PassPress(target, {.Msg = pressed ? WM_LBUTTONDOWN : WM_LBUTTONUP, .Point = place, .Shift = shift}) &&
        target->MouseCapture() && !CurrentShiftState().testFlag(ssLeft))
        target->SetMouseCapture(false);
}

bool TcxCustomEdit::PassPress(TWinControl* target, TMessage press) {
    return WhileAlive(
        this, [&] { target->Perform(press); },
        [&] { PointerIsOver(target); }, // else `target` would learn that only from the release
        [] { UpdatePointerShape(); }, [&] { BegunByPress_ = true; });
}

bool TcxCustomEdit::TakeSecondClick() {
    return std::exchange(BegunByPress_, false) && IsSecondPress();
}

bool TcxCustomEdit::DeactivateInplace() {
    return TakeDisplayValue() && WhileAlive(this, [this] { SyncDisplayWithEditValue(); });
}
