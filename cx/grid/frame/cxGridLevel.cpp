#include "cxGridLevel.h"

#include "Asking.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "UsableSize.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxSavingEdits.h"

// Options

void TcxGridLevelOptions::Assign(const TPersistent* source) {
    const auto* options = qobject_cast<const TcxGridLevelOptions*>(source);
    if (!options)
        return TPersistent::Assign(source);
    SetDetailFrameColor(options->DetailFrameColor());
    SetDetailFrameWidth(options->DetailFrameWidth());
    SetDetailTabsPosition(options->DetailTabsPosition());
}

void TcxGridLevelOptions::SetDetailFrameColor(TColor color) {
    if (std::exchange(DetailFrameColor_, color) != color)
        Level_->PostGridChange();
}

TColor TcxGridLevelOptions::EffectiveFrameColor() const {
    if (DetailFrameColor_ != clDefault || !Level_->Grid())
        return DetailFrameColor_;
    return Level_->Grid()->PainterClass()->StdSeparatorColor();
}

void TcxGridLevelOptions::SetDetailFrameWidth(int width) {
    width = UsableSize(width);
    if (std::exchange(DetailFrameWidth_, width) != width)
        Level_->PostGridChange();
}

void TcxGridLevelOptions::SetDetailTabsPosition(TcxGridDetailTabsPosition position) {
    if (std::exchange(DetailTabsPosition_, position) != position)
        Level_->PostGridChange();
}

// Details

TcxGridDetailLink::TcxGridDetailLink(Owned<TcxCustomGridView> view) : View_(view.release()) {}

TcxGridDetailLink::~TcxGridDetailLink() {
    FreeLater(View_);
}

TcxCustomGridView* TcxGridDetailLink::View() const {
    return View_;
}

// The view that the event chooses, or none.
TcxCustomGridView* TcxGridLevel::PatternFor(const TcxCustomDataController& data, int masterRecord) {
    if (!OnGetGridView)
        return Visible_ ? GridView_ : nullptr;
    const TcxCustomGridRecord master(qobject_cast<TcxCustomGridTableView*>(data.Owner()),
                                     data.RowOfRecord(masterRecord, /*makeVisible*/ false));
    const QPointer<TcxCustomGridView> usual = GridView_;
    TcxCustomGridView* chosen = usual;
    TcxCustomGridView* const before = chosen;
    OnGetGridView(this, master, chosen);
    return Visible_ && (chosen != before || usual) ? chosen : nullptr;
}

// Assigning the pattern runs handlers before the new view is linked. When they remove the relation, the
// record or the pattern, the record has no details here.
std::unique_ptr<TcxGridDetailLink> TcxGridLevel::ViewForMasterRecord(TcxCustomDataRelation& relation,
                                                                     int masterRecord) {
    const TAsking making(Whole());
    TcxCustomDataController& data = relation.OwnerController();
    const DestroyGuard gone(this), dataGone(&data);
    const auto hasDetails = [&] {
        return !gone.Fired() && !dataGone.Fired() && masterRecord < data.StoredRecordCount() &&
               data.Details().RelationList().FindByItem(this) == &relation;
    };
    TcxCustomGridView* pattern = PatternFor(data, masterRecord);
    if (!pattern || !hasDetails())
        return std::make_unique<TcxGridDetailLink>(nullptr);
    Owned<TcxCustomGridView> clone(ClassOf<TcxCustomGridView>::Of(pattern).New(Grid_));
    Grid_->AttachChildComponent(clone.get());
    TcxGridViewUpdate update(*clone, /*isSilent*/ true);
    clone->AssignPattern(*pattern);
    clone->DataController()->Details().RelationList().CopyFrom(
        pattern->DataController()->Details().RelationList());
    if (pattern->IsGoing() || clone->IsGoing() || !hasDetails()) {
        clone.reset();
    } else {
        clone->DataController()->LinkToRelation(&relation, masterRecord);
        clone->AttachToLevel(this);
        pattern->AddClone(clone.get());
    }
    update.Close();
    return std::make_unique<TcxGridDetailLink>(std::move(clone));
}

// Saves what is edited in `view` and in the parent level's view, whose records get other details and are read
// anew. Views that are being freed save nothing.
static bool SaveEditedAround(const TcxGridLevel& level, TcxCustomGridView* view) {
    const DestroyGuard gone(&level);
    for (const QPointer<TcxCustomGridView>& each :
         {QPointer(view), QPointer(level.Parent() ? level.Parent()->GridView() : nullptr)})
        if (!gone.Fired() && each && each->DataController())
            SaveEdited(*each->DataController());
    return !gone.Fired();
}

