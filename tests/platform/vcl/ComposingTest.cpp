#include "Buttons.h"
#include "Input.h"
#include "Memos.h"
#include "TestControls.h"

#include <gtest/gtest.h>

namespace {

class Composing : public testing::Test {
protected:
    void SetUp() override {
        Form = NewOwned<TTestForm>(nullptr);
        Name = Add<TEdit>(Form.get(), "name", TRect::Bounds(10, 10, 126, 26));
        Next = Add<TEdit>(Form.get(), "next", TRect::Bounds(10, 50, 126, 26));
        Save = Add<TButton>(Form.get(), "save", TRect::Bounds(10, 90, 100, 26));
        Save->SetText("&Save");
        Save->OnClick = [this](QObject*) { Saved = Name->Text(); };
        Form->Show();
        Name->SetFocus();
    }
    QColor Pixel(TEdit* edit, TPoint point) const { return desktop.Pixel(edit->Handle(), point); }

    Owned<TTestForm> Form;
    TEdit* Name = nullptr;
    TEdit* Next = nullptr;
    TButton* Save = nullptr;
    QString Saved;
};

} // namespace

TEST_F(Composing, StandsInTheEditBeforeItIsTyped) {
    Name->SetText("AxxB");
    Name->Select(1, 3);
    int changes = 0;
    Name->OnChange = [&](QObject*) { ++changes; };
    desktop.Compose({.Text = "123", .Caret = 1, .Marked = 2});
    EXPECT_EQ(Name->Text(), "AxxB");
    EXPECT_EQ(changes, 0);
    const int left = 1; // of the text; each character is 10 pixels wide
    EXPECT_EQ(CaretRect().TopLeft(), Name->ClientToScreen({left + 20, 1}));
    const int underline = 18;
    EXPECT_EQ(Pixel(Name, {left + 3, underline}), Pixel(Name, {left + 3, 2})) << "A";
    EXPECT_EQ(Pixel(Name, {left + 13, underline}), QColor(Qt::black)) << "1";
    EXPECT_EQ(Pixel(Name, {left + 23, 2}), ToQColor(clHighlight)) << "2";
    EXPECT_EQ(Pixel(Name, {left + 43, underline}), Pixel(Name, {left + 43, 2})) << "B";

    desktop.Compose(QString());
    EXPECT_EQ(Name->SelText(), "xx") << "given up";
    desktop.Compose("12");
    desktop.Compose({.Typed = "34"});
    EXPECT_EQ(Name->Text(), "A34B");
    Name->Undo();
    EXPECT_EQ(Name->Text(), "AxxB");
}

TEST_F(Composing, LooksAsItWillOnceTyped) {
    UseTestFont(false);
    const auto aboveTheUnderline = [this] {
        Form->Update();
        const TPoint place = Name->ClientToScreen({1, 1}) - Form->ClientToScreen({0, 0});
        return desktop.Picture(Form->Handle()).copy(place.X, place.Y, 100, 10);
    };
    desktop.Compose("nim");
    const QImage composed = aboveTheUnderline();
    desktop.Compose({.Typed = "nim"});
    EXPECT_EQ(composed, aboveTheUnderline());
}

TEST_F(Composing, BelongsToTheEditWhateverComes) {
    const struct {
        const char* What;
        std::function<void()> Happens;
        bool Saves = false;
    } ways[] = {
        {"another field is clicked",
         [&] {
             desktop.Click(Next->Handle(), {5, 5});
         }},
        {"a button is clicked",
         [&] {
             desktop.Click(Save->Handle(), {5, 5});
         },
         true},
        {"a button's letter is pressed", [&] { desktop.Key('S', ssAlt); }, true},
        {"Tab", [&] { desktop.Key(VK_TAB); }},
        {"the program moves the focus", [&] { Next->SetFocus(); }},
        {"it hides the field", [&] { Name->Hide(); }},
        {"it disables the field", [&] { Name->SetEnabled(false); }},
        {"another program", [&] { desktop.Activate(NoWindow); }},
        {"the window is closed", [&] { desktop.CloseWindow(Form->Handle()); }},
    };
    for (const bool answers : {true, false})
        for (const auto& way : ways) {
            SCOPED_TRACE(testing::Message() << way.What << (answers ? "" : ", the input method is late"));
            desktop.Activate(Form->Handle());
            Form->Show();
            Name->Show();
            Name->SetEnabled(true);
            Name->SetFocus();
            Name->SetText("");
            Next->SetText("");
            Saved = "";
            QString left = "not";
            Name->OnExit = [&](QObject*) { left = Name->Text(); };
            desktop.InputMethodAnswers = answers;
            desktop.Compose("하");
            desktop.Compose({.Typed = "한", .Text = "글", .Caret = 1});
            EXPECT_EQ(Name->Text(), "한");
            way.Happens();
            EXPECT_EQ(Name->Text(), "한글");
            EXPECT_TRUE(left == "한글" || Name->Focused() || !ApplicationActive() || !Form->Visible())
                << left.toStdString();
            EXPECT_EQ(Saved, way.Saves ? "한글" : "");
            desktop.Compose(QString());
            desktop.Compose({.Typed = "글"}); // now it tells it, too
            EXPECT_EQ(Name->Text() + Next->Text(), "한글");
        }
}

TEST_F(Composing, GoesOnInTheNextFieldWhenTheLastIsFull) {
    Name->MaxLength = 1;
    Name->OnChange = [&](QObject*) { Next->SetFocus(); };
    desktop.Compose("한");
    desktop.Compose({.Typed = "한", .Text = "그", .Caret = 1});
    EXPECT_TRUE(Next->Focused());
    desktop.Compose({.Typed = "글"});
    EXPECT_EQ(Name->Text(), "한");
    EXPECT_EQ(Next->Text(), "글");
}

TEST_F(Composing, InputMethodReplacesWhatStandsThere) {
    desktop.Type("ban");
    desktop.Compose({.Typed = "â", .Start = -2, .Replaced = 1});
    EXPECT_EQ(Name->Text(), "bân");
    desktop.Compose({.Start = -1, .Replaced = 1});
    EXPECT_EQ(Name->Text(), "bn");
}

TEST_F(Composing, EndsWithTheEditThatAHandlerFrees) {
    Name->OnKeyPress = [&](QObject*, QChar&) { Free(Name); };
    desktop.Compose("한");
    desktop.Compose({.Typed = "한글", .Text = "그", .Caret = 1});
    Next->SetFocus();
    EXPECT_EQ(Next->Text(), "");
}

TEST_F(Composing, IsNoLineOfAMemoYet) {
    auto* memo = Add<TMemo>(Form.get(), "memo", TRect::Bounds(150, 10, 66, 106)); // 60 wide for the text
    memo->SetText("123\r\n456");
    memo->SetFocus();
    memo->SetSelStart(3);
    desktop.Compose("abcdefgh");
    EXPECT_EQ(memo->Lines()->ToStringList(), QStringList({"123", "456"}));
    EXPECT_EQ(CaretRect().TopLeft(), memo->ClientToScreen({1 + 50, 1 + 20}));
    desktop.Compose({.Typed = "𠀀"});
    EXPECT_EQ(memo->Lines()->Get(0), "123𠀀");
}
