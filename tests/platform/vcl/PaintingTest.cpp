#include "TestControls.h"

#include "Labels.h"
#include "Memos.h"

#include <gtest/gtest.h>

TEST(Painting, RepaintsWhoShowsItsParentBehindItself) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* inner = Add(form.get(), "inner", {10, 10, 100, 100});
    auto* innermost = Add(inner, "innermost", {10, 10, 50, 50});
    for (TWinControl* control : {inner, innermost})
        control->SetParentBackground(true);
    TColor color = clRed;
    form->OnPaint = [&](QObject*) {
        form->Canvas().Brush.SetColor(color);
        form->Canvas().FillRect(form->ClientRect());
    };
    form->Show();
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(innermost->Handle(), {5, 5}), ToQColor(clRed));
    color = clBlue;
    form->Invalidate();
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(innermost->Handle(), {5, 5}), ToQColor(clBlue));
}

TEST(Painting, WindowlessControlsLieBetweenTheParentAndItsWindows) {
    const auto form = NewOwned<TTestForm>(nullptr);
    form->SetColor(clGreen);
    auto* window = Add(form.get(), "window", TRect::Bounds(50, 50, 50, 50));
    window->SetColor(clBlue);
    auto* graphic = Add<TTestGraphic>(form.get(), "graphic", TRect::Bounds(20, 20, 50, 50));
    graphic->SetColor(clRed);
    form->Show();
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(form->Handle(), {10, 10}), ToQColor(clGreen));
    EXPECT_EQ(desktop.Pixel(form->Handle(), {49, 49}), ToQColor(clRed));
    EXPECT_EQ(desktop.Pixel(form->Handle(), {60, 60}), ToQColor(clBlue));
    EXPECT_EQ(desktop.Pixel(form->Handle(), {70, 49}), ToQColor(clGreen));

    graphic->SetBounds(0, 0, 20, 20);
    graphic->SetColor(clYellow);
    form->Repaint(); // is on the screen when it returns
    EXPECT_EQ(desktop.Pixel(form->Handle(), {10, 10}), ToQColor(clYellow));
    EXPECT_EQ(desktop.Pixel(form->Handle(), {30, 30}), ToQColor(clGreen));
}

TEST(Painting, ControlsKeepTheirShapeWhenTheirWindowsAreMadeAnew) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* panel = Add(form.get(), "panel", {0, 0, 100, 100});
    auto* inner = Add(panel, "inner", {0, 0, 50, 50});
    form->Show();
    SetWindowRegion(panel->Handle(), QRegion(0, 0, 80, 80));
    SetWindowRegion(inner->Handle(), QRegion());
    auto* other = Add(form.get(), "other", {100, 0, 300, 200});
    const std::function<void()> ways[] = {
        [&] { form->RecreateWnd(); },
        [&] { panel->SetParent(other); },
    };
    for (const auto& makeAnew : ways) {
        const HWND before = inner->Handle();
        makeAnew();
        EXPECT_NE(inner->Handle(), before);
        EXPECT_EQ(WindowRegion(panel->Handle()), QRegion(0, 0, 80, 80));
        EXPECT_EQ(WindowRegion(inner->Handle()), QRegion());
    }
}

TEST(Painting, RepaintShowsAllThatHasChangedBeforeItReturns) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* button = Add(form.get(), "button", {0, 0, 50, 20});
    auto* panel = Add(form.get(), "panel", {0, 20, 200, 100});
    std::vector<TLabel*> labels;
    for (const char* name : {"a", "b", "c"}) {
        labels.push_back(Add<TLabel>(panel, name, TRect::Bounds(0, int(labels.size()) * 20, 100, 20)));
        labels.back()->SetCaption("");
    }
    int shown = 0;
    button->OnClick = [&](QObject*) {
        for (TLabel* label : labels)
            label->SetCaption("x");
        form->Repaint();
        for (int i = 0; i < 3; ++i)
            shown += desktop.Pixel(panel->Handle(), {5, i * 20 + 10}) == QColor(Qt::black);
    };
    form->Show();
    desktop.Click(button->Handle(), {5, 5});
    EXPECT_EQ(shown, 3);
}

namespace {

// Cuts a square out of its clip region, then fills itself.
template <class Base>
class TCutting : public Base {
public:
    bool Cuts = true;
    std::vector<QRegion> ClipsSeen;

protected:
    void Paint() override {
        ClipsSeen.push_back(Base::Canvas().Context().ClipRegion());
        if (Cuts)
            CutOut(Base::Canvas());
        Base::Canvas().Brush.SetColor(clRed);
        Base::Canvas().FillRect({0, 0, 100, 100});
    }

private:
    static void CutOut(TCanvas& canvas) { canvas.Context().ExcludeClipRect({10, 10, 20, 20}); }
};

} // namespace