// Tells the parent's view that this level shows the details of its records.
void TcxGridLevel::LinkToParent() {
    const DestroyGuard guard(this);
    TcxCustomGridView* master = Parent_->GridView();
    if (master && !master->IsBeingDestroyed()) {
        TcxCustomDataRelationList& relations = master->DataController()->Details().RelationList();
        relations.AddRelation(this);
        if (guard.Fired())
            return;
        master = Parent_ ? Parent_->GridView() : nullptr;
        Relation_ = master ? master->DataController()->Details().RelationList().FindByItem(this) : nullptr;
    }
    AttachViewToRelation();
}

// An exception from a handler is ignored, so that the other levels lose their relations, too: the list may be
// about to go.
void TcxGridLevel::FreeRelation() {
    if (TcxCustomDataRelation* relation = std::exchange(Relation_, nullptr))
        DespiteErrors([&] { relation->List().FreeRelation(relation); });
}

void TcxGridLevel::AttachViewToRelation() {
    if (GridView_ && !GridView_->IsBeingDestroyed())
        GridView_->DataController()->AssignRelation(Visible_ ? Relation_ : nullptr,
                                                    /*detailLevel*/ Parent_ && !IsTopLevel());
}

// Life

void TcxGridLevel::Create(TComponent* owner) {
    Options_ = NewOwned<TcxGridLevelOptions>(this);
    Styles_ = NewOwned<TcxGridLevelStyles>(this);
    TComponent::Create(owner);
}

// Saves what is edited in the parent's view. What is typed in the level's own view is lost with its place.
void TcxGridLevel::BeforeDestruction() {
    DespiteErrors([&] { SaveEditedAround(*this, nullptr); });
    TComponent::BeforeDestruction();
    if (GridView_)
        DespiteErrors([&] { GridView_->Controller().CloseEditing(); });
}

void TcxGridLevel::Destroy() {
    FreeAll(Children_);
    DespiteErrors([&] { SetGridView(nullptr); });
    if (Parent_)
        DespiteErrors([&] { Parent_->RemoveChild(this); });
    TComponent::Destroy();
}

bool TcxGridLevel::IsGoing() const {
    return TComponent::IsGoing() || (Grid_ && Grid_->IsGoing());
}

const TPersistent* TcxGridLevel::Whole() const {
    return Grid_ ? Grid_->Whole() : nullptr;
}

// Settings

void TcxGridLevel::PostGridChange() {
    if (Grid_)
        Grid_->PostGridSizeChange();
}

void TcxGridLevel::SetCaption(const QString& caption) {
    if (std::exchange(Caption_, caption) != caption)
        PostGridChange();
}

void TcxGridLevel::SetMaxDetailHeight(int height) {
    height = UsableSize(height);
    if (std::exchange(MaxDetailHeight_, height) != height)
        PostGridChange();
}

int TcxGridLevel::LimitDetailHeight(int height) const {
    height = std::max(height, 0);
    return MaxDetailHeight_ == 0 ? height : std::min(height, MaxDetailHeight_);
}

void TcxGridLevel::SetVisible(bool visible) {
    if (visible == Visible_ || !SaveEditedAround(*this, GridView_))
        return;
    Visible_ = visible;
    AttachViewToRelation();
    if (!Grid_)
        return;
    const QPointer<TcxCustomGrid> grid = Grid_;
    WhileAlive(
        this,
        [&] {
            if (Parent_ && Parent_->GridView())
                Parent_->GridView()->DetailLevelsChanged();
        },
        [&] {
            if (!visible)
                Activate(false);
            else if (!Grid_->ActiveLevel())
                Activate(true);
        });
    if (grid) {
        grid->PostGridSizeChange();
        grid->CheckFocusedView();
    }
}

TcxCustomGridView* TcxGridLevel::GridView() const {
    return GridView_;
}

