#include "../core/ControlFixture.h"
#include "Edits.h"
#include "Handlers.h"
#include "Regional.h"
#include "cxCalcEdit.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxInplaceEdits.h"
#include "cxTimeEdit.h"

#include <QRegularExpression>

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

// After a click on the second one: 19 is no hour of 12, and 29 none of 24.
TEST_F(PartsOfValuesTest, GiveWayToAnHourThatCannotFollowTheirFirstDigit) {
    const struct {
        bool Uses24Hours;
        int Hour;
        const char *Typed, *Stored;
    } cases[] = {{false, 10, "9", "09:20"},
                 {false, 10, "7:15 pm", "19:15"},
                 {false, 10, "1", "11:20"},
                 {true, 20, "930", "09:30"},
                 {true, 10, "9", "19:20"}};
    for (const auto& [uses24Hours, hour, typed, stored] : cases) {
        Time->Properties()->SetUse24HourFormat(uses24Hours);
        Time->SetTime(EncodeTime(hour, 20, 0, 0));
        Click(Time, 1, /*isRight*/ false);
        desktop.Type(typed);
        Leave();
        EXPECT_EQ(FormatDateTime("hh:nn", Time->Time()), stored) << uses24Hours << typed;
    }
}

// Also the four digits of a year, and where a number begins with 0.
TEST_F(PartsOfValuesTest, AreReplacedByAsManyDigits) {
    const struct {
        const char *Region, *Typed, *Stored;
        std::vector<int> Characters; // that are clicked
    } cases[] = {{"de_DE", "07", "2024-11-07", {0, 1}},         {"de_DE", "02", "2024-02-23", {3, 4}},
                 {"en_US", "02", "2024-02-23", {0, 1}},         {"ja_JP", "2019", "2019-11-23", {0, 1, 2, 3}},
                 {"ja_JP", "1998", "1998-11-23", {0, 1, 2, 3}}, {"en_US", "1998", "1998-11-23", {6, 7, 8, 9}},
                 {"de_DE", "2025", "2025-11-23", {6, 7, 8, 9}}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, typed, stored, characters] : cases)
            for (const int character : characters)
                for (const bool isRight : {false, true}) {
                    SetRegional(TRegionalSettings(QLocale(region)));
                    Date->Properties()->SetInputKind(kind);
                    Date->SetDate(EncodeDate(2024, 11, 23));
                    Click(Date, character, isRight);
                    desktop.Type(typed);
                    Leave();
                    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored)
                        << region << ' ' << typed << " at " << character << isRight << ", " << kind;
                }
}

// A separator tells where it ends: 25 is no month, but neither are 2 and 5 the month and the day.
TEST_F(PartsOfValuesTest, HoldNoHalfOfANumber) {
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const char* typed : {"25/", "25/12", "25,12"}) {
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2024, 11, 23));
            Click(Date, 0, /*isRight*/ false);
            desktop.Type(typed);
            desktop.Answer(IDOK);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2024-11-23") << typed << kind;
        }
}

// Many number pads have no other key beside the digits.
TEST_F(PartsOfValuesTest, OfADateMayBeTypedWithCommas) {
    SetRegional(TRegionalSettings(QLocale("de_DE")));
    const struct {
        int Start, End; // of what is selected
        const char *Typed, *Stored;
    } cases[] = {{0, 10, "8,5,2023", "2023-05-08"},
                 {0, 10, "08,05,23", "2023-05-08"},
                 {0, 0, "1,6", "2024-06-01"},
                 {6, 10, "22,12,14", "2014-12-22"}}; // all of it, over the year
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [start, end, typed, stored] : cases) {
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2024, 11, 23));
            Focus(Date)->Select(start, end);
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored) << typed << kind;
        }
    Focus(Date)->SelectAll();
    desktop.Type("8,5,2023");
    Click(Date, 2, /*isRight*/ false);
    desktop.Type("7");
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2023-07-08");
}

// Though some of their digits aren't selected. Without such a selection, what has no room goes on into the
// next part.
TEST_F(PartsOfValuesTest, AreReplacedByAWholeNumberOverSomeDigits) {
    const struct {
        const char* Region;
        int Start, End;
        const char *Typed, *Stored;
    } cases[] = {{"en_US", 8, 10, "1986", "1986-11-23"},  {"en_US", 8, 10, "19", "2019-11-23"},
                 {"en_US", 8, 10, "256", "2025-11-23"},   {"ja_JP", 2, 4, "1986", "1986-11-23"},
                 {"ja_JP", 2, 4, "251205", "2025-12-05"}, {"de_DE", 0, 2, "0512", "2024-12-05"},
                 {"de_DE", 1, 4, "112", "2024-12-21"},    {"en_US", 4, 4, "12025", "2025-11-21"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, start, end, typed, stored] : cases) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2024, 11, 23));
            Focus(Date)->Select(start, end);
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored) << region << typed << kind;
        }
}

// Who corrects the end of a part goes on into the next one.
TEST_F(PartsOfValuesTest, KeepWhatIsLeftWhenTheirLastDigitsAreErased) {
    const struct {
        const char* Region;
        int Behind, Erased;
        const char *Typed, *Stored;
    } cases[] = {{"ja_JP", 4, 1, "20612", "2022-06-12"},
                 {"ja_JP", 4, 2, "2005", "2020-05-23"},
                 {"en_US", 2, 1, "12", "2024-11-02"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, behind, erased, typed, stored] : cases) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2024, 10, 23));
            Click(Date, behind - 1, /*isRight*/ true);
            for (int i = 0; i < erased; ++i)
                desktop.Key(VK_BACK);
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored) << region << typed << kind;
        }
}

// AM and PM can't be typed where they stand.
TEST_F(PartsOfValuesTest, StayBesideAnHourWithItsHalfOfDay) {
    const struct {
        int Selected;
        const char *Typed, *Time;
    } cases[] = {{2, "11 pm", "23:20:30"},   {2, "2pm", "14:20:30"},  {2, "12 am", "00:20:30"},
                 {5, "9:15 PM", "21:15:30"}, {1, "2 pm", "14:20:30"}, {8, "11 pm", "23:00:00"}};
    for (const bool uses24Hours : {true, false})
        for (const auto& [selected, typed, time] : cases) {
            Time->Properties()->SetUse24HourFormat(uses24Hours);
            Time->SetTime(StrToTime("10:20:30"));
            Focus(Time)->Select(0, selected == 8 ? int(Time->DisplayText().size()) : selected);
            desktop.Beeps = 0;
            desktop.Type(typed);
            EXPECT_EQ(desktop.Beeps, 0);
            Leave();
            EXPECT_EQ(FormatDateTime("hh:nn:ss", Time->Time()), time) << typed << uses24Hours;
        }
}

// Neither is a part of the other.
TEST_F(PartsOfValuesTest, OfADateWithItsTimeAreCorrectedAlone) {
    const struct {
        const char *Region, *Time;
        int Clicked;
        const char *Typed, *Stored;
    } cases[] = {{"de_DE", " 14:15", 14, "45", "2024-11-23 14:45"},
                 {"de_DE", " 14:15", 11, "09", "2024-11-23 09:15"},
                 {"de_DE", " 14:15", 6, "2025", "2025-11-23 14:15"},
                 {"ja_JP", " 14:15", 11, "09", "2024-11-23 09:15"},
                 {"en_US", " 2:15 PM", 13, "45", "2024-11-23 14:45"}};
    for (const auto& [region, time, clicked, typed, stored] : cases) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Date->SetDate(EncodeDate(2024, 11, 23));
        Focus(Date);
        desktop.Key(VK_END);
        desktop.Type(time);
        DoubleClick(Date, clicked);
        desktop.Type(typed);
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn", Date->EditValue().ToDate()), stored)
            << region << ' ' << typed << " at " << clicked;
    }
    Focus(Date)->SelectAll();
    desktop.Type("11/23/2024 14:15");
    Focus(Date)->Select(6, 16);
    desktop.Type("2025"); // over both
    EXPECT_EQ(Date->DisplayText(), "11/23/2025");
}

