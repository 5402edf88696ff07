#include "Dice.h"
#include "Exceptions.h"
#include "Memos.h"
#include "TestControls.h"
#include "WindowScrollBars.h"

#include <gtest/gtest.h>

#include <random>

namespace {

class Memo : public testing::Test {
protected:
    void SetUp() override {
        Form = NewOwned<TTestForm>(nullptr);
        Field = Add<TMemo>(Form.get(), "memo", TRect::Bounds(10, 10, 66, 106)); // 60 x 100 for the text
        Form->Show();
        Field->SetFocus();
    }
    QStringList Rows() const {
        QStringList rows;
        for (int i = 0; i < Field->Lines()->Count(); ++i)
            rows << Field->Lines()->Get(i);
        return rows;
    }

    Owned<TTestForm> Form;
    TMemo* Field = nullptr;
};

} // namespace

TEST_F(Memo, ScrollsWhileTheMouseSelectsBeyondIt) {
    Field->SetText("1\r\n2\r\n3\r\n4\r\n5\r\n6\r\n7\r\n8\r\n9");
    Field->SetSelStart(0);
    desktop.Press(Field->Handle(), {3, 10});
    desktop.MoveTo(Field->Handle(), {3, 110});
    const int selected = Field->SelLength();
    desktop.Wait(1000);
    EXPECT_GT(Field->SelLength(), selected);
    EXPECT_EQ(Field->SelLength(), 8 * 3);
    desktop.Release(Field->Handle(), {3, 110});
}

TEST_F(Memo, PressOnHalfARowLeavesItThere) {
    Field->SetHeight(96); // half of the fifth row
    Field->SetText("1\r\n2\r\n3\r\n4\r\n5\r\n6\r\n7\r\n8\r\n9");
    Field->SetSelStart(0);
    desktop.Press(Field->Handle(), {3, 85});
    desktop.MoveTo(Field->Handle(), {4, 86});
    EXPECT_EQ(Field->SelText(), "");
    EXPECT_EQ(Field->SelStart(), 4 * 3);
    desktop.Release(Field->Handle(), {4, 86});
}

TEST_F(Memo, WrapsAtItsWidth) {
    ASSERT_EQ(Field->TextRect().Width(), 60);
    const struct {
        const char* Text;
        QStringList Rows;
    } cases[] = {
        {"aaa bbb ccc", {"aaa ", "bbb ", "ccc"}}, {"aa bbb\r\nc", {"aa bbb", "c"}},
        {"abcdefgh i", {"abcdef", "gh i"}},       {"a ภาษาไทย", {"a ภาษา", "ไทย"}},
        {"a\r\n\r\nb\r\n", {"a", "", "b"}},       {"", {}},
    };
    for (const auto& [text, rows] : cases) {
        Field->SetText(text);
        EXPECT_EQ(Rows(), rows);
        EXPECT_EQ(Field->Text(), text);
        EXPECT_EQ(Field->Lines()->Text(), text);
    }
    Field->SetText("אבגד, הו");
    EXPECT_EQ(Field->PosFromChar(5).X, 1); // the comma belongs to the words on both sides
    Field->SetText("aaa bbb ccc");
    Field->SetWidth(96);
    EXPECT_EQ(Rows(), QStringList({"aaa bbb ", "ccc"}));
    Field->SetWordWrap(false);
    EXPECT_EQ(Rows(), QStringList("aaa bbb ccc"));
}

TEST_F(Memo, WrapsAtTheSameWidthBeforeItsFormIsShown) {
    for (const TScrollStyle bars : {ssNone, ssVertical, ssHorizontal, ssBoth}) {
        const auto form = NewOwned<TTestForm>(nullptr);
        auto* memo = Add<TMemo>(form.get(), "memo", TRect::Bounds(10, 10, 66, 106));
        memo->SetScrollBars(bars);
        const TRect before = memo->ClientRect();
        form->Show();
        EXPECT_EQ(before, memo->ClientRect()) << bars;
    }
}

TEST_F(Memo, ShowsTheCaretWhereALongWordIsClicked) {
    for (const char* text : {"abcdefgh", "אבגדהוזח"}) {
        Field->SetText(text);
        for (int x = 11; x < 51; ++x) {
            desktop.Click(Field->Handle(), {x, 5});
            desktop.Clock.Advance(1000); // no double click
            EXPECT_NEAR(Field->ScreenToClient(CaretRect().TopLeft()).X, x, 5) << text;
        }
    }
    Field->SetText("אבג דהו"); // a blank ends the first row
    desktop.Click(Field->Handle(), {36, 5});
    EXPECT_EQ(Field->SelStart(), 0);
}

