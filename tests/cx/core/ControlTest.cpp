#include "Application.h"
#include "Buttons.h"
#include "ControlFixture.h"
#include "LinesControl.h"
#include "Menus.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "Screen.h"
#include "cxControlRoutines.h"
#include "cxControlScrollBar.h"

#include <random>

namespace {

class TOwnBars : public TcxControl {
public:
    using TcxControl::LoadScrollBarRange;
    using TcxControl::RefreshScrollBars;
    using TcxControl::TBarRange;

    std::function<void(TOwnBars&)> Fill = [](TOwnBars&) {};
    bool ByPixels = false;
    int Layouts = 0;

    QString Shown() const {
        QString text;
        for (const TcxControlScrollBar* bar : {HScrollBar(), VScrollBar()})
            if (bar->Visible())
                text += QString(bar->Kind() == sbHorizontal ? "h" : "v") + (bar->Enabled() ? "" : "-");
        return text;
    }
    // What has a size of its own, and is seen through the inner area.
    void Show(TSize content) {
        const TRect inner = GetInnerArea();
        LoadScrollBarRange(sbHorizontal, {.Max = content.Width - 1, .Page = inner.Width()});
        LoadScrollBarRange(sbVertical, {.Max = content.Height - 1, .Page = inner.Height()});
    }

    void GeometryChanged() override {
        ++Layouts;
        TcxControl::GeometryChanged();
    }

protected:
    void FillScrollBarData() override { Fill(*this); }
    bool ScrollsByPixels(TScrollBarKind) const override { return ByPixels; }
};

using TOwnBarsTest = ControlTest;
using TcxControlTest = ControlTest;

} // namespace

TEST_F(TOwnBarsTest, ComeWhenTheContentNeedsThem) {
    auto* control = Add<TOwnBars>({0, 0, 100, 100});
    struct {
        TSize Content;
        bool ByPixels;
        const char* Shown;
    } const cases[] = {{{100, 100}, true, ""},     {{101, 84}, true, "h"}, {{101, 85}, true, "hv"},
                       {{101, 101}, true, "hv"},   {{84, 200}, true, "v"}, {{85, 200}, true, "hv"},
                       {{5000, 5000}, true, "hv"}, {{100, 100}, false, ""}};
    for (const auto& c : cases) {
        control->Fill = [&](TOwnBars& bars) { bars.Show(c.Content); };
        control->ByPixels = c.ByPixels;
        control->RefreshScrollBars();
        EXPECT_EQ(control->Shown(), c.Shown) << c.Content.Width << ' ' << c.Content.Height;
    }
    control->Fill = [&](TOwnBars& bars) { bars.Show({5000, 5000}); };
    control->SetScrollBarMode(ssVertical);
    EXPECT_EQ(control->Shown(), "v");
    control->SetScrollBarMode(ssNone);
    EXPECT_EQ(control->Shown(), "");
}

TEST_F(TOwnBarsTest, StayDisabledWhereTheyMayNotHide) {
    auto* control = Add<TOwnBars>({0, 0, 100, 100});
    control->Fill = [](TOwnBars& bars) {
        bars.LoadScrollBarRange(sbHorizontal, {.Max = 9, .Page = 10, .AllowHide = false});
        bars.LoadScrollBarRange(sbVertical, {.Max = 9, .Page = 10});
    };
    control->RefreshScrollBars();
    EXPECT_EQ(control->Shown(), "h-");
}

// A text that is wrapped may need no bar once the bar has made it narrower, and the other way round.
TEST_F(TOwnBarsTest, ComeToRestWhateverTheContentDoes) {
    auto* control = Add<TOwnBars>({0, 0, 100, 100});
    for (int answers = 0; answers < 256;
         ++answers) { // for each pair of bars that shows, the pair that is needed
        control->Fill = [=](TOwnBars& bars) {
            const int shown = 2 * bars.IsHScrollBarShown() + bars.IsVScrollBarShown();
            const int needed = answers >> (2 * shown);
            bars.LoadScrollBarRange(sbHorizontal, {.Max = needed & 2 ? 99 : 0, .Page = 10});
            bars.LoadScrollBarRange(sbVertical, {.Max = needed & 1 ? 99 : 0, .Page = 10});
        };
        control->Layouts = 0;
        control->RefreshScrollBars();
        EXPECT_LE(control->Layouts, 4) << answers;
        const QString shown = control->Shown();
        control->RefreshScrollBars();
        EXPECT_EQ(control->Shown(), shown) << answers;
    }
}