// The last two of three or four digits are the minutes.
TEST_F(PartsOfValuesTest, CanBeHoursOf24AmongThoseOf12) {
    Time->Properties()->SetUse24HourFormat(false);
    const std::pair<const char*, const char*> cases[] = {
        {"15", "15:05:30"},   {"23", "23:05:30"},    {"00", "00:05:30"},    {"9", "21:05:30"},
        {"2", "14:05:30"},    {"12", "12:05:30"},    {"130", "13:30:30"},   {"230", "14:30:30"},
        {"115", "13:15:30"},  {"1115", "23:15:30"},  {"0930", "21:30:30"},  {"1545", "15:45:30"},
        {"2145", "21:45:30"}, {"25", "14:55:30"},    {"15:45", "15:45:30"}, {"9:45", "21:45:30"},
        {"0:15", "00:15:30"}, {"21530", "14:15:30"}, {"8am", "08:05:30"},   {"20 pm", "20:05:30"}};
    for (const bool isSelected : {false, true})
        for (const auto& [typed, time] : cases) {
            Time->SetTime(EncodeTime(14, 5, 30, 0));
            Focus(Time)->Select(0, isSelected ? 2 : 0);
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("hh:nn:ss", Time->Time()), time) << typed << isSelected;
        }
    Time->SetTime(EncodeTime(10, 5, 30, 0));
    Focus(Time)->SetSelStart(1);
    desktop.Type("9");
    EXPECT_EQ(Time->Text(), "10:05:30 AM");
}

// By a handler that sets the text anew.
TEST_F(PartsOfValuesTest, StayWhereTheyAreTypedThoughTheyAreCorrected) {
    Next->Properties()->OnChange = [this](QObject*) { Next->SetText(Next->Text().toUpper().remove(' ')); };
    Next->SetText("Bob");
    Focus(Next)->SetSelStart(0);
    desktop.Type("x y");
    EXPECT_EQ(Next->Text(), "XYBOB");
}

// Though it is seen without what the mask adds, or at the other side.
TEST_F(PartsOfValuesTest, TakeTheDigitsWhereTheFirstClickWas) {
    auto* phone = Add<TcxMaskEdit>({10, 150, 261, 171});
    phone->Properties()->SetEditMask("(999) 000-0000;0;_");
    auto* time = Add<TcxTimeEdit>({10, 180, 261, 201});
    for (const bool isRight : {false, true}) // half of a character
        for (const TAlignment alignment : {taLeftJustify, taRightJustify}) {
            phone->Properties()->Alignment()->SetHorz(alignment);
            time->Properties()->Alignment()->SetHorz(alignment);
            phone->SetEditValue("8005551234");
            time->SetTime(StrToTime("10:20:30"));
            const auto click = [&](TcxCustomTextEdit* edit, int character) {
                Next->SetFocus();
                desktop.Clock.Advance(1000);
                const TRect room = edit->InnerControl()->BoundsRect();
                const int left = alignment == taLeftJustify
                                     ? room.Left
                                     : room.Right - 2 - 10 * int(edit->DisplayText().size());
                desktop.Click(edit->Handle(), {left + 10 * character + (isRight ? 8 : 2), 10});
            };
            click(phone, 3); // the first 5
            desktop.Type("9");
            Leave();
            EXPECT_EQ(phone->Text(), "8009551234") << isRight << alignment;
            click(time, 3); // the 2
            desktop.Type("5");
            Leave();
            EXPECT_EQ(time->Text(), "10:50:30") << isRight << alignment;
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

// What is pasted goes where it would go if it was typed, or nowhere.
TEST_F(PartsOfValuesTest, TakeNoMoreFromTheClipboardThanBelongsToThem) {
    const struct {
        int Character;
        bool IsSelected; // by a double click
        const char *Pasted, *Seen;
    } cases[] = {{3, false, "12", "11/12/2023"},   {3, true, "45", "11/30/2023"},
                 {3, true, "2019", "11/30/2023"},  {0, false, "10", "10/30/2023"},
                 {0, true, "12/25", "12/25/2023"}, {0, false, "12/25", "12/25/2023"},
                 {6, false, "2019", "11/30/2019"}};
    for (const auto& [character, isSelected, pasted, seen] : cases) {
        Date->SetDate(EncodeDate(2023, 11, 30));
        isSelected ? DoubleClick(Date, character) : Click(Date, character, false);
        desktop.ClipboardContent.Text = pasted;
        desktop.Key('V', ssCtrl);
        EXPECT_EQ(Date->DisplayText(), seen) << pasted << " at " << character;
    }
    SetRegional(TRegionalSettings(QLocale("de_DE")));
    Focus(Date)->SelectAll();
    desktop.Type("3");
    desktop.ClipboardContent.Text = "5.6.2021"; // there is no day 35
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Date->DisplayText(), "05.06.2021");
    SetRegional({});
    Time->SetTime(StrToTime("10:20:30"));
    DoubleClick(Time, 3);
    desktop.ClipboardContent.Text = "4";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Time->Text(), "10:04:30"); // as when it is typed
    Focus(Time)->Select(0, 5);
    desktop.ClipboardContent.Text = "9:15";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Time->Text(), "09:15:30");
    DoubleClick(Time, 3);
    desktop.ClipboardContent.Text = "456";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Time->Text(), "09:15:30");
}

// A click behind a number, Backspace, and the right digits: also where each place is a block.
TEST_F(PartsOfValuesTest, GoWithBackspaceAfterAClickBehindThem) {
    auto* mask = Add<TcxMaskEdit>({10, 150, 261, 171});
    mask->Properties()->SetEditMask("00-00-00;1;_");
    Date->Properties()->SetInputKind(ikMask);
    for (const int part : {0, 1, 2})
        for (const int digits : {1, 2}) {
            Time->SetTime(StrToTime("10:20:30"));
            mask->SetEditValue("10-20-30");
            Date->SetDate(EncodeDate(2024, 10, 20));
            for (TcxCustomTextEdit* edit : std::initializer_list<TcxCustomTextEdit*>{Time, mask, Date}) {
                if (edit == Date && part == 2)
                    continue; // four digits
                QString expected = edit->DisplayText();
                Click(edit, part * 3 + 1, /*isRight*/ true);
                for (int i = 0; i < digits; ++i)
                    desktop.Key(VK_BACK);
                desktop.Type(QString("11").right(digits));
                expected.replace(part * 3 + 2 - digits, digits, QString("11").right(digits));
                EXPECT_EQ(edit->DisplayText(), expected) << edit->metaObject()->className();
                Leave();
            }
        }
}

// Without the focus the date has fewer digits than there are places.
TEST_F(PartsOfValuesTest, GoWithBackspaceWhereThePlacesHaveComeBehindTheDate) {
    Date->SetDate(EncodeDate(2002, 6, 14));
    Date->Properties()->SetInputKind(ikMask);
    Click(Date, 4, /*isRight*/ true);
    desktop.Key(VK_BACK);
    desktop.Type("6");
    EXPECT_EQ(Date->DisplayText(), "06/16/2002");
}

// Also where it is a 0, as an erased digit.
TEST_F(PartsOfValuesTest, KeepTheDigitBesideAnErasedOne) {
    const struct {
        int Clicked;
        bool IsRight;
        int Key, Times;
        const char *Typed, *Result;
    } cases[] = {{3, true, VK_BACK, 1, "3", "20:30:30"},   {3, false, VK_DELETE, 1, "3", "20:30:30"},
                 {0, true, VK_BACK, 1, "1", "10:10:30"},   {4, true, VK_BACK, 1, "5", "20:15:30"},
                 {4, true, VK_BACK, 2, "5", "20:05:30"},   {3, false, VK_DELETE, 2, "5", "20:05:30"},
                 {3, false, VK_DELETE, 9, "5", "20:05:30"}};
    for (const auto& [clicked, isRight, key, times, typed, result] : cases) {
        Time->SetTime(StrToTime("20:10:30"));
        Click(Time, clicked, isRight);
        for (int i = 0; i < times; ++i)
            desktop.Key(key);
        desktop.Type(typed);
        EXPECT_EQ(Time->Text(), result) << clicked << ' ' << key << ' ' << times;
        Leave();
    }
}

// Though it looks like the caret of a mask, before which Backspace deletes.
TEST_F(PartsOfValuesTest, LoseTheOneDigitThatWasDraggedOver) {
    for (const bool isForward : {true, false}) {
        Time->SetTime(StrToTime("10:25:30"));
        TCustomEdit& inner = *Focus(Time);
        const TPoint left = inner.PosFromChar(4) + TPoint{1, 8}, right = left + TPoint{8, 0};
        desktop.Drag(inner.Handle(), isForward ? left : right, isForward ? right : left);
        desktop.Key(VK_BACK);
        EXPECT_EQ(Time->Text(), "10:20:30") << isForward;
        desktop.Type("9");
        EXPECT_EQ(Time->Text(), "10:29:30") << isForward;
        Leave();
    }
}

