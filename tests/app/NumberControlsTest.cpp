#include "ScriptDesktop.h"
#include "cxSpinEdit.h"

#include "Forms.h"

#include <gtest/gtest.h>

namespace {

class TNumberForm : public TForm {
public:
    void Create(TComponent* owner) override {
        CreateNew(owner);
        Number = New<TcxSpinEdit>(this);
        Number->SetBounds(0, 40, 81, 21);
        Number->SetParent(this);
        SetVisible(true);
    }

    TcxSpinEdit* Number = nullptr;
};

} // namespace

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