TEST_F(TOwnBarsTest, LieAroundTheContentAndFollowTheSystemsSize) {
    auto* lines = Add<TLinesControl>({0, 0, 300, 200});
    Form->Show();
    const int frame = lines->FrameThickness();
    const auto check = [&](int size) {
        const TRect inner{frame, frame, 300 - frame - size, 200 - frame - size};
        EXPECT_EQ(lines->GetInnerArea(), inner);
        EXPECT_EQ(lines->HScrollBar()->BoundsRect(), (TRect{frame, inner.Bottom, inner.Right, 200 - frame}));
        EXPECT_EQ(lines->VScrollBar()->BoundsRect(), (TRect{inner.Right, frame, 300 - frame, inner.Bottom}));
        EXPECT_EQ(lines->ControlAtPos({295 - frame, 195 - frame}, true, true)->BoundsRect(),
                  (TRect{inner.Right, inner.Bottom, 300 - frame, 200 - frame}));
    };
    check(16);
    TSystemMetrics metrics = Metrics();
    metrics.ScrollBarSize = 20;
    SetMetrics(metrics);
    check(20);
}

TEST_F(TOwnBarsTest, ScrollTheContentByMouseAndWheel) {
    auto* lines = Add<TLinesControl>({0, 0, 300, 200});
    Form->Show();
    desktop.Wheel(lines->Handle(), {20, 20}, -120);
    EXPECT_EQ(lines->TopLine(), 3);
    desktop.Wheel(lines->Handle(), {20, 20}, 120);
    EXPECT_EQ(lines->TopLine(), 0);
    const TcxControlScrollBar* bar = lines->VScrollBar();
    desktop.Click(lines->VScrollBar()->Handle(), {8, bar->Height() - 5});
    EXPECT_EQ(lines->TopLine(), 1);
    EXPECT_TRUE(lines->Focused());
    desktop.Drag(lines->VScrollBar()->Handle(), {8, 20}, {8, 1000});
    EXPECT_EQ(lines->TopLine(), 1); // too far away
    desktop.Drag(lines->VScrollBar()->Handle(), {8, 20}, {8, bar->Height()});
    EXPECT_EQ(lines->TopLine(), lines->LineCount - bar->PageSize());
}

// What is seen is always what a new painting of everything would show.
TEST_F(TOwnBarsTest, LookRightWhateverTheMouseDoes) {
    std::mt19937 random(7);
    const auto any = [&](int first, int last) { return std::uniform_int_distribution(first, last)(random); };
    auto* lines = Add<TLinesControl>({20, 20, 220, 170});
    Form->Show();
    const auto repaint = [](TWinControl& control) {
        control.Invalidate();
        for (int i = 0; i < control.ControlCount(); ++i)
            control.Controls(i)->Invalidate();
    };
    for (int i = 0; i < 3000; ++i) {
        // Most of the time on the bars.
        const TPoint point = any(0, 2) == 0 ? TPoint{any(-20, 240), any(-20, 180)}
                             : any(0, 1)    ? TPoint{any(183, 199), any(0, 150)}
                                            : TPoint{any(0, 200), any(133, 149)};
        const int what = any(0, 40);
        if (what < 15)
            desktop.MoveTo(lines->Handle(), point);
        else if (what < 25)
            desktop.Press(lines->Handle(), point);
        else if (what < 35)
            desktop.Release(lines->Handle(), point);
        else if (what < 37)
            desktop.Wait(any(0, 500));
        else if (what == 37)
            lines->LineCount = any(0, 1) ? any(0, 30) : 100000;
        else if (what == 38)
            lines->SetBounds(20, 20, any(20, 300), any(20, 200));
        else if (what == 39)
            lines->LookAndFeel()->SetKind(TcxLookAndFeelKind(any(0, 2)));
        else
            desktop.Wheel(lines->Handle(), {5, 5}, any(0, 1) ? 120 : -120);
        if (what == 37) {
            lines->Invalidate();
            lines->RefreshScrollBars();
        }
        desktop.Process();
        const QImage seen = desktop.Picture(Form->Handle());
        repaint(*lines);
        desktop.Process();
        ASSERT_EQ(seen, desktop.Picture(Form->Handle())) << i << ' ' << what;
    }
}

