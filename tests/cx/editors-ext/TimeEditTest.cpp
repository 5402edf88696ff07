#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "Edits.h"
#include "Handlers.h"
#include "Regional.h"
#include "cxDateEdit.h"
#include "cxTimeEdit.h"
#include "cxWrittenMoments.h"

#include <QDateTime>

#include <random>

namespace {

class TimeEditTest : public ControlTest {
protected:
    TimeEditTest() {
        Edit = Add<TcxTimeEdit>({10, 10, 161, 31});
        Next = Add<TcxTextEdit>({10, 60, 131, 81});
        Form->Show();
        Edit->SetFocus();
    }
    void Show(const char* text, int place) {
        Edit->SetTime(StrToTime(text));
        Edit->SetSelStart(place);
    }

    TcxTimeEdit* Edit = nullptr;
    TcxTextEdit* Next = nullptr;
};

TEST_F(TimeEditTest, StepsThePartAtTheCaret) {
    EXPECT_EQ(Edit->Text(), "00:00:00");
    desktop.Key(VK_UP); // all is selected
    EXPECT_EQ(Edit->Text(), "01:00:00");
    const struct {
        const char* From;
        int Place;
        int Key;
        const char* To;
    } cases[] = {
        {"00:00:00", 0, VK_UP, "01:00:00"},    {"00:00:00", 0, VK_DOWN, "00:00:00"},
        {"10:55:00", 3, VK_PRIOR, "11:05:00"}, {"23:55:00", 3, VK_PRIOR, "23:55:00"},
        {"10:55:00", 1, VK_PRIOR, "11:55:00"}, {"10:55:00", 4, VK_DOWN, "10:54:00"},
        {"23:59:59", 7, VK_UP, "23:59:59"},    {"10:00:05", 6, VK_NEXT, "09:59:55"},
    };
    for (const auto& [from, place, key, to] : cases) {
        Show(from, place);
        desktop.Key(key);
        EXPECT_EQ(Edit->Text(), to) << from << ", place " << place;
        EXPECT_EQ(Edit->SelStart(), place / 3 * 3 + 1); // the last digit of the part
    }
    Show("10:00:00", 3);
    desktop.Key(VK_UP);
    desktop.Key(VK_UP);
    EXPECT_EQ(Edit->Text(), "10:02:00");
}

// "2h" is none yet: the user goes on with it.
TEST_F(TimeEditTest, StepsFromWhatIsTyped) {
    const struct {
        const char *Typed, *Time, *Stepped;
    } cases[] = {{"2 pm", "14:00:00", "15:00:00"}, {"2h", "00:00:00", "2h"}};
    for (const auto& [typed, time, stepped] : cases) {
        Edit->SetTime(StrToTime("10:20:30"));
        Edit->SelectAllText();
        desktop.Type(typed);
        EXPECT_EQ(FormatDateTime("hh:nn:ss", Edit->Time()), time) << typed;
        desktop.Key(VK_UP);
        EXPECT_EQ(Edit->DisplayText(), stepped) << typed;
    }
}

// What is typed over all of it must leave a time, with AM or PM.
TEST_F(TimeEditTest, StaysATimeWhenAllOfItIsSelected) {
    const struct {
        bool Use24Hours;
        TDo Change;
        const char* Text;
    } cases[] = {
        {true, [] { desktop.Type("9"); }, "09:00:00"}, // no other hour begins so
        {true, [] { desktop.Type("1530"); }, "15:30:00"},
        {true, [] { desktop.Type("2315"); }, "23:15:00"},
        {false, [] { desktop.Type("1015"); }, "10:15:00 PM"},
        {false, [] { desktop.Type("0915"); }, "09:15:00 PM"},
        {false,
         [] {
             desktop.Type("8"); // a slip
             desktop.Key(VK_BACK);
             desktop.Type("0915");
         },
         "09:15:00 PM"},
        {false, [] { desktop.Key(VK_BACK); }, "12:00:00 AM"}, // as in an edit that is new
        {false, [] { desktop.Key(VK_DELETE); }, "12:00:00 AM"},
        {false, [] { desktop.Key('X', ssCtrl); }, "12:00:00 AM"},
    };
    for (const auto& [use24Hours, change, text] : cases) {
        Next->SetFocus();
        Edit->Properties()->SetUse24HourFormat(use24Hours);
        Edit->SetTime(0.5);
        Edit->SetFocus();
        change();
        EXPECT_EQ(Edit->Text(), text);
    }
}

TEST_F(TimeEditTest, KnowsTheHalvesOfTheDay) {
    Edit->Properties()->SetUse24HourFormat(false);
    for (const int key : {VK_UP, VK_DOWN}) {
        Show("11:30:00", 9);
        EXPECT_EQ(Edit->Text(), "11:30:00 AM");
        desktop.Key(key);
        EXPECT_EQ(Edit->Text(), "11:30:00 PM");
        desktop.Key(key);
        EXPECT_EQ(Edit->Text(), "11:30:00 AM");
    }
    desktop.Key(VK_DELETE);
    desktop.Type("x");
    EXPECT_EQ(Edit->Text(), "11:30:00 AM");
    Show("00:30:00", 3);
    EXPECT_EQ(Edit->Text(), "12:30:00 AM");
    desktop.Key(VK_UP);
    Next->SetFocus();
    EXPECT_NEAR(Edit->Time(), EncodeTime(0, 31, 0, 0), 1e-9);

    TRegionalSettings settings = Regional();
    settings.TimeAMString = "vorm.";
    settings.TimePMString = "nachm.";
    SetRegional(settings);
    EXPECT_EQ(Edit->Properties()->EditMask(), "00:00:00 cccccc;1;0");
    settings.TimeAMString = "a. m.";
    settings.TimePMString = "p. m.";
    SetRegional(settings);
    EXPECT_EQ(Edit->Properties()->EditMask(), "00:00:00 cc cc;1;0");
}

// The words for the halves of the day can differ in length, and times can look like dates.
TEST_F(TimeEditTest, StepsInAllRegions) {
    Edit->Properties()->SetUse24HourFormat(false);
    const TRegionalSettings old = Regional();
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory)) {
        SetRegional(TRegionalSettings(locale));
        for (const int hour : {8, 20}) {
            SCOPED_TRACE((locale.name() + ": " + TimeToStr(EncodeTime(hour, 15, 0, 0))).toStdString());
            Edit->SetFocus();
            Edit->SetTime(EncodeTime(hour, 15, 0, 0));
            Edit->SetSelStart(3);
            desktop.Key(VK_UP);
            desktop.Key(VK_TAB);
            ASSERT_NEAR(Edit->Time(), EncodeTime(hour, 16, 0, 0), 1e-9) << Edit->Text().toStdString();
            Edit->SetFocus();
            Edit->SetSelStart(Edit->Properties()->DigitCount() + 1);
            desktop.Key(VK_UP);
            desktop.Key(VK_TAB);
            ASSERT_NEAR(Edit->Time(), EncodeTime((hour + 12) % 24, 16, 0, 0), 1e-9);
        }
    }
    SetRegional(old);
}

