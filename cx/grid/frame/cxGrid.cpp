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
    FreeAll(Views_);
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
        } catch (const EComponentError&) { // the name is taken: the part keeps its old one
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
    PostGridLayoutChange();
    WhileAlive(
        this,
        [&] {
            if (level && !IsLoading() && !IsDestroying())
                ActiveTabChanged(level);
        },
        [&] {
            TcxCustomGridView* view = ActiveView();
            if (!view || !FocusedView_ || !FocusedView_->IsDetailOf(*view)) // else details have led here
                MoveFocusToView(view);
        });
}

TcxCustomGridView* TcxCustomGrid::ActiveView() const {
    return ActiveLevel_ ? ActiveLevel_->GridView() : nullptr;
}

// Looks

void TcxCustomGrid::LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) {
    TcxControl::LookAndFeelUpdated(sender, changed);
    PostGridSizeChange();
}

void TcxCustomGrid::WMNCPaint(TMessage& message) {
    TCanvas canvas(*message.Context);
    Frame_.Paint(canvas, TRect::Bounds(0, 0, Width(), Height()), Color());
}

void TcxCustomGrid::Paint() {
    std::optional<TcxGridDetailsArea> topLevels;
    WhileAlive(
        this,
        [&] {
            if (LayoutChanged_)
                RunPass();
        },
        [&] { TcxControl::Paint(); },
        [&] {
            topLevels = TopLevels_;
            if (topLevels)
                topLevels->Paint(DrawingCanvas());
        },
        [&] { DrawingCanvas().FillColor(GetInnerArea(), Color()); });
}

// The tabs of the top levels

TcxGridHitTest TcxCustomGrid::HitTestAt(TPoint point) {
    RunPass();
    return TopLevels_ ? TopLevels_->HitTestAt(point) : TcxGridHitTest();
}

void TcxCustomGrid::PrepareMouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::PrepareMouseDown(button, shift, x, y); },
        [&] {
            const TcxGridLevelTab* tab = TopLevels_ ? TopLevels_->TabAt({x, y}) : nullptr;
            if (tab)
                TopLevels_->ActivateLevel(tab->Level);
        });
}

void TcxCustomGrid::MouseMove(TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::MouseMove(shift, x, y); },
        [&] {
            if (TopLevels_)
                TopLevels_->TrackMouse(TPoint{x, y});
        });
}

void TcxCustomGrid::PointerLeft(TControl* control) {
    if (TopLevels_)
        TopLevels_->TrackMouse({});
    TcxControl::PointerLeft(control);
}

bool TcxCustomGrid::DesignMouseHit(TPoint point, TShiftState shift) const {
    return TcxControl::DesignMouseHit(point, shift) ||
           (shift.testFlag(ssLeft) && TopLevels_ && TopLevels_->TabAt(point));
}

void TcxCustomGrid::DragOver(QObject* source, int x, int y, TDragState state, bool& accept) {
    WhileAlive(
        this, [&] { TcxControl::DragOver(source, x, y, state, accept); },
        [&] {
            const TcxGridHitTest hit = HitTestAt({x, y});
            if (!DragOpening_ || state == dsDragLeave || hit.HitCode != ghtLevelTab)
                return DragOpener_.Stop();
            DragOpener_.RestOver(hit, DragOpeningWaitTime_, [level = hit.Level] {
                if (level)
                    level->Activate(true);
            });
        });
}

void TcxCustomGrid::DragDrop(QObject* source, int x, int y) {
    DragOpener_.Stop();
    TcxControl::DragDrop(source, x, y);
}
