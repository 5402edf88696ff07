#include "ControlFixture.h"
#include "FormText.h"
#include "cxScrollBar.h"

namespace {

class ScrollBarTest : public ControlTest {
protected:
    ScrollBarTest() {
        Bar->SetRangeAndPosition(0, 99, 45, 10);
        Bar->OnScroll = [this](QObject*, TScrollCode code, int& position) {
            static const char* names[] = {"up",    "down", "page up", "page down", "put",
                                          "track", "top",  "bottom",  "end"};
            Scrolled << QString("%1 %2").arg(names[code]).arg(position);
        };
        Form->Show();
    }

    QString TakeScrolled() { return std::exchange(Scrolled, {}).join(", "); }

    TcxScrollBar* Bar = Add<TcxScrollBar>(TRect::Bounds(0, 150, 200, 16)); // the thumb from 92 to 109
    QStringList Scrolled;
};

} // namespace

TEST_F(ScrollBarTest, ThumbFollowsTheMouseUntilThatIsTooFarAway) {
    desktop.Press(Bar->Handle(), {100, 5});
    desktop.MoveTo(Bar->Handle(), {130, 5});
    EXPECT_EQ(TakeScrolled(), "track 45, track 63");
    desktop.MoveTo(Bar->Handle(), {130, -136});
    EXPECT_EQ(Bar->Position(), 63);
    desktop.MoveTo(Bar->Handle(), {130, -137});
    EXPECT_EQ(Bar->Position(), 45);
    desktop.MoveTo(Bar->Handle(), {130, 5});
    desktop.MoveTo(Bar->Handle(), {100, 5}); // back where it was pressed
    EXPECT_EQ(Bar->Position(), 45);
    Bar->UnlimitedTracking = true;
    desktop.MoveTo(Bar->Handle(), {5000, 3000});
    EXPECT_EQ(Bar->Position(), 90);
    TakeScrolled();
    desktop.Release(Bar->Handle(), {5000, 3000});
    EXPECT_EQ(TakeScrolled(), "put 90, end 90");
}

// Many positions share a pixel, and some lie beyond the last page.
TEST_F(ScrollBarTest, PressingTheThumbScrollsNothing) {
    struct {
        int Max, Position, PageSize;
    } const cases[] = {{100, 50, 0}, {9999, 4321, 10}, {100, 100, 20}, {100, 100, 100}};
    for (const auto& c : cases) {
        TcxScrollBarLayout layout;
        layout.Size = {200, 16};
        layout.Max = c.Max;
        layout.PageSize = c.PageSize;
        const int x = layout.PlaceThumb(c.Position).Start + 3;
        Bar->SetRangeAndPosition(0, c.Max, c.Position, c.PageSize);
        for (const TPoint away : {TPoint{x, 5}, {x, -300}, {x - 40, 5}}) {
            desktop.Press(Bar->Handle(), {x, 5});
            desktop.MoveTo(Bar->Handle(), away);
            if (away.Y > 0)
                desktop.MoveTo(Bar->Handle(), {x, 5});
            desktop.Release(Bar->Handle(), {x, 5});
            EXPECT_EQ(Bar->Position(), c.Position) << away.X << ' ' << away.Y;
        }
    }
}

TEST_F(ScrollBarTest, HeldArrowRepeatsWhileTheMouseIsOnIt) {
    Bar->SmallChange = 2;
    desktop.Press(Bar->Handle(), {195, 5});
    EXPECT_EQ(Bar->Position(), 47);
    desktop.Wait(399);
    EXPECT_EQ(Bar->Position(), 47);
    desktop.Wait(1);
    EXPECT_EQ(Bar->Position(), 49);
    desktop.Wait(120);
    EXPECT_EQ(Bar->Position(), 53);
    desktop.MoveTo(Bar->Handle(), {195, 20});
    desktop.Wait(1000);
    EXPECT_EQ(Bar->Position(), 53);
    desktop.MoveTo(Bar->Handle(), {195, 5});
    desktop.Wait(60);
    EXPECT_EQ(Bar->Position(), 55);
    desktop.Release(Bar->Handle(), {195, 5});
    desktop.Wait(1000);
    EXPECT_EQ(Bar->Position(), 55);
}

