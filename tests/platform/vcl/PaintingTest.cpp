#include "TestControls.h"

#include <gtest/gtest.h>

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