TEST_F(TimeEditTest, TakesOnlyTimesFromTheClipboard) {
    const struct {
        const char* Pasted;
        const char* Text; // null: none
    } cases[] = {{"2:30 PM", "14:30:00"},
                 {" 14:30 ", "14:30:00"},
                 {"2:30pm", "14:30:00"},
                 {"2:30 p.m.", "14:30:00"},
                 {"12 am", "00:00:00"},
                 {"14.30", "14:30:00"},
                 {"14h30", "14:30:00"},
                 {"5/8/2024 2:30:15 PM", "14:30:15"},
                 {"2024-05-08T14:30:15.250Z", "14:30:15"},
                 {"14:30, May 8", "14:30:00"},
                 {"hello", nullptr},
                 {"25:00", nullptr},
                 {"13:00 PM", nullptr},
                 {"7", nullptr},
                 {"5/8/2024", nullptr}};
    for (const bool selectsAll : {true, false})
        for (const auto& [pasted, text] : cases) {
            if (!selectsAll && QString(pasted) == "7")
                continue; // it is one digit of a time
            SCOPED_TRACE(pasted);
            Edit->SetTime(EncodeTime(9, 8, 7, 0));
            if (selectsAll)
                Edit->SelectAllText();
            desktop.Beeps = 0;
            desktop.ClipboardContent.Text = pasted;
            desktop.Key('V', ssCtrl);
            EXPECT_EQ(Edit->Text(), text ? text : "09:08:07");
            EXPECT_EQ(desktop.Beeps, text ? 0 : 1);
        }
    desktop.Key(VK_END);
    desktop.ClipboardContent.Text = "pm"; // half of a time
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Edit->Text(), "09:08:07");
}

