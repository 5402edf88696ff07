#include "Application.h"
#include "ControlDeaths.h"
#include "ControlFixture.h"
#include "Handlers.h"
#include "LinesControl.h"
#include "ListContainer.h"
#include "MessageQueue.h"
#include "Screen.h"
#include "cxDropDownWindow.h"

// Whatever a handler does to a container, its list or its popup, the user can go on.

namespace {

class ContainerEventsTest : public ControlTest {
protected:
    // A container with a list in a panel, a popup that it opens, and a control beside it.
    void Build(bool takesFocus) {
        Popup.reset();
        MakeForm();
        Holder = Add<TCustomControl>({0, 0, 300, 300});
        Other = Add<TLinesControl>({300, 0, 400, 300});
        Other->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool& accept) { accept = true; };
        Container = New<TListContainer>(Form.get());
        Container->SetBounds(0, 0, 200, 100);
        Container->SetParent(Holder);
        List = Container->List();
        for (int i = 0; i < 50; ++i)
            List->Items()->Add(QString::number(i));
        Popup = NewOwned<TcxCustomPopupWindow>(static_cast<TControl*>(Container.data()));
        Popup->SetTakesFocus(takesFocus);
        Popup->OwnerParent = Container;
        Popup->OwnerBounds = {0, 0, 200, 100};
        Inside = New<TLinesControl>(Popup.get());
        Inside->SetBounds(0, 0, 100, 80);
        Inside->SetParent(Popup.get());
        Form->Show();
        Other->SetFocus();
    }

    void Use() {
        const TPoint item{120, 120};
        const TPoint other{450, 150};
        desktop.MoveTo(NoWindow, item);
        desktop.DoubleClick(NoWindow, item);
        desktop.Key(VK_DOWN);
        desktop.Type("1");
        desktop.Wheel(NoWindow, item, -120);
        desktop.Click(NoWindow, {291, 190}); // a step of the scroll bar
        desktop.Click(NoWindow, item, mbRight);
        if (Container)
            Container->SetDragMode(dmAutomatic);
        desktop.Then([] { desktop.MoveTo(NoWindow, {130, 150}); }); // a press waits for what the mouse does
        desktop.Then([] { desktop.Release(NoWindow, {130, 150}); });
        desktop.Press(NoWindow, item);
        desktop.Wait(1000);
        Attempt([&] {
            if (Container)
                Container->SetWidth(190);
            Form->Font()->SetSize(Form->Font()->Size() + 1);
        });
        // The popup, which must not wait for ever when its owner can't be used any more.
        desktop.Then([=] { desktop.MoveTo(NoWindow, {150, 220}); });
        desktop.Then([=] { desktop.Key('A'); });
        desktop.Then([=] { desktop.Click(NoWindow, {150, 220}); });
        desktop.Then([this] {
            if (Popup)
                Popup->ModalResult = mrOk;
            desktop.Key('B');
        });
        desktop.Then([=] { desktop.Click(NoWindow, other); });
        Attempt([&] {
            if (Popup && Container)
                Popup->ShowPopupWindow();
        });
        desktop.Wait(1000);
        desktop.Click(NoWindow, other);
        desktop.LeaveWithMouse();
        desktop.Wait(1000);
    }

    QPointer<TCustomControl> Holder;
    TLinesControl* Other = nullptr;
    QPointer<TListContainer> Container;
    QPointer<TcxCustomInnerListBox> List;
    Owned<TcxCustomPopupWindow> Popup;
    QPointer<TLinesControl> Inside;
};

} // namespace