TEST_F(PartsOfValuesTest, GoAsAWholeWithCtrl) {
    auto* phone = Add<TcxMaskEdit>({10, 150, 261, 171});
    phone->Properties()->SetEditMask("(999) 000-0000;1;_");
    auto* seat = Add<TcxMaskEdit>({10, 210, 261, 231});
    seat->Properties()->SetEditMask("\\N\\r00;1;_");
    auto* address = Add<TcxMaskEdit>({10, 180, 261, 201});
    address->Properties()->SetMaskKind(emkRegExpr);
    address->Properties()->SetEditMask("\\d{1,3}(\\.\\d{1,3}){3}");
    const struct {
        TcxCustomTextEdit* Edit;
        int Clicked; // on the right half of this character for Backspace, else on the left one
        int Key;
        const char *Typed, *Result;
    } cases[] = {{phone, 13, VK_BACK, "9876", "(800) 555-9876"},
                 {phone, 6, VK_DELETE, "777", "(800) 777-1234"},
                 {phone, 6, VK_BACK, "77", "(800) 775-1234"},
                 {address, 11, VK_BACK, "7", "192.168.1.7"},
                 {address, 4, VK_DELETE, "7", "192.7.1.10"},
                 {Date, 9, VK_BACK, "2024", "11/30/2024"},
                 {Date, 3, VK_DELETE, "5", "11/5/2023"},
                 {Time, 4, VK_BACK, "45", "10:45:30"},
                 {seat, 3, VK_BACK, "34", "Nr34"}};
    for (const auto& [edit, clicked, key, typed, result] : cases) {
        phone->SetEditValue("(800) 555-1234");
        seat->SetEditValue("Nr12");
        address->SetEditValue("192.168.1.10");
        Date->SetDate(EncodeDate(2023, 11, 30));
        Time->SetTime(StrToTime("10:20:30"));
        Click(edit, clicked, /*isRight*/ key == VK_BACK);
        desktop.Key(key, ssCtrl);
        desktop.Type(typed);
        EXPECT_EQ(edit->DisplayText(), result);
        Leave();
    }
}

// The last day of another month, and of another year: what stands there in between is no date.
TEST_F(PartsOfValuesTest, MayMakeNoDateTogetherUntilTheLastOneIsTyped) {
    const struct {
        const char* Region;
        TDateTime Old;
        int Clicked; // on the right half of this character
        int Erased;
        const char* Typed;
        int Next; // then a double click there
        const char *NextTyped, *Stored;
    } cases[] = {{"de_DE", EncodeDate(2023, 11, 30), 1, 1, "1", 3, "12", "2023-12-31"},
                 {"de_DE", EncodeDate(2023, 12, 31), 4, 1, "1", 0, "30", "2023-11-30"},
                 {"de_DE", EncodeDate(2023, 2, 28), 1, 1, "9", 6, "2024", "2024-02-29"},
                 {"de_DE", EncodeDate(2023, 11, 30), 0, 0, "31", 3, "12", "2023-12-31"},
                 {"en_US", EncodeDate(2023, 11, 30), 4, 1, "1", 0, "12", "2023-12-31"},
                 {"en_US", EncodeDate(2023, 12, 31), 1, 1, "1", 3, "30", "2023-11-30"},
                 {"ja_JP", EncodeDate(2023, 12, 31), 6, 1, "1", 8, "30", "2023-11-30"}};
    for (const auto& [region, old, clicked, erased, typed, next, nextTyped, stored] : cases) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Date->SetDate(old);
        Click(Date, clicked, /*isRight*/ true);
        for (int i = 0; i < erased; ++i)
            desktop.Key(VK_BACK);
        desktop.Type(typed);
        DoubleClick(Date, next);
        desktop.Type(nextTyped);
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored) << region << ' ' << typed;
    }
}

// Though the caret stands there already.
TEST_F(PartsOfValuesTest, BeginAnewAfterAClick) {
    Time->SetTime(StrToTime("10:20:30"));
    Click(Time, 4, /*isRight*/ false);
    desktop.Type("1");
    Click(Time, 6, /*isRight*/ false); // the seconds
    desktop.Type("4");
    EXPECT_EQ(Time->Text(), "10:21:40");
    Date->SetDate(EncodeDate(2024, 1, 9));
    Click(Date, 0, /*isRight*/ true);
    desktop.Type("0");
    ASSERT_EQ(Date->DisplayText(), "10/9/2024");
    Click(Date, 3, /*isRight*/ false); // the day
    desktop.Type("2");
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2024-10-29");
}

// What was erased of a part is typed anew behind what is left of it.
TEST_F(PartsOfValuesTest, GoOnBehindWhatBackspaceHasLeft) {
    const std::pair<int, const char*> slips[] = {{1, "9"},    {2, "45"},    {3, "945"},
                                                 {4, "1945"}, {5, "/1945"}, {6, "4/1945"}};
    for (const auto& [erased, typed] : slips) {
        Date->SetDate(EncodeDate(1985, 3, 4));
        Focus(Date);
        desktop.Key(VK_END);
        for (int i = 0; i < erased; ++i)
            desktop.Key(VK_BACK);
        desktop.Type(typed);
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), erased == 1 ? "1989-03-04" : "1945-03-04")
            << typed;
    }
}

// A slip of the hand begins no name of a month there.
TEST_F(PartsOfValuesTest, TakeNoLetters) {
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const int character : {0, 3, 9}) {
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2024, 11, 23));
            Click(Date, character, /*isRight*/ true);
            desktop.Type("may");
            EXPECT_EQ(Date->DisplayText(), "11/23/2024") << kind << ' ' << character;
            EXPECT_EQ(std::exchange(desktop.Beeps, 0), 3);
            Next->SetFocus();
        }
}

// 1230 is no year then.
TEST_F(PartsOfValuesTest, StayBesideATimeThatFollowsWithoutASpace) {
    Date->SetDate(EncodeDate(2024, 11, 23));
    Click(Date, 9, /*isRight*/ true);
    desktop.Type("12:30");
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn", Date->Date()), "2024-11-23 12:30");
}

// 15 is no month, whatever else has changed or was undone.
TEST_F(PartsOfValuesTest, StayWhatTheyAre) {
    for (const TcxInputKind kind : {ikRegExpr, ikMask}) {
        Date->Properties()->SetInputKind(kind);
        Date->SetDate(EncodeDate(2021, 8, 6));
        Focus(Date)->SelectAll();
        desktop.Key(VK_RETURN);
        desktop.Type("1");
        desktop.Key('Z', ssCtrl);
        DoubleClick(Date, 0);
        desktop.Type("15");
        DoubleClick(Date, 6);
        desktop.Type("2022");
        desktop.Answer(IDOK);
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2021-08-06") << kind;
    }
}

// Over more than one of them, with or without the separators, and over a year that is seen with two digits.
TEST_F(PartsOfValuesTest, CanBeTypedOverSeveral) {
    const struct {
        const char *Region, *Format;
        int Start, End; // selected
        const char *Typed, *Stored;
    } cases[] = {{"en_US", "M/d/yyyy", 0, 5, "1225", "2023-12-25"},
                 {"en_US", "M/d/yyyy", 0, 5, "5/6", "2023-05-06"},
                 {"en_US", "M/d/yyyy", 0, 5, "5 6", "2023-05-06"},
                 {"en_US", "M/d/yyyy", 0, 2, "5 / 6", "2023-05-06"},
                 {"en_US", "M/d/yyyy", 2, 5, "/25", "2023-11-25"},
                 {"en_US", "M/d/yyyy", 0, 8, "12/25/19", "2019-12-25"},
                 {"en_US", "M/d/yyyy", 2, 10, "122001", "2001-11-12"},
                 {"de_DE", "dd.MM.yy", 6, 8, "2012", "2012-11-30"},
                 {"de_DE", "dd.MM.yy", 6, 8, "1998", "1998-11-30"},
                 {"de_DE", "dd.MM.yy", 6, 8, "24", "2024-11-30"},
                 {"sv_SE", "yy.MM.dd", 0, 2, "2012", "2012-11-30"},
                 {"sv_SE", "yy.MM.dd", 0, 2, "241205", "2024-12-05"},
                 {"sv_SE", "yyyy-MM-dd", 0, 10, "241205", "2024-12-05"},
                 {"sv_SE", "yyyy-MM-dd", 0, 10, "20111205", "2011-12-05"},
                 {"sv_SE", "yyyy-MM-dd", 0, 10, "201225", "2020-12-25"},
                 {"sv_SE", "yyyy-MM-dd", 0, 4, "230304", "2023-03-04"},
                 {"sv_SE", "yyyy-MM-dd", 1, 4, "230304", "2023-03-04"},
                 {"sv_SE", "yyyy-MM-dd", 0, 4, "201112", "2011-12-30"},
                 {"sv_SE", "yyyy-MM-dd", 0, 4, "185005", "1850-05-30"},
                 {"ja_JP", "yyyy/MM/dd", 0, 10, "２４１２２５", "2024-12-25"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, format, start, end, typed, stored] : cases) {
            TRegionalSettings settings{QLocale(region)};
            settings.ShortDateFormat = format;
            SetRegional(settings);
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2023, 11, 30));
            Focus(Date)->Select(start, end);
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored) << format << ' ' << typed << kind;
        }
}

