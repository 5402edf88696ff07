#include "Application.h"
#include "ControlFixture.h"
#include "Handlers.h"
#include "LinesControl.h"
#include "MessageQueue.h"
#include "Screen.h"
#include "cxControlScrollBar.h"

// Whatever a handler does to the control that calls it, the user can go on.

namespace {

class TBusyControl;

// Drags the first line of a control.
class TLineDrag : public TcxDragAndDropObject {
public:
    explicit TLineDrag(TBusyControl& control);

protected:
    void RedrawFeedback() override;
    void StartDragging() override;
    void TrackDrag(TPoint point, bool& accepted) override;
    void StopDragging(bool accepted) override;
    void ApplyDrop(bool accepted) override;

private:
    TBusyControl& Control_;
};

class TBusyControl : public TLinesControl {
public:
    TNotifyEvent OnScrolled;
    TNotifyEvent OnFeedback;
    TNotifyEvent OnLineStart;
    TNotifyEvent OnLineTrack;
    TNotifyEvent OnLineStop;
    TNotifyEvent OnLineDrop;

protected:
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override {
        const DestroyGuard guard(this);
        OnScrolled(this);
        if (!guard.Fired())
            TLinesControl::ScrollContent(kind, code, position);
    }
    bool DragDropStartsAt(TPoint point) const override { return point.Y < 15; }
    std::unique_ptr<TcxDragAndDropObject> CreateDragDropObject() override {
        return std::make_unique<TLineDrag>(*this);
    }
};

TLineDrag::TLineDrag(TBusyControl& control) : TcxDragAndDropObject(control), Control_(control) {}

void TLineDrag::RedrawFeedback() {
    Control_.OnFeedback(&Control_);
}

void TLineDrag::StartDragging() {
    const DestroyGuard guard(&Control_);
    Control_.OnLineStart(&Control_);
    if (!guard.Fired())
        TcxDragAndDropObject::StartDragging();
}

void TLineDrag::TrackDrag(TPoint point, bool& accepted) {
    const DestroyGuard guard(&Control_);
    Control_.OnLineTrack(&Control_);
    accepted = true;
    if (!guard.Fired())
        TcxDragAndDropObject::TrackDrag(point, accepted);
}

void TLineDrag::StopDragging(bool accepted) {
    const DestroyGuard guard(&Control_);
    Control_.OnLineStop(&Control_);
    if (!guard.Fired())
        TcxDragAndDropObject::StopDragging(accepted);
}

void TLineDrag::ApplyDrop(bool) {
    Control_.OnLineDrop(&Control_);
}

// Is told of new fonts.
struct TFontListener : QObject, IcxFontWatcher {
    explicit TFontListener(TDo act) : Act(std::move(act)) {}
    void ControlFontChanged(TcxControl&, const TFont&) override {
        const TDo act = Act; // the listener may go with its control
        act();
    }
    TDo Act;
};

class ControlEventsTest : public ControlTest {
protected:
    // A control in a parent, beside another one.
    void Build() {
        Screen().SetCursor(crDefault);
        MakeForm();
        Holder = Add<TCustomControl>({0, 0, 300, 300});
        Other = Add<TLinesControl>({300, 0, 400, 300});
        Other->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool& accept) { accept = true; };
        Control = New<TBusyControl>(Form.get());
        Control->SetParent(Holder);
        Control->SetAlign(alClient);
        Form->Show();
    }

