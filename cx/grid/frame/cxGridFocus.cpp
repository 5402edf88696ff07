#include "Forms.h"
#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"

// Which of the views has the grid's focus. That view keeps it while the user is in another control.

TcxCustomGridView* TcxCustomGrid::FocusedView() const {
    return FocusedView_;
}

void TcxCustomGrid::MoveFocusToView(TcxCustomGridView* view) {
    if (view && !view->MayTakeFocus())
        return;
    if (!IsDestroying() && (view ? view->IsBeingDestroyed() : ActiveView() != nullptr))
        view = NextBestView();
    if (FocusedView_ == view)
        return;
    const bool hadKeys = IsFocusedNow();
    const QPointer<TcxCustomGridView> before = FocusedView_, next = view;
    const DestroyGuard guard(this);
    if (TcxCustomGridView* master = view ? view->OwningMasterView() : nullptr) {
        try {
            master->Controller().DetailViewFocused(*view);
        } catch (...) { // the record edited there is refused: the user stays with it
            if (!guard.Fired() && IsFocusedNow())
                GiveKeysToFocusedView();
            throw;
        }
    }
    if (guard.Fired() || FocusedView_ == next || (view && !(next && next->MayTakeFocus())))
        return;
    // While the user is in another control, its master may have taken the focus from other details.
    const bool isOnWay =
        FocusedView_ == before || (!hadKeys && FocusedView_ && view->IsDetailOf(*FocusedView_));
    if (!isOnWay && before && before->MayTakeFocus()) // a handler wants it elsewhere
        return;
    const QPointer<TcxCustomGridView> old = std::exchange(FocusedView_, view);
    const bool cutsTyping = old && !old->MayTakeFocus() && old->Controller().IsTyping();
    if (old) {
        try {
            old->FocusStateChanged(false);
        } catch (...) { // the value edited there is refused: the user stays in the old view
            if (!guard.Fired() && FocusedView_ == next)
                FocusedView_ = nullptr; // leaving `next` would try to save the same record again
            if (!guard.Fired() && old)
                MoveFocusToView(old);
            throw;
        }
    }
    if (guard.Fired() || FocusedView_ != next)
        return;
    WhileAlive(
        this,
        [&] {
            if (next && next->Level())
                next->Level()->TopLevel().Activate(true);
        },
        [&] {
            if (next)
                next->FocusStateChanged(true);
        },
        [&] {
            if (next && cutsTyping)
                next->Controller().RefuseTyping();
        },
        [&] { // a handler may raise when the view comes into sight
            InAnyCase(
                this,
                [&] {
                    if (next)
                        next->Controller().ViewGotFocus();
                },
                [&] { hadKeys ? GiveKeysToFocusedView() : KeepKeysForFocusedView(); });
        },
        [&] {
            if (next) // DoEnter isn't called for a window that contains the one that had the focus
                next->Controller().SiteGotFocus();
        },
        [&] {
            if (!IsDestroying())
                OnFocusedViewChanged(this, old, next);
        });
}

// A master of the focused view, else the first top level's view
TcxCustomGridView* TcxCustomGrid::NextBestView() const {
    const auto fits = [](const TcxCustomGridView* view) {
        return view && !view->IsBeingDestroyed() && view->MayTakeFocus();
    };
    for (TcxCustomGridView* view = FocusedView_; view; view = view->OwningMasterView())
        if (view != FocusedView_ && fits(view))
            return view;
    if (fits(ActiveView()))
        return ActiveView();
    for (const TcxGridLevel* level : RootLevel_->Children())
        if (fits(level->GridView()))
            return level->GridView();
    return nullptr;
}

void TcxCustomGrid::CheckFocusedView() {
    if (!FocusedView_ || FocusedView_->MayTakeFocus())
        return;
    TcxCustomGridView* active = ActiveView();
    MoveFocusToView(active && active->MayTakeFocus() ? active : nullptr);
}

void TcxCustomGrid::SetTabStop(bool tabStop) {
    TabStop_ = tabStop;
    if (FocusedView_)
        FocusedView_->ApplyTabStop();
}

bool TcxCustomGrid::TakesTab() const {
    const TcxCustomGridView* view = ActiveView();
    return TabStop_ && view && !(view->Site() && view->Site()->Parent());
}

// The keys

bool TcxCustomGrid::IsFocusedNow() const {
    if (TcxControl::IsFocusedNow())
        return true;
    // An editor counts as focused while its own popup window has the focus.
    const TForm* form = GetParentForm(this);
    const TWinControl* control = form ? form->ActiveControl() : nullptr;
    if (!control || !ContainsControl(control))
        return false;
    for (; control != this; control = control->Parent()) {
        const auto* own = qobject_cast<const TcxControl*>(control);
        if (own ? own->IsFocusedNow() : control->Focused())
            return true;
    }
    return false;
}

void TcxCustomGrid::FocusSwitched() {
    WhileAlive(
        this, [&] { TcxControl::FocusSwitched(); },
        [&] {
            if (Focused())
                GiveKeysToFocusedView();
        });
}

// The grid's own window has the focus until the window of the focused view can take it.
void TcxCustomGrid::GiveKeysToFocusedView() {
    TcxGridSite* site = FocusedView_ ? FocusedView_->Site() : nullptr;
    if (site && site->FocusPossible()) {
        if (!site->IsFocusedNow())
            site->SetFocus();
    } else if (!Focused() && FocusPossible()) {
        SetFocus();
    }
}

// A form in the background stays there. The view has the focus once the user returns to the form.
void TcxCustomGrid::KeepKeysForFocusedView() {
    TForm* form = GetParentForm(this);
    TcxGridSite* site = FocusedView_ ? FocusedView_->Site() : nullptr;
    if (site && site->CanFocus() && !form->Active() && form->ActiveControl() &&
        ContainsControl(form->ActiveControl()))
        form->SetActiveControl(site);
}

void TcxCustomGrid::ControlFocusChanged() {
    const bool focused = IsFocusedNow();
    if (IsDestroying() || std::exchange(HadFocus_, focused) == focused)
        return;
    for (TcxCustomGridView* view : Views_)
        view->PostViewRepaint();
}
