#include "cxGrid.h"

#include "Guards.h"
#include "MessageQueue.h"
#include "cxGridCustomView.h"
#include "cxGridLevel.h"
#include "cxGridSite.h"

namespace {

constexpr int WM_RUNPASS = WM_USER + 1;

} // namespace

void TcxCustomGrid::Create(TComponent* owner) {
    RootLevel_ = NewOwned<TcxGridLevel>(nullptr);
    RootLevel_->SetGrid(this);
    TcxControl::Create(owner);
    SetBorderStyle(cxcbsDefault);
    SetTabStop(false);
    SetBounds(0, 0, 250, 200);
}

void TcxCustomGrid::Loaded() {
    TcxControl::Loaded();
    PostGridLayoutChange();
}

void TcxCustomGrid::BeforeDestruction() {
    ++ChangeLockCount_;
    TcxControl::BeforeDestruction();
}

void TcxCustomGrid::Destroy() {
    RootLevel_.reset();
    while (!Views_.empty())
        Free(Views_.back());
    TcxControl::Destroy();
}

// Levels and views

void TcxCustomGrid::AttachChildComponent(TcxControlChildComponent* component) {
    component->AttachToControl(this);
    if (auto* view = qobject_cast<TcxCustomGridView*>(component))
        Views_.push_back(view);
}

void TcxCustomGrid::DetachChildComponent(TcxControlChildComponent* component) {
    std::erase(Views_, component);
}

void TcxCustomGrid::GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const {
    TcxControl::GetChildren(visit, root);
    for (TcxCustomGridView* view : std::vector(Views_))
        if (view->Owner() == root)
            visit(view);
    RootLevel_->GetChildren(visit, root);
}

void TcxCustomGrid::SetActiveLevel(TcxGridLevel* level) {
    if (ActiveLevel_ == level)
        return;
    ActiveLevel_ = level;
    PostGridLayoutChange();
}

TcxCustomGridView* TcxCustomGrid::ActiveView() const {
    return ActiveLevel_ ? ActiveLevel_->GridView() : nullptr;
}

// Changes

void TcxCustomGrid::PostGridLayoutChange() {
    LayoutChanged_ = true;
    RequestPass();
}

void TcxCustomGrid::UnlockApplyingChanges() {
    if (ChangeLockCount_ > 0 && --ChangeLockCount_ == 0)
        RequestPass();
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

void TcxCustomGrid::WndProc(TMessage& message) {
    if (message.Msg != WM_RUNPASS)
        return TcxControl::WndProc(message);
    PassPosted_ = false;
    RunPass();
}

void TcxCustomGrid::RunPass() {
    if (InPass_ || ChangeLockCount_ > 0 || IsDestroying())
        return;
    const TcxHeldValue<bool> working(this, InPass_, true);
    WhileAlive(
        this,
        [&] {
            if (std::exchange(LayoutChanged_, false))
                PlaceActiveView();
        },
        [&] {
            for (const QPointer<TcxCustomGridView> view : std::vector(Views_.begin(), Views_.end()))
                if (view && view->Site() && view->HasChanges())
                    view->LayOut();
        });
}

void TcxCustomGrid::PlaceActiveView() {
    TcxCustomGridView* active = ActiveView();
    for (TcxCustomGridView* view : std::vector(Views_))
        if (view != active)
            view->ShowSite(nullptr);
    if (!active)
        return;
    if (!FocusedView_)
        FocusedView_ = active;
    active->ShowSite(this);
    active->Site()->SetBoundsRect(GetInnerArea());
}

void TcxCustomGrid::GeometryChanged() {
    TcxControl::GeometryChanged();
    PostGridLayoutChange();
}

void TcxCustomGrid::Paint() {
    TcxControl::Paint();
    DrawingCanvas().FillColor(GetInnerArea(), Color());
}
