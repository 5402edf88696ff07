#include "../core/ControlFixture.h"
#include "Edits.h"
#include "Regional.h"
#include "cxCalcEdit.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxTimeEdit.h"

namespace {

// Values of which the user changes a part.
class PartsOfValuesTest : public ControlTest {
protected:
    PartsOfValuesTest() {
        Time = Add<TcxTimeEdit>({10, 10, 161, 31});
        Date = Add<TcxDateEdit>({10, 40, 261, 61});
        Next = Add<TcxTextEdit>({10, 80, 131, 101});
        Form->Show();
    }

    // What is refused comes back.
    void Leave() {
        desktop.Key(VK_TAB);
        desktop.Key(VK_ESCAPE);
        Next->SetFocus();
    }
    static TCustomEdit* Focus(TcxCustomTextEdit* edit) {
        edit->SetFocus();
        desktop.Clock.Advance(1000); // no double click
        return static_cast<TCustomEdit*>(edit->InnerControl());
    }
    // On a character: its left half, or the right one.
    static void Click(TcxCustomTextEdit* edit, int character, bool isRight) {
        TCustomEdit* inner = Focus(edit);
        desktop.Click(inner->Handle(), inner->PosFromChar(character) + TPoint{isRight ? 8 : 2, 8});
    }
    static void DoubleClick(TcxCustomTextEdit* edit, int character) {
        TCustomEdit* inner = Focus(edit);
        desktop.DoubleClick(inner->Handle(), inner->PosFromChar(character) + TPoint{2, 8});
    }

    TcxTimeEdit* Time = nullptr;
    TcxDateEdit* Date = nullptr;
    TcxTextEdit* Next = nullptr;
};

// Wherever its digits are clicked.
TEST_F(PartsOfValuesTest, TakeWhatIsTypedAfterAClick) {
    const char* times[] = {"15:20:30", "10:15:30", "10:20:15"};
    for (const int character : {0, 1, 3, 4, 6, 7})
        for (const bool isRight : {false, true}) {
            Time->SetTime(StrToTime("10:20:30"));
            Click(Time, character, isRight);
            desktop.Type("15");
            Leave();
            EXPECT_EQ(Time->Text(), times[character / 3]) << character << isRight;
        }
    SetRegional(TRegionalSettings(QLocale("de_DE")));
    const char* dates[] = {"2024-05-11", "2024-11-08"};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const int character : {0, 1, 3, 4})
            for (const bool isRight : {false, true}) {
                Date->Properties()->SetInputKind(kind);
                Date->SetDate(EncodeDate(2024, 5, 8));
                Click(Date, character, isRight);
                desktop.Type("11");
                Leave();
                EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), dates[character / 3])
                    << kind << ' ' << character << isRight;
            }
}

// 15 is no month, whatever else has changed.
TEST_F(PartsOfValuesTest, StayWhatTheyAre) {
    Date->SetDate(EncodeDate(2021, 8, 6));
    DoubleClick(Date, 0);
    desktop.Type("15");
    DoubleClick(Date, 6);
    desktop.Type("2022");
    desktop.Answer(IDOK);
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2021-08-06");
}

// The time is seen until the date is edited: who double-clicks on it doesn't mean the year.
TEST_F(PartsOfValuesTest, AreNotMeantByWhatIsNotEdited) {
    Date->SetEditValue(TVariant::Date(StrToDateTime("5/8/2024 2:30:15 PM")));
    desktop.DoubleClick(Date->Handle(), {3 + 115, 10}); // on its minutes
    EXPECT_EQ(Date->SelText(), "");
    Leave();
    desktop.DoubleClick(Date->Handle(), {3 + 55, 10});
    EXPECT_EQ(Date->SelText(), "2024");
}

// Though the amount looks different once it is edited.
TEST_F(PartsOfValuesTest, AreSelectedByAPressThatBeginsTheEditing) {
    auto* amount = Add<TcxCurrencyEdit>({10, 120, 261, 141});
    for (const TAlignment side : {taLeftJustify, taRightJustify}) {
        Next->SetFocus();
        amount->Properties()->Alignment()->SetHorz(side);
        amount->SetValue(1234567.5);
        ASSERT_EQ(amount->DisplayText(), "$1,234,567.50");
        const auto& inner = static_cast<TCustomEdit&>(*amount->InnerControl());
        const int left = inner.Left() + (side == taLeftJustify ? 0 : inner.TextRect().Width() - 130);
        desktop.Drag(amount->Handle(), {left + 31, 10}, {left + 61, 10}); // "234"
        desktop.Type("999");
        desktop.Key(VK_TAB);
        EXPECT_EQ(amount->Value(), 1999567.5) << side;
    }
}

TEST_F(PartsOfValuesTest, CanBePasted) {
    Time->SetTime(StrToTime("10:20:30"));
    DoubleClick(Time, 3);
    desktop.ClipboardContent.Text = "45";
    desktop.Key('V', ssCtrl);
    Leave();
    EXPECT_EQ(Time->Text(), "10:45:30");
    const struct {
        int Character;
        const char *Pasted, *Stored;
    } cases[] = {{0, "12", "2024-12-08"}, {2, "19", "2024-05-19"}, {5, "2025", "2025-05-08"}};
    for (const auto& [character, pasted, stored] : cases) {
        Date->SetDate(EncodeDate(2024, 5, 8));
        DoubleClick(Date, character);
        desktop.ClipboardContent.Text = pasted;
        desktop.Key('V', ssCtrl);
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored);
    }
}