TEST_F(TcxControlTest, AnswersWhichKeysItTakes) {
    auto* control = Add<TcxControl>({0, 0, 100, 100});
    EXPECT_EQ(control->Perform(WM_GETDLGCODE), 0);
    control->SetWantedKeys(wkAll | wkArrows | wkChars | wkTab);
    EXPECT_EQ(control->Perform(WM_GETDLGCODE), 0x87);
}

TEST_F(TcxControlTest, ShowsItsMenuAtTheMouseOrItsCorner) {
    struct TMenu : TComponent, IcxPopupCapableMenu {
        QStringList Places;
        void Popup(int x, int y) override { Places << QString("%1,%2").arg(x).arg(y); }
    };
    auto* control = Add<TcxControl>({10, 20, 110, 120});
    auto* menu = New<TMenu>(Form.get());
    control->SetPopupMenu(menu);
    Form->Show();
    control->SetFocus();
    desktop.Click(control->Handle(), {5, 6}, mbRight);
    desktop.Key(VK_APPS);
    desktop.Press(control->Handle(), {5, 6});
    desktop.Click(control->Handle(), {5, 150}, mbRight); // beside it, while it holds the mouse
    desktop.Release(control->Handle(), {5, 6});
    EXPECT_EQ(menu->Places.join(' '), "115,126 110,120");
    control->SetPopupMenu(Form.get());
    EXPECT_EQ(control->ContextMenu(), nullptr);
}

// Dragging

namespace {

// Writes down how the drag of its upper half goes.
class TDragged : public TcxControl {
public:
    QStringList Log;
    bool AtOnce = false;

protected:
    class TOperation : public TcxDragAndDropObject {
    public:
        explicit TOperation(TDragged& control) : TcxDragAndDropObject(control), Dragged_(control) {}
        bool StartsAtOnce() const override { return Dragged_.AtOnce; }

    protected:
        void RedrawFeedback() override { Dragged_.Log << (FeedbackHidden() ? "hide" : "show"); }
        void TrackDrag(TPoint point, bool& accepted) override {
            accepted = point.X < 50;
            TcxDragAndDropObject::TrackDrag(point, accepted);
        }
        void ApplyDrop(bool accepted) override { Dragged_.Log << (accepted ? "drop" : "cancel"); }

    private:
        TDragged& Dragged_;
    };

    bool DragDropStartsAt(TPoint point) const override { return point.Y < 50; }
    std::unique_ptr<TcxDragAndDropObject> CreateDragDropObject() override {
        return std::make_unique<TOperation>(*this);
    }
};

} // namespace

TEST_F(TcxControlTest, DragsInsideUntilTheButtonIsReleasedOrEscape) {
    auto* control = Add<TDragged>({0, 0, 100, 100});
    auto* button = Add<TButton>({0, 250, 80, 280});
    button->Cancel = true;
    button->OnClick = [=](QObject*) { control->Log << "closed"; }; // by the Esc that ends the drag
    Form->Show();
    const auto log = [control] { return std::exchange(control->Log, {}).join(' '); };
    desktop.Press(control->Handle(), {10, 10});
    desktop.MoveTo(control->Handle(), {14, 14});
    EXPECT_EQ(log(), ""); // may become a click
    desktop.MoveTo(control->Handle(), {20, 20});
    desktop.MoveTo(control->Handle(), {30, 30});
    EXPECT_EQ(desktop.Pointer, crDrag);
    desktop.MoveTo(control->Handle(), {60, 30});
    EXPECT_EQ(desktop.Pointer, crNoDrop);
    desktop.Release(control->Handle(), {30, 30});
    EXPECT_EQ(log(), "show hide drop");
    EXPECT_EQ(Screen().Cursor(), crDefault);

    control->AtOnce = true;
    for (const auto& cancel : {+[] { desktop.Key(VK_ESCAPE); }, +[] { CancelCapture(); }}) {
        desktop.Wait(1000); // no double click
        desktop.Press(control->Handle(), {10, 10});
        EXPECT_EQ(log(), "show");
        cancel();
        desktop.Release(control->Handle(), {30, 30});
        EXPECT_EQ(log(), "hide cancel");
    }
}

