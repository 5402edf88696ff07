#include "cxGridCustomView.h"

#include "Asking.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "Pointer.h"
#include "cxGrid.h"
#include "cxSavingEdits.h"

// Life

void TcxCustomGridView::Create(TComponent* owner) {
    TcxControlChildComponent::Create(owner);
    BackgroundBitmaps_ = MakeBackgroundBitmaps();
    OptionsSelection_ = MakeOptionsSelection();
    OptionsView_ = MakeOptionsView();
    Styles_ = MakeStyles();
}

void TcxCustomGridView::Loaded() {
    TcxControlChildComponent::Loaded();
    PostSizeChange();
    WhileAlive(
        this, [&] { DataController()->OwnerLoaded(); }, [&] { AfterSettingsApplied(); });
}

// Called twice when the grid or the form is freed; the pattern may have gone in between.
void TcxCustomGridView::BeforeDestruction() {
    TcxControlChildComponent::BeforeDestruction();
    DespiteErrors([&] { ChangeGridFocus(false); });
    if (TcxCustomGridView* pattern = std::exchange(PatternView_, nullptr))
        std::erase(pattern->Clones_, this);
    for (TcxCustomGridView* clone : std::exchange(Clones_, {}))
        clone->PatternView_ = nullptr;
    if (Level_ && Level_->GridView() == this)
        DespiteErrors([&] { Level_->SetGridView(nullptr); });
    if (Site_) // its details may have the focus: handlers of their exit must still find everything in place
        DespiteErrors([&] { Site_->SetParent(nullptr); });
}

bool TcxCustomGridView::IsGoing() const {
    const TcxCustomGridView* master = OwningMasterView();
    return TcxControlChildComponent::IsGoing() || (Control() && Control()->IsGoing()) ||
           (Level_ && Level_->IsGoing()) || (master && master->IsGoing());
}

const TPersistent* TcxCustomGridView::Whole() const {
    return Grid() ? Grid()->Whole() : this;
}

// The record whose details this clone shows has gone. The clone itself is freed later (`FreeLater`), when no
// change is under way.
void TcxCustomGridView::Detach() {
    if (!HasMasterRelation() || ServesAsPattern())
        return;
    FormerMaster_ = OwningMasterView();
    if (FormerMaster_)
        FormerMaster_->Followers_.push_back(this);
    DataController()->LoseMaster();
}

// Its data controller has gone by now.
void TcxCustomGridView::Destroy() {
    if (FormerMaster_)
        std::erase(FormerMaster_->Followers_, this);
    FreeAll(Followers_); // their windows lie in this one's
    Free(Site_);
    TcxControlChildComponent::Destroy();
}

void TcxCustomGridView::Notification(TComponent* component, TOperation operation) {
    TcxControlChildComponent::Notification(component, operation);
    if (operation == TOperation::Remove)
        for (TcxCustomGridOptions* options : OptionsList_)
            options->ComponentGone(component);
}

// Settings

// The data come last, as their filter and sums name the items. Both views may then show the same dataset,
// which is read anew.
void TcxCustomGridView::Assign(const TPersistent* source) {
    const auto* view = qobject_cast<const TcxCustomGridView*>(source);
    if (!view)
        return TcxControlChildComponent::Assign(source);
    const TAsking copying(Whole()), copied(view->Whole());
    const DestroyGuard gone(this), sourceGone(view);
    const auto bothLive = [&] { return !gone.Fired() && !sourceGone.Fired(); };
    if (!SaveEdited(*DataController()) || !bothLive() || !SaveEdited(*view->DataController()) || !bothLive())
        return;
    TcxGridViewUpdate update(*this);
    CopyFromView(*view);
    if (bothLive())
        DataController()->Assign(view->DataController());
    update.Close();
}

