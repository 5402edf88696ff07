#include "../core/ControlFixture.h"
#include "cxImageComboBox.h"

namespace {

class ImageComboBoxTest : public ControlTest {
protected:
    ImageComboBoxTest() {
        Images = NewOwned<TImageList>(nullptr);
        const Owned<TBitmap> bitmap = NewOwned<TBitmap>();
        bitmap->SetSize(32, 16);
        Images->Add(*bitmap);
        Combo = Add<TcxImageComboBox>({10, 10, 161, 41});
        Combo->Properties()->SetImages(Images.get());
        for (const auto& [text, value] : {std::pair("Paris", 1), {"Rome", 2}, {"Paris", 3}}) {
            auto* item = static_cast<TcxImageComboBoxItem*>(Combo->Properties()->Items()->Add());
            item->SetDescription(text);
            item->SetValue(value);
        }
        Form->Show();
        Combo->SetFocus();
    }
    Owned<TImageList> Images;
    TcxImageComboBox* Combo = nullptr;
};

TEST_F(ImageComboBoxTest, TellsItemsApartByTheirValues) {
    const TcxImageComboBoxItems& items = *Combo->Properties()->Items();
    EXPECT_EQ(items.ItemAt(0)->ImageIndex(), 0);
    EXPECT_EQ(items.ItemAt(1)->ImageIndex(), 1);
    EXPECT_EQ(items.ItemAt(2)->ImageIndex(), -1);
    Combo->SetEditValue(3);
    EXPECT_EQ(Combo->Text(), "Paris");
    EXPECT_EQ(Combo->SelectedItemIndex(), 2);
    desktop.Key(VK_UP);
    EXPECT_EQ(Combo->EditValue(), TVariant(2));
    Combo->SetEditValue(99);
    EXPECT_EQ(Combo->SelectedItemIndex(), -1);
    EXPECT_EQ(Combo->EditValue(), TVariant(99));
}

TEST_F(ImageComboBoxTest, StepsThroughItemsOfOneValue) {
    TcxImageComboBoxItems& items = *Combo->Properties()->Items();
    items.ItemAt(1)->SetValue(1);
    Combo->SetEditValue(1);
    QStringList seen;
    for (const int key : {VK_DOWN, VK_DOWN, VK_UP, VK_UP}) {
        desktop.Key(key);
        seen << Combo->Text() + VarToStr(Combo->EditValue());
    }
    EXPECT_EQ(seen, (QStringList{"Rome1", "Paris3", "Rome1", "Paris1"}));
}

TEST_F(ImageComboBoxTest, KeepsItsTextWhenThatIsCutOrErased) {
    Combo->SetEditValue(2);
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(desktop.ClipboardContent.Text, "Rome");
    EXPECT_EQ(Combo->DisplayText(), "Rome");
    EXPECT_FALSE(Combo->Modified());

    Combo->Properties()->Items()->Clear();
    Combo->Properties()->SetDefaultDescription("No town");
    desktop.Key(VK_BACK);
    EXPECT_EQ(Combo->DisplayText(), "No town");
    EXPECT_EQ(Combo->EditValue(), TVariant(2));
}

TEST_F(ImageComboBoxTest, TakesTheItemThatIsPasted) {
    auto* next = Add<TcxTextEdit>({10, 50, 161, 81});
    for (const auto& [pasted, value] : {std::pair("Rome", 2), {"Oslo", 1}, {"Ro", 1}}) {
        Combo->SetFocus();
        Combo->SetEditValue(1);
        desktop.ClipboardContent.Text = pasted;
        desktop.Key('V', ssCtrl);
        next->SetFocus();
        EXPECT_EQ(Combo->EditValue(), TVariant(value)) << pasted;
    }
}

TEST_F(ImageComboBoxTest, PaintsWithoutAListThatHasGone) {
    Combo->SetEditValue(1);
    Images.reset();
    Combo->Invalidate();
    desktop.Process();
    EXPECT_EQ(Combo->Properties()->Images(), nullptr);
}

} // namespace
