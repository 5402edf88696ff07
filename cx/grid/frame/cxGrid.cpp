#include "cxGrid.h"

#include "Guards.h"
#include "cxGridCustomView.h"

void TcxCustomGrid::Create(TComponent* owner) {
    RootLevel_ = NewOwned<TcxGridLevel>(nullptr);
    RootLevel_->JoinGrid(this);
    RootLevel_->Options()->SetDetailFrameWidth(0);
    TcxControl::Create(owner);
    SetBorderStyle(cxcbsDefault);
    SetBounds(0, 0, 250, 200);
}

void TcxCustomGrid::Loaded() {
    TcxControl::Loaded();
    PostGridLayoutChange();
}

void TcxCustomGrid::BeforeDestruction() {
    LockChanges();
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
    if (component->Control())
        component->Control()->DetachChildComponent(component);
    component->AttachToControl(this);
    if (auto* view = qobject_cast<TcxCustomGridView*>(component))
        Views_.push_back(view);
}

void TcxCustomGrid::DetachChildComponent(TcxControlChildComponent* component) {
    std::erase(Views_, component);
    component->AttachToControl(nullptr);
}

void TcxCustomGrid::GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const {
    TcxControl::GetChildren(visit, root);
    for (TcxCustomGridView* view : std::vector(Views_))
        if (view->Owner() == root)
            visit(view);
    RootLevel_->GetChildren(visit, root);
}

// Views and levels that carry the grid's name in theirs follow it.
void TcxCustomGrid::SetName(const QString& name) {
    const QString old = Name();
    TcxControl::SetName(name);
    if (old.isEmpty() || Name() == old)
        return;
    const auto rename = [&](TComponent* part) {
        const QString partName = part->Name();
        if (part->Owner() != Owner() || partName.size() <= old.size() ||
            !partName.startsWith(old, Qt::CaseInsensitive))
            return;
        try {
            part->SetName(Name() + partName.mid(old.size()));
        } catch (const EComponentError&) { // the name is taken: it keeps its own
        }
    };
    std::ranges::for_each(std::vector(Views_), rename);
    const std::function<void(TcxGridLevel&)> renameLevels = [&](TcxGridLevel& level) {
        for (TcxGridLevel* child : std::vector(level.Children())) {
            rename(child);
            renameLevels(*child);
        }
    };
    renameLevels(*RootLevel_);
}

void TcxCustomGrid::SetActiveLevel(TcxGridLevel* level) {
    if (!level && !IsDestroying())
        level = RootLevel_->FirstVisibleChild();
    if (ActiveLevel_ == level)
        return;
    ActiveLevel_ = level;
    PostGridSizeChange();
    WhileAlive(
        this,
        [&] {
            if (level && !IsLoading() && !IsDestroying())
                ActiveTabChanged(level);
        },
        [&] { MoveFocusToView(ActiveView()); });
}

TcxCustomGridView* TcxCustomGrid::ActiveView() const {
    return ActiveLevel_ ? ActiveLevel_->GridView() : nullptr;
}

// Looks

void TcxCustomGrid::LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) {
    TcxControl::LookAndFeelUpdated(sender, changed);
    for (TcxCustomGridView* view : Views_)
        view->LookAndFeelUpdated();
    PostGridSizeChange();
}

void TcxCustomGrid::Paint() {
    TcxControl::Paint();
    DrawingCanvas().FillColor(GetInnerArea(), Color());
}
