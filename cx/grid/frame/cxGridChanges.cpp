#include "FormNotices.h"
#include "Forms.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"
#include "cxGridSite.h"

namespace {

constexpr int WM_RUNPASS = WM_USER + 1;

} // namespace

void TcxCustomGrid::PostGridLayoutChange() {
    if (IsLoading() || IsDestroying())
        return;
    (ChangeLockCount_ > 0 ? HeldLayoutChange_ : LayoutChanged_) = true;
    RequestPass();
}

void TcxCustomGrid::PostGridSizeChange() {
    for (TcxCustomGridView* view : Views_)
        view->PostSizeChange();
    PostGridLayoutChange();
}

void TcxCustomGrid::GeometryChanged() {
    TcxControl::GeometryChanged();
    PostGridLayoutChange();
}

void TcxCustomGrid::AfterFontChange() {
    PostGridSizeChange();
    TcxControl::AfterFontChange();
}

void TcxCustomGrid::UnlockApplyingChanges() {
    Unlock(/*apply*/ true);
}

void TcxCustomGrid::UnlockDiscardingChanges() {
    Unlock(/*apply*/ false);
}

void TcxCustomGrid::Unlock(bool apply) {
    if (ChangeLockCount_ == 0 || --ChangeLockCount_ > 0)
        return;
    LayoutChanged_ |= std::exchange(HeldLayoutChange_, false) && apply;
    for (TcxCustomGridView* view : Views_)
        view->EndHolding(apply);
    if (HasChanges())
        RequestPass();
}

bool TcxCustomGrid::HasChanges() const {
    return LayoutChanged_ ||
           std::ranges::any_of(Views_, [](const TcxCustomGridView* view) { return view->HasChanges(); });
}

void TcxCustomGrid::RequestPass() {
    if (PassPosted_ || InPass_ || ChangeLockCount_ > 0 || !HandleAllocated())
        return;
    PassPosted_ = true;
    PostMessage(Handle(), WM_RUNPASS);
}

void TcxCustomGrid::CreateWnd() {
    PassPosted_ = false; // the message went with the old window
    TcxControl::CreateWnd();
    RequestPass();
}

namespace {

// Also when the user has left the grid long ago: going to a button, for example, doesn't save the record.
template <class TSave>
void SaveWhatIsEdited(const std::vector<TcxCustomGridView*>& views, TSave save) {
    const std::vector<QPointer<TcxCustomGridView>> held(views.begin(), views.end());
    for (const auto& view : held)
        if (view && view->Site())
            save(view->Controller());
}

bool EditsTableOn(const TForm& form) {
    for (const TWinControl* control = form.ActiveControl(); control; control = control->Parent())
        if (const auto* site = qobject_cast<const TcxGridSite*>(control))
            return site->GridView()->DataController()->Editing().InEditState();
    return false;
}

// Shows the view whose record can't be saved and gives it the focus, so that the user sees what the error
// message is about, and can correct the record.
void LeadTo(TcxCustomGridView& view) {
    TcxCustomGrid* grid = view.Grid();
    const TForm* form = GetParentForm(grid);
    if (!form || EditsTableOn(*form))
        return;
    WhileAlive(
        &view,
        [&] {
            if (grid->Visible())
                grid->Show(); // with its page
        },
        [&] {
            if (view.Site() && view.Site()->FocusPossible())
                view.Site()->SetFocus();
        });
}

void SaveBeforeClosing(TcxCustomGridController& controller) {
    const QPointer<TcxCustomGridView> view = &controller.GridView();
    try {
        controller.CloseEditing();
    } catch (...) {
        if (view && !view->IsGoing())
            DespiteErrors([&] { LeadTo(*view); });
        throw;
    }
}

} // namespace

void TcxCustomGrid::WndProc(TMessage& message) {
    if (message.Msg == CM_FORMCLOSING) // an error in one view keeps the form open
        return SaveWhatIsEdited(Views_, SaveBeforeClosing);
    const TForm* form = message.Msg == CM_FOCUSCHANGED ? GetParentForm(this) : nullptr;
    if (form && !form->Visible()) // it was hidden: after an error in one view the others are still saved
        return SaveWhatIsEdited(
            Views_, [](TcxCustomGridController& view) { DespiteErrors([&] { view.SiteLostFocus(); }); });
    if (message.Msg != WM_RUNPASS)
        return TcxControl::WndProc(message);
    PassPosted_ = false;
    RunPass();
}

// Changes that handlers make during a pass wait for the next painting, so that input gets its turn in
// between.
void TcxCustomGrid::RunPass() {
    if (InPass_ || ChangeLockCount_ > 0 || IsDestroying())
        return;
    const TcxHeldValue<bool> working(this, InPass_, true);
    const bool whole = std::exchange(LayoutChanged_, false);
    std::vector<QPointer<TcxCustomGridView>> changed;
    WhileAlive(
        this,
        [&] {
            if (whole)
                PlaceActiveView();
        },
        [&] { LayOutChangedViews(changed); },
        [&] {
            if (Focused())
                GiveKeysToFocusedView();
        },
        [&] { TellOfLayouts(whole, changed); },
        [&] {
            if (LayoutChanged_)
                Invalidate();
            for (TcxCustomGridView* view : Views_)
                if (view->HasChanges() && view->Site())
                    view->Site()->Invalidate();
        });
}

void TcxCustomGrid::TellOfLayouts(bool whole, const std::vector<QPointer<TcxCustomGridView>>& changed) {
    if (whole)
        return OnLayoutChanged(this, nullptr);
    const DestroyGuard guard(this);
    for (const auto& view : changed)
        if (view && !guard.Fired())
            OnLayoutChanged(this, view);
}

// A master is laid out before its details, since it may move them.
void TcxCustomGrid::LayOutChangedViews(std::vector<QPointer<TcxCustomGridView>>& changed) {
    const DestroyGuard guard(this);
    for (size_t i = 0; i < Views_.size(); ++i) {
        const QPointer<TcxCustomGridView> view = Views_[i];
        if (!view->Site() || !view->Site()->Parent())
            continue;
        if (view->HasChanges())
            view->LayOut();
        if (guard.Fired())
            return;
        if (view && std::exchange(view->LaidOut_, false))
            changed.push_back(view);
    }
}

void TcxCustomGrid::PlaceActiveView() {
    TcxGridDetailsArea topLevels(*this);
    WhileAlive(
        this,
        [&] {
            for (const QPointer<TcxCustomGridView> view : std::vector(Views_.begin(), Views_.end()))
                if (view && view != ActiveView() && !view->HasMasterRelation())
                    view->ShowSite(nullptr);
        },
        [&] { topLevels.Place(GetInnerArea(), GetInnerArea()); },
        [&] {
            TopLevels_ = std::move(topLevels);
            if (ActiveView())
                ActiveView()->NoteChange(gcLayout);
            Invalidate();
        });
}