TEST_F(TcxControlTest, DragsNothingAfterAQuestionThatItsPressLedTo) {
    Add<TcxControl>({100, 0, 200, 100});
    auto* control = Add<TDragged>({0, 0, 100, 100});
    Form->Show();
    control->OnEnter = [](QObject*) { Application().MessageBox("Save?", ""); };
    desktop.Answer(IDOK, [&] { desktop.Release(control->Handle(), {10, 10}); });
    desktop.Press(control->Handle(), {10, 10});
    desktop.MoveTo(control->Handle(), {30, 30});
    EXPECT_EQ(control->Log.join(' '), "");
    EXPECT_EQ(Screen().Cursor(), crDefault);
}

// A handler may show how far its work is, and handle messages meanwhile.
TEST_F(TcxControlTest, GoesOnWithADragThatBeganWhileItsFirstPressWasHandled) {
    Add<TcxControl>({100, 0, 200, 100});
    auto* control = Add<TDragged>({0, 0, 100, 100});
    Form->Show();
    control->OnEnter = [&](QObject*) {
        desktop.Release(control->Handle(), {10, 10});
        desktop.Wait(600); // no double click
        desktop.Press(control->Handle(), {10, 10});
        desktop.MoveTo(control->Handle(), {20, 20});
        desktop.MoveTo(control->Handle(), {25, 25});
    };
    desktop.Press(control->Handle(), {10, 10});
    desktop.MoveTo(control->Handle(), {30, 30});
    desktop.Release(control->Handle(), {30, 30});
    EXPECT_EQ(control->Log.join(' '), "show hide drop");
    EXPECT_EQ(Screen().Cursor(), crDefault);
}

TEST_F(TcxControlTest, IsDraggedToAnotherControl) {
    auto* control = Add<TcxControl>({0, 0, 100, 100});
    auto* target = Add<TcxControl>({100, 0, 200, 100});
    Form->Show();
    control->SetDragMode(dmAutomatic);
    QStringList log;
    control->OnClick = [&](QObject*) { log << "click"; };
    target->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool& accept) { accept = true; };
    target->OnDragDrop = [&](QObject*, QObject* source, int x, int) {
        const auto* object = qobject_cast<TDragControlObject*>(source);
        log << (object && object->Control() == control ? "drop" : "what?") << QString::number(x);
    };
    const HWND window = control->Handle();
    const auto drag = [&](TPoint to, const std::function<void()>& last) {
        desktop.Then([=] { desktop.MoveTo(window, to); });
        desktop.Then(last);
        desktop.Press(window, {50, 50});
        desktop.Wait(1000);
        return std::exchange(log, {}).join(' ');
    };
    EXPECT_EQ(drag({52, 52}, [=] { desktop.Release(window, {52, 52}); }), "click");
    EXPECT_EQ(drag({150, 50}, [=] { desktop.Release(window, {150, 50}); }), "drop 50");
    EXPECT_EQ(drag({51, 50}, [=] { desktop.Key(VK_ESCAPE); }), "");
    desktop.MoveTo(window, {150, 50});
    desktop.Release(window, {150, 50});
    EXPECT_EQ(log.join(' '), "");

    const auto look = [=] {
        desktop.MoveTo(window, {155, 50});
        desktop.KeyDown(VK_CONTROL, ssCtrl);
    };
    drag({150, 50}, look);
    EXPECT_EQ(desktop.Pointer, crcxDragCopy);
    desktop.KeyUp(VK_CONTROL);
    EXPECT_EQ(desktop.Pointer, crDrag);
    desktop.Release(window, {150, 50});
}

// Auto-scroll

