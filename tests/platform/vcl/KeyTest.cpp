#include "TestControls.h"

#include "Edits.h"
#include "Input.h"

#include <gtest/gtest.h>

namespace {

class Keys : public testing::Test {
protected:
    TLog Log;
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);
    TEdit* Edit = Add<TEdit>(Form.get(), "edit", TRect::Bounds(0, 0, 100, 20));

    void SetUp() override {
        Edit->SetText("");
        Edit->OnKeyDown = [this](QObject*, int& key, TShiftState) { Log << "down " + QString::number(key); };
        Edit->OnKeyPress = [this](QObject*, QChar& character) { Log << "press " + QString(character); };
        Edit->OnKeyUp = [this](QObject*, int&, TShiftState) { Log << "up"; };
        Edit->OnChange = [this](QObject*) { Log << "change"; };
        Form->Show();
    }
};

} // namespace

TEST_F(Keys, TypeACharacterAfterTheKey) {
    desktop.Type("a");
    EXPECT_EQ(Joined(Log), "down 65, press a, change, up");
}

TEST_F(Keys, TypeNothingWithAlt) {
    desktop.Key('A', ssAlt); // which no button has
    EXPECT_EQ(Joined(Log), "down 65, up");
}

TEST_F(Keys, KeyAndCharacterAreRefusedApart) {
    Edit->OnKeyDown = [](QObject*, int& key, TShiftState) { key = 0; };
    desktop.Type("a");
    EXPECT_EQ(Edit->Text(), "a");
    Edit->SetSelStart(0);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Edit->Text(), "a");

    Edit->OnKeyPress = [](QObject*, QChar& character) { character = 'b'; };
    desktop.Type("a");
    EXPECT_EQ(Edit->Text(), "ba");
    Log.clear();
    Edit->OnKeyPress = [](QObject*, QChar& character) { character = QChar(); };
    desktop.Type("a");
    EXPECT_EQ(Edit->Text(), "ba");
    EXPECT_EQ(Joined(Log), "up");
}

TEST_F(Keys, CharacterIsLostWithItsControl) {
    auto* next = Add<TEdit>(Form.get(), "next", TRect::Bounds(0, 50, 100, 20));
    QString typed;
    next->OnKeyPress = [&](QObject*, QChar& character) { typed += character; };
    auto* greedy = Add(Form.get(), "greedy", TRect::Bounds(0, 100, 10, 10));
    greedy->DialogCodes = DLGC_WANTALLKEYS;
    greedy->OnKeyDown = [&](QObject*, int&, TShiftState) {
        next->SetFocus();
        Free(greedy);
    };
    greedy->SetFocus();
    desktop.Key(VK_RETURN);
    EXPECT_TRUE(next->Focused());
    EXPECT_EQ(typed, "");
}

TEST_F(Keys, FormLooksFirst) {
    Form->KeyPreview = true;
    Form->OnKeyDown = [this](QObject*, int& key, TShiftState) {
        Log << "form";
        key = key == 'A' ? 0 : key;
    };
    Form->OnKeyPress = [](QObject*, QChar& character) { character = character.toUpper(); };
    desktop.Type("ab");
    EXPECT_EQ(Joined(Log), "form, press A, change, up, form, down 66, press B, change, up");
}
