#include "Edits.h"
#include "TestControls.h"

#include <gtest/gtest.h>

#include <set>

namespace {

class Edit : public testing::Test {
protected:
    void SetUp() override {
        Form = NewOwned<TTestForm>(nullptr);
        First = Add<TEdit>(Form.get(), "first", TRect::Bounds(10, 10, 126, 26));
        Second = Add<TEdit>(Form.get(), "second", TRect::Bounds(10, 50, 126, 26));
        Form->Show();
        First->SetFocus();
        First->OnChange = [this](QObject*) { ++Changes; };
    }

    TPoint PosOfCaret() const { return First->ScreenToClient(CaretRect().TopLeft()); }

    Owned<TTestForm> Form;
    TEdit* First = nullptr;
    TEdit* Second = nullptr;
    int Changes = 0;
};

} // namespace

TEST_F(Edit, TypesBehindATextThatCodeHasSet) {
    First->SetText("5");
    desktop.Type("0");
    EXPECT_EQ(First->Text(), "50");
    EXPECT_EQ(Changes, 2);
    First->SetSelStart(0);
    First->SetText("50"); // as it is: nothing happens
    EXPECT_EQ(Changes, 2);
    desktop.Type("2");
    EXPECT_EQ(First->Text(), "250");
}

TEST_F(Edit, LimitsWhatTheUserEnters) {
    First->MaxLength = 5;
    First->SetText("abcde");
    First->SetSelStart(0);
    desktop.ClipboardContent.Text = "XY\r\nZ";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(First->Text(), "abcde");
    First->SetSelLength(1);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(First->Text(), "Xbcde");
    First->SetText("by code");
    desktop.Type("x");
    EXPECT_EQ(First->Text(), "by code");

    First->MaxLength = 0;
    First->ReadOnly = true;
    desktop.Type("x");
    desktop.Key(VK_BACK);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(First->Text(), "by code");
    EXPECT_EQ(desktop.Beeps, 3); // each time that something found no room
}

TEST_F(Edit, TwoThatFollowEachOtherComeToRest) {
    First->OnChange = [this](QObject*) { Second->SetText(First->Text()); };
    Second->OnChange = [this](QObject*) { First->SetText(Second->Text()); };
    desktop.Type("ab");
    EXPECT_EQ(Second->Text(), "ab");
}

TEST_F(Edit, KeysMoveSelectAndErase) {
    const struct {
        int Key;
        TShiftState Shift;
        const char* Text; // "[" and "]" enclose the selection, "|" is the caret
    } steps[] = {
        {VK_LEFT, {}, "one two thre|e"},     {VK_LEFT, ssShift, "one two thr|[e]e"},
        {VK_LEFT, {}, "one two thr|ee"},     {VK_LEFT, ssCtrl, "one two |three"},
        {VK_LEFT, ssCtrl, "one |two three"}, {VK_RIGHT, ssCtrl | ssShift, "one [two ]|three"},
        {VK_RIGHT, {}, "one two |three"},    {VK_END, ssShift, "one two [three]|"},
        {VK_DELETE, {}, "one two |"},        {VK_BACK, {}, "one two|"},
        {VK_HOME, {}, "|one two"},           {VK_DELETE, {}, "|ne two"},
        {'A', ssCtrl, "[ne two]|"},          {VK_DELETE, ssShift, "|"},
        {VK_INSERT, ssShift, "ne two|"},
    };
    First->SetText("one two three");
    for (const auto& [key, shift, expected] : steps) {
        desktop.Key(key, shift);
        QString shown = First->Text();
        const int start = First->SelStart();
        const int end = start + First->SelLength();
        if (start == end)
            shown.insert(start, '|');
        else
            shown.insert(end, First->Caret() == end ? "]|" : "]")
                .insert(start, First->Caret() == end ? "[" : "|[");
        EXPECT_EQ(shown, expected) << "after key " << key;
    }
}

