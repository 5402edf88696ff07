#include "ControlDeaths.h"

#include "Application.h"
#include "DeadlyHandler.h"
#include "Forms.h"
#include "Input.h"
#include "ScriptDesktop.h"

#include <QMetaProperty>
#include <gtest/gtest.h>

bool TDeadlyHandler::Bind(TEventBase& event) {
    for (int i = metaObject()->methodOffset(); i < metaObject()->methodCount(); ++i)
        if (event.Bind(this, metaObject()->method(i)))
            return true;
    return false;
}

void TDeadlyHandler::Do() {
    if (++Calls == 1)
        Act();
}

namespace {

// A control in a panel, with another control beside it, and all that can happen to it.
class TStage {
public:
    explicit TStage(const TMakeControl& make) {
        Form->SetPosition(poDesigned);
        Form->SetBorderStyle(bsNone);
        Form->SetBounds(100, 100, 400, 300);
        Holder = New<TCustomControl>(Form.get());
        Holder->SetBounds(0, 0, 250, 300);
        Holder->SetParent(Form.get());
        Other = New<TCustomControl>(Form.get());
        Other->SetBounds(250, 0, 150, 300);
        Other->SetTabStop(true);
        Other->SetParent(Form.get());
        Other->OnMouseDown = [this](QObject*, TMouseButton, TShiftState, int, int) { Other->SetFocus(); };
        Other->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool& accept) { accept = true; };
        Control = make(Form.get());
        Control->OnDragOver = Other->OnDragOver;
        Control->SetParent(Holder);
        Control->SetBounds(20, 20, 200, 100);
        Form->Show();
        desktop.Process();
    }

    // The control may go at any moment, so points count on the screen.
    void UseWithMouse() {
        const TPoint inside{130, 130};
        const TPoint other{400, 150};
        desktop.MoveTo(NoWindow, inside);
        desktop.MoveTo(NoWindow, other);
        desktop.Click(NoWindow, inside);
        desktop.DoubleClick(NoWindow, inside);
        desktop.Click(NoWindow, inside, mbRight);
        desktop.Wheel(NoWindow, inside, 120);
        desktop.Wheel(NoWindow, inside, -120);
        Drag(inside, {120, 300});
        desktop.Click(NoWindow, {310, 180}); // where bars and buttons are
        desktop.Click(NoWindow, {310, 130});
        desktop.Click(NoWindow, other);
        Do([](TControl& control) { control.SetDragMode(dmAutomatic); });
        for (const TDragKind kind : {dkDrag, dkDock}) {
            Do([kind](TControl& control) { control.DragKind = kind; });
            Drag(inside, other);
            Drag(inside, {150, 150});
        }
        Other->SetDragMode(dmAutomatic);
        Drag(other, inside);
        Other->SetDragMode(dmManual);
        Do([](TControl& control) { control.SetDragMode(dmManual); });
        desktop.LeaveWithMouse();
    }

    void UseWithKeys() {
        Do([](TControl& control) {
            if (auto* window = qobject_cast<TWinControl*>(&control); window && window->CanFocus())
                window->SetFocus();
        });
        for (const int key : {VK_DOWN, VK_RIGHT, VK_UP, VK_NEXT, VK_END, VK_HOME, VK_SPACE, VK_RETURN, VK_F4,
                              VK_DOWN, VK_RETURN, VK_ESCAPE, VK_DELETE, VK_APPS, VK_TAB})
            desktop.Key(key);
        desktop.Key(VK_TAB, ssShift);
        desktop.Type("ab");
        desktop.Key('V', ssCtrl);
        desktop.Key(VK_DOWN, ssAlt);
        desktop.Key(VK_ESCAPE);
    }

    void Change() {
        const std::function<void(TControl&)> changes[] = {
            [](TControl& control) { control.SetBounds(20, 20, 100, 30); }, // bars appear
            [](TControl& control) { control.SetHeight(200); },
            [](TControl& control) { control.SetAlign(alClient); },
            [](TControl& control) { control.Parent()->SetWidth(200); },
            [](TControl& control) { control.SetAlign(alNone); },
            [](TControl& control) { control.SetText("text"); },
            [](TControl& control) { control.Font()->SetSize(14); },
            [](TControl& control) { control.Repaint(); },
            [](TControl& control) { control.SetEnabled(false); },
            [](TControl& control) { control.SetEnabled(true); },
            [](TControl& control) { control.Hide(); },
            [](TControl& control) { control.Show(); },
            [this](TControl& control) { control.SetParent(Other); },
            [this](TControl& control) { control.SetParent(Holder); },
        };
        for (const auto& change : changes) {
            Do(change);
            desktop.Process();
        }
        for (int i = 0; Control && i < Control->metaObject()->propertyCount(); ++i)
            ChangeProperty(i);
    }