// Typed over all of it and pasted, into an empty edit and over another time.
TEST_F(TimeEditTest, TakesTimesAsTheyWereWritten) {
    const struct {
        const char *Text, *Time; // null: none
    } cases[] = {{"9:30", "09:30:00"},     {"2:05 PM", "14:05:00"},      {"0:15", "00:15:00"},
                 {"9:5:7", "09:05:07"},    {"9:5", "09:05:00"},          {"14:30", "14:30:00"},
                 {"9.30", "09:30:00"},     {"2:05:30 p.m.", "14:05:30"}, {"0:00", "00:00:00"},
                 {"12:30 AM", "00:30:00"}, {"PM 2:05", "14:05:00"},      {"24:30", nullptr},
                 {"13:00 PM", nullptr},    {"12:30:455", nullptr},       {"9:60", nullptr}};
    for (const char* region : {"en_US", "de_DE", "ja_JP"})
        for (const bool isEmpty : {false, true})
            for (const bool isPasted : {false, true})
                for (const auto& [text, expected] : cases) {
                    SCOPED_TRACE(
                        QString("%1: %2 %3 %4").arg(region, text).arg(isEmpty).arg(isPasted).toStdString());
                    if (isPasted && QString(text).startsWith("9:5")) // half a time
                        continue;
                    const TVariant old =
                        isEmpty ? TVariant::Null() : TVariant::Date(EncodeTime(11, 11, 11, 0));
                    SetRegional(TRegionalSettings(QLocale(region)));
                    Next->SetFocus();
                    Edit->SetEditValue(old);
                    Edit->SetFocus();
                    Edit->SelectAllText();
                    desktop.ClipboardContent.Text = text;
                    if (isPasted)
                        desktop.Key('V', ssCtrl);
                    else
                        desktop.Type(text);
                    if (!expected && !isPasted)
                        desktop.Answer(IDOK);
                    desktop.Key(VK_TAB);
                    if (!expected && !isPasted)
                        desktop.Key(VK_ESCAPE);
                    if (expected)
                        EXPECT_EQ(VarIsNull(Edit->EditValue()) ? "none"
                                                               : FormatDateTime("hh:nn:ss", Edit->Time()),
                                  expected);
                    else
                        EXPECT_EQ(Edit->EditValue(), old);
                }
}

// Also where nothing is selected, and what is there is typed over from its beginning.
TEST_F(TimeEditTest, TakesTimesFromTheirFirstKeyOn) {
    const struct {
        const char *Text, *Time; // null: none
    } cases[] = {{"9:30", "09:30:00"},
                 {"2:05 PM", "14:05:00"},
                 {"14:05", "14:05:00"},
                 {"20:15", "20:15:00"},
                 {"25:30", nullptr}};
    const TDo begins[] = {[] { desktop.Key(VK_HOME); }, [] { desktop.Key(VK_BACK); },
                          [] { desktop.Key('X', ssCtrl); },
                          [] { // no time, and that has gone
                              desktop.Type("24:");
                              for (int i = 0; i < 3; ++i)
                                  desktop.Key(VK_BACK);
                          }};
    for (const bool uses24Hours : {true, false})
        for (const TDo& begin : begins)
            for (const auto& [text, expected] : cases) {
                SCOPED_TRACE(
                    QString("%1 %2 %3").arg(text).arg(uses24Hours).arg(&begin - begins).toStdString());
                Edit->Properties()->SetUse24HourFormat(uses24Hours);
                Next->SetFocus();
                Edit->SetTime(EncodeTime(11, 11, 0, 0));
                Edit->SetFocus();
                Edit->SelectAllText();
                begin();
                desktop.Type(text);
                if (!expected)
                    desktop.Answer(IDOK);
                desktop.Key(VK_TAB);
                if (!expected)
                    desktop.Key(VK_ESCAPE);
                EXPECT_EQ(FormatDateTime("hh:nn:ss", Edit->Time()), expected ? expected : "11:11:00");
            }
}

