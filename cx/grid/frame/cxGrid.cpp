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
void RenameSubComponents(const TComponent& main, const QString& oldName,
                         const std::vector<TComponent*>& parts) {
    if (oldName.isEmpty() || main.Name() == oldName)
        return;
    for (TComponent* part : parts) {
        const QString name = part->Name();
        if (part->Owner() != main.Owner() || name.size() <= oldName.size() ||
            !name.startsWith(oldName, Qt::CaseInsensitive))
            continue;
        try {
            part->SetName(main.Name() + name.mid(oldName.size()));
        } catch (const EComponentError&) { // the name is taken: it keeps its own
        }
    }
}

void TcxCustomGrid::SetName(const QString& name) {
    const QString old = Name();
    TcxControl::SetName(name);
    std::vector<TComponent*> parts(Views_.begin(), Views_.end());
    const std::function<void(const TcxGridLevel&)> addLevels = [&](const TcxGridLevel& level) {
        for (TcxGridLevel* child : level.Children()) {
            parts.push_back(child);
            addLevels(*child);
        }
    };
    addLevels(*RootLevel_);
    RenameSubComponents(*this, old, parts);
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
