#include "cxGridSite.h"

#include "Clock.h"
#include "Guards.h"
#include "Input.h"
#include "Metrics.h"
#include "cxControlRoutines.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"

namespace {

constexpr int ParkedLeft = 30000;

// Passes the site's event on to the view's, whose handler may be set later.
template <class... Args>
void HandOn(TEvent<Args...>& event, const TEvent<Args...>& viewEvent) {
    event = [&viewEvent](Args... args) { viewEvent(std::forward<Args>(args)...); };
}

} // namespace

void TcxGridSite::Create(TcxCustomGridView* view) {
    View_ = view;
    TcxControl::Create(nullptr);
    SetWantedKeys(wkArrows | wkChars);
    SetParentColor(false);
    SetTabStop(false);
    SetDragMode(view->DragMode());
    SetScrollBarMode(view->OptionsView()->ScrollBars());
    HandOn(OnDblClick, view->OnDblClick);
    HandOn(OnDragDrop, view->OnDragDrop);
    HandOn(OnEndDrag, view->OnEndDrag);
    HandOn(OnStartDrag, view->OnStartDrag);
    HandOn(OnKeyDown, view->OnKeyDown);
    HandOn(OnKeyPress, view->OnKeyPress);
    HandOn(OnKeyUp, view->OnKeyUp);
    HandOn(OnMouseDown, view->OnMouseDown);
    HandOn(OnMouseMove, view->OnMouseMove);
    HandOn(OnMouseUp, view->OnMouseUp);
    HandOn(OnMouseWheel, view->OnMouseWheel);
    HandOn(OnMouseWheelDown, view->OnMouseWheelDown);
    HandOn(OnMouseWheelUp, view->OnMouseWheelUp);
}

bool TcxGridSite::IsGoing() const {
    return TcxControl::IsGoing() || View_->IsGoing();
}

const TPersistent* TcxGridSite::Whole() const {
    return View_->Whole();
}

TcxCustomGridController& TcxGridSite::Controller() const {
    return View_->Controller();
}

TcxGridHitTest TcxGridSite::OwnHitAt(TPoint point) const {
    return OwnHit(View_->HitTestAt(point), point);
}

TcxGridHitTest TcxGridSite::OwnHit(const TcxGridHitTest& hit, TPoint point) const {
    if (hit.GridView == View_)
        return hit;
    TcxGridHitTest nothing;
    nothing.GridView = View_;
    nothing.Pos = point;
    return nothing;
}

void TcxGridSite::Destroy() {
    Hints_.Hide();
    Controller().SiteGoes();
    TcxControl::Destroy();
}

// Places

void TcxGridSite::Park() {
    SetLeft(ParkedLeft);
}

// By itself, or with the site of its master.
bool TcxGridSite::IsParked() const {
    const auto* master = qobject_cast<const TcxGridSite*>(Parent());
    return Left() == ParkedLeft || (master && master->IsParked());
}

void TcxGridSite::GeometryChanged() {
    const TSize size{Width(), Height()};
    const bool resized = std::exchange(LaidOutSize_, size) != size;
    WhileAlive(
        this,
        [&] {
            if (resized)
                View_->PostLayoutChange();
        },
        [&] { TcxControl::GeometryChanged(); });
}

void TcxGridSite::FillScrollBarData() {
    View_->DescribeScrollBar(sbHorizontal);
    View_->DescribeScrollBar(sbVertical);
}

void TcxGridSite::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    View_->HandleScroll(kind, code, position);
}

TcxScrollDirection TcxGridSite::WheelScrollDirection() const {
    const auto layout = View_->Layout();
    if (!layout || layout->MaxTopRow == 0)
        return TcxScrollDirection::None;
    return layout->HasCardColumns ? TcxScrollDirection::Right : TcxScrollDirection::Down;
}

// Otherwise the bar counts records.
bool TcxGridSite::ScrollsByPixels(TScrollBarKind kind) const {
    const auto layout = View_->Layout();
    return kind == sbHorizontal && !(layout && layout->HasCardColumns);
}

TRect TcxGridSite::HScrollBarRect() const {
    TRect rect = TcxControl::HScrollBarRect();
    if (const auto layout = View_->Layout(); layout && !layout->Navigator.Empty())
        rect.Left = layout->Navigator.Right;
    return rect;
}

void TcxGridSite::Paint() {
    if (IsParked())
        return;
    const TcxHeldValue<bool> painting(this, Painting_, true);
    WhileAlive(
        this, [&] { View_->EnsureLayout(); }, [&] { TcxControl::Paint(); },
        [&] { View_->PaintSite(DrawingCanvas()); }, [&] { Controller().SiteSeen(); });
}

// Focus

