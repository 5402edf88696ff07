#include "Overlays.h"
#include "TestWindow.h"

#include <gtest/gtest.h>

static QString ColorsAt(const TTestWindow& window, const std::vector<TPoint>& points) {
    QStringList names;
    for (const TPoint point : points)
        names << ColorToString(FromQColor(desktop.Pixel(window.Handle, point)));
    return names.join(' ');
}

TEST(Painting, NeverPaintsOverChildrenAndWhatLiesAbove) {
    TTestWindow form({10, 10, 110, 110}, clGreen);
    TTestWindow panel(form, {10, 10, 50, 50}, clRed);
    TTestWindow inner(panel, {30, 30, 80, 80}, clBlue);
    TTestWindow above(form, {40, 10, 60, 30}, clYellow);
    desktop.Process();
    const std::vector<TPoint> points = {{5, 5}, {15, 15}, {45, 45}, {55, 55}, {45, 15}, {55, 15}};
    EXPECT_EQ(ColorsAt(form, points), "clGreen clRed clBlue clGreen clYellow clYellow");

    TCanvas direct(WindowContext(panel.Handle));
    direct.Brush.SetColor(clRed);
    direct.FillRect({0, 0, 100, 100});
    Invalidate(form.Handle);
    UpdateWindow(form.Handle);
    EXPECT_EQ(ColorsAt(form, points), "clGreen clRed clBlue clGreen clYellow clYellow");

    ShowWindow(above.Handle, TShowState::Hide);
    desktop.Process();
    EXPECT_EQ(ColorsAt(form, points), "clGreen clRed clBlue clGreen clRed clGreen");

    SetWindowPos(panel.Handle, HWND_TOP, {50, 50, 90, 90}, 0);
    desktop.Process();
    EXPECT_EQ(ColorsAt(form, points), "clGreen clGreen clGreen clRed clGreen clGreen");
}

TEST(Painting, WhatIsDrawnTwiceIsGone) {
    TTestWindow form({0, 0, 60, 60});
    TTestWindow child(form, {10, 10, 50, 50});
    child.OnPaint = [](TCanvas& canvas) {
        canvas.Brush.SetColor(clTeal);
        canvas.Ellipse({5, 5, 35, 35});
    };
    desktop.Process();
    const QImage before = desktop.Picture(form.Handle);
    for (int times = 1; times <= 2; ++times) {
        TCanvas canvas(WindowContext(child.Handle));
        canvas.DrawFocusRect({2, 2, 30, 30});
        canvas.InvertRect({10, 10, 20, 60});
        canvas.Pen.Mode = pmXor;
        canvas.Pen.Color = clYellow;
        canvas.MoveTo(0, 0);
        canvas.LineTo(40, 30);
        desktop.Process();
        PostMessage(form.Handle, WM_NULL);
        desktop.Process();
        EXPECT_EQ(desktop.Picture(form.Handle) == before, times == 2);
    }
}

TEST(Painting, TheClipRegionIsStateUntilTheMessageHasBeenHandled) {
    bool cut = true;
    QRect clip;
    TTestWindow form({0, 0, 60, 60}, clWhite);
    form.OnPaint = [&](TCanvas& canvas) {
        clip = WindowContext(form.Handle).ClipRegion().boundingRect();
        if (cut)
            WindowContext(form.Handle).ExcludeClipRect({10, 10, 20, 20});
        canvas.Brush.SetColor(clRed);
        canvas.FillRect({0, 0, 60, 60});
    };
    desktop.Process();
    EXPECT_EQ(clip, QRect(0, 0, 107374182, 107374182));
    EXPECT_EQ(ColorsAt(form, {{9, 9}, {10, 10}, {19, 19}, {20, 20}}), "clRed clWhite clWhite clRed");
    cut = false;
    Invalidate(form.Handle);
    desktop.Process();
    EXPECT_EQ(ColorsAt(form, {{15, 15}}), "clRed");
}

TEST(Painting, TheParentShowsThroughOutsideOfTheWindowRegion) {
    TTestWindow form({0, 0, 200, 200}, clGreen);
    TTestWindow child(form, {50, 50, 150, 150}, clRed);
    SetWindowRegion(child.Handle, EllipseRegion({0, 0, 100, 100}));
    desktop.Process();
    EXPECT_EQ(ColorsAt(child, {{0, 0}, {50, 50}}), "clGreen clRed");
    EXPECT_EQ(WindowFromPoint({50, 50}), form.Handle);
    EXPECT_EQ(WindowFromPoint({100, 100}), child.Handle);
}