// 02/Jul/27 is no date of 2027 where the year comes first, and without its year one isn't of this year.
TEST_F(PartsOfValuesTest, KeepTheirOrder) {
    TRegionalSettings settings;
    settings.ShortDateFormat = "yyyy/MMM/dd";
    SetRegional(settings);
    Date->SetDate(EncodeDate(1991, 7, 27));
    DoubleClick(Date, 0);
    desktop.Type("02");
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2002-07-27");
    SetRegional({});
    Date->SetDate(EncodeDate(1991, 7, 27));
    DoubleClick(Date, 5);
    desktop.Key(VK_DELETE);
    desktop.Answer(IDOK);
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "1991-07-27");
}

// The time is seen until the date is edited: who clicks on it means no part of the date, and gets no digits
// behind that.
TEST_F(PartsOfValuesTest, AreNotMeantByWhatIsNotEdited) {
    const TVariant moment = TVariant::Date(StrToDateTime("5/8/2024 2:30:15 PM"));
    TcxInplaceEditList cells;
    TcxDateEdit* cell = nullptr;
    std::shared_ptr<TcxCustomEditData> data;
    Form->OnMouseUp = [&](QObject*, TMouseButton, TShiftState shift, int x, int y) {
        cell = static_cast<TcxDateEdit*>(cells.EditForProperties(Date->Properties()));
        cell->SetParent(Form.get());
        cell->SetBounds(10, 150, 251, 21);
        cell->SetEditValue(moment);
        cell->ActivateInplaceByMouse(shift, {x, y}, data);
    };
    const std::pair<const char*, TcxInputKind> formats[] = {
        {"M/d/yyyy", ikRegExpr}, {"M/d/yyyy", ikMask}, {"dd/MM/yy", ikRegExpr}, {"yyyy/M/d", ikMask}};
    for (const auto& [format, kind] : formats)
        for (const auto& [isInCell, isDouble] : {std::pair(false, false), {false, true}, {true, true}}) {
            SCOPED_TRACE(testing::Message() << format << kind << isInCell << isDouble);
            TRegionalSettings region;
            region.ShortDateFormat = format;
            SetRegional(region);
            Date->Properties()->SetInputKind(kind);
            Date->SetEditValue(moment);
            desktop.Clock.Advance(1000);
            const TPoint minutes = (isInCell ? TPoint{10, 150} : TPoint{10, 40}) + TPoint{3 + 115, 10};
            isDouble ? desktop.DoubleClick(Form->Handle(), minutes) : desktop.Click(Form->Handle(), minutes);
            TcxDateEdit& edit = isInCell ? *cell : *Date;
            EXPECT_EQ(edit.SelText(), "");
            const QString seen = edit.DisplayText();
            desktop.Beeps = 0;
            desktop.Type("45");
            EXPECT_EQ(edit.DisplayText(), seen);
            EXPECT_EQ(desktop.Beeps, 2);
            edit.SetVisible(!isInCell);
            Leave();
            EXPECT_EQ(Date->EditValue(), moment);
        }
    SetRegional({});
    desktop.DoubleClick(Date->Handle(), {3 + 55, 10});
    EXPECT_EQ(Date->SelText(), "2024");
}

// And the time beside the date, wherever one of them is corrected.
TEST_F(PartsOfValuesTest, StayBesideATimeBehindTheDate) {
    const struct {
        const char *Region, *Time;
        int Character; // that is clicked
        const char *Typed, *Stored;
    } cases[] = {{"de_DE", " 14:15", 14, "45", "2024-11-23 14:45:00"},
                 {"de_DE", " 14:15", 11, "09", "2024-11-23 09:15:00"},
                 {"de_DE", " 14:15", 11, "09:30", "2024-11-23 09:30:00"},
                 {"de_DE", " 14:15", 6, "2025", "2025-11-23 14:15:00"},
                 {"de_DE", " 14:15", 0, "07", "2024-11-07 14:15:00"},
                 {"ja_JP", " 14:15", 11, "09", "2024-11-23 09:15:00"},
                 {"ja_JP", " 14:15", 8, "07", "2024-11-07 14:15:00"},
                 {"ja_JP", " 14:15:30", 11, "101112", "2024-11-23 10:11:12"},
                 {"en_US", " 2:15 PM", 13, "45", "2024-11-23 14:45:00"},
                 {"en_US", " 2:15 PM", 11, "11", "2024-11-23 23:15:00"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, time, character, typed, stored] : cases)
            for (const bool isDouble : {true, false}) {
                SetRegional(TRegionalSettings(QLocale(region)));
                Date->Properties()->SetInputKind(kind);
                Date->SetEditValue(TVariant::Date(EncodeDate(2024, 11, 23) + EncodeTime(14, 35, 20, 0)));
                Focus(Date)->SelectAll();
                desktop.Type(Date->DisplayText() + time);
                isDouble ? DoubleClick(Date, character) : Click(Date, character, /*isRight*/ true);
                desktop.Type(typed);
                Leave();
                EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn:ss", Date->Date()), stored)
                    << region << time << " at " << character << ": " << typed << ' ' << kind << isDouble;
            }
}

// Also where dots separate both, and where each digit of a date has its place.
TEST_F(PartsOfValuesTest, StayBeforeATimeThatIsAdded) {
    const TDateTime day = EncodeDate(2024, 11, 23), time = EncodeTime(14, 15, 0, 0);
    const std::pair<const char*, const char*> cases[] = {{"de_DE", " 14:15"},
                                                         {"da_DK", " 14.15"},
                                                         {"en_US", " 2:15 PM"},
                                                         {"ja_JP", " 14:15"},
                                                         {"sv_SE", " 14.15"}};
    for (const auto& [region, typed] : cases)
        for (const TcxInputKind kind : {ikRegExpr, ikMask, ikStandard})
            for (const int clicked : {9, 10}) { // the last digit, and behind it
                SetRegional(TRegionalSettings(QLocale(region)));
                Date->Properties()->SetInputKind(kind);
                Date->SetDate(day);
                Click(Date, clicked, /*isRight*/ true);
                desktop.Type(typed);
                Leave();
                EXPECT_NEAR(Date->EditValue().ToDate(), day + time, 1e-9) << region << kind << clicked;
            }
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

// With its century or without, whichever way the user's region has it.
TEST_F(PartsOfValuesTest, TakeAPastedYearAsATypedOne) {
    for (const char* format : {"dd.MM.yy", "dd.MM.yyyy", "yy-MM-dd", "yyyy-MM-dd", "d/M/yy", "M/d/yyyy"})
        for (const TcxInputKind kind : {ikRegExpr, ikMask})
            for (const char* year : {"2009", "33"}) {
                TRegionalSettings settings;
                settings.ShortDateFormat = QString(format).replace('.', '/').replace('-', '/');
                settings.DateSeparator = QString(format).remove(QRegularExpression("\\w"))[0];
                SetRegional(settings);
                Date->Properties()->SetInputKind(kind);
                QString seen[2];
                for (const bool isPasted : {false, true}) {
                    Date->SetDate(EncodeDate(2024, 11, 8));
                    Focus(Date);
                    DoubleClick(Date, format[0] == 'y' ? 0 : int(Date->DisplayText().size()) - 1);
                    desktop.ClipboardContent.Text = year;
                    isPasted ? desktop.Key('V', ssCtrl) : desktop.Type(year);
                    seen[isPasted] = Date->DisplayText();
                    Leave();
                    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()),
                              QString("20%1-11-08").arg(QString(year).right(2)))
                        << format << ' ' << kind << isPasted;
                }
                EXPECT_EQ(seen[0], seen[1]) << format << kind;
            }
}

TEST_F(PartsOfValuesTest, KeepTheYearWhenDayAndMonthArePasted) {
    const struct {
        const char* Region;
        int Start, End;
        const char* Pasted;
    } cases[] = {{"ja_JP", 5, 10, "08/08"}, {"de_DE", 0, 5, "08.08"}, {"en_US", 0, 4, "8/8"}};
    for (const TcxInputKind kind : {ikRegExpr, ikStandard})
        for (const bool isCut : {false, true}) // before
            for (const auto& [region, start, end, pasted] : cases) {
                SetRegional(TRegionalSettings(QLocale(region)));
                Date->Properties()->SetInputKind(kind);
                Date->SetDate(EncodeDate(2021, 9, 25));
                Focus(Date)->Select(start, end);
                if (isCut)
                    desktop.Key('X', ssCtrl);
                desktop.ClipboardContent.Text = pasted;
                desktop.Key('V', ssCtrl);
                Leave();
                EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2021-08-08")
                    << region << kind << isCut;
            }
}