// A double click, Ctrl with arrows, Backspace and Delete, and a drag after a double click.
TEST_F(Edit, KnowsWords) {
    const struct {
        const char* Text; // in columns of 10 pixels
        int Column;
        const char *Clicked, *BeforeIt, *WithoutNext;
    } cases[] = {
        {"one two", 5, "two", "one ", "one t"},
        {"one, two", 4, ",", "one", "one,two"},
        {"don't!!! no", 8, "!!!", "don't", "don't!!!no"},
        {"a 3.14 b", 4, "3.14", "a ", "a 3.b"},
        {"a -3.14 b", 2, "-3.14", "", "a b"},
        {"Ünder_score", 11, "Ünder_score", "", "Ünder_score"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Text);
        First->SetText(test.Text);
        desktop.DoubleClick(First->Handle(), {test.Column * 10 + 2, 10});
        EXPECT_EQ(First->SelText(), test.Clicked);
        First->SetSelStart(test.Column);
        desktop.Key(VK_LEFT, ssCtrl);
        EXPECT_EQ(First->Text().left(First->Caret()), test.BeforeIt);
        First->SetSelStart(test.Column);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(First->Text(), test.WithoutNext);
    }
    First->SetText("one two six");
    desktop.Key(VK_BACK, ssCtrl);
    EXPECT_EQ(First->Text(), "one two ");
    desktop.Click(First->Handle(), {52, 10});
    desktop.Press(First->Handle(), {52, 10}); // the second of a double click
    desktop.MoveTo(First->Handle(), {15, 10});
    EXPECT_EQ(First->SelText(), "one two");
    desktop.MoveTo(First->Handle(), {62, 10});
    EXPECT_EQ(First->SelText(), "two");
    desktop.Release(First->Handle(), {62, 10});
    First->SetPasswordChar('*');
    desktop.DoubleClick(First->Handle(), {52, 10});
    EXPECT_EQ(First->SelText(), "one two ");
}

TEST_F(Edit, PastesByItsMenuWithoutReplacingWhatNobodySelected) {
    Second->SetText("one");
    desktop.ClipboardContent.Text = "!";
    desktop.AnswerPopup({"Paste"});
    desktop.Click(Second->Handle(), {12, 10}, mbRight);
    EXPECT_EQ(Second->Text(), "one!");
}

TEST_F(Edit, NeverPartsACharacter) {
    First->SetText("a👍🏽e\u0301");
    desktop.Key(VK_BACK); // the accent alone
    EXPECT_EQ(First->Text(), "a👍🏽e");
    desktop.Key(VK_LEFT);
    desktop.Key(VK_BACK);
    EXPECT_EQ(First->Text(), "ae");
    First->SetText("हाँ 👍🏽");
    desktop.Key(VK_LEFT);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(First->Text(), "हाँ ");
    First->SetText("ae");
    First->SetSelStart(1);
    First->MaxLength = 5;
    desktop.ClipboardContent.Text = "b😀😀";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(First->Text(), "ab😀e");
    First->SetText("");
    Changes = 0;
    desktop.Type("😀");
    EXPECT_EQ(First->Text(), "😀");
    EXPECT_EQ(Changes, 1); // nobody sees half of it
}

TEST_F(Edit, BackspaceTakesWhatWasTypedLast) {
    const struct {
        const char *Text, *Left;
    } cases[] = {
        {"कि", "क"},        // a vowel sign
        {"क्\u200D", "क्"},   // a joiner
        {"น้ำ", "น้"},        // a vowel that counts as a letter
        {"می\u200C", "می"}, // what keeps letters apart
        {"\U00011103\U00011127", "\U00011103"},
        {"a葛\U000E0100", "a"}, // a variant of one character
        {"a1\uFE0F\u20E3", "a"},
        {"a👨\u200D👩\u200D👧", "a"},
        {"a🇮🇳", "a"},
    };
    for (const auto& [text, left] : cases) {
        First->SetText(text);
        desktop.Key(VK_BACK);
        EXPECT_EQ(First->Text(), left);
    }
}

TEST_F(Edit, ShowsTheCaretWhereItIsClickedWhicheverWayWordsRun) {
    for (const QString text : {"ab שלום", "שלום ab", "שלום (עולם)", "a אב 12 ג b"}) {
        SCOPED_TRACE(text.toStdString());
        First->SetText(text);
        std::set<int> found;
        const int left = 1, right = left + 10 * int(text.size());
        for (int x = left; x < right; ++x) {
            desktop.Click(First->Handle(), {x, 5});
            desktop.Clock.Advance(1000); // no double click
            EXPECT_NEAR(PosOfCaret().X, x, 5);
            found.insert(First->SelStart());
        }
        EXPECT_EQ(found.size(), size_t(text.size()) + 1);
    }
    First->SetText("שלום 12");
    desktop.Click(First->Handle(), {110, 5}); // beside the text
    EXPECT_EQ(First->SelStart(), 0);
}

TEST_F(Edit, KeepsTheCaretBesideALetterThatJoinsNoNext) {
    UseTestFont(false);
    First->Font()->SetName("DejaVu Sans");
    First->SetText("می");
    const int left = PosOfCaret().X;
    desktop.Type(QChar(0x200C));
    EXPECT_EQ(PosOfCaret().X, left);
}