TEST_F(ContainerEventsTest, HandlersMayDoAnything) {
    const std::vector<THandledEvent> events = {
        EventOf(Container, "container's OnMouseEnter", &TControl::OnMouseEnter),
        EventOf(Container, "container's OnMouseLeave", &TControl::OnMouseLeave),
        EventOf(Container, "container's OnMouseDown", &TControl::OnMouseDown),
        EventOf(Container, "container's OnMouseMove", &TControl::OnMouseMove),
        EventOf(Container, "container's OnMouseUp", &TControl::OnMouseUp),
        EventOf(Container, "container's OnClick", &TControl::OnClick),
        EventOf(Container, "container's OnDblClick", &TControl::OnDblClick),
        EventOf(Container, "container's OnMouseWheel", &TControl::OnMouseWheel),
        EventOf(Container, "container's OnContextPopup", &TControl::OnContextPopup),
        EventOf(Container, "container's OnResize", &TControl::OnResize),
        EventOf(Container, "container's OnStartDrag", &TControl::OnStartDrag),
        EventOf(Container, "container's OnEndDrag", &TControl::OnEndDrag),
        EventOf(Container, "container's OnEnter", &TWinControl::OnEnter),
        EventOf(Container, "container's OnExit", &TWinControl::OnExit),
        EventOf(Container, "container's OnKeyDown", &TWinControl::OnKeyDown),
        EventOf(Container, "container's OnKeyPress", &TWinControl::OnKeyPress),
        EventOf(Container, "container's OnKeyUp", &TWinControl::OnKeyUp),
        EventOf(Container, "container's OnFocusSwitched", &TcxControl::OnFocusSwitched),
        EventOf(List, "list's OnMouseEnter", &TControl::OnMouseEnter),
        EventOf(List, "list's OnMouseLeave", &TControl::OnMouseLeave),
        EventOf(List, "list's OnMouseDown", &TControl::OnMouseDown),
        EventOf(List, "list's OnMouseMove", &TControl::OnMouseMove),
        EventOf(List, "list's OnMouseUp", &TControl::OnMouseUp),
        EventOf(List, "list's OnClick", &TControl::OnClick),
        EventOf(List, "list's OnDblClick", &TControl::OnDblClick),
        EventOf(List, "list's OnMouseWheel", &TControl::OnMouseWheel),
        EventOf(List, "list's OnResize", &TControl::OnResize),
        EventOf(List, "list's OnEnter", &TWinControl::OnEnter),
        EventOf(List, "list's OnExit", &TWinControl::OnExit),
        EventOf(List, "list's OnKeyDown", &TWinControl::OnKeyDown),
        EventOf(List, "list's OnKeyPress", &TWinControl::OnKeyPress),
        EventOf(List, "list's OnKeyUp", &TWinControl::OnKeyUp),
        EventOf(Popup, "popup's OnShowing", &TcxCustomPopupWindow::OnShowing),
        EventOf(Popup, "popup's OnShow", &TForm::OnShow),
        EventOf(Popup, "popup's OnShown", &TcxCustomPopupWindow::OnShown),
        EventOf(Popup, "popup's OnClosing", &TcxCustomPopupWindow::OnClosing),
        EventOf(Popup, "popup's OnHide", &TForm::OnHide),
        EventOf(Popup, "popup's OnClosed", &TcxCustomPopupWindow::OnClosed),
    };
    const TDeeds more = {
        {"does nothing", [] {}},
        {"frees the list", [this] { Free(List); }},
        {"frees what holds it", [this] { Free(Holder); }},
        {"frees the popup", [this] { Popup.reset(); }},
        {"closes the popup", [this] { Popup->ClosePopupWindow(); }},
        {"changes its style", [this] { Container->Style()->SetBorderStyle(cbs3D); }},
        {"clears the list", [this] { List->Clear(); }},
    };
    for (const bool takesFocus : {false, true}) {
        SCOPED_TRACE(takesFocus ? "focused popup" : "popup without the focus");
        TryHandlers(events, DeedsTo(Container, Other, more), [&](TBadHandler& handler) {
            Build(takesFocus);
            handler.Bind();
            Use();
            EXPECT_EQ(handler.ErrorsTold, handler.Raised());
            EXPECT_FALSE(Popup && (Popup->IsPoppedUp() || Popup->Visible()));
            desktop.Click(NoWindow, {450, 150});
            EXPECT_TRUE(Other->Focused());
            Popup.reset();
            Form.reset(); // while what the handlers use is there
        });
    }
}

TEST_F(CoreTest, ContainersMayDieInEachOfTheirEvents) {
    const TUnpublishedEvent focusSwitched{"OnFocusSwitched", &TcxControl::OnFocusSwitched};
    FreeInEachEvent<TcxContainer>({}, {focusSwitched});
    const auto fill = [](TListContainer& container) {
        for (int i = 0; i < 12; ++i)
            container.List()->Items()->Add(QString("a %1").arg(i));
    };
    FreeInEachEvent<TListContainer>(fill, {focusSwitched});
}