TEST_F(PartsOfValuesTest, KeepTheCenturyThatIsNotSeen) {
    for (const TcxInputKind kind : {ikRegExpr, ikMask, ikStandard}) {
        TRegionalSettings settings{QLocale("de_DE")};
        settings.ShortDateFormat = "dd/MM/yy"; // with the region's separator
        SetRegional(settings);
        Date->Properties()->SetInputKind(kind);
        for (const char* typed : {"24.12.1930", "24.12.2080"}) {
            Date->SetDate(EncodeDate(1990, 5, 8));
            Focus(Date)->SelectAll();
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("dd.mm.yyyy", Date->Date()), typed) << kind;
        }
        Date->SetDate(EncodeDate(1935, 5, 8));
        DoubleClick(Date, 0);
        desktop.Type("09");
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "1935-05-09") << kind;
        desktop.Key(VK_TAB, ssShift); // back into it, with all selected
        EXPECT_EQ(Date->SelText(), "09.05.1935") << kind;
        desktop.Type("1.2.24");
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2024-02-01") << kind;
    }
}

TEST_F(PartsOfValuesTest, KeepTheirCenturyWhenTheCaretMoves) {
    TRegionalSettings settings{QLocale("tr_TR")};
    settings.ShortDateFormat = "d/MM/yy";
    SetRegional(settings);
    Date->Properties()->SetInputKind(ikMask);
    for (const int key : {VK_END, VK_HOME, VK_LEFT, VK_RIGHT}) {
        Date->SetDate(EncodeDate(1901, 4, 22));
        Focus(Date)->SelectAll();
        desktop.Key(key);
        desktop.Key(VK_LEFT);
        EXPECT_EQ(Date->DisplayText(), "22.04.1901") << key;
        Leave();
    }
}

// Who checks it must not take it for a date to come.
TEST_F(PartsOfValuesTest, AreToldWithTheCenturyThatIsNotSeen) {
    TRegionalSettings settings;
    settings.ShortDateFormat = "M/d/yy";
    SetRegional(settings);
    Date->Properties()->OnValidate = [](QObject*, TVariant& value, QString&, bool& error) {
        error = StrToDateTime(value.ToText()) > EncodeDate(2024, 1, 1);
    };
    desktop.ClipboardContent.Text = "12/24/1930 2:30 PM";
    for (const TcxInputKind kind : {ikRegExpr, ikMask, ikStandard})
        for (const bool isPasted : {false, true}) {
            Date->Properties()->SetInputKind(kind);
            Date->SetEditValue(TVariant::Date(EncodeDate(1990, 5, 8)));
            Focus(Date)->SelectAll();
            isPasted ? desktop.Key('V', ssCtrl) : desktop.Type(desktop.ClipboardContent.Text);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn", Date->Date()), "1930-12-24 14:30") << kind;
        }
}

// A blank separates the parts, but "25 9:30" isn't 25.9.30.
TEST_F(PartsOfValuesTest, AreNotMadeOfATimeBehindThem) {
    const struct {
        const char *Region, *Typed, *Seen;
    } cases[] = {
        {"en_US", "12/25/2024 14:30", "12/25/2024 14:30"}, {"en_US", "12 25 2024 14:30", "12/25/2024 14:30"},
        {"en_US", "12 25 24 14:30", "12/25/24 14:30"},     {"en_US", " 12/25", "12/25/2024"},
        {"de_DE", "25.12. 9:30", "25.12.2024 9:30"},       {"de_DE", "25 9:30", "25.10.2024 9:30"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, typed, seen] : cases) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2024, 10, 8));
            Click(Date, 0, /*isRight*/ false);
            desktop.Type(typed);
            EXPECT_EQ(Date->DisplayText(), seen) << kind;
            Date->SetModified(false);
        }
}

// Where some are missing yet.
TEST_F(PartsOfValuesTest, AreNotMadeOfATimeBehindTheFirstOnes) {
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, typed] : {std::pair("de_DE", "18 11:16"), {"ja_JP", "10/01 7:00"}}) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Date->Properties()->SetInputKind(kind);
            Click(Date, 0, /*isRight*/ false);
            desktop.Type(typed);
            EXPECT_EQ(Date->DisplayText(), typed) << kind;
            Date->SetModified(false);
            Next->SetFocus();
        }
}

TEST_F(PartsOfValuesTest, MayBeMissingBeforeATimeThatIsAdded) {
    SetRegional(TRegionalSettings(QLocale("de_DE")));
    for (const TcxInputKind kind : {ikRegExpr, ikMask}) {
        Date->Properties()->SetInputKind(kind);
        Focus(Date)->SelectAll();
        desktop.Type("25.12.");
        desktop.Key(VK_END);
        desktop.Type(" 9:30");
        Leave();
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn", Date->Date()), "2024-12-25 09:30") << kind;
    }
}

// A blank ends each of them, also where the digits behind it have their places.
TEST_F(PartsOfValuesTest, CanBeTypedWithATime) {
    const struct {
        const char* Region;
        int Character; // that is clicked
        const char *Typed, *Stored;
    } cases[] = {{"de_DE", 0, "2 9:30", "2023-11-02 09:30"},
                 {"de_DE", 3, "1 9:30", "2023-01-28 09:30"},
                 {"de_DE", 6, "24 9:30", "2024-11-28 09:30"},
                 {"ja_JP", 0, "24 9:30", "2024-11-28 09:30"},
                 {"ja_JP", 1, "230304 9:30", "2023-03-04 09:30"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, character, typed, stored] : cases) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2023, 11, 28));
            Click(Date, character, /*isRight*/ false);
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn", Date->Date()), stored) << typed << kind;
        }
}

TEST_F(PartsOfValuesTest, StayWhereTheYearComesFirstWithTwoDigits) {
    TRegionalSettings settings{QLocale("ja_JP")};
    settings.ShortDateFormat = "yy/MM/dd";
    SetRegional(settings);
    for (const TcxInputKind kind : {ikRegExpr, ikMask, ikStandard}) {
        Date->Properties()->SetInputKind(kind);
        for (const char* typed : {"1930/05/08", "1943/12/31", "2085/10/26"}) {
            Date->SetDate(EncodeDate(1990, 5, 8));
            Focus(Date)->SelectAll();
            desktop.Type(typed);
            Leave();
            ASSERT_FALSE(VarIsNull(Date->EditValue())) << typed << kind;
            EXPECT_EQ(FormatDateTime("yyyy/mm/dd", Date->Date()), typed) << kind;
            Focus(Date);
            EXPECT_EQ(Date->DisplayText(), typed) << kind;
            Leave();
        }
    }
}

TEST_F(PartsOfValuesTest, TakeASinglePastedDigit) {
    const auto paste = [](const char* text) {
        desktop.ClipboardContent.Text = text;
        desktop.Key('V', ssCtrl);
    };
    Date->Properties()->SetInputKind(ikMask);
    Date->SetDate(EncodeDate(2024, 10, 24));
    Focus(Date)->Select(4, 5);
    paste("1");
    EXPECT_EQ(Date->DisplayText(), "10/21/2024");
    Leave();
    Date->Properties()->SetInputKind(ikStandard);
    Date->SetDate(EncodeDate(2012, 4, 5));
    DoubleClick(Date, 0);
    desktop.Key('X', ssCtrl);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Date->DisplayText(), "4/5/2012");
    Leave();
    Time->SetTime(StrToTime("08:27:54"));
    Focus(Time)->Select(1, 2);
    paste("6");
    EXPECT_EQ(Time->Text(), "06:27:54");
}