TEST_F(Edit, ShowsHowALongTextBegins) {
    Second->SetText(QString("abc").repeated(20));
    EXPECT_EQ(Second->PosFromChar(0).X, Second->TextRect().Left);
    Second->SetText(QString("שלום").repeated(20));
    EXPECT_EQ(Second->PosFromChar(0).X, Second->TextRect().Right);
    Second->SetWidth(100);
    EXPECT_EQ(Second->PosFromChar(0).X, Second->TextRect().Right);
}

TEST_F(Edit, MovesTheCaretToTheSideOfTheArrow) {
    for (const QString text : {"abc", "שלום", "ab שלום", "שלום ab", "אב 12", "a אב 12 ג b"}) {
        SCOPED_TRACE(text.toStdString());
        First->SetText(text);
        const auto caret = [this] { return First->ScreenToClient(CaretRect().TopLeft()).X; };
        const int right = 1 + 10 * int(text.size());
        desktop.Click(First->Handle(), {2, 5});
        for (int x = 1; x <= right; x += 10) {
            EXPECT_EQ(caret(), x);
            desktop.Key(VK_RIGHT);
        }
        for (int x = right; x >= 1; x -= 10) {
            EXPECT_EQ(caret(), x);
            desktop.Key(VK_LEFT);
        }
        desktop.Clock.Advance(1000); // no double click
    }
    First->SetText("ab שלום");
    First->SetSelStart(3);
    desktop.Key(VK_RIGHT, ssShift);
    EXPECT_EQ(First->SelText(), "ם"); // which was passed
    for (const auto& [key, side] : {std::pair(VK_LEFT, 41), std::pair(VK_RIGHT, 61)}) {
        First->Select(4, 6);
        desktop.Key(key);
        EXPECT_EQ(PosOfCaret().X, side);
    }
    First->SetText("שלום עולם");
    desktop.Key(VK_HOME);
    desktop.Key(VK_LEFT, ssCtrl | ssShift);
    EXPECT_EQ(First->SelText(), "שלום ");
    desktop.Key(VK_LEFT);
    EXPECT_EQ(First->Caret(), 5);
}

TEST_F(Edit, BeginsAtTheRightOfAFormThatIsReadFromThere) {
    Form->SetBiDiMode(bdRightToLeft);
    const auto caret = [this] { return First->TextRect().Right - PosOfCaret().X; };
    EXPECT_EQ(caret(), 0);
    desktop.Type("אב.");
    EXPECT_EQ(caret(), 30); // the full stop, too, is left of the words
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(caret(), 20);
    desktop.Click(First->Handle(), {3, 5}); // beside the text
    EXPECT_EQ(First->SelStart(), 3);
    desktop.Type(QString(20, QChar(u'ג')));
    EXPECT_EQ(PosOfCaret().X, First->TextRect().Left);
    Second->SetText(First->Text());
    EXPECT_EQ(Second->PosFromChar(0).X, Second->TextRect().Right); // shows how it begins
}

TEST_F(Edit, SelectsWhatFollowsEachOtherInTheText) {
    const auto selected = [this] {
        Form->Update();
        QString columns;
        for (int x = 5; x < 10 * First->Text().size(); x += 10)
            columns += desktop.Pixel(First->Handle(), {x, 2}) == ToQColor(clHighlight) ? '#' : '.';
        return columns;
    };
    First->SetText("abc שלום de");
    First->Select(2, 6);
    EXPECT_EQ(selected(), "..##..##...");
    desktop.Drag(First->Handle(), {1, 5}, {119, 5});
    EXPECT_EQ(selected(), "###########");

    First->SetText("abcdefghijkl");
    desktop.Type("ש"); // to the right of the caret
    EXPECT_LE(First->PosFromChar(12, /*isBeforeNext*/ true).X, First->TextRect().Right);
    Second->SetText("abcdefghijklmnopqrstש");
    Second->SetFocus();
    EXPECT_LE(Second->PosFromChar(20, /*isBeforeNext*/ true).X, Second->TextRect().Right);
}

TEST_F(Edit, LeavesLettersJoinedWhereASelectionBegins) {
    UseTestFont(false);
    Second->Font()->SetName("DejaVu Sans");
    Second->SetHideSelection(false);
    Second->SetText("سلام");
    const auto picture = [this] {
        Form->Update();
        const TPoint place = Second->ClientToScreen({1, 1}) - Form->ClientToScreen({0, 0});
        return desktop.Picture(Form->Handle()).copy(place.X, place.Y, 60, 13);
    };
    const QImage plain = picture();
    Second->Select(1, 3);
    const QImage marked = picture();
    const QRgb white = plain.pixel(59, 0), highlight = ToQColor(clHighlight).rgb();
    QString wrong;
    int highlighted = 0;
    for (int x = 0; x < plain.width(); ++x) {
        const bool isSelected = marked.pixel(x, 0) == highlight;
        highlighted += isSelected;
        for (int y = 0; y < plain.height(); ++y)
            if (isSelected ? (marked.pixel(x, y) == highlight) != (plain.pixel(x, y) == white)
                           : marked.pixel(x, y) != plain.pixel(x, y))
                wrong += QStringLiteral("%1,%2 ").arg(x).arg(y);
    }
    EXPECT_EQ(wrong, "");
    EXPECT_GT(highlighted, 0);
}

