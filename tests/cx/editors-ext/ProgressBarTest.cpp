#include "../core/ControlFixture.h"
#include "cxProgressBar.h"

namespace {

class ProgressBarTest : public ControlTest {
protected:
    ProgressBarTest() {
        Bar = Add<TcxProgressBar>({10, 10, 131, 31});
        Bar->SetAutoSize(false);
        Bar->SetBounds(10, 10, 121, 21);
        Form->Show();
    }
    TcxProgressBar* Bar = nullptr;
};

TEST_F(ProgressBarTest, FillsItsRoomUpToThePosition) {
    Bar->SetPosition(50);
    EXPECT_EQ(Bar->BarInfo().ProgressRect(), TRect(2, 2, 60, 19));
    EXPECT_EQ(Bar->BarInfo().ValueText(), "50 %");
    Bar->SetPosition(150);
    EXPECT_EQ(Bar->Position(), 100);
    Bar->Properties()->SetShowOverload(true);
    Bar->SetPosition(90);
    EXPECT_EQ(Bar->BarInfo().ProgressRect().Right, Bar->BarInfo().OverloadRect().Left);
    Bar->Properties()->SetOrientation(cxorVertical);
    EXPECT_EQ(Bar->BarInfo().ProgressRect().Bottom, 19);
}

TEST_F(ProgressBarTest, KeepsItsValuesInOrder) {
    TcxProgressBarProperties& properties = *Bar->Properties();
    properties.SetPeakValue(30);
    Bar->SetPosition(40);
    EXPECT_EQ(properties.PeakValue(), 40);
    Bar->SetPosition(10);
    EXPECT_EQ(properties.PeakValue(), 40);
    properties.SetMax(-1);
    EXPECT_EQ(properties.Max(), 100);
    properties.SetMin(150);
    EXPECT_EQ(properties.Max(), 150);
    EXPECT_EQ(properties.OverloadValue(), 150);
    EXPECT_EQ(properties.PeakValue(), 150);
    const auto copy = NewOwned<TcxProgressBarProperties>(nullptr);
    copy->Assign(&properties); // an empty range too
    EXPECT_EQ(copy->Min(), 150);
    EXPECT_EQ(copy->Max(), 150);
}

} // namespace
