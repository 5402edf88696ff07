#include "../core/ControlFixture.h"
#include "Edits.h"
#include "Handlers.h"
#include "cxNavigator.h"

namespace {

// Ten records, of which one is the current one.
struct TRecords : IcxNavigator {
    int Current = 0;
    bool Editing = false;
    bool Marked = false;
    std::vector<int> Actions;

    bool IsBOF() const override { return Current == 0; }
    bool IsEOF() const override { return Current == 9; }
    bool CanInsert() const override { return true; }
    bool CanDelete() const override { return true; }
    bool CanEdit() const override { return true; }
    bool IsEditing() const override { return Editing; }
    bool IsBookmarkAvailable() const override { return Marked; }
    void DoAction(TcxNavigatorButtonIndex button) override {
        Actions.push_back(button);
        if (button == nbNext)
            ++Current;
    }
};

class TNavigatorHost : public TcxControl {
    Q_OBJECT

public:
    Q_INVOKABLE TNavigatorHost() = default;
    void Create(TComponent* owner) override {
        TcxControl::Create(owner);
        Buttons = NewOwned<TcxNavigatorControlButtons>(this, &Records);
        Buttons->OnChange = [this] { Invalidate(); };
        Navigator = std::make_unique<TcxNavigator>(*Buttons);
    }

    TRecords Records;
    Owned<TcxNavigatorControlButtons> Buttons;
    std::unique_ptr<TcxNavigator> Navigator;

protected:
    void Destroy() override {
        Navigator.reset();
        TcxControl::Destroy();
    }
    bool UsesOwnScrollBars() const override { return false; }
    void Paint() override {
        TcxControl::Paint();
        DrawingCanvas().FillColor(ClientRect(), clBtnFace);
        Navigator->Paint(DrawingCanvas());
    }
    void PrepareMouseDown(TMouseButton, TShiftState, int x, int y) override { Navigator->MouseDown({x, y}); }
    void MouseMove(TShiftState shift, int x, int y) override {
        TcxControl::MouseMove(shift, x, y);
        Navigator->MouseMove({x, y});
    }
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override {
        const DestroyGuard guard(this);
        Navigator->MouseUp({x, y});
        if (!guard.Fired())
            TcxControl::MouseUp(button, shift, x, y);
    }
};

} // namespace

class NavigatorTest : public ControlTest {
protected:
    NavigatorTest() {
        Other = Add<TEdit>({0, 100, 50, 120});
        MakeHost();
        Form->Show();
        desktop.Process();
    }
    void MakeHost() {
        Host = Add<TNavigatorHost>({0, 0, 300, 17});
        Place();
    }
    void Place(int width = 0) {
        const int natural = Host->Navigator->NaturalWidth(Host->PainterClass());
        Host->Navigator->PlaceIn(Host, {0, 0, std::max(natural, width), 17});
    }
    void ShowOnly(const std::vector<int>& buttons) {
        for (int index = 0; index < NavigatorButtonCount; ++index)
            Host->Buttons->ButtonAt(index)->SetVisible(std::find(buttons.begin(), buttons.end(), index) !=
                                                       buttons.end());
    }
    TPoint Middle(TcxNavigatorButtonIndex index) const {
        const TRect bounds = Host->Navigator->ButtonBounds(index);
        return {(bounds.Left + bounds.Right) / 2, (bounds.Top + bounds.Bottom) / 2};
    }
    std::vector<int> TakeActions() { return std::exchange(Host->Records.Actions, {}); }

    QPointer<TNavigatorHost> Host;
    TEdit* Other;
};

TEST_F(NavigatorTest, GivesEachButtonItsRoom) {
    const auto width = [&] { return Host->Navigator->NaturalWidth(Host->PainterClass()); };
    EXPECT_EQ(width(), 227);
    Place(290); // 63 pixels more
    EXPECT_EQ(Host->Navigator->ButtonBounds(nbFilter).Right, 227 + 15 * 4);
    ShowOnly({nbFirst, nbDelete, nbLast});
    EXPECT_EQ(width(), 47);
    EXPECT_TRUE(Host->Navigator->ButtonBounds(nbNext).Empty());
    ShowOnly({nbNext});
    EXPECT_EQ(width(), 16);
    ShowOnly({});
    EXPECT_EQ(width(), 0);
    Host->Invalidate();
    desktop.Click(Host->Handle(), {5, 5});
    EXPECT_EQ(TakeActions(), std::vector<int>());
}

TEST_F(NavigatorTest, RepeatsOnlySteps) {
    desktop.Press(Host->Handle(), Middle(nbNext));
    desktop.Wait(399);
    EXPECT_EQ(TakeActions().size(), 0u);
    desktop.Wait(601); // at 400, 500 ... 1000
    EXPECT_EQ(TakeActions().size(), 7u);
    desktop.Release(Host->Handle(), Middle(nbNext));
    EXPECT_EQ(TakeActions(), std::vector<int>{nbNext});
    desktop.Wait(1000);
    EXPECT_EQ(TakeActions().size(), 0u);

    desktop.Press(Host->Handle(), Middle(nbLast));
    desktop.Wait(1000);
    EXPECT_EQ(TakeActions().size(), 0u);
    desktop.Release(Host->Handle(), Middle(nbLast));
    EXPECT_EQ(TakeActions(), std::vector<int>{nbLast});
}

