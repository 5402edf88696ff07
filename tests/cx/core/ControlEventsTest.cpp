#include "Application.h"
#include "ControlFixture.h"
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

using TDo = std::function<void()>;

struct TEventPlace {
    const char* Name;
    std::function<void(TBusyControl&, const TDo&)> Assign;
};

template <class TOwner, class... Args>
TEventPlace Event(const char* name, TEvent<Args...> TOwner::*event) {
    return {name,
            [event](TBusyControl& control, const TDo& act) { control.*event = [act](Args...) { act(); }; }};
}

const TEventPlace Events[] = {
    Event("OnMouseEnter", &TControl::OnMouseEnter),
    Event("OnMouseLeave", &TControl::OnMouseLeave),
    Event("OnMouseDown", &TControl::OnMouseDown),
    Event("OnMouseMove", &TControl::OnMouseMove),
    Event("OnMouseUp", &TControl::OnMouseUp),
    Event("OnClick", &TControl::OnClick),
    Event("OnDblClick", &TControl::OnDblClick),
    Event("OnMouseWheel", &TControl::OnMouseWheel),
    Event("OnMouseWheelDown", &TControl::OnMouseWheelDown),
    Event("OnContextPopup", &TControl::OnContextPopup),
    Event("OnResize", &TControl::OnResize),
    Event("OnStartDrag", &TControl::OnStartDrag),
    Event("OnEndDrag", &TControl::OnEndDrag),
    Event("OnDragOver", &TControl::OnDragOver),
    Event("OnEnter", &TWinControl::OnEnter),
    Event("OnExit", &TWinControl::OnExit),
    Event("OnKeyDown", &TWinControl::OnKeyDown),
    Event("OnKeyPress", &TWinControl::OnKeyPress),
    Event("OnKeyUp", &TWinControl::OnKeyUp),
    Event("OnFocusSwitched", &TcxControl::OnFocusSwitched),
    Event("OnScrolled", &TBusyControl::OnScrolled),
    Event("OnFeedback", &TBusyControl::OnFeedback),
    Event("OnLineStart", &TBusyControl::OnLineStart),
    Event("OnLineTrack", &TBusyControl::OnLineTrack),
    Event("OnLineStop", &TBusyControl::OnLineStop),
    Event("OnLineDrop", &TBusyControl::OnLineDrop),
    {"bar's OnChange", [](TBusyControl& control,
                          const TDo& act) { control.VScrollBar()->OnChange = [act](QObject*) { act(); }; }},
    {"font listener",
     [](TBusyControl& control, const TDo& act) {
         struct TListener : QObject, IcxFontWatcher {
             TDo Act;
             void ControlFontChanged(TcxControl&, const TFont&) override {
                 const TDo act = Act;
                 act();
             }
         };
         auto* listener = new TListener;
         listener->setParent(&control);
         listener->Act = act;
         control.AddFontListener(listener);
     }},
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
        try {
            if (Holder)
                Holder->SetWidth(290);
            Form->Font()->SetSize(Form->Font()->Size() + 1);
        } catch (const Exception& error) {
            Application().HandleException(error);
        }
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
    const std::pair<const char*, TDo> actions[] = {
        {"nothing", [] {}},
        {"free it", [this] { Free(Control); }},
        {"release it", [this] { ReleaseLater(Control); }},
        {"free its parent", [this] { Free(Holder); }},
        {"hide it", [this] { Control->Hide(); }},
        {"hide its parent", [this] { Holder->Hide(); }},
        {"disable it", [this] { Control->SetEnabled(false); }},
        {"move the focus", [this] { Other->SetFocus(); }},
        {"take the mouse", [this] { Other->SetMouseCapture(true); }},
        {"show a message", [] { Application().MessageBox("Well?", "", MB_OK); }},
        {"raise", [] { throw EInvalidOperation("No"); }},
    };
    int errors = 0;
    Application().OnException = [&](QObject*, const Exception&) { ++errors; };
    for (const auto& [action, act] : actions)
        for (const TEventPlace& event : Events) {
            SCOPED_TRACE(std::string(action) + " in " + event.Name);
            Build();
            errors = 0;
            int calls = 0;
            if (action == std::string("show a message"))
                desktop.Answer(IDOK);
            event.Assign(*Control, [&, act = act] {
                if (++calls == 1)
                    act();
            });
            Use();
            EXPECT_GT(calls, 0);
            EXPECT_EQ(errors, action == std::string("raise"));
            EXPECT_EQ(GetCapture(), NoWindow);
            EXPECT_EQ(Screen().Cursor(), crDefault);
            desktop.Click(NoWindow, {450, 150});
            EXPECT_TRUE(Other->Focused());
        }
    Application().OnException = nullptr;
}