TEST_F(Memo, TakesAnyKindOfBreak) {
    desktop.ClipboardContent.Text = "a\nb\r\nc\rd";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Field->Text(), "a\r\nb\r\nc\r\nd");
    Field->Select(1, 1);
    Field->SetSelText("\n");
    EXPECT_EQ(Field->Text(), "a\r\n\r\nb\r\nc\r\nd");
}

TEST_F(Memo, LinesCanBeEdited) {
    TStrings* lines = Field->Lines();
    lines->AddStrings(QStringList{"", "one", "", "two"});
    EXPECT_EQ(Field->Text(), "\r\none\r\n\r\ntwo");
    lines->Insert(1, "new");
    lines->Delete(4);
    lines->Put(2, "ONE");
    EXPECT_EQ(Rows(), QStringList({"", "new", "ONE"}));
    EXPECT_THROW(lines->Get(3), EListError);
    Field->SetText("aaa bbb");
    lines->Insert(1, "x");
    EXPECT_EQ(Field->Text(), "aaa \r\nx\r\nbbb");
}

TEST_F(Memo, CopiesOfItsLinesAreNotWrapped) {
    Field->SetText("aaa bbb ccc\r\n\r\nddd eee\r\n");
    const QStringList lines{"aaa bbb ccc", "", "ddd eee"};
    const auto copy = NewOwned<TStringList>();
    copy->Assign(Field->Lines());
    EXPECT_EQ(copy->ToStringList(), lines);
    copy->AddStrings(*Field->Lines());
    EXPECT_EQ(copy->ToStringList(), lines + lines);
    auto* wider = Add<TMemo>(Form.get(), "wider", TRect::Bounds(100, 10, 200, 100));
    wider->SetLines(Field->Lines());
    EXPECT_EQ(wider->Text(), Field->Text());
}

// The same changes, told one by one or together, come to the same rows.
TEST_F(Memo, TakesManyChangesAtOnce) {
    auto* other = Add<TMemo>(Form.get(), "other", TRect::Bounds(100, 10, 66, 106));
    TStrings* lines = Field->Lines();
    TStrings* together = other->Lines();
    int changes = 0;
    other->OnChange = [&changes](QObject*) { ++changes; };
    std::mt19937 random(1);
    const QStringList texts{"", "a", "aaa bbb ccc", "abcdefghij", "x\ny", "z\n", "ends in blanks   "};
    for (int round = 0; round < 100; ++round) {
        together->BeginUpdate();
        for (int step = 0; step < 10; ++step) {
            const QString& text = texts[random() % texts.size()];
            const int count = lines->Count();
            ASSERT_EQ(together->Count(), count);
            const int index = int(random() % (count + 1));
            switch (random() % 10) {
            case 0:
                lines->Insert(index, text);
                together->Insert(index, text);
                break;
            case 1:
                if (index < count) {
                    lines->Delete(index);
                    together->Delete(index);
                }
                break;
            case 2:
                if (index < count) {
                    ASSERT_EQ(together->Get(index), lines->Get(index));
                }
                break;
            default:
                ASSERT_EQ(together->Add(text), lines->Add(text));
            }
        }
        together->EndUpdate();
        ASSERT_EQ(other->Text(), Field->Text());
        if (round % 10 == 9)
            Field->Clear(), other->Clear();
    }
    changes = 0;
    together->AddStrings(texts);
    EXPECT_EQ(changes, 1);
}

TEST_F(Memo, BreaksAreCrossedInOneStep) {
    Field->SetText("ab\r\ncd");
    Field->SetSelStart(2);
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(Field->Caret(), 4);
    desktop.Key(VK_BACK);
    EXPECT_EQ(Field->Text(), "abcd");
    desktop.Key(VK_RETURN);
    desktop.Key(VK_UP);
    desktop.Key(VK_END);
    EXPECT_EQ(Field->Caret(), 2);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Field->Caret(), 6);
    Field->SetText("aaaaa\r\nb");
    Field->SetPasswordChar('*'); // the break is shown, too: at the end of the first row and in the next
    Field->SetSelStart(5);
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(Field->SelStart(), 7);
    desktop.Key(VK_LEFT);
    EXPECT_EQ(Field->SelStart(), 5);
}

TEST_F(Memo, RemembersTheColumnBesideShorterLines) {
    Field->SetText("12345\r\n1\r\n12345");
    Field->SetSelStart(4);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Field->Caret(), 8);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Field->Caret(), 14);
    desktop.Key(VK_UP);
    desktop.Key(VK_LEFT);
    desktop.Key(VK_RIGHT);
    desktop.Key(VK_UP);
    EXPECT_EQ(Field->Caret(), 1);

    Field->SetText("abאבג\r\nabאבג");
    for (int x = 1; x <= 51; x += 10) {
        desktop.Click(Field->Handle(), {x, 5});
        desktop.Clock.Advance(1000); // no double click
        for (const int key : {VK_DOWN, VK_UP}) {
            desktop.Key(key);
            EXPECT_EQ(Field->ScreenToClient(CaretRect().TopLeft()), TPoint(x, key == VK_DOWN ? 21 : 1));
        }
    }
}

