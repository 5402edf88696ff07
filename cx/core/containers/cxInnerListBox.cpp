#include "cxInnerListBox.h"

#include "Guards.h"
#include "Input.h"
#include "MessageQueue.h"
#include "cxMirrorBars.h"

void TcxCustomInnerListBox::Create(TComponent* owner) {
    TListBox::Create(owner);
    ListCanvas_ = std::make_unique<TcxCanvas>(Canvas());
    LookAndFeel_ = NewOwned<TcxLookAndFeel>(this);
    LookAndFeel_->OnChanged = [this](TcxLookAndFeel*, TcxLookAndFeelValues) { LookAndFeelUpdated(); };
    HMirrorBar_ = MakeBar(sbHorizontal);
    VMirrorBar_ = MakeBar(sbVertical);
    SetBorderStyle(Borders::bsNone);
    SetControlStyle(ControlStyle() | csDoubleClicks);
    SetParentColor(false);
    SetParentFont(true);
}

void TcxCustomInnerListBox::Destroy() {
    MirroringBars_ = true; // the bars stay as they are
    TListBox::Destroy();
}

void TcxCustomInnerListBox::Notification(TComponent* component, TOperation operation) {
    TListBox::Notification(component, operation);
    if (operation != TOperation::Remove)
        return;
    if (component == HMirrorBar_)
        HMirrorBar_ = nullptr;
    if (component == VMirrorBar_)
        VMirrorBar_ = nullptr;
}

// Scroll bars

TcxScrollBar* TcxCustomInnerListBox::MakeBar(TScrollBarKind kind) {
    auto* bar = New<TcxScrollBar>(this);
    bar->SetKind(kind);
    bar->SetCtl3D(false);
    bar->Hide();
    bar->LookAndFeel()->AttachMaster(LookAndFeel_.get());
    bar->OnScroll = [this, kind](QObject*, TScrollCode code, int& position) {
        ScrollAsSystemBar(*this, kind, code, position);
    };
    bar->OnMouseWheel = [this](QObject*, TShiftState shift, int delta, TPoint point, bool& handled) {
        handled = DoMouseWheel(shift, delta, point);
    };
    return bar;
}

void TcxCustomInnerListBox::MirrorScrollBars() {
    if (MirroringBars_ || IsDestroying() || !HandleAllocated() || !Parent())
        return;
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> mirroring(this, MirroringBars_, true);
    for (const bool vertical : {false, true}) {
        const QPointer<TcxScrollBar> bar = vertical ? VMirrorBar_ : HMirrorBar_;
        if (bar)
            bar->SetParent(Parent());
        if (bar && !guard.Fired() && Parent())
            MirrorSystemBar(*this, *bar, *Parent());
        if (guard.Fired() || !Parent()) // a handler has taken the list out of its parent
            return;
    }
}

void TcxCustomInnerListBox::ViewChanged() {
    WhileAlive(
        this, [&] { TListBox::ViewChanged(); }, [&] { MirrorScrollBars(); });
}

void TcxCustomInnerListBox::WMWindowPosChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TListBox::WMWindowPosChanged(message); }, [&] { MirrorScrollBars(); });
}

void TcxCustomInnerListBox::CMVisibleChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TListBox::CMVisibleChanged(message); }, [&] { MirrorScrollBars(); });
}

void TcxCustomInnerListBox::CMEnabledChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TListBox::CMEnabledChanged(message); }, [&] { MirrorScrollBars(); });
}

// Mouse

void TcxCustomInnerListBox::WndProc(TMessage& message) {
    if (!Container_ || Container_->LeavesInnerMessage(this, message))
        TListBox::WndProc(message);
}

void TcxCustomInnerListBox::Click() {
    const DestroyGuard guard(this);
    TListBox::Click();
    if (!guard.Fired() && Container_)
        Container_->Click();
}

void TcxCustomInnerListBox::DblClick() {
    const DestroyGuard guard(this);
    TListBox::DblClick();
    if (!guard.Fired() && Container_)
        Container_->DblClick();
}