// As any program writes them there. "9" is "09" as soon as a separator follows.
TEST_F(TimeEditTest, TakesShortTimesOfAllRegions) {
    int taken = 0, regions = 0;
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory))
        for (const bool uses24Hours : {true, false}) {
            SetRegional(TRegionalSettings(locale));
            Edit->Properties()->SetUse24HourFormat(uses24Hours);
            ++regions;
            int read = 0;
            for (const QTime time : {QTime(9, 30), QTime(14, 5), QTime(0, 15)}) {
                const QString text = locale.toString(time, QLocale::ShortFormat);
                SCOPED_TRACE((locale.name() + ": " + text).toStdString());
                Edit->SetFocus();
                Edit->SetTime(EncodeTime(11, 11, 11, 0));
                Edit->SelectAllText();
                const bool isTime = ReadWrittenTime(text).has_value();
                if (!isTime)
                    continue;
                desktop.Type(text);
                desktop.Key(VK_TAB);
                EXPECT_NEAR(Edit->Time(), time.msecsSinceStartOfDay() / 86400000.0, 1e-9);
                ++read;
            }
            taken += read == 3;
        }
    EXPECT_GT(taken, regions * 9 / 10);
}

TEST_F(TimeEditTest, TakesTypedTimes) {
    Edit->SetSelStart(0);
    desktop.Type("12345");
    EXPECT_EQ(Edit->Text(), "12:34:50");
    Edit->SetSelStart(0);
    desktop.Type("9"); // there is no hour 92
    EXPECT_EQ(Edit->Text(), "09:34:50");
    desktop.Type("7");
    EXPECT_EQ(Edit->Text(), "09:07:50");
    desktop.Type("x");
    EXPECT_EQ(desktop.Beeps, 1);
    desktop.Key(VK_TAB);
    EXPECT_NEAR(Edit->Time(), EncodeTime(9, 7, 50, 0), 1e-9);
}

// The hour "2" is no 20, until another digit comes.
TEST_F(TimeEditTest, TakesOneDigitForAWholePart) {
    const struct {
        int Start, Length;
        const char *Typed, *Corrected; // after Backspace
        const char* Text;
    } cases[] = {{0, 8, "2", nullptr, "02:00:00"},   {0, 8, "23", nullptr, "23:00:00"},
                 {0, 8, "9:5", "3", "09:03:00"},     {0, 8, "", "1", "01:00:00"},
                 {3, 2, "5", nullptr, "11:05:13"},   {3, 2, "5", "4", "11:04:13"},
                 {3, 5, "45", nullptr, "11:45:00"},  {0, 8, "3", "12:30", "12:30:00"},
                 {0, 8, "9:6", "30", "09:30:00"},    {0, 8, "25", "3", "23:00:00"},
                 {0, 8, "9:30 ", ":15", "09:30:15"}, {0, 1, "2", "0", "01:12:13"},
                 {1, 0, ":45", nullptr, "11:45:13"}, {2, 3, "45", nullptr, "11:45:13"},
                 {3, 2, "٤٥", nullptr, "11:45:13"},  {3, 5, "9.30", nullptr, "11:09:30"},
                 {1, 0, "p", nullptr, "11:12:13"},   {0, 2, "9x", nullptr, "09:12:13"}};
    for (const auto& [start, length, typed, corrected, text] : cases) {
        Next->SetFocus();
        Edit->SetTime(EncodeTime(11, 12, 13, 0));
        Edit->SetFocus();
        Edit->SetSelStart(start);
        Edit->SetSelLength(length);
        desktop.Type(typed);
        if (corrected) {
            desktop.Key(VK_BACK);
            desktop.Type(corrected);
        }
        EXPECT_EQ(Edit->Text(), text) << typed;
    }
}

// Whatever was typed, it is shown as if the others had been typed alone.
TEST_F(TimeEditTest, ForgetsKeysThatBackspaceTakesBack) {
    const QStringList keys{"0", "1", "2", "3", "5", "6", "9", ":", ".", " ", "p"};
    std::mt19937 random(1);
    const auto typed = [&](int most) {
        QString text;
        for (int i = int(random() % (most + 1)); i > 0; --i)
            text += keys[random() % keys.size()];
        return text;
    };
    for (int round = 0; round < 500; ++round) {
        SetRegional(TRegionalSettings(QLocale(round % 2 == 0 ? "en_US" : "da_DK")));
        Edit->Properties()->SetUse24HourFormat(round % 3 > 0);
        const QString before = keys[random() % 7] + typed(4), mistake = typed(3), after = typed(3);
        const auto shown = [&](bool makesMistake) {
            Next->SetFocus();
            Edit->SetTime(EncodeTime(11, 12, 13, 0));
            Edit->SetFocus();
            Edit->SelectAllText();
            desktop.Type(before);
            if (makesMistake) {
                desktop.Type(mistake);
                for (int i = 0; i < mistake.size(); ++i)
                    desktop.Key(VK_BACK);
            }
            desktop.Type(after);
            Edit->SetModified(false);
            return QString("%1, %2").arg(Edit->DisplayText()).arg(Edit->SelStart());
        };
        const QString wanted = shown(false);
        ASSERT_EQ(shown(true), wanted) << (before + " [" + mistake + "] " + after).toStdString();
    }
}

