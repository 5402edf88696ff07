#include "ScriptDesktop.h"
#include "cxSpinEdit.h"
#include "cxTrackBar.h"

#include "Forms.h"

#include <gtest/gtest.h>

namespace {

class TNumberForm : public TForm {
public:
    void Create(TComponent* owner) override {
        CreateNew(owner);
        Slider = New<TcxTrackBar>(this);
        Slider->SetBounds(0, 0, 265, 33);
        Slider->SetParent(this);
        Number = New<TcxSpinEdit>(this);
        Number->SetBounds(0, 40, 81, 21);
        Number->SetParent(this);
        SetVisible(true);
    }

    TcxTrackBar* Slider = nullptr;
    TcxSpinEdit* Number = nullptr;
};

} // namespace

TEST(NumberControls, SliderKeepsWhatCodeSetsAndFollowsTheMouse) {
    const auto form = NewOwned<TNumberForm>(nullptr);
    TcxTrackBar& slider = *form->Slider;
    std::vector<int> changes;
    slider.Properties()->OnChange = [&](QObject*) { changes.push_back(slider.Position()); };
    slider.Properties()->SetMin(20);
    slider.Properties()->SetMax(15);
    EXPECT_EQ(slider.Properties()->Max(), 20);
    slider.Properties()->SetMax(1000);
    slider.SetPosition(5000);
    slider.SetPosition(5000);
    EXPECT_EQ(changes, std::vector{5000});

    slider.Properties()->ThumbStep = cxtsJump;
    desktop.Click(slider.Handle(), {132, 10});
    EXPECT_NEAR(slider.Position(), 510, 5);
    desktop.Drag(slider.Handle(), {132, 10}, {0, 10});
    EXPECT_EQ(slider.Position(), 20);
}

TEST(NumberControls, NumberCountsUpAndDown) {
    const auto form = NewOwned<TNumberForm>(nullptr);
    TcxSpinEdit& number = *form->Number;
    int changes = 0;
    number.Properties()->OnChange = [&](QObject*) { ++changes; };
    number.Properties()->Increment = 10;
    number.SetText("7");
    desktop.Click(number.Handle(), {number.ClientWidth() - 5, 3});
    EXPECT_EQ(number.Text(), "17");
    for (int i = 0; i < 3; ++i)
        desktop.Click(number.Handle(), {number.ClientWidth() - 5, number.ClientHeight() - 3});
    EXPECT_EQ(number.Text(), "0");
    desktop.Key(VK_UP);
    EXPECT_EQ(number.Text(), "10");
    EXPECT_EQ(changes, 5);
}