TEST(Painting, UpdatingShowsAtOnceWhatWaitsInTheWindowAndInside) {
    TTestWindow form({0, 0, 100, 100});
    TTestWindow panel(form, {0, 0, 50, 50});
    TTestWindow label(panel, {10, 10, 40, 40}, clRed);
    desktop.Process();
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_USER) {
            label.Color = clBlue;
            Invalidate(label.Handle);
            EXPECT_EQ(ColorsAt(label, {{5, 5}}), "clRed");
            UpdateWindow(form.Handle);
            EXPECT_EQ(ColorsAt(label, {{5, 5}}), "clBlue");
        }
        return false;
    };
    SendMessage(form.Handle, WM_USER);
}

TEST(Painting, ScrollingMovesPixelsAndAsksForTheStrip) {
    QRegion asked;
    TTestWindow form({0, 0, 100, 100}, clWhite);
    TTestWindow child(form, {60, 0, 80, 100}, clBlue);
    form.OnPaint = [&](TCanvas& canvas) {
        asked = canvas.Context().DrawingRegion();
        canvas.Brush.SetColor(clRed);
        canvas.FillRect({0, 40, 100, 50});
    };
    desktop.Process();
    const TRect waiting{0, 90, 10, 95};
    Invalidate(form.Handle, &waiting);
    ScrollWindowEx(form.Handle, 0, -20);
    const QRegion strip = QRegion(0, 80, 60, 20) + QRegion(80, 80, 20, 20);
    EXPECT_EQ(UpdateRegion(form.Handle), strip + QRegion(0, 70, 10, 5));
    desktop.Process();
    EXPECT_EQ(asked, strip + QRegion(0, 70, 10, 5));
    EXPECT_EQ(ColorsAt(form, {{5, 19}, {5, 20}, {5, 29}, {5, 30}, {70, 25}}),
              "clWhite clRed clRed clWhite clBlue");

    const TRect scrolled{0, 20, 30, 30};
    ScrollWindowEx(form.Handle, 5, 10, &scrolled);
    EXPECT_EQ(UpdateRegion(form.Handle), QRegion(0, 20, 30, 10));
    Validate(form.Handle);
    desktop.Process();
    EXPECT_EQ(ColorsAt(form, {{4, 35}, {5, 35}, {34, 35}, {35, 35}}), "clWhite clRed clRed clWhite");
}

TEST(Painting, WithoutRedrawNothingChangesUntilItIsBack) {
    TTestWindow form({0, 0, 100, 100}, clGreen);
    TTestWindow list(form, {0, 0, 50, 50}, clRed);
    desktop.Process();
    TMessage message;
    message.Msg = WM_SETREDRAW;
    SendMessage(list.Handle, message);
    list.Color = clBlue;
    Invalidate(list.Handle);
    Invalidate(form.Handle);
    desktop.Process();
    EXPECT_EQ(ColorsAt(form, {{5, 5}}), "clRed");
    message.Flag = true;
    SendMessage(list.Handle, message);
    desktop.Process();
    EXPECT_EQ(ColorsAt(form, {{5, 5}}), "clBlue");
}

TEST(Painting, WhatFailsToPaintCountsAsPaintedAndTheRestIsThereWhenTheUserHearsOfIt) {
    int errors = 0;
    TTestWindow form({0, 0, 100, 100}, clGreen);
    TTestWindow bad(form, {0, 0, 50, 50}, clRed);
    TTestWindow good(form, {50, 0, 100, 50}, clBlue);
    bad.OnPaint = [](TCanvas&) { throw std::runtime_error("no"); };
    SetExceptionHandler([&] {
        ++errors;
        EXPECT_EQ(ColorsAt(form, {{75, 5}}), "clBlue");
    });
    desktop.Process();
    SetExceptionHandler({});
    EXPECT_EQ(errors, 1);
}

