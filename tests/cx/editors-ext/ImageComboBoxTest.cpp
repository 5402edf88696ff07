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

TEST_F(ImageComboBoxTest, EscGivesBackTheValueOfItemsThatAreCalledAlike) {
    Combo->SetEditValue(3);
    desktop.Key(VK_F4);
    desktop.Type("p");
    EXPECT_EQ(Combo->SelectedItemIndex(), 0);
    desktop.Key(VK_ESCAPE);
    Combo->PostInput();
    EXPECT_EQ(Combo->EditValue(), TVariant(3));
}

TEST_F(ImageComboBoxTest, ReturnsToItsValueWhenKeysAreTakenBack) {
    Combo->Properties()->ImmediateDropDown = false;
    for (const bool immediatePost : {false, true})
        for (const bool undoes : {false, true})
            for (const TVariant& value : {TVariant(3), TVariant(99), TVariant::Null()}) {
                Combo->Properties()->ImmediatePost = immediatePost;
                Combo->SetEditValue(value);
                desktop.Type("r");
                undoes ? desktop.Key('Z', ssCtrl) : desktop.Key(VK_BACK);
                desktop.Key(VK_F4);
                desktop.Key(VK_F4);
                Combo->PostInput();
                EXPECT_EQ(Combo->EditValue(), value) << immediatePost << undoes;
            }
}

TEST_F(ImageComboBoxTest, ReturnsToItsValueWhenAChoiceIsUndone) {
    Combo->SetEditValue(3);
    for (const int key : {VK_F4, VK_UP, VK_RETURN})
        desktop.Key(key);
    EXPECT_EQ(Combo->EditValue(), TVariant(2));
    desktop.Key('Z', ssCtrl);
    Combo->PostInput();
    EXPECT_EQ(Combo->EditValue(), TVariant(3));
}

TEST_F(ImageComboBoxTest, TakesAHandlersValueThatNoItemHas) {
    Combo->SetEditValue(3);
    Combo->Properties()->OnCloseUp = [this](QObject*) { Combo->SetEditValue(99); };
    for (const int key : {VK_F4, VK_UP, VK_RETURN})
        desktop.Key(key);
    Combo->PostInput();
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

TEST_F(ImageComboBoxTest, KeepsItsChoiceWhenTheItemsAreFilledAnew) {
    Combo->Properties()->OnInitPopup = [this](QObject*) {
        TcxImageComboBoxItems& items = *Combo->Properties()->Items();
        items.Clear();
        for (const auto& [text, value] : {std::pair("Paris", 3), {"Paris", 1}, {"Oslo", 4}, {"Rome", 2}}) {
            auto* item = static_cast<TcxImageComboBoxItem*>(items.Add());
            item->SetDescription(text);
            item->SetValue(value);
        }
    };
    auto* next = Add<TcxTextEdit>({10, 50, 161, 81});
    for (const int steps : {1, 2, 3}) {
        Combo->SetFocus();
        Combo->SetEditValue(3);
        desktop.Key(VK_F4);
        for (int i = 0; i < steps; ++i)
            desktop.Key(VK_DOWN);
        desktop.Key(VK_RETURN);
        const TVariant chosen = Combo->EditValue();
        const QString text = Combo->Text();
        desktop.Key(VK_F4);
        EXPECT_EQ(Combo->SelectedItemIndex(), steps);
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Combo->Text(), text);
        next->SetFocus();
        EXPECT_EQ(Combo->EditValue(), chosen);
    }
    desktop.ClipboardContent.Text = "Rome";
    Combo->Properties()->ImmediateDropDown = false;
    for (const bool isPasted : {false, true}) {
        Combo->SetFocus();
        Combo->SetEditValue(3);
        isPasted ? desktop.Key('V', ssCtrl) : desktop.Type("ro");
        Combo->Properties()->SetImageAlign(isPasted ? iaLeft : iaRight);
        for (int i = 0; i < 2; ++i) { // the list closes, and opens anew
            desktop.Key(VK_F4);
            EXPECT_EQ(Combo->Text(), "Rome") << isPasted;
        }
        next->SetFocus();
        EXPECT_EQ(Combo->EditValue(), TVariant(2)) << isPasted;
    }
}

TEST_F(ImageComboBoxTest, KeepsWhatWasTypedWhenASettingChanges) {
    TcxImageComboBoxProperties& properties = *Combo->Properties();
    const auto fillAnew = [&] {
        properties.Items()->Clear();
        for (const auto& [text, value] : {std::pair("Rome", 2), {"Riga", 4}, {"Paris", 3}, {"Paris", 1}}) {
            auto* item = static_cast<TcxImageComboBoxItem*>(properties.Items()->Add());
            item->SetDescription(text);
            item->SetValue(value);
        }
    };
    const struct {
        int Old;
        const char* Typed;
        std::function<void()> Change;
        const char* TypedThen;
        int Chosen;
    } rows[] = {
        {1, "ro", fillAnew, "", 2},
        {1, "pa", [&] { properties.SetImageAlign(iaRight); }, "", 3},
        {1, "r", [&] { properties.SetShowDescriptions(false); }, "i", 4},
    };
    auto* next = Add<TcxTextEdit>({10, 50, 161, 81});
    for (const auto& [old, typed, change, typedThen, chosen] : rows) {
        SCOPED_TRACE(typed);
        Combo->SetFocus();
        Combo->SetEditValue(old);
        desktop.Type(typed);
        change();
        desktop.Type(typedThen);
        next->SetFocus();
        EXPECT_EQ(Combo->EditValue(), TVariant(chosen));
    }
}

TEST_F(ImageComboBoxTest, TellsWhenEscapeTakesAChoiceBack) {
    int clicks = 0;
    Combo->OnClick = [&](QObject*) { ++clicks; };
    Combo->SetEditValue(1);
    EXPECT_EQ(clicks, 0);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(clicks, 1);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Combo->EditValue(), TVariant(1));
    EXPECT_EQ(clicks, 2);
}

// The texts of a short field's values may be long. What was chosen in another cell doesn't matter.
TEST_F(ImageComboBoxTest, EditsACell) {
    class TShortField : public TcxCustomEditDefaultValuesProvider {
        int DataTextSize() const override { return 2; }
    };
    const Owned<TcxImageComboBox> cell = NewOwned<TcxImageComboBox>(nullptr, /*isInplace*/ true);
    const Owned<TShortField> field = NewOwned<TShortField>(nullptr);
    cell->Properties()->Assign(Combo->Properties());
    cell->Properties()->AttachDefaultValuesProvider(field.get());
    cell->Properties()->Items()->ItemAt(1)->SetValue(1);
    cell->SetBounds(10, 110, 121, 21);
    cell->SetParent(Form.get());
    std::shared_ptr<TcxCustomEditData> data;
    cell->SetEditValue(3);
    cell->ActivateInplace(data);
    desktop.ClipboardContent.Text = "Rome";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(cell->Text(), "Rome");
    EXPECT_TRUE(cell->DeactivateInplace());
    EXPECT_EQ(cell->EditValue(), TVariant(1));
    cell->SetEditValue(1);
    cell->ActivateInplace(data);
    EXPECT_EQ(cell->Text(), "Paris");
}

TEST_F(ImageComboBoxTest, PaintsWithoutAListThatHasGone) {
    Combo->SetEditValue(1);
    Images.reset();
    Combo->Invalidate();
    desktop.Process();
    EXPECT_EQ(Combo->Properties()->Images(), nullptr);
}

} // namespace