TEST_F(TcxControlTest, MiddleButtonScrollsTowardsTheMouse) {
    auto* lines = Add<TLinesControl>({0, 0, 300, 200});
    Form->Show();
    const HWND window = lines->Handle();
    int presses = 0;
    lines->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) { ++presses; };
    std::vector<int> tops;
    const auto note = [&] { tops.push_back(lines->TopLine()); };
    const auto thenMove = [&](TPoint point) {
        desktop.Then([=] { desktop.MoveTo(window, point); });
        desktop.ThenWait(480);
        desktop.Then(note);
    };
    desktop.Then([&] { desktop.Release(window, {100, 50}, mbMiddle); });
    thenMove({100, 55});  // still on the anchor
    thenMove({100, 90});  // 26 away from it: every 7th of 24 ticks
    thenMove({190, 140}); // exactly diagonal, and fast
    desktop.Then([&] { EXPECT_EQ(desktop.Pointer, crcxDownScroll); });
    desktop.Then([&] { desktop.Press(window, {160, 110}, mbLeft); });
    desktop.Press(window, {100, 50}, mbMiddle);
    ASSERT_EQ(tops.size(), 3u);
    EXPECT_EQ(tops[0], 0);
    EXPECT_NEAR(tops[1], 3, 1);
    EXPECT_NEAR(tops[2] - tops[1], 24, 1);
    EXPECT_EQ(lines->LeftPixel(), 0);
    EXPECT_EQ(presses, 1); // of the middle button
    desktop.Wait(1000);
    EXPECT_EQ(lines->TopLine(), tops[2]);
}

TEST_F(TcxControlTest, PointerTellsWhereItScrollsWhateverIsUnderIt) {
    struct TStripes : TLinesControl {
        TCursor CursorAt(int x, int) const override { return x / 20 % 2 ? crHSplit : crDefault; }
    };
    auto* stripes = Add<TStripes>({0, 0, 300, 200});
    Form->Show();
    const HWND window = stripes->Handle();
    for (const int x : {105, 125, 145}) {
        desktop.Then([=] { desktop.MoveTo(window, {x, 180}); });
        desktop.Then([=] { EXPECT_EQ(desktop.Pointer, crcxDownScroll) << x; });
    }
    desktop.Then([=] { desktop.Release(window, {145, 180}, mbMiddle); });
    desktop.Press(window, {105, 100}, mbMiddle);
    EXPECT_EQ(desktop.Pointer, crHSplit);
}

// Neither answers the dialog that the control is in.
TEST_F(TcxControlTest, EscOnlyEndsScrollingAndTheWaitForADrag) {
    auto* cancel = Add<TButton>({0, 250, 80, 280});
    cancel->Cancel = true;
    int cancelled = 0;
    cancel->OnClick = [&](QObject*) { ++cancelled; };
    auto* lines = Add<TLinesControl>({0, 0, 300, 200});
    lines->SetDragMode(dmAutomatic);
    Form->Show();
    for (const TMouseButton button : {mbLeft, mbMiddle}) {
        desktop.Then([&] { desktop.Key(VK_ESCAPE); });
        if (button == mbMiddle)
            lines->SetDragMode(dmManual);
        desktop.Press(lines->Handle(), {100, 50}, button);
        desktop.Release(lines->Handle(), {100, 50}, button);
        EXPECT_EQ(cancelled, 0);
    }
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(cancelled, 1);
}

// The watch

namespace {

struct TCaller : IcxMouseTrackingCaller {
    int Left = 0;
    std::optional<TRect> Area; // moves with the control
    void MouseLeft() override { ++Left; }
    std::optional<bool> PointInArea(TPoint point) const override {
        return Area ? std::optional(Area->Contains(point)) : std::nullopt;
    }
    ~TCaller() { StopMouseLeaveWatch(this); }
};

} // namespace

TEST_F(TcxControlTest, WatchTellsOnceThatTheMouseHasLeftAnArea) {
    auto* control = Add<TcxControl>({0, 0, 100, 100});
    Form->Show();
    int controlLeft = 0;
    control->OnMouseLeave = [&](QObject*) { ++controlLeft; };
    TCaller caller;
    desktop.MoveTo(control->Handle(), {5, 5});
    StartMouseLeaveWatch(control, {0, 0, 10, 10}, &caller);
    StartMouseLeaveWatch(control, {0, 0, 100, 100}, &caller); // keeps the first area
    desktop.Wait(50);
    EXPECT_EQ(caller.Left, 0);
    desktop.MoveTo(control->Handle(), {50, 50});
    desktop.Wait(50);
    EXPECT_EQ(caller.Left, 1);
    EXPECT_EQ(controlLeft, 0);
    EXPECT_FALSE(IsMouseLeaveWatched(&caller));

    StartMouseLeaveWatch(control, {0, 0, 100, 100}, &caller);
    desktop.MoveTo(Form->Handle(), {300, 200});
    desktop.Wait(50);
    EXPECT_EQ(caller.Left, 2);
    EXPECT_EQ(controlLeft, 1);

    // Out of the program at once, with the last known place inside.
    desktop.MoveTo(control->Handle(), {5, 5});
    StartMouseLeaveWatch(control, {0, 0, 100, 100}, &caller);
    desktop.LeaveWithMouse();
    desktop.Wait(50);
    EXPECT_EQ(caller.Left, 3);
    EXPECT_EQ(controlLeft, 2);
}