TEST(Painting, ClipLastsAsLongAsThePainting) {
    const auto form = NewOwned<TTestForm>(nullptr);
    form->SetColor(clGreen);
    auto* control = Add<TCutting<TCustomControl>>(form.get(), "control", {0, 0, 50, 50});
    control->SetColor(clBlue);
    auto* graphic = Add<TCutting<TGraphicControl>>(form.get(), "graphic", {0, 0, 50, 50});
    auto* beside = Add<TTestGraphic>(form.get(), "beside", {50, 0, 100, 50});
    beside->SetColor(clYellow);
    const auto pixel = [&](int x, int y) { return FromQColor(desktop.Pixel(form->Handle(), {x, y})); };

    form->Show();
    desktop.Process();
    EXPECT_EQ(pixel(5, 5), clRed);
    EXPECT_EQ(pixel(15, 15), clBlue);
    control->Cuts = false;
    control->Repaint();
    EXPECT_EQ(pixel(15, 15), clRed);
    EXPECT_EQ(control->ClipsSeen[0].boundingRect(), QRect(0, 0, 107374182, 107374182));
    EXPECT_EQ(control->ClipsSeen[1], control->ClipsSeen[0]);

    control->Hide();
    desktop.Process();
    EXPECT_EQ(pixel(5, 5), clRed);
    EXPECT_EQ(pixel(15, 15), clGreen);
    EXPECT_EQ(pixel(50, 15), clYellow);       // kept to itself, and the next one starts whole
    EXPECT_EQ(graphic->ClipsSeen.size(), 1u); // not while it was covered
}

TEST(Painting, CanvasDrawsAtAnyTime) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* control = Add(form.get(), "control", {0, 0, 50, 50});
    control->SetColor(clRed);
    TCanvas& canvas = control->Canvas();
    EXPECT_EQ(canvas.TextWidth(u"abc"), 30); // before there is a window
    canvas.FillRect({0, 0, 50, 50});
    form->Show();
    desktop.Process();
    const auto pixel = [&](int x, int y) { return FromQColor(desktop.Pixel(control->Handle(), {x, y})); };

    canvas.Context().ExcludeClipRect({0, 0, 10, 10});
    canvas.CopyMode = TRasterOp::Invert;
    for (const TColor color : {clAqua, clRed}) {
        canvas.CopyRect({0, 0, 50, 50}, canvas, {0, 0, 50, 50});
        desktop.Process(); // though there is no message
        EXPECT_EQ(pixel(49, 49), color);
        EXPECT_EQ(pixel(5, 5), clRed);
    }
}

TEST(Painting, BordersAndScrollBarsFollowTheSystemColours) {
    const auto form = NewOwned<TTestForm>(nullptr);
    Add<TMemo>(form.get(), "memo", TRect::Bounds(20, 20, 150, 100))->SetScrollBars(ssBoth);
    form->Show();
    desktop.Process();
    const TColor before = GetSysColor(int(clBtnFace & 0xFF));
    SetSysColor(int(clBtnFace & 0xFF), clRed);
    desktop.Process();
    const QImage shown = desktop.Picture(form->Handle());
    form->RecreateWnd();
    desktop.Process();
    EXPECT_EQ(shown, desktop.Picture(form->Handle()));
    SetSysColor(int(clBtnFace & 0xFF), before);
}

TEST(Painting, ParentIsSeenThroughAControlWithoutBackground) {
    const auto form = NewOwned<TTestForm>(nullptr);
    form->SetColor(clGreen);
    form->OnPaint = [&](QObject*) {
        form->Canvas().Brush.SetColor(clWhite);
        form->Canvas().FillRect({0, 0, 400, 25});
    };
    auto* graphic = Add<TTestGraphic>(form.get(), "graphic", {30, 30, 40, 40});
    graphic->SetColor(clRed);
    auto* window = Add(form.get(), "window", {20, 20, 70, 70});
    window->SetParentBackground(true);
    auto* inner = Add(window, "inner", {5, 5, 30, 30}); // through both
    inner->SetParentBackground(true);
    form->Show();
    desktop.Process();
    const auto pixel = [&](int x, int y) { return FromQColor(desktop.Pixel(form->Handle(), {x, y})); };
    EXPECT_EQ(pixel(22, 24), clWhite);
    EXPECT_EQ(pixel(22, 26), clGreen);
    EXPECT_EQ(pixel(30, 30), clRed);
    EXPECT_EQ(pixel(39, 39), clRed);
    EXPECT_EQ(pixel(40, 40), clGreen);
}

TEST(Painting, FontsAndColorsComeFromTheParentUntilSet) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* panel = Add(form.get(), "panel", {0, 0, 50, 50});
    auto* inner = Add(panel, "inner", {0, 0, 50, 50});
    auto* own = Add(panel, "own", {0, 0, 50, 50});
    own->SetColor(clRed);
    own->Font()->SetSize(20);
    form->SetColor(clBlue);
    form->Font()->SetSize(12);
    EXPECT_EQ(inner->Color(), clBlue);
    EXPECT_EQ(inner->CurrentFont().Size(), 12);
    EXPECT_EQ(inner->Canvas().Font().Size(), 12);
    EXPECT_EQ(own->Color(), clRed);
    EXPECT_EQ(own->CurrentFont().Size(), 20);
    own->SetParentColor(true);
    own->SetParentFont(true);
    EXPECT_EQ(own->Color(), clBlue);
    EXPECT_EQ(own->Font()->Size(), 12);
    EXPECT_TRUE(own->ParentFont()); // asking for it changes nothing
}

TEST(Painting, AllHearOfTheParentsFontWhoeverGoesMeanwhile) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* first = Add<TLabel>(form.get(), "first", {});
    auto* second = Add<TLabel>(form.get(), "second", {});
    first->SetCaption("ab");
    second->SetCaption("ab");
    first->OnResize = [&](QObject*) { Free(first); };
    UseTestFont(false);
    form->Font()->SetHeight(-40);
    EXPECT_EQ(second->Width(), second->Canvas().TextWidth(u"ab"));
}