bool TcxGridSite::InDesignMode() const {
    const TcxCustomGrid* grid = View_->Grid();
    return grid && grid->InDesignMode();
}

bool TcxGridSite::IsFocusedNow() const {
    return TcxControl::IsFocusedNow() || Controller().HoldsFocusInEditor();
}

void TcxGridSite::FocusSwitched() {
    Hints_.Hide(); // a hint would cover the typed text
    WhileAlive(
        this, [&] { TcxControl::FocusSwitched(); },
        [&] {
            if (IsFocusedNow())
                View_->ChangeGridFocus(true);
        },
        [&] {
            if (TcxCustomGrid* grid = View_->Grid())
                grid->ControlFocusChanged();
        });
}

void TcxGridSite::DoEnter() {
    WhileAlive(
        this, [&] { TcxControl::DoEnter(); }, [&] { Controller().SiteGotFocus(); });
}

void TcxGridSite::DoExit() {
    WhileAlive(
        this, [&] { Controller().SiteLostFocus(); }, [&] { TcxControl::DoExit(); });
}

bool TcxGridSite::ExecuteAction(TCustomAction& action) {
    const DestroyGuard guard(this);
    return TcxControl::ExecuteAction(action) || (!guard.Fired() && View_->IsGridFocusedView() &&
                                                 View_->DataController()->HandleActionExecute(action));
}

bool TcxGridSite::UpdateAction(TCustomAction& action) {
    const DestroyGuard guard(this);
    return TcxControl::UpdateAction(action) || (!guard.Fired() && View_->IsGridFocusedView() &&
                                                View_->DataController()->HandleActionUpdate(action));
}

// Mouse

bool TcxGridSite::WaitsForSecondPress() const {
    return IsSecondPress() && GetTickCount() - PressedAt_ <= quint32(Metrics().DoubleClickTime);
}

// The first press of a double click may have scrolled another view beneath the mouse: the second one is still
// for the first view.
void TcxGridSite::WMLButtonDown(TMessage& message) {
    const TcxCustomGridView* focused = View_->Grid()->FocusedView();
    TcxGridSite* first = focused ? focused->Site() : nullptr;
    if (!first || !first->WaitsForSecondPress())
        return TcxControl::WMLButtonDown(message);
    message.Point = first->ScreenToClient(ClientToScreen(message.Point));
    first->WMLButtonDblClk(message);
}

// Each press begins with WM_MOUSEACTIVATE. What lies under the mouse is noted then: later its window becomes
// active and a control loses the focus, so that records may be saved or read anew, and the rows move. The
// second press of a double click is for the record of the first.
void TcxGridSite::WndProc(TMessage& message) {
    if (message.Msg != WM_MOUSEACTIVATE || message.Value == WM_LBUTTONDBLCLK ||
        message.Value == WM_RBUTTONDBLCLK)
        return TcxControl::WndProc(message);
    WhileAlive(
        this, [&] { Pressed_ = View_->HitTestAt(message.Point); },
        [&] { PressedRecord_ = TcxGridRecordMark::OfPressed(Pressed_.Record); });
}

void TcxGridSite::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    PressedAt_ = GetTickCount();
    TcxControl::MouseDown(button, shift, x, y);
}

void TcxGridSite::PrepareMouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::PrepareMouseDown(button, shift, x, y); },
        [&] {
            if (!HandleAllocated())
                return;
            TcxGridHitTest hit = Pressed_;
            hit.Record = PressedRecord_.Find();
            hit.Pos = {x, y};
            if (hit.HitCode == ghtLevelTab && hit.Record)
                TcxGridDetailsArea(hit.Record).ActivateLevel(hit.Level);
            else
                Controller().HandleMouseDown(button, shift, OwnHit(hit, {x, y}));
        });
}

void TcxGridSite::MouseMove(TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::MouseMove(shift, x, y); },
        [&] {
            const TcxGridHitTest hit = OwnHitAt({x, y});
            if (DragDropState() != ddpIdle)
                return;
            View_->TrackDetailTabs(TPoint{x, y});
            Hints_.Show(Controller().HintAt(hit));
            Controller().HandleMouseMove(shift, hit);
        });
}

void TcxGridSite::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const auto own = [&] { Controller().HandleMouseUp(button, shift, OwnHitAt({x, y})); };
    const auto inherited = [&] { TcxControl::MouseUp(button, shift, x, y); };
    if (DragDropState() == ddpIdle)
        WhileAlive(this, own, inherited);
    else
        WhileAlive(this, inherited, own);
}

void TcxGridSite::AbortMouseAction() {
    WhileAlive(
        this, [&] { TcxControl::AbortMouseAction(); }, [&] { Controller().MouseLeftSite(); });
}