void TcxCustomGridView::CopyFromView(const TcxCustomGridView& source) {
    BackgroundBitmaps_->Assign(source.BackgroundBitmaps());
    OptionsSelection_->Assign(source.OptionsSelection());
    OptionsView_->Assign(source.OptionsView());
    Styles_->Assign(source.Styles());
    SetDragMode(source.DragMode());
    OnDblClick = source.OnDblClick;
    OnDragDrop = source.OnDragDrop;
    OnDragOver = source.OnDragOver;
    OnEndDrag = source.OnEndDrag;
    OnStartDrag = source.OnStartDrag;
    OnKeyDown = source.OnKeyDown;
    OnKeyPress = source.OnKeyPress;
    OnKeyUp = source.OnKeyUp;
    OnMouseDown = source.OnMouseDown;
    OnMouseMove = source.OnMouseMove;
    OnMouseUp = source.OnMouseUp;
    OnMouseWheel = source.OnMouseWheel;
    OnMouseWheelDown = source.OnMouseWheelDown;
    OnMouseWheelUp = source.OnMouseWheelUp;
    AfterSettingsApplied();
}

void TcxCustomGridView::SetDragMode(TDragMode mode) {
    DragMode_ = mode;
    if (Site_)
        Site_->SetDragMode(mode);
}

// In its grid

TcxCustomGrid* TcxCustomGridView::Grid() const {
    return qobject_cast<TcxCustomGrid*>(Control());
}

void TcxCustomGridView::AttachToControl(TcxControl* control) {
    if (control == Control())
        return;
    if (Site_)
        Site_->SetParent(nullptr);
    TcxControlChildComponent::AttachToControl(control);
    if (control && !ParentControl_)
        ParentControl_ = control;
}

TComponent* TcxCustomGridView::GetParentComponent() const {
    return ParentControl_;
}

void TcxCustomGridView::SetParentComponent(TComponent* parent) {
    ParentControl_ = nullptr;
    TcxControlChildComponent::SetParentComponent(parent);
}

void TcxCustomGridView::ReturnToParentControl() {
    if (ParentControl_ && ParentControl_ != Control())
        ParentControl_->AttachChildComponent(this);
}

void TcxCustomGridView::AttachToLevel(TcxGridLevel* level) {
    Level_ = level;
    PostSizeChange();
}

TcxPainter TcxCustomGridView::ViewLookAndFeelPainter() const {
    const TcxCustomGrid* grid = Grid();
    return grid ? grid->PainterClass() : &TcxStandardLookAndFeelPainter::Instance();
}

// The window

void TcxCustomGridView::NeedSite() {
    if (!Site_)
        Site_ = New<TcxGridSite>(this);
    if (TcxCustomGrid* grid = Grid())
        Site_->LookAndFeel()->AttachMaster(grid->LookAndFeel());
}

void TcxCustomGridView::ShowSite(TWinControl* parent) {
    if (!parent && !Site_)
        return;
    NeedSite();
    if (!parent && Site_->Parent() && !IsBeingDestroyed() && (HoldsGridFocus() || IsDragSource()))
        Site_->Park(); // hiding it would take the keyboard focus from the user, or end a drag
    else
        Site_->SetParent(parent);
    ApplyTabStop();
}

// Whether the user is in this view or its details.
bool TcxCustomGridView::HoldsGridFocus() const {
    const TcxCustomGridView* focused = Grid() ? Grid()->FocusedView() : nullptr;
    return focused && (focused == this || focused->IsDetailOf(*this)) && Grid()->IsFocusedNow();
}

// Whether the user drags something out of this view or its details.
bool TcxCustomGridView::IsDragSource() const {
    const TControl* captor = CaptureControl();
    return captor && captor->Dragging() && Site_->ContainsControl(captor);
}

void TcxCustomGridView::ApplyTabStop() {
    if (Site_)
        Site_->SetTabStop(IsGridFocusedView() && AllowsTabStop());
}

bool TcxCustomGridView::AllowsTabStop() const {
    return Grid() && Grid()->TabStop();
}

// Focus

bool TcxCustomGridView::PassesVisibilityCheck(bool levelVisible) const {
    if (!levelVisible || ServesAsPattern() || IsBeingDestroyed())
        return false;
    const TcxCustomGridView* master = OwningMasterView();
    return !master || (master->AllowsDetailVisible(*this) && master->PassesVisibilityCheck(levelVisible));
}