void TcxCustomInnerListBox::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TListBox::MouseDown(button, shift, x, y);
    if (guard.Fired() || !Container_)
        return;
    TcxContainer* container = Container_;
    const TcxHeldValue<bool> through(container, container->ClickedThroughInner, true);
    container->MouseDown(button, shift, x + Left(), y + Top());
}

void TcxCustomInnerListBox::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TListBox::MouseMove(shift, x, y);
    if (!guard.Fired() && Container_)
        Container_->MouseMove(shift, x + Left(), y + Top());
}

void TcxCustomInnerListBox::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TListBox::MouseUp(button, shift, x, y);
    if (!guard.Fired() && Container_)
        Container_->MouseUp(button, shift, x + Left(), y + Top());
}

bool TcxCustomInnerListBox::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    return (Container_ && Container_->DoMouseWheel(shift, delta, screenPoint)) || guard.Fired() ||
           TListBox::DoMouseWheel(shift, delta, screenPoint);
}

// The menu is the container's, which is asked next.
void TcxCustomInnerListBox::WMContextMenu(TMessage& message) {
    if (Container_)
        DefaultWindowProc(Handle(), message);
    else
        TListBox::WMContextMenu(message);
}

// Dragging

// With Shift or Ctrl a press only changes the selection.
void TcxCustomInnerListBox::WMLButtonDown(TMessage& message) {
    const bool selecting = MultiSelect() && (message.Shift & (ssShift | ssCtrl));
    const DestroyGuard guard(this);
    TListBox::WMLButtonDown(message);
    if (!guard.Fired() && MouseCapture() && !selecting && Container_ &&
        Container_->DragMode() == dmAutomatic && !Container_->IsDesigning())
        Container_->BeginDrag(/*immediate*/ false);
}

void TcxCustomInnerListBox::DragOver(QObject* source, int x, int y, TDragState state, bool& accept) {
    if (Container_)
        Container_->DragOver(source, x + Left(), y + Top(), state, accept);
    else
        TListBox::DragOver(source, x, y, state, accept);
}

void TcxCustomInnerListBox::DragDrop(QObject* source, int x, int y) {
    if (Container_)
        Container_->DragDrop(source, x + Left(), y + Top());
    else
        TListBox::DragDrop(source, x, y);
}

// Keys and focus

void TcxCustomInnerListBox::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    if (Container_)
        Container_->KeyDown(key, shift);
    if (!guard.Fired() && key != 0)
        TListBox::KeyDown(key, shift);
}

void TcxCustomInnerListBox::KeyUp(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    if (Container_ && key == VK_TAB)
        return; // pressing it has moved the focus here
    if (Container_)
        Container_->KeyUp(key, shift);
    if (!guard.Fired() && key != 0)
        TListBox::KeyUp(key, shift);
}

void TcxCustomInnerListBox::KeyPress(QChar& key) {
    if (!Container_)
        return TListBox::KeyPress(key);
    if (key == '\t') {
        key = QChar();
        return;
    }
    const DestroyGuard guard(this);
    Container_->KeyPress(key);
    if (key == '\r')
        key = QChar();
    if (!guard.Fired() && !key.isNull())
        TListBox::KeyPress(key);
}

void TcxCustomInnerListBox::WMGetDlgCode(TMessage& message) {
    TListBox::WMGetDlgCode(message);
    if (Container_)
        message.Result |= GetKeyState(VK_CONTROL) ? DLGC_WANTCHARS : DLGC_WANTCHARS | DLGC_WANTTAB;
}

void TcxCustomInnerListBox::WMSetFocus(TMessage& message) {
    const DestroyGuard guard(this);
    TListBox::WMSetFocus(message);
    if (!guard.Fired() && Container_)
        Container_->InnerFocusSwitched(message.Other);
}

void TcxCustomInnerListBox::WMKillFocus(TMessage& message) {
    const DestroyGuard guard(this);
    TListBox::WMKillFocus(message);
    if (!guard.Fired() && Container_)
        Container_->InnerFocusSwitched(message.Other);
}
