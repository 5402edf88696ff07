#include "TestWindow.h"
#include "WindowScrollBars.h"

#include <gtest/gtest.h>

#include <memory>
#include <random>

namespace {

// Windows that change at random, also while one of them handles a message.
class TRandomWindows {
public:
    explicit TRandomWindows(unsigned seed) : Random_(seed) {}
    ~TRandomWindows() { ChangesLeft_ = 0; }

    void ChangeOne() {
        ChangesLeft_ = 5;
        Change();
        ChangesLeft_ = 0;
    }

private:
    int Below(int end) { return int(Random_() % unsigned(end)); }
    TRect AnyRect() {
        const int left = Below(150) - 20;
        const int top = Below(150) - 20;
        return TRect::Bounds(left, top, Below(140), Below(140));
    }
    HWND Any() { return Windows_.empty() ? NoWindow : Windows_[Below(int(Windows_.size()))]->Handle; }

    void Add() {
        if (Windows_.size() > 20)
            return;
        TWindowParams params;
        params.Bounds = AnyRect();
        params.Visible = Below(5) != 0;
        params.Parent = Below(5) != 0 ? Any() : NoWindow;
        params.Frame = TWindowFrame(Below(3));
        auto window = std::make_unique<TTestWindow>(params, TColor(Below(0x1000000)));
        window->OnPaint = [w = window.get()](TCanvas& canvas) { canvas.FrameRect(GetClientRect(w->Handle)); };
        window->OnMessage = [this](TMessage& message) {
            const bool asksForLook = message.Msg == WM_ERASEBKGND || message.Msg == WM_PAINT ||
                                     message.Msg == WM_NCPAINT || message.Msg == WM_NCCALCSIZE;
            if (!asksForLook && ChangesLeft_ > 0 && Below(60) == 0) {
                --ChangesLeft_;
                Change();
            }
            return false;
        };
        Windows_.push_back(std::move(window));
    }

    void Change() {
        const HWND window = Any();
        switch (Below(11)) {
        case 0:
            return Add();
        case 1:
            return DestroyWindow(window);
        case 2:
        case 3:
            return SetWindowPos(window, Below(2) ? HWND_TOP : HWND_BOTTOM, AnyRect(), quint32(Below(8)));
        case 4:
            return ShowWindow(window, TShowState(Below(3)));
        case 5:
            return SetParent(window, Below(4) != 0 ? Any() : NoWindow);
        case 6:
            return SetWindowRegion(window, Below(2) ? std::optional(EllipseRegion(AnyRect())) : std::nullopt);
        case 7:
            return SetScrollInfo(window, TScrollBarKind(Below(2)), {0, Below(50), Below(20)}, 0, Below(2));
        case 8:
            return SetFocus(window);
        case 9:
            return SetOwner(window, Any());
        case 10:
            return UpdateWindow(window);
        }
    }

    std::mt19937 Random_;
    std::vector<std::unique_ptr<TTestWindow>> Windows_;
    int ChangesLeft_ = 0; // that handlers may make
};

void InvalidateWithChildren(HWND window) {
    Invalidate(window);
    SetWindowPos(window, NoWindow, {}, // its scroll bars too
                 SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    for (const HWND child : ChildWindows(window))
        InvalidateWithChildren(child);
}

} // namespace

TEST(RandomWindows, LookAsIfPaintedAnewAfterAnyChanges) {
    for (unsigned seed = 1; seed <= 300; ++seed) {
        TRandomWindows windows(seed);
        for (int step = 0; step < 20; ++step) {
            for (int i = 0; i < 4; ++i)
                windows.ChangeOne();
            desktop.Process();
            for (const HWND topLevel : ChildWindows(NoWindow)) {
                const QImage before = desktop.Picture(topLevel);
                InvalidateWithChildren(topLevel);
                desktop.Process();
                ASSERT_EQ(before, desktop.Picture(topLevel)) << "seed " << seed << ", step " << step;
            }
        }
    }
}

TEST(RandomWindows, AmongManyChildrenTheFrontOneIsSeenAndHit) {
    std::mt19937 random(1);
    const auto below = [&](int end) { return int(random() % unsigned(end)); };
    const auto anyBounds = [&] {
        const int size = below(50) == 0 ? 1500 : 60;
        return TRect::Bounds(below(1000) - 50, below(1000) - 50, below(size), below(size));
    };
    const TTestWindow form({0, 0, 1000, 1000});
    std::vector<std::unique_ptr<TTestWindow>> children;
    for (int i = 0; i < 300; ++i)
        children.push_back(std::make_unique<TTestWindow>(form, anyBounds(), TColor(below(0x1000000))));
    for (int step = 0; step < 300; ++step) {
        const auto& moved = children[size_t(below(300))];
        const HWND places[] = {HWND_TOP, HWND_BOTTOM, children[size_t(below(300))]->Handle};
        SetWindowPos(moved->Handle, places[below(3)], anyBounds(), quint32(below(2) * SWP_NOZORDER));
        desktop.Process();
        for (int i = 0; i < 20; ++i) {
            const TPoint point{below(1000), below(1000)};
            const TTestWindow* front = &form;
            for (const HWND child : ChildWindows(form.Handle))
                if (GetWindowBounds(child).Contains(point))
                    front = static_cast<TTestWindow*>(WindowHandler(child));
            ASSERT_EQ(ChildWindowFromPoint(form.Handle, point), front->Handle) << "step " << step;
            ASSERT_EQ(FromQColor(desktop.Pixel(form.Handle, point)), front->Color) << "step " << step;
        }
    }
}