// Midnight looks the same.
TEST_F(TimeEditTest, IsNoneAgainOnceItIsUndone) {
    Edit->SetEditValue(TVariant::Null());
    desktop.Type("5");
    desktop.Key('Z', ssCtrl);
    desktop.Key(VK_TAB);
    EXPECT_EQ(Edit->EditValue(), TVariant::Null());
}

TEST_F(TimeEditTest, UndoesAllThatWasTyped) {
    for (const auto& [place, typed, text] : {std::tuple(0, "0930", "09:30:00"), {6, "45", "14:05:45"}}) {
        Show("14:05:00", place);
        desktop.Type(typed);
        desktop.Key('Z', ssCtrl);
        EXPECT_EQ(Edit->Text(), "14:05:00");
        desktop.Key('Z', ssCtrl);
        EXPECT_EQ(Edit->Text(), text);
    }
}

TEST_F(TimeEditTest, DeletesAllThatIsSelected) {
    for (const int key : {int(VK_DELETE), int(VK_BACK), int('X')})
        for (const char* typed : {"29:30", "9:30 12:30:15"}) {
            Edit->SelectAllText();
            desktop.Type(typed);
            EXPECT_EQ(Edit->Text(), typed);
            desktop.Key('A', ssCtrl);
            desktop.Key(key, key == 'X' ? ssCtrl : TShiftState());
            EXPECT_EQ(Edit->Text(), "00:00:00") << key << ' ' << typed;
        }
}

// Zeros are no gaps, except where there is no time yet.
TEST_F(TimeEditTest, TypesWhereItWasClicked) {
    const struct {
        const char* From; // null: none
        int Place;
        const char *Typed, *To;
    } cases[] = {{"10:00:00", 3, "30", "10:30:00"},  {"12:30:00", 6, "15", "12:30:15"},
                 {"00:00:00", 3, "30", "00:30:00"},  {"10:15:20", 8, "9:30", "09:30:00"},
                 {"15:20:30", 0, "2", "02:20:30"},   // there is no hour 25
                 {"10:15:20", 0, "253", "23:15:20"}, // nor is the 5 taken
                 {nullptr, 3, "9:30", "09:30:00"}};
    auto& inner = static_cast<TCustomEdit&>(*Edit->InnerControl());
    for (const auto& [from, place, typed, to] : cases) {
        Next->SetFocus();
        Edit->SetEditValue(from ? TVariant::Date(StrToTime(from)) : TVariant::Null());
        desktop.Clock.Advance(1000); // no double click
        desktop.Click(inner.Handle(), inner.PosFromChar(place) + TPoint{1, 5});
        desktop.Type(typed);
        desktop.Key(VK_TAB);
        EXPECT_EQ(FormatDateTime("hh:nn:ss", Edit->Time()), to) << (from ? from : "none");
    }
}