TEST_F(Edit, BringsADeletedWordBack) {
    First->SetText("");
    desktop.Type("one two");
    desktop.Key(VK_LEFT, ssCtrl | ssShift);
    desktop.Key(VK_DELETE);
    desktop.Key(VK_BACK);
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(First->Text(), "one two");

    // What an edit without the focus is told to show can't be what the user undoes there.
    Second->SetFocus();
    First->SetText("one two");
    EXPECT_FALSE(First->CanUndo());
}

TEST_F(Edit, UndoesOneStepAndUndoesThatToo) {
    First->SetText("start ");
    desktop.Type("abc");
    desktop.Key(VK_BACK);
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(First->Text(), "start ");
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(First->Text(), "start ab");

    First->Select(0, 6);
    desktop.Type("x");
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(First->Text(), "start ab");
    First->Select(2, 2);
    desktop.Type("x");
    desktop.Key(VK_DELETE);
    desktop.Key(VK_DELETE);
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(First->Text(), "stxart ab"); // what was typed before stays
    First->SetText("new");
    EXPECT_FALSE(First->CanUndo());
}

TEST_F(Edit, FocusByKeySelectsAll) {
    Second->SetText("12345");
    desktop.Key(VK_TAB);
    EXPECT_EQ(Second->SelText(), "12345");
    First->SetFocus();
    desktop.Click(Second->Handle(), {22, 10});
    EXPECT_TRUE(Second->Focused());
    EXPECT_EQ(Second->SelLength(), 0);
    EXPECT_EQ(Second->SelStart(), 2);
    desktop.DoubleClick(Second->Handle(), {22, 10});
    EXPECT_EQ(Second->SelText(), "12345");
    desktop.Drag(Second->Handle(), {12, 10}, {42, 30});
    EXPECT_EQ(Second->SelText(), "234");
}

TEST_F(Edit, ShowsItsStartUntilItHasTheFocus) {
    Second->SetText("abcdefghijklmnopqrst"); // 200 pixels in 120
    EXPECT_EQ(Second->PosFromChar(0).X, 1);
    Second->SetFocus();
    EXPECT_EQ(Second->PosFromChar(20).X, Second->TextRect().Right);
    desktop.Key(VK_HOME);
    EXPECT_EQ(Second->PosFromChar(0).X, 1);
    EXPECT_EQ(Second->CharFromPos({36, 5}), 4);
}

TEST_F(Edit, WhatIsPressedStaysUnderTheMouse) {
    Second->SetWidth(133);
    Second->SetText("abcdefghijklmnopqrst");
    Second->SetFocus(); // its end is seen, and the larger part of "h"
    desktop.Press(Second->Handle(), {2, 5});
    desktop.MoveTo(Second->Handle(), {3, 6});
    EXPECT_EQ(Second->SelText(), "");
    EXPECT_EQ(Second->SelStart(), 7);
    desktop.Release(Second->Handle(), {3, 6});
}

TEST_F(Edit, PasswordStaysInside) {
    First->SetPasswordChar('*');
    First->SetText("secret");
    First->SelectAll();
    desktop.Key('C', ssCtrl);
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(desktop.ClipboardContent.Text, "");
    EXPECT_EQ(First->Text(), "secret");
}

TEST_F(Edit, MenuSharesTheCommands) {
    First->SetText("abc");
    First->SelectAll();
    desktop.AnswerPopup({"Cut"});
    desktop.Click(First->Handle(), {5, 5}, mbRight);
    EXPECT_EQ(First->Text(), "");
    EXPECT_EQ(desktop.ClipboardContent.Text, "abc");
    desktop.AnswerPopup({"Undo"});
    desktop.Click(First->Handle(), {5, 5}, mbRight);
    EXPECT_EQ(First->Text(), "abc");
}

TEST_F(Edit, BeepsWhereEnterMeansNothing) {
    desktop.Key(VK_RETURN);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(desktop.Beeps, 2);
    EXPECT_EQ(First->Text(), "");
}