TEST_F(PartsOfValuesTest, ComeBackWhenTheyWereDeletedAfterTheyHadBeenTyped) {
    auto* mask = Add<TcxMaskEdit>({10, 150, 261, 171});
    mask->Properties()->SetEditMask("000-000;1;_");
    Date->SetDate(EncodeDate(2023, 11, 26));
    Time->SetTime(StrToTime("10:20:30"));
    mask->SetEditValue("123-456");
    Next->SetText("Ann Berg");
    const std::pair<TcxCustomTextEdit*, const char*> edits[] = {
        {Next, "Bob Cole"}, {Date, "12/24/2023"}, {Time, "11:22:33"}, {mask, "765-432"}};
    const std::pair<const char*, TDo> slips[] = {{"Delete",
                                                  [] {
                                                      desktop.Key(VK_HOME);
                                                      desktop.Key(VK_DELETE);
                                                  }},
                                                 {"Ctrl+X",
                                                  [] {
                                                      desktop.Key('A', ssCtrl);
                                                      desktop.Key('X', ssCtrl);
                                                  }},
                                                 {"Ctrl+Backspace", [] { desktop.Key(VK_BACK, ssCtrl); }},
                                                 {"Backspace over all",
                                                  [] {
                                                      desktop.Key('A', ssCtrl);
                                                      desktop.Key(VK_BACK);
                                                  }},
                                                 {"typed over", [] {
                                                      desktop.Key('A', ssCtrl);
                                                      desktop.Type("1");
                                                  }}};
    for (const auto& [edit, typed] : edits)
        for (const auto& [name, slip] : slips) {
            const TVariant old = edit->EditValue();
            Focus(edit)->SelectAll();
            desktop.Type(typed);
            slip();
            desktop.Key('Z', ssCtrl);
            EXPECT_EQ(edit->DisplayText(), typed) << name;
            edit->SetModified(false);
            edit->SetEditValue(old);
            Next->SetFocus();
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
    SetRegional(TRegionalSettings(QLocale("de_DE")));
    Date->Properties()->SetInputKind(ikMask);
    Date->SetDate(EncodeDate(2024, 10, 5));
    DoubleClick(Date, 3); // where no whole date begins
    desktop.Type("24.3.2025");
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2025-03-24");
    SetRegional(TRegionalSettings(QLocale("ja_JP")));
    Date->SetDate(EncodeDate(2024, 10, 5));
    Click(Date, 4, /*isRight*/ false); // behind the year
    desktop.Type("24.3.2025");
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2025-03-24");
    SetRegional(TRegionalSettings(QLocale("sv_SE")));
    Date->SetDate(EncodeDate(2024, 10, 5));
    Click(Date, 0, /*isRight*/ false);
    desktop.Type("24.03.2025"); // nor is it the year 24
    Leave();
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), "2025-03-24");
}

// Who goes on behind the last one means all of it. Where dates end with a separator, that alone is none of a
// new date.
TEST_F(PartsOfValuesTest, GiveWayToAWholeValueThatIsTypedOverTheLastOne) {
    const struct {
        const char* Region;
        int Clicked; // twice
        const char *Typed, *Stored;
    } dates[] = {{"en_US", 6, "3/24/2025", "2025-03-24"},   {"en_US", 3, "3/24/2025", "2025-03-24"},
                 {"de_DE", 6, "24.3.2025", "2025-03-24"},   {"de_DE", 3, "24. 3. 2025", "2025-03-24"},
                 {"de_DE", 3, "2025-03-24", "2025-03-24"},  {"en_US", 0, "2025-03-24", "2025-03-24"},
                 {"ja_JP", 8, "2025-03-24", "2025-03-24"},  {"ja_JP", 0, "24.3.2025", "2025-03-24"},
                 {"en_US", 3, "24 May 2025", "2025-05-24"}, {"hr_HR", 6, "2023.", "2023-10-15"},
                 {"hu_HU", 8, "8.", "2024-10-08"}};
    for (const TcxInputKind kind : {ikRegExpr, ikMask})
        for (const auto& [region, clicked, typed, stored] : dates) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Date->Properties()->SetInputKind(kind);
            Date->SetDate(EncodeDate(2024, 10, 15));
            DoubleClick(Date, clicked);
            desktop.Type(typed);
            Leave();
            EXPECT_EQ(FormatDateTime("yyyy-mm-dd", Date->Date()), stored) << region << typed << kind;
        }
    const struct {
        TcxTimeEditTimeFormat Format;
        int Clicked;
        const char *Typed, *Stored;
    } times[] = {{tfHourMinSec, 6, "17:39:25", "17:39:25"}, {tfHourMinSec, 6, "9:30", "09:30:00"},
                 {tfHourMinSec, 6, "9.30", "09:30:00"},     {tfHourMinSec, 3, "17:39:25", "17:39:25"},
                 {tfHourMinSec, 3, "9:30", "00:09:30"},     {tfHourMinSec, 6, "2:05 p.m.", "14:05:00"},
                 {tfHourMinSec, 6, "45", "00:08:45"},       {tfHourMin, 3, "17:39", "17:39:00"},
                 {tfHourMin, 3, "9:30", "09:30:00"}};
    for (const char* region : {"en_US", "de_DE", "ja_JP", "da_DK"})
        for (const bool uses24Hours : {true, false})
            for (const auto& [format, clicked, typed, stored] : times) {
                SetRegional(TRegionalSettings(QLocale(region)));
                Time->Properties()->SetUse24HourFormat(uses24Hours);
                Time->Properties()->SetTimeFormat(format);
                Time->SetTime(EncodeTime(0, 8, 5, 0));
                DoubleClick(Time, clicked);
                desktop.Type(typed);
                Leave();
                EXPECT_EQ(FormatDateTime("hh:nn:ss", Time->Time()).replace('.', ':'), stored)
                    << region << uses24Hours << typed;
            }
}

// But "9 June" over "8 May" leaves the year.
TEST_F(PartsOfValuesTest, GiveWayToAWholeValueAlsoWhereTheyWereWrittenFreely) {
    const struct {
        TcxCustomTextEdit* Edit;
        const char *Written, *Selected, *Typed, *Seen;
    } cases[] = {{Date, "8 May 2024", "8", "2025-01-02", "2025-01-02"},
                 {Date, "8 May 2024", "May", "24 May 2025", "24 May 2025"},
                 {Date, "8 May 2024", "8", "24 May 202", "24 May 202"},
                 {Date, "8 May 2024", "8 May", "9 June", "9 June 2024"},
                 {Date, "8 May 2024", "8", "9 May", "9 May May 2024"}, // of which year?
                 {Date, "2024-05-08", "05", "2025-01-02", "2025-01-02"},
                 {Time, "9:30 pm", "09", "14:20", "14:20:00"},
                 {Time, "9:30 pm", "09", "8", "8:30:00 pm"}};
    for (const auto& [edit, written, selected, typed, seen] : cases) {
        Focus(edit)->SelectAll();
        desktop.Type(written);
        const int start = int(edit->DisplayText().indexOf(selected));
        Focus(edit)->Select(start, start + int(strlen(selected)));
        QStringList steps;
        for (const QChar key : QString(typed)) {
            desktop.Type(key);
            steps += edit->DisplayText();
        }
        EXPECT_EQ(steps.back(), seen) << written;
        for (; !steps.empty(); desktop.Key(VK_BACK))
            EXPECT_EQ(edit->DisplayText(), steps.takeLast());
        edit->SetModified(false);
    }
}

// Though no value is left, as of -7 or 9:30 pm.
TEST_F(PartsOfValuesTest, GoInWhicheverWayTheyAreDeleted) {
    auto* number = Add<TcxSpinEdit>({10, 150, 131, 171});
    const struct {
        TcxCustomTextEdit* Edit;
        const char* Written;
        int Start, End;
        const char* Left;
    } cases[] = {{number, "-7", 1, 2, "-"}, {Time, "pm 9:30", 3, 5, "pm 30"}};
    const TDo ways[] = {[] { desktop.Key(VK_DELETE); }, [] { desktop.Key('X', ssCtrl); },
                        [] { desktop.Type("5"), desktop.Key(VK_BACK); }};
    for (const auto& [edit, written, start, end, left] : cases)
        for (const TDo& deletes : ways) {
            Focus(edit)->SelectAll();
            desktop.Type(written);
            Focus(edit)->Select(start, end);
            deletes();
            EXPECT_EQ(edit->DisplayText(), left) << written << &deletes - ways;
            desktop.Key('Z', ssCtrl);
            EXPECT_EQ(edit->DisplayText(), written) << written << &deletes - ways;
            edit->SetModified(false);
        }
}

TEST_F(PartsOfValuesTest, AreAddedToThoseThatAreLeft) {
    Date->SetDate(EncodeDate(2023, 11, 30));
    Focus(Date)->Select(3, 10);
    desktop.Key(VK_DELETE);
    Click(Date, 2, /*isRight*/ true);
    desktop.Type("5/2024");
    EXPECT_EQ(Date->DisplayText(), "11/5/2024");
    Focus(Date)->SelectAll();
    desktop.Type("8 May 202");
    Click(Date, 8, /*isRight*/ true);
    desktop.Type("4");
    EXPECT_EQ(Date->DisplayText(), "8 May 2024");
}