// As typed over all of it, but one number may be meant for the seconds.
TEST_F(TimeEditTest, TakesANewTimeBehindTheOldOne) {
    const std::pair<const char*, const char*> cases[] = {
        {"930", "09:30:00"}, {"0930", "09:30:00"},    {"9:30", "09:30:00"},    {"9.30", "09:30:00"},
        {"9:5", "09:05:00"}, {"9 PM", "21:00:00"},    {"2:05 PM", "14:05:00"}, {"093045", "09:30:45"},
        {"9:", "09:00:00"},  {"PM 2:05", "14:05:00"}, {"45", nullptr},         {"9", nullptr}};
    for (const bool uses24Hours : {true, false})
        for (const auto& [typed, time] : cases) {
            SCOPED_TRACE(QString("%1 %2").arg(typed).arg(uses24Hours).toStdString());
            Edit->Properties()->SetUse24HourFormat(uses24Hours);
            Edit->SetTime(EncodeTime(10, 15, 20, 0));
            Edit->SetFocus();
            auto& inner = static_cast<TCustomEdit&>(*Edit->InnerControl());
            desktop.Clock.Advance(1000); // no double click
            desktop.Click(inner.Handle(), inner.PosFromChar(int(Edit->Text().size())) + TPoint{5, 5});
            desktop.Type(typed);
            if (!time)
                desktop.Answer(IDOK);
            desktop.Key(VK_TAB);
            if (!time)
                desktop.Key(VK_ESCAPE);
            EXPECT_EQ(FormatDateTime("hh:nn:ss", Edit->Time()), time ? time : "10:15:20");
            Next->SetFocus();
        }
}

// Also where dots separate them, as in one number.
TEST_F(TimeEditTest, SelectsOnePartByDoubleClick) {
    auto* date = Add<TcxDateEdit>({10, 90, 161, 111});
    for (const char* region : {"en_US", "da_DK"}) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Edit->SetTime(EncodeTime(10, 0, 0, 0));
        date->SetDate(EncodeDate(2024, 12, 12));
        const std::pair<TcxCustomTextEdit*, const char*> edits[] = {{Edit, "30"}, {date, "11"}};
        for (const auto& [edit, typed] : edits) {
            edit->SetFocus();
            auto& inner = static_cast<TCustomEdit&>(*edit->InnerControl());
            desktop.DoubleClick(inner.Handle(), inner.PosFromChar(4) + TPoint{1, 5});
            desktop.Type(typed);
            desktop.Key(VK_TAB);
        }
        EXPECT_NEAR(Edit->Time(), EncodeTime(10, 30, 0, 0), 1e-9) << region;
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd", date->Date()).count("11"), 1) << region;
    }
}

TEST_F(TimeEditTest, TakesAnotherMask) {
    for (const auto& [mask, text] : {std::pair("99.9;1;_", "78.9"), {"999-99-9999;1;_", "789-__-____"}}) {
        Edit->Properties()->SetEditMask(mask);
        desktop.Key('A', ssCtrl);
        desktop.Key(VK_DELETE);
        desktop.Type("789");
        EXPECT_EQ(Edit->Text(), text);
    }
}

TEST_F(TimeEditTest, ReadsHoursAlone) {
    TRegionalSettings settings = Regional();
    settings.TimeSeparator = '.';
    SetRegional(settings);
    Edit->Properties()->SetTimeFormat(tfHour);
    Edit->SetSelStart(0);
    desktop.Type("13");
    EXPECT_EQ(Edit->Text(), "13");
    desktop.Key(VK_TAB);
    EXPECT_NEAR(Edit->Time(), EncodeTime(13, 0, 0, 0), 1e-9);
    Edit->SetFocus();
    Edit->SelectAllText();
    desktop.Type("9:30");
    desktop.Key(VK_TAB);
    EXPECT_NEAR(Edit->Time(), EncodeTime(9, 0, 0, 0), 1e-9);
}

TEST_F(TimeEditTest, KeepsTheDate) {
    const TDateTime day = EncodeDate(2024, 5, 5);
    Edit->SetEditValue(TVariant::Date(day + 0.25));
    Edit->SetSelStart(0);
    desktop.Key(VK_UP);
    desktop.Key(VK_TAB);
    EXPECT_NEAR(Edit->EditValue().ToDate(), day + 7.0 / 24, 1e-9);
    Edit->SetTime(0.5);
    EXPECT_EQ(Edit->EditValue(), TVariant::Date(day + 0.5));
    EXPECT_EQ(Edit->Text(), "12:00:00");
    Edit->Properties()->SetShowDate(true);
    EXPECT_EQ(Edit->DisplayText(), "5/5/2024 12:00:00 PM");
    Edit->ClearValue();
    EXPECT_EQ(Edit->EditValue(), TVariant::Date(day));

    Edit->SetEditValue(TVariant::Null());
    EXPECT_EQ(Edit->DisplayText(), "");
    EXPECT_EQ(Edit->Time(), 0);
}

TEST_F(TimeEditTest, MayDieInItsEvents) {
    FreeInEachEvent<TcxTimeEdit>();
}

} // namespace