TEST_F(NavigatorTest, ClicksOnlyWhatIsStillMeant) {
    const auto pressAndRelease = [&](TcxNavigatorButtonIndex button, TPoint release) {
        desktop.Press(Host->Handle(), Middle(button));
        desktop.Release(Host->Handle(), release);
        return TakeActions().size();
    };
    EXPECT_EQ(pressAndRelease(nbDelete, {250, 100}), 0u);
    EXPECT_EQ(pressAndRelease(nbDelete, Middle(nbInsert)), 0u);
    EXPECT_EQ(pressAndRelease(nbPrior, Middle(nbPrior)), 0u); // at the first record

    // Held up to the last record, it stays there
    desktop.Press(Host->Handle(), Middle(nbNext));
    desktop.Wait(3000);
    desktop.Release(Host->Handle(), Middle(nbNext));
    EXPECT_EQ(Host->Records.Current, 9);

    // Released where nobody sees it
    Host->Records.Current = 0;
    TakeActions();
    desktop.Press(Host->Handle(), Middle(nbNext));
    Host->SetCaptureOwner(nullptr);
    desktop.Wait(1000);
    EXPECT_EQ(TakeActions().size(), 0u);
    desktop.Release(Host->Handle(), Middle(nbNext));
    EXPECT_EQ(TakeActions().size(), 0u);
}

TEST_F(NavigatorTest, EnablesWhatThereIsToDo) {
    const auto enabled = [&] {
        QString marks;
        for (int index = 0; index < NavigatorButtonCount; ++index)
            marks += Host->Buttons->ButtonAt(index)->IsEnabledNow() ? '1' : '0';
        return marks;
    };
    EXPECT_EQ(enabled(), "000111111001101");
    Host->Records.Current = 9;
    Host->Records.Editing = Host->Records.Marked = true;
    EXPECT_EQ(enabled(), "111000110111111");
    Host->Buttons->Filter()->SetEnabled(false);
    EXPECT_EQ(enabled(), "111000110111110");
    const auto idle = NewOwned<TcxNavigatorControlButtons>(nullptr, nullptr);
    EXPECT_FALSE(idle->Refresh()->IsEnabledNow());

    // A button that changes is painted anew
    const auto look = [&] {
        desktop.Process();
        return desktop.Picture(Form->Handle()).copy(0, 0, 16, 17);
    };
    const QImage enabledLook = look();
    Host->Records.Current = 0;
    Host->Navigator->UpdateEnabledStates();
    EXPECT_TRUE(look() != enabledLook);
}

TEST_F(NavigatorTest, LetsHandlersTakeOver) {
    Host->Buttons->OnButtonClick = [](QObject*, int button, bool& done) { done = button == nbDelete; };
    desktop.Click(Host->Handle(), Middle(nbDelete));
    desktop.Click(Host->Handle(), Middle(nbInsert));
    EXPECT_EQ(TakeActions(), std::vector<int>{nbInsert});
    int clicks = 0;
    Host->Buttons->Insert()->OnClick = [&](QObject*) { ++clicks; };
    desktop.Click(Host->Handle(), Middle(nbInsert));
    EXPECT_EQ(TakeActions().size(), 0u);
    EXPECT_EQ(clicks, 1);
}

TEST_F(NavigatorTest, SurvivesWhateverHandlersDo) {
    const auto next = [&] { return Host->Buttons->Next(); };
    const auto buttons = [&] { return Host->Buttons.get(); };
    const std::vector<THandledEvent> events = {
        EventOf(next, "OnClick", &TcxNavigatorButton::OnClick),
        EventOf(buttons, "OnButtonClick", &TcxNavigatorControlButtons::OnButtonClick),
    };
    const TDeeds deeds = {{"hides the button", [&] { Host->Buttons->Next()->SetVisible(false); }}};
    TryHandlers(events, DeedsTo(Host, Other, deeds), [&](TBadHandler& handler) {
        for (const bool held : {false, true}) {
            if (Host)
                Free(Host);
            Form->Show();
            MakeHost();
            desktop.Process();
            handler.Bind();
            desktop.Press(Host->Handle(), Middle(nbNext));
            desktop.Wait(held ? 450 : 0);
            desktop.Release(NoWindow, {110, 110});
            desktop.Wait(1000);
            EXPECT_EQ(GetCapture(), NoWindow);
        }
    });
}

TEST_F(NavigatorTest, ExplainsItsButtons) {
    const auto shown = [&] {
        for (const HWND window : ChildWindows(NoWindow))
            if (IsWindowVisible(window) && WindowParams(window).MouseTransparent)
                return FindControl(window)->Text();
        return QString();
    };
    desktop.MoveTo(Host->Handle(), Middle(nbNext));
    desktop.Wait(600);
    EXPECT_EQ(shown(), "");
    Host->Navigator->ShowHint = true;
    Host->Buttons->Post()->Hint = "Keep it|Writes the record";
    desktop.MoveTo(Host->Handle(), Middle(nbLast));
    desktop.Wait(600);
    EXPECT_EQ(shown(), "Last record");
    desktop.MoveTo(Host->Handle(), Middle(nbPost));
    EXPECT_EQ(shown(), "Keep it");
    desktop.Press(Host->Handle(), Middle(nbPost));
    EXPECT_EQ(shown(), "");
    desktop.Release(Host->Handle(), Middle(nbPost));
    desktop.Wait(600);
    EXPECT_EQ(shown(), "Keep it");
}

#include "NavigatorTest.moc"