TEST_F(ScrollBarTest, PagesByMoreThanSixteenBits) {
    Bar->SetRangeAndPosition(0, 1000000, 0, 40000);
    Bar->LargeChange = 40000;
    desktop.Click(Bar->Handle(), {170, 5});
    EXPECT_EQ(Bar->Position(), 40000);
}

TEST_F(ScrollBarTest, RefusesARangeSmallerThanItsPage) {
    try {
        Bar->SetMax(5);
        ADD_FAILURE();
    } catch (const EInvalidOperation& error) {
        EXPECT_EQ(error.Message(), "Scrollbar property out of range");
    }
    EXPECT_EQ(Bar->Max(), 99);
}

TEST_F(ScrollBarTest, ComesFromAFormWithTheLookOfAll) {
    const Owned<TForm> form = NewOwned<TForm>(nullptr);
    ReadFormText("object Form: TForm\n"
                 "  object Bar: TcxScrollBar\n    Max = 50\n    PageSize = 5\n    Position = 20\n  end\n"
                 "  object Look: TcxLookAndFeelController\n    Kind = lfStandard\n  end\n"
                 "end\n",
                 form.get());
    const auto* bar = qobject_cast<TcxScrollBar*>(form->FindComponent("Bar"));
    ASSERT_TRUE(bar);
    EXPECT_EQ(bar->Position(), 20);
    EXPECT_EQ(bar->LookAndFeel()->Kind(), lfStandard);
    EXPECT_TRUE(
        WriteFormText(form.get()).contains("Kind = lfStandard")); // though a new controller has it, too
}

TEST_F(ScrollBarTest, TakesLimitsOfAFormTogether) {
    const struct {
        const char* Limits;
        int Position;                          // -1: they don't fit
    } cases[] = {{"Min = -100 Max = -50", -1}, // less than a page
                 {"Min = 200 Max = 300 Position = 250", 250},
                 {"Max = 5 PageSize = 5", 0},
                 {"Min = 60 Max = 50", -1},
                 {"Min = -100 Max = 20 PageSize = 30", -1}};
    for (const auto& [limits, position] : cases) {
        const Owned<TForm> form = NewOwned<TForm>(nullptr);
        const QString text =
            QStringLiteral("object Form: TForm object Bar: TcxScrollBar %1 end end").arg(limits);
        if (position == -1) {
            EXPECT_THROW(ReadFormText(text, form.get()), EInvalidOperation) << limits;
            continue;
        }
        ReadFormText(text, form.get());
        EXPECT_EQ(qobject_cast<TcxScrollBar*>(form->FindComponent("Bar"))->Position(), position) << limits;
    }
}

TEST_F(ScrollBarTest, IsUsableAgainWithANewPosition) {
    int changes = 0;
    Bar->OnChange = [&](QObject*) { ++changes; };
    Bar->SetEnabled(false);
    Bar->SetPosition(45);
    EXPECT_FALSE(Bar->Enabled());
    Bar->SetPosition(1000);
    EXPECT_TRUE(Bar->Enabled());
    EXPECT_EQ(Bar->Position(), 99);
    EXPECT_EQ(changes, 1);
}

TEST_F(ScrollBarTest, IsReleasedThoughItsHandlerRaises) {
    desktop.Process();
    const QImage before = desktop.Picture(Form->Handle());
    Bar->OnScroll = [](QObject*, TScrollCode code, int&) {
        if (code == scPosition)
            throw EAbort();
    };
    desktop.Click(Bar->Handle(), {100, 5});
    desktop.LeaveWithMouse();
    EXPECT_EQ(desktop.Picture(Form->Handle()), before);
}