TEST_F(TcxControlTest, WatchEndsWithItsCallerAndAfterAnError) {
    auto* control = Add<TcxControl>({0, 0, 100, 100});
    Form->Show();
    auto caller = std::make_unique<TCaller>();
    caller->Area = TRect{0, 0, 100, 100};
    const auto moveAway = [&] { // only the watch can notice it
        desktop.MoveTo(control->Handle(), {5, 5});
        StartMouseLeaveWatch(control, {0, 0, 100, 100}, caller.get());
        control->SetLeft(200);
        desktop.Wait(50);
        control->SetLeft(0);
    };
    control->OnMouseLeave = [&](QObject*) { throw EInvalidOperation("once"); };
    desktop.Answer(IDOK);
    moveAway();
    EXPECT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_FALSE(IsMouseLeaveWatched(caller.get()));
    int left = 0;
    control->OnMouseLeave = [&](QObject*) {
        ++left;
        caller.reset();
    };
    moveAway();
    EXPECT_EQ(left, 1);
}

TEST_F(TcxControlTest, HourglassStaysUntilTheLastOneGoes) {
    Screen().SetCursor(crHelp);
    {
        const TcxWaitCursor outer;
        const TcxWaitCursor inner;
        EXPECT_EQ(desktop.Pointer, crHourGlass);
    }
    EXPECT_EQ(desktop.Pointer, crHelp);
    Screen().SetCursor(crDefault);
}

TEST_F(TcxControlTest, ComponentLeavesItsControlWhenItDies) {
    struct TView : TcxControlChildComponent {
        QStringList* Log = nullptr;
        void AttachToControl(TcxControl* control) override {
            if (Log)
                *Log << (control ? "attach" : "detach");
            TcxControlChildComponent::AttachToControl(control);
        }
    };
    auto* control = Add<TcxControl>({0, 0, 100, 100});
    auto* view = new TView;
    QStringList log;
    view->Log = &log;
    view->CreateForControl(control);
    EXPECT_EQ(view->GetParentComponent(), control);
    EXPECT_EQ(view->Owner(), Form.get());
    Free(view);
    EXPECT_EQ(log.join(' '), "attach detach");

    auto* late = New<TcxControlChildComponent>(Form.get());
    late->AttachToControl(control);
    Free(control);
    EXPECT_EQ(late->Control(), nullptr);
    Free(late);
}

TEST_F(TcxControlTest, FontListenersMayLeaveWhenTold) {
    struct TListener : IcxFontWatcher {
        int Calls = 0;
        void ControlFontChanged(TcxControl& sender, const TFont&) override {
            ++Calls;
            sender.RemoveFontListener(this);
        }
    };
    auto* control = Add<TcxControl>({0, 0, 100, 100});
    TListener first;
    TListener second;
    control->AddFontListener(&first);
    control->AddFontListener(&second);
    control->Font()->SetSize(20);
    control->Font()->SetSize(21);
    EXPECT_EQ(first.Calls, 1);
    EXPECT_EQ(second.Calls, 1);
}

TEST_F(TcxControlTest, OnePartAtATimeHoldsTheMouse) {
    struct TCell : IcxCaptureHolder {
        int Lost = 0;
        void CaptureLost() override { ++Lost; }
    };
    auto* control = Add<TcxControl>({0, 0, 100, 100});
    Form->Show();
    TCell first;
    TCell second;
    control->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) {
        control->SetCaptureOwner(&first);
        control->SetCaptureOwner(&second);
    };
    desktop.Press(control->Handle(), {5, 5}, mbRight);
    EXPECT_EQ(first.Lost, 1);
    EXPECT_EQ(control->CaptureOwner(), &second);
    EXPECT_TRUE(control->MouseCapture());
    desktop.Release(control->Handle(), {200, 5}, mbRight);
    EXPECT_EQ(second.Lost, 1);
    EXPECT_FALSE(control->MouseCapture());
}