    // All that a user does to it. The control may go at any moment, so points count on the screen.
    void Use() {
        const TPoint line{150, 105};
        const TPoint inside{150, 150};
        const TPoint away{150, 200};
        const TPoint other{450, 150};
        const auto release = [](TPoint point, TMouseButton button = mbLeft) {
            desktop.Then([=] { desktop.Release(NoWindow, point, button); });
        };
        const auto move = [](TPoint point) { desktop.Then([=] { desktop.MoveTo(NoWindow, point); }); };
        const auto press = [](TPoint point, TMouseButton button = mbLeft) {
            desktop.Press(NoWindow, point, button); // some wait for what the mouse does next
            desktop.Wait(1000);
        };
        press(other);
        release(other);
        desktop.Wait(1);
        press(inside);
        desktop.Click(NoWindow, inside);
        desktop.Press(NoWindow, inside);
        desktop.Release(NoWindow, inside);
        desktop.Key('A');
        desktop.Wheel(NoWindow, inside, -120);
        desktop.Click(NoWindow, inside, mbRight);
        desktop.Drag(NoWindow, line, away);
        desktop.Drag(NoWindow, {391, 120}, {391, 200}); // the thumb
        desktop.Click(NoWindow, {391, 375});
        release(inside, mbMiddle);
        move(away);
        desktop.ThenWait(100);
        desktop.Then([=] { desktop.Press(NoWindow, away); });
        release(away);
        press(inside, mbMiddle);
        if (Control)
            Control->SetDragMode(dmAutomatic);
        move(away);
        move(other);
        move(inside);
        release(other);
        press(inside);
        Attempt([this] {
            if (Holder)
                Holder->SetWidth(290);
            Form->Font()->SetSize(Form->Font()->Size() + 1);
        });
        press(other);
        desktop.Release(NoWindow, other);
        desktop.LeaveWithMouse();
        desktop.Wait(1000);
    }

    QPointer<TCustomControl> Holder;
    TLinesControl* Other = nullptr;
    QPointer<TBusyControl> Control;
};

} // namespace

TEST_F(ControlEventsTest, HandlersMayDoAnythingToTheControl) {
    const std::vector<THandledEvent> events = {
        EventOf(Control, "OnMouseEnter", &TControl::OnMouseEnter),
        EventOf(Control, "OnMouseLeave", &TControl::OnMouseLeave),
        EventOf(Control, "OnMouseDown", &TControl::OnMouseDown),
        EventOf(Control, "OnMouseMove", &TControl::OnMouseMove),
        EventOf(Control, "OnMouseUp", &TControl::OnMouseUp),
        EventOf(Control, "OnClick", &TControl::OnClick),
        EventOf(Control, "OnDblClick", &TControl::OnDblClick),
        EventOf(Control, "OnMouseWheel", &TControl::OnMouseWheel),
        EventOf(Control, "OnMouseWheelDown", &TControl::OnMouseWheelDown),
        EventOf(Control, "OnContextPopup", &TControl::OnContextPopup),
        EventOf(Control, "OnResize", &TControl::OnResize),
        EventOf(Control, "OnStartDrag", &TControl::OnStartDrag),
        EventOf(Control, "OnEndDrag", &TControl::OnEndDrag),
        EventOf(Control, "OnDragOver", &TControl::OnDragOver),
        EventOf(Control, "OnEnter", &TWinControl::OnEnter),
        EventOf(Control, "OnExit", &TWinControl::OnExit),
        EventOf(Control, "OnKeyDown", &TWinControl::OnKeyDown),
        EventOf(Control, "OnKeyPress", &TWinControl::OnKeyPress),
        EventOf(Control, "OnKeyUp", &TWinControl::OnKeyUp),
        EventOf(Control, "OnFocusSwitched", &TcxControl::OnFocusSwitched),
        EventOf(Control, "OnScrolled", &TBusyControl::OnScrolled),
        EventOf(Control, "OnFeedback", &TBusyControl::OnFeedback),
        EventOf(Control, "OnLineStart", &TBusyControl::OnLineStart),
        EventOf(Control, "OnLineTrack", &TBusyControl::OnLineTrack),
        EventOf(Control, "OnLineStop", &TBusyControl::OnLineStop),
        EventOf(Control, "OnLineDrop", &TBusyControl::OnLineDrop),
        {"bar's OnChange", [this](const TDo& act) { ActIn(Control->VScrollBar()->OnChange, act); }},
        {"font listener",
         [this](const TDo& act) {
             auto* listener = new TFontListener(act);
             listener->setParent(Control);
             Control->AddFontListener(listener);
         }},
    };
    const TDeeds more = {
        {"does nothing", [] {}},
        {"frees its parent", [this] { Free(Holder); }},
        {"hides its parent", [this] { Holder->Hide(); }},
        {"takes the mouse", [this] { Other->SetMouseCapture(true); }},
    };
    TryHandlers(events, DeedsTo(Control, Other, more), [this](TBadHandler& handler) {
        Build();
        handler.Bind();
        Use();
        EXPECT_EQ(handler.ErrorsTold, handler.Raised());
        EXPECT_EQ(Screen().Cursor(), crDefault);
        desktop.Click(NoWindow, {450, 150});
        EXPECT_TRUE(Other->Focused());
    });
}
