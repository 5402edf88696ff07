#include "cxGridCustomView.h"

#include "Guards.h"
#include "cxGrid.h"
#include "cxGridLevel.h"
#include "cxGridSite.h"

void TcxCustomGridView::Create(TComponent* owner) {
    TcxControlChildComponent::Create(owner);
    Styles_ = MakeStyles();
}

void TcxCustomGridView::Loaded() {
    TcxControlChildComponent::Loaded();
    DataController()->OwnerLoaded();
    PostSizeChange();
}

void TcxCustomGridView::BeforeDestruction() {
    if (Level_)
        Level_->SetGridView(nullptr);
    TcxControlChildComponent::BeforeDestruction();
}

void TcxCustomGridView::Destroy() {
    Site_.reset();
    TcxControlChildComponent::Destroy();
}

// In its grid

TcxCustomGrid* TcxCustomGridView::Grid() const {
    return qobject_cast<TcxCustomGrid*>(Control());
}

void TcxCustomGridView::AttachToControl(TcxControl* control) {
    if (control == Control())
        return;
    if (Site_ && Site_->Parent() && Site_->Parent() != control)
        ShowSite(nullptr);
    TcxControlChildComponent::AttachToControl(control);
}

void TcxCustomGridView::ShowSite(TWinControl* parent) {
    if (!parent && !Site_)
        return;
    if (!Site_)
        Site_ = NewOwned<TcxGridSite>(this);
    if (TcxCustomGrid* grid = Grid())
        Site_->SetLookAndFeel(grid->LookAndFeel());
    Site_->SetParent(parent);
}

TcxPainter TcxCustomGridView::ViewLookAndFeelPainter() const {
    const TcxCustomGrid* grid = Grid();
    return grid ? grid->PainterClass() : &TcxStandardLookAndFeelPainter::Instance();
}

bool TcxCustomGridView::IsGridFocusedView() const {
    return Grid() && Grid()->FocusedView() == this;
}

bool TcxCustomGridView::IsViewFocused() const {
    return Site_ && Site_->IsFocusedNow();
}

// Changes

void TcxCustomGridView::NoteChange(TcxGridChanges changes) {
    if (IsBeingLoaded() || IsBeingDestroyed())
        return;
    if (Working_) { // a handler that changes something each time must leave room for input
        LateChanges_ |= changes;
        if (Site_)
            Site_->Invalidate();
        return;
    }
    Changes_ |= changes;
    if (TcxCustomGrid* grid = Grid())
        grid->RequestPass();
}

void TcxCustomGridView::EnsureLayout() {
    if (Changes_ && Site_)
        LayOut();
    if (LateChanges_ && !Working_)
        NoteChange(std::exchange(LateChanges_, {}));
}

void TcxCustomGridView::LayOut() {
    if (Working_)
        return;
    const TcxHeldValue<bool> working(this, Working_, true);
    const TcxGridChanges changes = std::exchange(Changes_, {});
    WhileAlive(
        this,
        [&] {
            if (changes & (gcLayout | gcSize))
                Layout_ = MakeLayout(LayoutRoom());
        },
        [&] { Site_->RefreshScrollBars(); }, [&] { LayoutReplaced(); }, [&] { Site_->Invalidate(); });
}

TRect TcxCustomGridView::LayoutRoom() const {
    const int frame = Site_->FrameThickness();
    return Site_->GetAreaRect().Inflated(-frame, -frame);
}

TcxGridHitTest TcxCustomGridView::HitTestAt(TPoint point) {
    EnsureLayout();
    TcxGridHitTest hit;
    if (Layout_)
        hit = Layout_->HitTestAt(point);
    hit.GridView = this;
    return hit;
}