// While a button is held down, the view goes on tracking the mouse.
void TcxGridSite::PointerLeft(TControl* control) {
    WhileAlive(
        this,
        [&] {
            if (control != this || MouseCapture())
                return;
            View_->TrackDetailTabs({});
            Controller().MouseLeftSite();
        },
        [&] { TcxControl::PointerLeft(control); });
}

bool TcxGridSite::TakesFocusOnClick() const {
    return TcxControl::TakesFocusOnClick() && !Controller().GivesUpEditAt(Pressed_);
}

// The view that has the focus keeps its editor open while the user scrolls.
bool TcxGridSite::TakesFocusFromScrollBar() const {
    return TcxControl::TakesFocusFromScrollBar() && !View_->IsViewFocused();
}

TCursor TcxGridSite::CursorAt(int x, int y) const {
    const TCursor cursor = Controller().CursorAt(OwnHitAt({x, y}));
    return cursor == crDefault ? TcxControl::CursorAt(x, y) : cursor;
}

bool TcxGridSite::DesignMouseHit(TPoint point, TShiftState shift) const {
    const TcxGridHitTest hit = OwnHitAt(point);
    const bool showsDetails = hit.HitCode == ghtLevelTab || hit.HitCode == ghtExpandButton;
    return shift.testFlag(ssLeft) && (showsDetails || Controller().HitTestStartsDrag(hit));
}

// Keys

void TcxGridSite::KeyDown(int& key, TShiftState shift) {
    WhileAlive(
        this, [&] { TcxControl::KeyDown(key, shift); }, [&] { Controller().HandleKeyDown(key, shift); });
}

void TcxGridSite::KeyPress(QChar& key) {
    WhileAlive(
        this, [&] { TcxControl::KeyPress(key); }, [&] { Controller().HandleKeyPress(key); });
}

void TcxGridSite::WMGetDlgCode(TMessage& message) {
    TcxControl::WMGetDlgCode(message);
    if (Controller().TakesDialogKey(message.Key, message.Shift))
        message.Result |= DLGC_WANTALLKEYS;
}

void TcxGridSite::WMImeComposition(TMessage& message) {
    if (!message.Text.isEmpty())
        Controller().ComposingBegins();
}

// Drags inside of the grid

bool TcxGridSite::DragDropStartsAt(TPoint point) const {
    return Controller().HitTestStartsDrag(OwnHitAt(point));
}

void TcxGridSite::StartDrag(const TcxGridHitTest& press) {
    CloseDragDrop(/*accepted*/ false);
    if (!Controller().HitTestStartsDrag(press))
        return;
    ForeignPress_ = press;
    DragDropBegin();
}

std::unique_ptr<TcxDragAndDropObject> TcxGridSite::CreateDragDropObject() {
    const std::optional<TcxGridHitTest> foreign = std::exchange(ForeignPress_, std::nullopt);
    auto object = Controller().MakeDragObject(foreign ? *foreign : OwnHitAt(PressPoint()));
    return object ? std::move(object) : TcxControl::CreateDragDropObject();
}

void TcxGridSite::DragDropBegin() {
    WhileAlive(
        this, [&] { Controller().GridDragStarting(); }, [&] { TcxControl::DragDropBegin(); });
}

void TcxGridSite::DragDropEnd(bool accepted) {
    WhileAlive(
        this, [&] { Controller().GridDragEnded(accepted); }, [&] { TcxControl::DragDropEnd(accepted); });
}

// Drags to and from other controls

bool TcxGridSite::DragAllowedAt(int x, int y) const {
    return TcxControl::DragAllowedAt(x, y) && Controller().AllowsDragAt(OwnHitAt({x, y}));
}

void TcxGridSite::DoStartDrag(TDragObject*& object) {
    WhileAlive(
        this, [&] { Controller().DragStarting(); }, [&] { TcxControl::DoStartDrag(object); },
        [&] {
            if (object)
                Controller().ChooseDragCursor(*object);
        });
}

void TcxGridSite::DragOver(QObject* source, int x, int y, TDragState state, bool& accept) {
    accept = View_->OnDragOver.Assigned();
    WhileAlive(
        this, [&] { View_->OnDragOver(this, source, x, y, state, accept); },
        [&] {
            Controller().DragOver(source, OwnHitAt({x, y}), state, accept);
        });
}

void TcxGridSite::DragDrop(QObject* source, int x, int y) {
    WhileAlive(
        this,
        [&] {
            Controller().DragDropped(source, OwnHitAt({x, y}));
        },
        [&] { TcxControl::DragDrop(source, x, y); });
}

void TcxGridSite::DoEndDrag(QObject* target, int x, int y) {
    WhileAlive(
        this, [&] { Controller().DragEnded(target); }, [&] { TcxControl::DoEndDrag(target, x, y); });
}