    // Switches are turned and numbers grow, and go back.
    void ChangeProperty(int index) {
        const QMetaProperty property = Control->metaObject()->property(index);
        const bool isSwitch = property.metaType() == QMetaType::fromType<bool>();
        if (!property.isWritable() || !(isSwitch || property.metaType() == QMetaType::fromType<int>()))
            return;
        const QVariant old = property.read(Control);
        const QVariant changed = isSwitch ? QVariant(!old.toBool()) : QVariant(old.toInt() + 1);
        for (const QVariant& value : {changed, old})
            Do([&](TControl& control) {
                property.write(&control, value);
                desktop.Process();
            });
    }

    // Some controls wait, while they are pressed, for what the mouse does next.
    static void Drag(TPoint from, TPoint to) {
        desktop.Then([=] { desktop.MoveTo(NoWindow, to); });
        desktop.Then([=] { desktop.Release(NoWindow, to); });
        desktop.Press(NoWindow, from);
        desktop.Wait(1000);
    }

    void Do(const std::function<void(TControl&)>& change) {
        try {
            if (Control && Control->Parent())
                change(*Control);
        } catch (const Exception&) { // what it can't do
        }
    }

    Owned<TForm> Form = Created<TForm>();
    QPointer<TWinControl> Holder;
    TCustomControl* Other = nullptr;
    QPointer<TControl> Control;

private:
    template <class T>
    static Owned<T> Created() {
        return NewOwned<T>(nullptr);
    }
};

struct TEventPlace {
    std::string Name;
    std::function<bool(TControl&, TDeadlyHandler&)> Bind;
};

std::vector<TEventPlace> EventsOf(const TControl& control,
                                  const std::vector<TUnpublishedEvent>& unpublished) {
    std::vector<TUnpublishedEvent> given = {{"OnMouseEnter", &TControl::OnMouseEnter},
                                            {"OnMouseLeave", &TControl::OnMouseLeave},
                                            {"OnCanResize", &TControl::OnCanResize}};
    given.insert(given.end(), unpublished.begin(), unpublished.end());
    std::vector<TEventPlace> events;
    for (const TUnpublishedEvent& event : given)
        events.push_back({event.Name, [event](TControl& target, TDeadlyHandler& handler) {
                              event.Bind(target, [&handler] { handler.Notify(nullptr); });
                              return true;
                          }});
    for (int i = 0; i < control.metaObject()->propertyCount(); ++i) {
        const QMetaProperty property = control.metaObject()->property(i);
        const auto isGiven = [&](const TUnpublishedEvent& event) {
            return QByteArray(property.name()) == event.Name;
        };
        if (!QByteArray(property.metaType().name()).startsWith("TEvent<") ||
            std::any_of(given.begin(), given.end(), isGiven))
            continue;
        events.push_back({property.name(), [property](TControl& target, TDeadlyHandler& handler) {
                              QVariant event(property.metaType());
                              return handler.Bind(*static_cast<TEventBase*>(event.data())) &&
                                     property.write(&target, event);
                          }});
    }
    return events;
}

} // namespace

void FreeInEachEvent(const TMakeControl& make, const std::vector<TUnpublishedEvent>& unpublished) {
    const std::pair<const char*, void (*)(TStage&)> deaths[] = {
        {"free it", [](TStage& stage) { Free(stage.Control); }},
        {"free its parent", [](TStage& stage) { Free(stage.Holder); }},
        {"release it", [](TStage& stage) { ReleaseLater(stage.Control); }},
    };
    void (TStage::*const uses[])() = {&TStage::UseWithMouse, &TStage::UseWithKeys, &TStage::Change};
    const auto onException = std::exchange(Application().OnException, [](QObject*, const Exception&) {});
    const std::vector<TEventPlace> events = EventsOf(*TStage(make).Control, unpublished);
    for (const TEventPlace& event : events) {
        for (const auto& [name, die] : deaths) {
            int calls = 0;
            for (const auto use : uses) {
                TDeadlyHandler handler;
                TStage stage(make);
                SCOPED_TRACE(std::string(name) + " in " + stage.Control->metaObject()->className() +
                             "::" + event.Name);
                handler.Act = [&, die = die] { die(stage); };
                if (!event.Bind(*stage.Control, handler)) {
                    ADD_FAILURE() << "TDeadlyHandler has no method for this type of event";
                    break;
                }
                (stage.*use)();
                calls += handler.Calls;
                EXPECT_EQ(handler.Calls > 0, stage.Control.isNull());
                EXPECT_EQ(GetCapture(), NoWindow);
                desktop.Click(NoWindow, {400, 150});
                EXPECT_TRUE(stage.Other->Focused());
            }
            if (calls == 0 && qEnvironmentVariableIsSet("SHOW_SILENT_EVENTS"))
                printf("%s is not reached\n", event.Name.c_str());
        }
    }
    Application().OnException = onException;
}