TEST_F(Memo, EnterAndTabAreKeptWhenWanted) {
    auto* next = Add(Form.get(), "next", TRect::Bounds(100, 10, 50, 20));
    const struct {
        bool WantReturns, WantTabs;
        int Key;
        TShiftState Shift;
        const char* Text;
        bool Leaves;
    } cases[] = {
        {true, false, VK_RETURN, {}, "\r\n", false},
        {false, false, VK_RETURN, {}, "", false},
        {false, false, VK_RETURN, ssCtrl, "\r\n", false},
        {true, false, VK_TAB, {}, "", true},
        {true, true, VK_TAB, {}, "\t", false},
        {true, true, VK_TAB, ssShift, "", true},
    };
    for (const auto& c : cases) {
        Field->WantReturns = c.WantReturns;
        Field->WantTabs = c.WantTabs;
        Field->Clear();
        Field->SetFocus();
        desktop.Key(c.Key, c.Shift);
        EXPECT_EQ(Field->Text(), c.Text);
        EXPECT_EQ(next->Focused(), c.Leaves);
    }
}

TEST_F(Memo, ScrollsWithItsBarsAndTheWheel) {
    Field->SetScrollBars(ssVertical);
    EXPECT_EQ(Field->TextRect().Width(), 44);
    TScrollBarInfo bar;
    ASSERT_TRUE(GetScrollBarInfo(Field->Handle(), sbVertical, bar));
    EXPECT_EQ(bar.State, STATE_SYSTEM_UNAVAILABLE);

    Field->SetText("0\r\n1\r\n2\r\n3\r\n4\r\n5\r\n6\r\n7\r\n8\r\n9");
    const TScrollInfo info = GetScrollInfo(Field->Handle(), sbVertical);
    EXPECT_EQ(info.Range, (TScrollRange{0, 9, 5}));
    EXPECT_EQ(info.Position, 5);
    desktop.Wheel(Field->Handle(), {5, 5}, 120);
    EXPECT_EQ(Field->CharFromPos({1, 5}), 2 * 3);
    desktop.Press(NoWindow, {bar.Rect.Left + 5, bar.Rect.Bottom - 5});
    desktop.Release(NoWindow, {bar.Rect.Left + 5, bar.Rect.Bottom - 5});
    EXPECT_EQ(Field->CharFromPos({1, 5}), 3 * 3);
}

// What is done to an English text and, with left and right exchanged, to a Hebrew one has the same effect.
TEST_F(Memo, IsMirroredWhereTextsAreReadFromTheRight) {
    const auto use = [this](TBiDiMode mode, TScrollStyle bars, int seed) {
        const bool fromRight = mode == bdRightToLeft;
        Field->SetBiDiMode(mode);
        Field->SetScrollBars(bars);
        Field->Clear();
        TDice any{seed};
        QStringList log;
        for (int step = 0; step < 100; ++step) {
            const TShiftState shift = any(3) == 0 ? ssShift : TShiftState();
            const int kind = any(8), x = any(60), y = any(80), key = VK_END + any(6); // or an arrow
            if (kind < 3)
                desktop.Type(QString(QChar((fromRight ? 0x5D0 : 'a') + x % 20)));
            else if (kind == 3)
                desktop.Type(any(4) ? " " : "\r");
            else if (kind == 4)
                desktop.Click(Field->Handle(), {fromRight ? Field->ClientWidth() - 1 - x : x, y});
            else if (fromRight && (key == VK_LEFT || key == VK_RIGHT))
                desktop.Key(key == VK_LEFT ? VK_RIGHT : VK_LEFT, shift);
            else
                desktop.Key(key, shift);
            desktop.Clock.Advance(1000); // no double click
            const TPoint caret = Field->ScreenToClient(CaretRect().TopLeft());
            log << QString("%1+%2 %3,%4")
                       .arg(Field->SelStart())
                       .arg(Field->SelLength())
                       .arg(fromRight ? Field->ClientWidth() - caret.X : caret.X)
                       .arg(caret.Y);
        }
        return log;
    };
    for (const TScrollStyle bars : {ssNone, ssHorizontal})
        for (int seed = 0; seed < 10; ++seed)
            EXPECT_EQ(use(bdLeftToRight, bars, seed), use(bdRightToLeft, bars, seed)) << bars << ' ' << seed;
}
