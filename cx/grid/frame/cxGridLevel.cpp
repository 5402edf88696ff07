#include "cxGridLevel.h"

#include "cxGrid.h"
#include "cxGridCustomView.h"

void TcxGridLevel::SetGridView(TcxCustomGridView* view) {
    if (GridView_ == view)
        return;
    if (view && view->Level())
        view->Level()->SetGridView(nullptr);
    if (GridView_)
        GridView_->AttachToLevel(nullptr);
    GridView_ = view;
    if (view) {
        if (Grid_)
            view->AttachToControl(Grid_);
        view->AttachToLevel(this);
    }
    if (Grid_)
        Grid_->PostGridLayoutChange();
}

void TcxGridLevel::AddChild(TcxGridLevel* child) {
    Children_.push_back(child);
    child->Parent_ = this;
    child->Grid_ = Grid_;
    if (!Grid_)
        return;
    if (!Grid_->ActiveLevel())
        Grid_->SetActiveLevel(child);
    Grid_->PostGridLayoutChange();
}

void TcxGridLevel::RemoveChild(TcxGridLevel* child) {
    std::erase(Children_, child);
    child->Parent_ = nullptr;
    if (Grid_ && Grid_->ActiveLevel() == child)
        Grid_->SetActiveLevel(Children_.empty() ? nullptr : Children_.front());
}

TComponent* TcxGridLevel::GetParentComponent() const {
    if (Parent_ && !Parent_->Parent_)
        return Grid_;
    return Parent_;
}

void TcxGridLevel::SetParentComponent(TComponent* parent) {
    if (auto* grid = qobject_cast<TcxCustomGrid*>(parent))
        grid->RootLevel()->AddChild(this);
    else if (auto* level = qobject_cast<TcxGridLevel*>(parent))
        level->AddChild(this);
}

void TcxGridLevel::GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const {
    for (TcxGridLevel* child : std::vector(Children_))
        if (child->Owner() == root)
            visit(child);
}

void TcxGridLevel::Destroy() {
    while (!Children_.empty())
        Free(Children_.back());
    SetGridView(nullptr);
    if (Parent_)
        Parent_->RemoveChild(this);
    TComponent::Destroy();
}
