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

using TDo = std::function<void()>;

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

    static void Try(const TDo& act) {
        try {
            act();
        } catch (const Exception& error) {
            Application().HandleException(error);
        }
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
        Try([&] {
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
        Try([&] {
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
    using TEventPlace = std::pair<const char*, std::function<void(const TDo&)>>;
    const auto event = [](const char* name, auto& owner, auto member) {
        return TEventPlace{name, [&owner, member](const TDo& act) { ActIn((*owner).*member, act); }};
    };
    const TEventPlace events[] = {
        event("container's OnMouseEnter", Container, &TControl::OnMouseEnter),
        event("container's OnMouseLeave", Container, &TControl::OnMouseLeave),
        event("container's OnMouseDown", Container, &TControl::OnMouseDown),
        event("container's OnMouseMove", Container, &TControl::OnMouseMove),
        event("container's OnMouseUp", Container, &TControl::OnMouseUp),
        event("container's OnClick", Container, &TControl::OnClick),
        event("container's OnDblClick", Container, &TControl::OnDblClick),
        event("container's OnMouseWheel", Container, &TControl::OnMouseWheel),
        event("container's OnContextPopup", Container, &TControl::OnContextPopup),
        event("container's OnResize", Container, &TControl::OnResize),
        event("container's OnStartDrag", Container, &TControl::OnStartDrag),
        event("container's OnEndDrag", Container, &TControl::OnEndDrag),
        event("container's OnEnter", Container, &TWinControl::OnEnter),
        event("container's OnExit", Container, &TWinControl::OnExit),
        event("container's OnKeyDown", Container, &TWinControl::OnKeyDown),
        event("container's OnKeyPress", Container, &TWinControl::OnKeyPress),
        event("container's OnKeyUp", Container, &TWinControl::OnKeyUp),
        event("container's OnFocusSwitched", Container, &TcxControl::OnFocusSwitched),
        event("list's OnMouseEnter", List, &TControl::OnMouseEnter),
        event("list's OnMouseLeave", List, &TControl::OnMouseLeave),
        event("list's OnMouseDown", List, &TControl::OnMouseDown),
        event("list's OnMouseMove", List, &TControl::OnMouseMove),
        event("list's OnMouseUp", List, &TControl::OnMouseUp),
        event("list's OnClick", List, &TControl::OnClick),
        event("list's OnDblClick", List, &TControl::OnDblClick),
        event("list's OnMouseWheel", List, &TControl::OnMouseWheel),
        event("list's OnResize", List, &TControl::OnResize),
        event("list's OnEnter", List, &TWinControl::OnEnter),
        event("list's OnExit", List, &TWinControl::OnExit),
        event("list's OnKeyDown", List, &TWinControl::OnKeyDown),
        event("list's OnKeyPress", List, &TWinControl::OnKeyPress),
        event("list's OnKeyUp", List, &TWinControl::OnKeyUp),
        event("popup's OnShowing", Popup, &TcxCustomPopupWindow::OnShowing),
        event("popup's OnShow", Popup, &TForm::OnShow),
        event("popup's OnShown", Popup, &TcxCustomPopupWindow::OnShown),
        event("popup's OnClosing", Popup, &TcxCustomPopupWindow::OnClosing),
        event("popup's OnHide", Popup, &TForm::OnHide),
        event("popup's OnClosed", Popup, &TcxCustomPopupWindow::OnClosed),
    };
    const std::pair<const char*, TDo> actions[] = {
        {"nothing", [] {}},
        {"free the container", [this] { Free(Container); }},
        {"release it", [this] { ReleaseLater(Container); }},
        {"free the list", [this] { Free(List); }},
        {"free what holds it", [this] { Free(Holder); }},
        {"free the popup", [this] { Popup.reset(); }},
        {"close the popup", [this] { Popup->ClosePopupWindow(); }},
        {"hide it", [this] { Container->Hide(); }},
        {"disable it", [this] { Container->SetEnabled(false); }},
        {"move the focus", [this] { Other->SetFocus(); }},
        {"change its style", [this] { Container->Style()->SetBorderStyle(cbs3D); }},
        {"clear the list", [this] { List->Clear(); }},
        {"show a message", [] { Application().MessageBox("Well?", "", MB_OK); }},
        {"raise", [] { throw EInvalidOperation("No"); }},
    };
    int errors = 0;
    Application().OnException = [&](QObject*, const Exception&) { ++errors; };
    for (const bool takesFocus : {false, true})
        for (const auto& [action, act] : actions)
            for (const auto& [place, assign] : events) {
                SCOPED_TRACE(std::string(action) + " in " + place + (takesFocus ? ", focused popup" : ""));
                Build(takesFocus);
                errors = 0;
                int calls = 0;
                if (action == std::string("show a message"))
                    desktop.Answer(IDOK);
                assign([&, act = act] {
                    if (++calls == 1)
                        act();
                });
                Use();
                EXPECT_GT(calls, 0);
                EXPECT_EQ(errors, action == std::string("raise"));
                EXPECT_FALSE(Popup && (Popup->IsPoppedUp() || Popup->Visible()));
                EXPECT_EQ(GetCapture(), NoWindow);
                desktop.Click(NoWindow, {450, 150});
                EXPECT_TRUE(Other->Focused());
                Popup.reset();
                Form.reset(); // while what the handlers use is there
            }
    Application().OnException = nullptr;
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