TEST_F(PartsOfValuesTest, ComeBackWhenTheyWereCutOrCopied) {
    auto* calc = Add<TcxCalcEdit>({10, 120, 261, 141});
    auto* amount = Add<TcxCurrencyEdit>({10, 150, 261, 171});
    calc->SetEditValue(1234.5);
    amount->SetValue(1234.5);
    Time->SetTime(StrToTime("10:20:30"));
    Date->SetDate(EncodeDate(2024, 12, 24));
    for (const char key : {'C', 'X'})
        for (TcxCustomTextEdit* edit : std::initializer_list<TcxCustomTextEdit*>{calc, amount, Time, Date}) {
            if (edit == calc && key == 'X') // where nothing is selected, it takes another number
                continue;
            const TVariant old = edit->EditValue();
            Focus(edit)->Select(3, 5);
            desktop.Key(key, ssCtrl);
            desktop.Key('V', ssCtrl);
            Next->SetFocus();
            EXPECT_EQ(VarToStr(edit->EditValue()), VarToStr(old)) << edit->metaObject()->className() << key;
        }
}

TEST_F(PartsOfValuesTest, GiveWayToAWholeDate) {
    const std::pair<const char*, const char*> cases[] = {{"en_US", "3/24/2025"}, {"en_US", "03/24/2025"},
                                                         {"de_DE", "24.3.2025"}, {"de_DE", "24.03.2025"},
                                                         {"ja_JP", "2025/3/24"}, {"ja_JP", "2025/03/24"}};
    for (const auto& [region, typed] : cases) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Date->SetDate(EncodeDate(2024, 10, 5));
        DoubleClick(Date, 0);
        desktop.Type(typed);
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2025-03-24") << region << ' ' << typed;
    }
}

// The digits of a telephone number, or of an address, don't go on into a part that got shorter.
TEST_F(PartsOfValuesTest, KeepTheirDigits) {
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    edit->Properties()->SetMaskKind(emkRegExprEx);
    const char* phone = "\\d{3,5}-\\d{3,8}";
    const struct {
        const char *Mask, *Text;
        int Start, Length;
        std::function<void()> Change;
        const char* Result;
    } cases[] = {
        {phone, "03012-123456", 3, 2, [] { desktop.Key(VK_DELETE); }, "030-123456"},
        {phone, "03012-123456", 3, 2, [] { desktop.Type("4"); }, "0304-123456"},
        {phone, "03012-123456", 4, 0, [] { desktop.Key(VK_DELETE); }, "0301-123456"},
        {phone, "03012-123456", 5, 0, [] { desktop.Key(VK_BACK); }, "0301-123456"},
        {"\\d{1,3}\\.\\d{1,3}\\.\\d{1,3}", "192.168.100", 7, 0, [] { desktop.Key(VK_BACK); }, "192.16.100"},
        {"\\d{1,2}:\\d\\d", "12:34", 0, 2, [] { desktop.Type("9"); }, "9:34"},
    };
    for (const auto& [mask, text, start, length, change, result] : cases) {
        edit->Properties()->SetEditMask(mask);
        edit->SetEditValue(text);
        Focus(edit)->Select(start, start + length);
        change();
        EXPECT_EQ(edit->Text(), result) << text << ' ' << start;
        edit->SetModified(false);
    }
}

// A digit that was there already is one more that was typed.
TEST_F(PartsOfValuesTest, ComeBackAloneWhenADigitThatWasThereIsUndone) {
    Time->SetTime(StrToTime("01:20:30"));
    DoubleClick(Time, 3);
    desktop.Type("57");
    DoubleClick(Time, 0);
    desktop.Type("1"); // a slip
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Time->Text(), "01:57:30");
    desktop.Type("10");
    EXPECT_EQ(Time->Text(), "10:57:30");
    Date->SetDate(EncodeDate(2024, 8, 1));
    DoubleClick(Date, 2);
    desktop.Type("1");
    desktop.Key('Z', ssCtrl);
    desktop.Type("23");
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2024-08-23");
}

TEST_F(PartsOfValuesTest, StayWhereTheyAreTypedThoughAHandlerCorrectsThem) {
    const struct {
        std::function<QString(QString)> Correct;
        const char* Result;
    } cases[] = {{[](const QString& text) { return text.toUpper(); }, "XYBOB"},
                 {[](QString text) { return text.remove('x'); }, "yBob"},
                 {[](const QString& text) { return text.startsWith('#') ? text : '#' + text; }, "#xyBob"}};
    for (const auto& [correct, result] : cases) {
        Next->Properties()->OnChange = {};
        Next->SetText("Bob");
        Next->Properties()->OnChange = [&](QObject*) { Next->SetText(correct(Next->Text())); };
        Focus(Next)->SetSelStart(0);
        desktop.Type("xy");
        EXPECT_EQ(Next->Text(), result);
    }
    Next->Properties()->OnChange = {};
}

} // namespace