bool TcxCustomGridView::MayTakeFocus() const {
    return PassesVisibilityCheck(Level_ && Level_->IsVisibleChain());
}

bool TcxCustomGridView::CountsAsVisible() const {
    return !IsBeingDestroyed() && PassesVisibilityCheck(Level_ && Level_->IsShownNow());
}

bool TcxCustomGridView::IsGridFocusedView() const {
    return Grid() && Grid()->FocusedView() == this;
}

bool TcxCustomGridView::IsViewFocused() const {
    return Grid() && Grid()->IsFocusedNow();
}

void TcxCustomGridView::ChangeGridFocus(bool focused) {
    if (Grid() && IsGridFocusedView() != focused)
        Grid()->MoveFocusToView(focused ? this : nullptr);
}

void TcxCustomGridView::TakeFocusOfHiddenDetails() {
    const TcxCustomGridView* focused = Grid() ? Grid()->FocusedView() : nullptr;
    if (focused && focused->IsDetailOf(*this) && !focused->MayTakeFocus())
        ChangeGridFocus(true);
}

// When the program goes to another record while the user is in another control, say a search box, the grid's
// focus moves from the old record's details to this view.
void TcxCustomGridView::TakeFocusOfOtherDetails() {
    const TcxCustomGridView* focused = Grid() ? Grid()->FocusedView() : nullptr;
    if (!focused || !focused->IsDetailOf(*this) || Grid()->IsFocusedNow())
        return;
    while (focused->OwningMasterView() != this)
        focused = focused->OwningMasterView();
    if (focused->MasterRowIndex() != DataController()->CurrentRowIndex())
        ChangeGridFocus(true);
}

void TcxCustomGridView::FocusStateChanged(bool focused) {
    if (IsGoing())
        return Controller().CloseEditing();
    if (!focused) {
        WhileAlive(
            this, [&] { Controller().CloseEditing(); }, [&] { Controller().ViewLostFocus(); },
            [&] { ApplyTabStop(); }, [&] { PostViewRepaint(); });
        return;
    }
    WhileAlive(
        this, [&] { DataController()->SyncDetailCursor(); }, [&] { ApplyTabStop(); },
        [&] { PostViewRepaint(); });
}

// Masters and details

void TcxCustomGridView::AddClone(TcxCustomGridView* clone) {
    Clones_.push_back(clone);
    clone->PatternView_ = this;
}

void TcxCustomGridView::AssignPattern(const TcxCustomGridView& pattern) {
    const TcxHeldValue<bool> assigning(this, AssigningFromPattern_, true);
    Assign(&pattern);
}

bool TcxCustomGridView::HasDetailLevels() const {
    return Level_ && Level_->HasVisibleChildren();
}

TcxCustomGridView* TcxCustomGridView::OwningMasterView() const {
    const TcxCustomDataController* master = DataController() ? DataController()->OwningMaster() : nullptr;
    return master ? qobject_cast<TcxCustomGridView*>(master->Owner()) : FormerMaster_.data();
}

int TcxCustomGridView::MasterRowIndex() const {
    const TcxCustomDataController* master = DataController()->OwningMaster();
    return master && MasterRecordIndex() >= 0
               ? master->RowOfRecord(MasterRecordIndex(), /*makeVisible*/ false)
               : -1;
}

bool TcxCustomGridView::IsDetailOf(const TcxCustomGridView& view) const {
    const TcxCustomGridView* master = OwningMasterView();
    return master && (master == &view || master->IsDetailOf(view));
}

bool TcxCustomGridView::AllowsDetailVisible(const TcxCustomGridView& detail) const {
    const int record = detail.MasterRowIndex() < 0 ? -1 : detail.MasterRecordIndex();
    const int relation = record < 0 ? -1 : DataController()->Details().ShownDetailRelation(record);
    return relation >= 0 && DataController()->Details().IsDetailExpanded(record) &&
           DataController()->Details().RelationList().RelationAt(relation)->Item() == detail.Level();
}