// The digits for which there was no room are part of what was typed, until they are taken back.
TEST_F(PartsOfValuesTest, StayWhenWhatIsTypedOverThemIsNone) {
    for (const int character : {3, 6}) {
        Next->SetFocus();
        Time->SetTime(StrToTime("10:15:20"));
        DoubleClick(Time, character);
        desktop.Type("61:30");
        EXPECT_EQ(Time->DisplayText(), "61:30") << character;
        desktop.Answer(IDOK);
        Leave();
        EXPECT_EQ(Time->Text(), "10:15:20") << character;
    }
    DoubleClick(Time, 3);
    desktop.Type("61");
    desktop.Key(VK_BACK);
    desktop.Type(":30");
    EXPECT_EQ(Time->Text(), "10:06:30");
}

TEST_F(PartsOfValuesTest, ComeBackStepByStepFromAWholeTime) {
    Time->SetTime(EncodeTime(0, 8, 5, 0));
    DoubleClick(Time, 6);
    QStringList seen;
    for (const char key : {'1', '7', ':', '3'}) {
        seen += Time->Text();
        desktop.Type(QString(key));
    }
    EXPECT_EQ(seen, QStringList({"00:08:05", "00:08:01", "00:08:17", "00:08:17"}));
    while (seen.size() > 1) {
        desktop.Key(VK_BACK);
        EXPECT_EQ(Time->Text(), seen.takeLast());
    }
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Time->Text(), "00:08:05");
}