// The details of a view that comes or goes are freed. That moves the focus, so handlers run, also those of a
// dying level.
void TcxGridLevel::SetGridView(TcxCustomGridView* view) {
    if (GridView_ == view)
        return;
    const QPointer<TcxGridLevel> self = this;
    const QPointer<TcxCustomGridView> old = GridView_, next = view;
    const bool goes = IsGoing() || (old && old->IsGoing()); // nothing may hold it up
    if (!goes && !SaveEditedAround(*this, old))
        return;
    if (next && next->Level())
        next->Level()->SetGridView(nullptr);
    if (self)
        LetGoOfView();
    if (self) {
        GridView_ = next;
        if (next)
            TakeView(*next);
    }
    if (self)
        PostGridChange();
    if (self && next && next == GridView_ &&
        ((old && old->IsGridFocusedView()) || (Grid_ && !Grid_->FocusedView())))
        next->ChangeGridFocus(true);
    if (self && Grid_)
        Grid_->CheckFocusedView();
    if (old && !old->IsBeingDestroyed())
        old->ReturnToParentControl();
}

void TcxGridLevel::LetGoOfView() {
    const QPointer<TcxCustomGridView> old = GridView_;
    if (!old)
        return;
    ForEachChild(&TcxGridLevel::FreeRelation);
    if (!old)
        return;
    old->AttachToLevel(nullptr);
    if (!old->IsBeingDestroyed())
        old->DataController()->AssignRelation(nullptr, /*detailLevel*/ false);
}

void TcxGridLevel::TakeView(TcxCustomGridView& view) {
    if (Grid_ && view.Grid() != Grid_)
        Grid_->AttachChildComponent(&view);
    view.AttachToLevel(this);
    WhileAlive(
        this, [&] { AttachViewToRelation(); }, [&] { ForEachChild(&TcxGridLevel::LinkToParent); });
}

// In the tree

void TcxGridLevel::ForEachChild(void (TcxGridLevel::*act)()) {
    for (const auto& child : std::vector<QPointer<TcxGridLevel>>(Children_.begin(), Children_.end()))
        if (child && child->Parent_ == this)
            (child->*act)();
}

void TcxGridLevel::AddChild(TcxGridLevel* child) {
    if (!SaveEditedAround(*this, GridView_))
        return;
    if (child->Parent_)
        child->Parent_->RemoveChild(child);
    Children_.push_back(child);
    child->Parent_ = this;
    child->JoinGrid(Grid_);
    child->LinkToParent();
    if (!Grid_)
        return;
    if (IsRoot() && !Grid_->ActiveLevel())
        Grid_->SetActiveLevel(nullptr);
    PostGridChange();
}

void TcxGridLevel::JoinGrid(TcxCustomGrid* grid) {
    Grid_ = grid;
    if (grid && GridView_ && GridView_->Grid() != grid)
        grid->AttachChildComponent(GridView_);
    for (TcxGridLevel* child : Children_)
        child->JoinGrid(grid);
}

void TcxGridLevel::RemoveChild(TcxGridLevel* child) {
    std::erase(Children_, child);
    const bool wasActive = child->IsActive();
    child->FreeRelation();
    child->Parent_ = nullptr;
    if (!Grid_)
        return;
    if (wasActive)
        Grid_->SetActiveLevel(nullptr);
    PostGridChange();
}

std::vector<TcxGridLevel*> TcxGridLevel::VisibleChildren() const {
    std::vector<TcxGridLevel*> visible;
    std::copy_if(Children_.begin(), Children_.end(), std::back_inserter(visible),
                 [](const TcxGridLevel* child) { return child->Visible_; });
    return visible;
}

TcxGridLevel* TcxGridLevel::FirstVisibleChild() const {
    const auto found = std::find_if(Children_.begin(), Children_.end(),
                                    [](const TcxGridLevel* child) { return child->Visible_; });
    return found == Children_.end() ? nullptr : *found;
}

int TcxGridLevel::IndexInParent() const {
    if (!Parent_)
        return -1;
    const auto& siblings = Parent_->Children_;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

bool TcxGridLevel::IsActive() const {
    return Grid_ && Grid_->ActiveLevel() == this;
}

void TcxGridLevel::Activate(bool active) {
    if (active != IsActive() && (!active || IsTopLevel()))
        Grid_->SetActiveLevel(active ? this : nullptr);
}

TcxGridLevel& TcxGridLevel::TopLevel() {
    return !Parent_ || IsTopLevel() ? *this : Parent_->TopLevel();
}

bool TcxGridLevel::IsVisibleChain() const {
    return Visible_ && (!Parent_ || Parent_->IsVisibleChain());
}

bool TcxGridLevel::IsShownNow() const {
    return Visible_ && (!IsTopLevel() || IsActive()) && (!Parent_ || Parent_->IsShownNow());
}

// Forms

TComponent* TcxGridLevel::GetParentComponent() const {
    if (IsTopLevel())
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