TEST(Overlays, LieOverAllWindowsAndLeaveNoTrace) {
    TTestWindow form({100, 100, 200, 200}, clWhite);
    TTestWindow child(form, {0, 0, 50, 50}, clRed);
    desktop.Process();
    const QImage before = desktop.Picture(form.Handle);
    QImage image(20, 20, QImage::Format_RGB32);
    image.fill(Qt::blue);
    const int picture = ShowOverlay({90, 90}, image);
    const int frame = ShowInvertedFrame({140, 140, 160, 160}, 2);
    desktop.Wait(1);
    EXPECT_EQ(ColorsAt(form, {{9, 9}, {10, 10}, {41, 41}, {42, 42}, {58, 58}}),
              "clBlue clRed clAqua clRed clBlack");
    MoveOverlay(picture, {150, 90});
    desktop.Wait(1);
    EXPECT_EQ(ColorsAt(form, {{9, 9}, {55, 5}}), "clRed clBlue");
    HideOverlay(picture);
    HideOverlay(frame);
    desktop.Wait(1);
    EXPECT_EQ(desktop.Picture(form.Handle), before);
}

TEST(Caret, StaysClearOfWhatTheWindowDraws) {
    TSystemMetrics metrics = Metrics();
    metrics.CaretBlinkTime = 530;
    SetMetrics(metrics);
    TTestWindow form({0, 0, 100, 100});
    CreateCaret(form.Handle, {2, 10});
    SetCaretPos(form.Handle, {5, 5});
    desktop.Process();
    EXPECT_EQ(ColorsAt(form, {{4, 5}, {5, 5}, {6, 14}, {7, 5}}), "clWhite clBlack clBlack clWhite");
    SetCaretPos(form.Handle, {20, 5});
    desktop.Wait(10);
    EXPECT_EQ(ColorsAt(form, {{5, 5}, {20, 5}}), "clWhite clBlack");
    desktop.Wait(530);
    EXPECT_EQ(ColorsAt(form, {{20, 5}}), "clWhite");
    desktop.Wait(530);
    EXPECT_EQ(ColorsAt(form, {{20, 5}}), "clBlack");
}

TEST(Painting, AWindowThatGrowsPaintsOfItsChildrenOnlyWhatComesIntoSight) {
    QRegion asked;
    TWindowParams params;
    params.Bounds = {0, 0, 100, 100};
    params.Frame = TWindowFrame::Dialog; // 3 pixels, and 19 for the caption
    TTestWindow form(params);
    ShowWindow(form.Handle, TShowState::Show);
    TTestWindow child(form, {0, 0, 200, 200});
    child.OnPaint = [&](TCanvas& canvas) { asked = canvas.Context().DrawingRegion(); };
    desktop.Process();
    EXPECT_EQ(asked, QRegion(0, 0, 94, 75));
    SetWindowPos(form.Handle, HWND_TOP, {10, 0, 130, 100}, 0);
    desktop.Process();
    EXPECT_EQ(asked, QRegion(94, 0, 20, 75));
    SetWindowMenu(form.Handle, {TMenuEntry()});
    desktop.Process();
    SetWindowMenu(form.Handle, {});
    desktop.Process();
    EXPECT_EQ(asked, QRegion(0, 56, 114, 19));
}

TEST(Painting, ATopLevelWindowIsWholeWhenItsRegionGoes) {
    const TTestWindow window({0, 0, 20, 20}, clRed);
    SetWindowRegion(window.Handle, QRegion(0, 0, 5, 5));
    desktop.Process();
    SetWindowPos(window.Handle, NoWindow, {0, 0, 40, 40}, SWP_NOZORDER);
    desktop.Process();
    SetWindowRegion(window.Handle, std::nullopt);
    desktop.Process();
    EXPECT_EQ(desktop.Picture(window.Handle).pixelColor(35, 35), QColor(Qt::red));
}

TEST(Painting, FollowsAFinerScreen) {
    TTestWindow form({0, 0, 60, 60}, clWhite);
    TTestWindow child(form, {10, 10, 50, 50});
    child.OnPaint = [](TCanvas& canvas) {
        canvas.Brush.SetColor(clTeal);
        canvas.FillRect({5, 5, 15, 15});
    };
    desktop.Process();
    const QImage before = desktop.Picture(form.Handle);
    const int density = ScreenDensity();
    for (const int other : {density % MaxDensity + 1, density}) {
        ChangeScreenDensity(other);
        EXPECT_EQ(ComposedPicture(form.Handle).size(), QSize(60, 60) * other);
        desktop.Process();
        EXPECT_EQ(desktop.Picture(form.Handle), before);
    }
}