// Deleted, or cut, and typed anew.
TEST_F(PartsOfValuesTest, DontRunIntoTheNextOne) {
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    edit->Properties()->SetMaskKind(emkRegExprEx);
    const struct {
        const char *Mask, *Text;
        int Character;
        const char* Result;
    } cases[] = {{"\\d+\\.\\d+(\\.\\d+)?", "12.3.45", 3, "12.7.45"},
                 {"\\d{1,3}\\.\\d{1,3}\\.\\d{1,3}\\.\\d{1,3}", "192.168.1.10", 0, "7.168.1.10"}};
    for (const auto& [mask, text, character, result] : cases)
        for (const TDo& erase : {TDo([] { desktop.Key(VK_DELETE); }), TDo([] { desktop.Key(VK_BACK); }),
                                 TDo([] { desktop.Key('X', ssCtrl); })}) {
            edit->Properties()->SetEditMask(mask);
            edit->SetEditValue(text);
            DoubleClick(edit, character);
            erase();
            desktop.Type("7");
            EXPECT_EQ(edit->Text(), result);
            edit->SetModified(false);
            edit->SetEditValue(text);
            DoubleClick(edit, character);
            desktop.Key('X', ssCtrl);
            desktop.Key('V', ssCtrl);
            EXPECT_EQ(edit->Text(), text);
            edit->SetModified(false);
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

TEST_F(PartsOfValuesTest, LeaveTheRestToTheMaskWhenAsMuchIsTypedAnew) {
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    const struct {
        const char *Mask, *Text;
        int Character;
        const char *Typed, *Result;
    } cases[] = {{"\\d\\d:\\d\\d(:\\d\\d)?", "12:34:56", 3, "40", "12:40:56"},
                 {"\\d{5}(-\\d{4})?", "12345-6789", 0, "99999", "99999-6789"},
                 {"'+1-'\\d\\d\\d'-'\\d\\d\\d\\d", "+1-800-5551", 4, "777", "+1-777-5551"},
                 {"\\w\\w-\\d{1,4}", "AB-123", 0, "CD", "CD-123"}};
    for (const TcxEditMaskKind kind : {emkRegExpr, emkRegExprEx})
        for (const auto& [mask, text, character, typed, result] : cases) {
            edit->Properties()->SetMaskKind(kind);
            edit->Properties()->SetEditMask(mask);
            edit->SetEditValue(text);
            DoubleClick(edit, character);
            desktop.Type(typed);
            EXPECT_EQ(edit->Text(), result) << kind;
            edit->SetModified(false);
        }
}

TEST_F(PartsOfValuesTest, StayApartWhenTwoAreTypedAnew) {
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    const struct {
        const char *Mask, *Text;
        int Start, End;
        const char *Typed, *Result;
    } cases[] = {{"\\d{1,3}(\\.\\d{1,3}){3}", "192.168.1.10", 0, 7, "10.0", "10.0.1.10"},
                 {"\\d{1,3}(\\.\\d{1,3}){3}", "192.168.1.10", 4, 9, "17.2", "192.17.2.10"},
                 {"\\d+\\.\\d+\\.\\d+\\.\\d+", "192.168.1.10", 0, 3, "24.78", "24.78.1.10"},
                 {"\\d+\\.\\d+(\\.\\d+)?", "12.3.45", 0, 4, "13.0", "13.0.45"},
                 {"\\d+\\.\\d+(\\.\\d+)?", "158.44.0", 0, 6, "141.19", "141.19.0"},
                 {"\\d{1,2}:\\d\\d(:\\d\\d)?", "9:15:30", 0, 4, "8:20", "8:20:30"}};
    for (const TcxEditMaskKind kind : {emkRegExpr, emkRegExprEx})
        for (const auto& [mask, text, start, end, typed, result] : cases) {
            edit->Properties()->SetMaskKind(kind);
            edit->Properties()->SetEditMask(mask);
            edit->SetEditValue(text);
            Focus(edit)->Select(start, end);
            desktop.Type(typed);
            EXPECT_EQ(edit->Text(), result) << kind << mask;
            edit->SetModified(false);
        }
}

// The caret stands where the next digit belongs. Among fixed places each one has its own.
TEST_F(PartsOfValuesTest, BeginWhereTheCaretGoesOn) {
    const struct {
        const char* Month;
        TcxInputKind Kind;
        bool IsDouble; // else the first digit is clicked
        const char *Typed, *Seen;
    } cases[] = {{"MM", ikRegExpr, true, "4", "4/|11/2024"},    {"MM", ikRegExpr, true, "45", "4/5/|2024"},
                 {"MM", ikRegExpr, false, "45", "45/|11/2024"}, {"MM", ikRegExpr, false, "/1", "10/1|/2024"},
                 {"MM", ikRegExpr, true, " ", "|10/11/2024"},   {"MM", ikMask, true, "4", "4| /11/2024"},
                 {"MM", ikMask, true, "45", "45/|11/2024"},     {"MM", ikMask, false, "4", "4| /11/2024"},
                 {"MM", ikMask, false, "/", "|10/11/2024"},     {"MMM", ikMask, true, "4/D", "4 /Dec/|2024"}};
    for (const auto& [month, kind, isDouble, typed, seen] : cases) {
        TRegionalSettings region;
        region.ShortDateFormat = QString("dd/%1/yyyy").arg(month);
        SetRegional(region);
        Date->Properties()->SetInputKind(kind);
        Date->SetDate(EncodeDate(2024, 11, 10));
        isDouble ? DoubleClick(Date, 0) : Click(Date, 0, /*isRight*/ true);
        desktop.Type(typed);
        EXPECT_EQ(Date->DisplayText().insert(Date->SelStart(), '|'), seen) << kind << typed;
        Date->SetModified(false);
        Next->SetFocus();
    }
}

TEST_F(PartsOfValuesTest, SurviveADigitTooManyInTheOneBefore) {
    SetRegional(TRegionalSettings(QLocale("de_DE")));
    for (const TcxInputKind kind : {ikRegExpr, ikMask}) {
        Date->Properties()->SetInputKind(kind);
        Date->SetDate(EncodeDate(2024, 11, 20));
        DoubleClick(Date, 0);
        desktop.Type("278");
        desktop.Key(VK_BACK);
        EXPECT_EQ(Date->DisplayText(), "27.11.2024") << kind;
        Leave();
    }
}

// In numbers as in lists: the key that was a slip is taken back, not the one before it.
TEST_F(PartsOfValuesTest, KeepTheirDigitsWhenASlipIsTakenBack) {
    auto* amount = Add<TcxCurrencyEdit>({10, 110, 131, 131});
    const struct {
        double Old;
        int Caret;
        const char* Typed;
        double Now;
    } slips[] = {{7, 0, "12x", 12}, {7, 0, "12.345", 12.34}, {12.56, 3, "7", 12.56}};
    for (const auto& slip : slips) {
        amount->SetEditValue(slip.Old);
        Focus(amount);
        if (slip.Caret > 0)
            static_cast<TCustomEdit*>(amount->InnerControl())->SetSelStart(slip.Caret);
        desktop.Type(slip.Typed);
        desktop.Key(VK_BACK);
        Leave();
        EXPECT_EQ(amount->EditValue(), TVariant(slip.Now)) << slip.Typed;
    }
}

// Also in masks, dates and times.
TEST_F(PartsOfValuesTest, KeepTheirDigitsWhenOneTooManyIsTakenBack) {
    SetRegional(TRegionalSettings(QLocale("ja_JP")));
    Date->Properties()->SetInputKind(ikMask);
    Date->SetDate(EncodeDate(2024, 10, 20));
    DoubleClick(Date, 8);
    desktop.Type("168");
    desktop.Key(VK_BACK);
    EXPECT_EQ(Date->DisplayText(), "2024/10/16");
    Leave();
    Date->Properties()->SetInputKind(ikRegExpr);
    Focus(Date)->SelectAll();
    desktop.Type("2024/10/168");
    desktop.Key(VK_BACK);
    EXPECT_EQ(Date->DisplayText(), "2024/10/16");
    Leave();
    Time->SetTime(StrToTime("10:20:30"));
    DoubleClick(Time, 6);
    desktop.Type("468");
    desktop.Key(VK_BACK);
    EXPECT_EQ(Time->Text(), "10:20:46");
    Leave();
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    const struct {
        TcxEditMaskKind Kind;
        const char *Mask, *Typed;
    } masks[] = {{emkStandard, "00-00;1;_", "12568"},
                 {emkRegExpr, "\\d{1,3}\\.\\d{1,3}", "28.2038"},
                 {emkRegExprEx, "\\d{1,3}\\.\\d{1,3}", "28.2038"}};
    for (const auto& [kind, mask, typed] : masks) {
        edit->Properties()->SetMaskKind(kind);
        edit->Properties()->SetEditMask(mask);
        edit->SetEditValue("");
        Focus(edit)->SelectAll();
        desktop.Type(QString(typed).chopped(1));
        const QString whole = edit->Text();
        desktop.Type(QString(typed).back());
        desktop.Key(VK_BACK);
        EXPECT_EQ(edit->Text(), whole);
        edit->SetModified(false);
    }
}

// Only a step changes the half of the day.
TEST_F(PartsOfValuesTest, StayInTheAfternoonWhenAllDigitsAreErased) {
    Time->Properties()->SetUse24HourFormat(false);
    Time->SetTime(StrToTime("18:59:22"));
    Click(Time, 7, /*isRight*/ true);
    for (int i = 0; i < 6; ++i)
        desktop.Key(VK_BACK);
    desktop.Type("044434");
    Leave();
    EXPECT_EQ(FormatDateTime("hh:nn:ss", Time->Time()), "16:44:34");
}

// Nor does a key erase AM or PM, clicked or selected with the digits before them.
TEST_F(PartsOfValuesTest, KeepTheirHalfOfDay) {
    Time->Properties()->SetUse24HourFormat(false);
    for (const int key : {VK_BACK, VK_DELETE}) {
        Time->SetTime(StrToTime("18:59:22"));
        Click(Time, 9, /*isRight*/ true);
        desktop.Key(key);
        EXPECT_EQ(Time->Text(), "06:59:22 PM") << key;
        Focus(Time)->Select(3, 11);
        desktop.Key(key);
        EXPECT_EQ(Time->Text(), "06:00:00 PM") << key;
        Leave();
    }
}

TEST_F(PartsOfValuesTest, ChangeByNothingThatCannotBePasted) {
    auto* amount = Add<TcxCurrencyEdit>({10, 120, 261, 141});
    auto* mask = Add<TcxMaskEdit>({10, 150, 261, 171});
    mask->Properties()->SetEditMask("00-00-00;1;_");
    amount->SetValue(1234);
    mask->SetEditValue("12-34-56");
    desktop.ClipboardContent.Text = "Ann";
    Click(amount, 3, /*isRight*/ true);
    desktop.Key('V', ssCtrl);
    desktop.Type("5");
    EXPECT_EQ(amount->DisplayText(), "12345");
    DoubleClick(mask, 3);
    desktop.Key(VK_DELETE);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(mask->DisplayText(), "12-__-56");
    mask->SetModified(false);
}

TEST_F(PartsOfValuesTest, LeaveTheRestToTheMaskWhenTheyAreErasedKeyByKey) {
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    const struct {
        const char *Mask, *Text;
        int Start, End; // erased
        const char *Typed, *Result;
    } cases[] = {{"\\d{1,6}(\\.\\d\\d?)?", "12.50", 0, 2, "7", "7.50"},
                 {"\\d+\\.\\d+(\\.\\d+)?", "12.3.45", 3, 4, "7", "12.7.45"},
                 {"\\d\\d:\\d\\d(:\\d\\d)?", "12:34:56", 3, 5, "40", "12:40:56"},
                 {"\\d{5}(-\\d{4})?", "12345-6789", 4, 5, "9", "12349-6789"},
                 {"[A-Z][A-Z]-\\d{1,4}", "AB-123", 0, 2, "CD", "CD-123"}};
    for (const TcxEditMaskKind kind : {emkRegExpr, emkRegExprEx})
        for (const auto& [mask, text, start, end, typed, result] : cases)
            for (const bool isBack : {true, false}) {
                edit->Properties()->SetMaskKind(kind);
                edit->Properties()->SetEditMask(mask);
                edit->SetEditValue(text);
                Click(edit, isBack ? end - 1 : start, /*isRight*/ isBack);
                for (int i = start; i < end; ++i)
                    desktop.Key(isBack ? VK_BACK : VK_DELETE);
                desktop.Type(typed);
                EXPECT_EQ(edit->Text(), result) << kind << isBack;
                edit->SetModified(false);
            }
}

TEST_F(PartsOfValuesTest, AreTypedAnewWhenTheirSeparatorsWereErasedToo) {
    auto* address = Add<TcxMaskEdit>({10, 150, 261, 171});
    address->Properties()->SetMaskKind(emkRegExpr);
    address->Properties()->SetEditMask("\\d{1,3}(\\.\\d{1,3}){3}");
    const struct {
        TcxCustomTextEdit* Edit;
        int Clicked, Erased;
        const char *Typed, *Result;
    } cases[] = {{address, 0, 5, "50.8", "50.8.48.179"},
                 {Date, 0, 3, "05/", "05/30/2023"},
                 {Date, 3, 3, "8/", "11/8/2023"},
                 {Date, 0, 5, "05/08", "05/08/2023"}};
    for (const auto& [edit, clicked, erased, typed, result] : cases) {
        address->SetEditValue("221.5.48.179");
        Date->SetDate(EncodeDate(2023, 11, 30));
        Click(edit, clicked, /*isRight*/ false);
        for (int i = 0; i < erased; ++i)
            desktop.Key(VK_DELETE);
        desktop.Type(typed);
        EXPECT_EQ(edit->DisplayText(), result);
        Leave();
    }
}

// Which is told where it is needed.
TEST_F(PartsOfValuesTest, StayWhereTheOneBeforeThemIsDeleted) {
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    for (const TcxEditMaskKind kind : {emkRegExpr, emkRegExprEx}) {
        edit->Properties()->SetMaskKind(kind);
        edit->Properties()->SetEditMask("[A-Z][A-Z]-\\d{1,4}");
        edit->SetEditValue("AB-123");
        DoubleClick(edit, 0);
        desktop.Key(VK_DELETE);
        EXPECT_EQ(edit->Text(), "-123") << kind;
        desktop.Key(VK_END);
        desktop.Key(VK_BACK);
        desktop.Type("34");
        desktop.Answer(IDOK);
        desktop.Key(VK_TAB);
        EXPECT_TRUE(edit->Focused()) << kind;
        desktop.Key(VK_HOME);
        desktop.Type("CD");
        Leave();
        EXPECT_EQ(VarToStr(edit->EditValue()), "CD-1234") << kind;
    }
}

// A part with room left is done when the next one is clicked; one where something is missing isn't.
TEST_F(PartsOfValuesTest, BeginWhereAnEmptyOneIsClicked) {
    auto* edit = Add<TcxMaskEdit>({10, 150, 261, 171});
    for (const auto& [mask, stored] :
         {std::pair("99-99-99;1;_", "5 -6 -  "), std::pair("00-00-00;1;_", "56-  -  ")}) {
        edit->Properties()->SetEditMask(mask);
        edit->SetText("");
        Focus(edit);
        desktop.Type("5");
        Click(edit, 3, /*isRight*/ false);
        desktop.Type("6");
        EXPECT_EQ(edit->Text(), stored) << mask;
    }
}

// An empty time shows zeros, of which the minutes are meant.
TEST_F(PartsOfValuesTest, BeginWhereTheyAreClickedInAnEmptyTime) {
    for (const bool isDouble : {false, true}) {
        Time->SetEditValue(TVariant::Null());
        isDouble ? DoubleClick(Time, 3) : Click(Time, 3, /*isRight*/ false);
        desktop.Type("30");
        Leave();
        EXPECT_EQ(Time->Text(), "00:30:00") << isDouble;
    }
}

} // namespace
