#include "Clock.h"
#include "Regional.h"
#include "cxDateUtils.h"
#include "cxFormatController.h"
#include "cxMaskEditModes.h"
#include "cxWrittenMoments.h"

#include <QDateTime>

#include <gtest/gtest.h>

namespace {

class TFixedClock : public TClock {
public:
    explicit TFixedClock(TDateTime now) : Now_(now), Before_(Clock()) { SetClock(this); }
    ~TFixedClock() override { SetClock(&Before_); }
    TDateTime Now() const override { return Now_; }

private:
    TDateTime Now_;
    TClock& Before_;
};

QString Written(const QString& text) {
    const auto date = ReadWrittenDate(text);
    return date ? FormatDateTime(date->Time ? "yyyy-MM-dd hh:nn:ss" : "yyyy-MM-dd", date->Moment()) : "none";
}

TEST(DateUtils, ReadWords) {
    const TFixedClock clock(45427.25); // Wednesday, 15 May 2024
    const struct {
        const char *Text, *Date;
    } cases[] = {
        {" today + 2 ", "2024-05-17"},  {"TODAY", "2024-05-15"},     {"yesterday-1", "2024-05-13"},
        {"Monday", "2024-05-20"},       {"wednesday", "2024-05-15"}, {"first", "2024-05-12"},
        {"seventh", "2024-05-18"},      {"bom", "2024-05-01"},       {"eom", "2024-05-31"},
        {"now", "2024-05-15 06:00:00"}, {"nowhere", "none"},         {"today+x", "none"},
        {"today-9999999", "none"}, // before the year 1
        {"today+9999999", "none"},
    };
    for (const auto& [text, date] : cases)
        EXPECT_EQ(Written(text), date) << text;
}

// A date is taken as the one that was written, or not at all.
TEST(DateUtils, ReadWhatPeopleWriteInEachRegion) {
    const TFixedClock clock(45427.25);
    const struct {
        const char *Text, *American, *German, *Japanese;
    } cases[] = {
        {"5/8/2024", "2024-05-08", "2024-08-05", "none"}, // could be either there
        {"05/08/24", "2024-05-08", "2024-08-05", "2005-08-24"},
        {"12.10.23", "2023-12-10", "2023-10-12", "2012-10-23"},
        {"13/8/2024", "2024-08-13", "2024-08-13", "2024-08-13"},
        {"8/13/2024", "2024-08-13", "2024-08-13", "2024-08-13"},
        {"13/8/24", "none", "2024-08-13", "2013-08-24"},
        {"2024-05-08", "2024-05-08", "2024-05-08", "2024-05-08"},
        {"2024. 5. 8.", "2024-05-08", "2024-05-08", "2024-05-08"},
        {"2024年5月8日", "2024-05-08", "2024-05-08", "2024-05-08"},
        {"٢٠٢٤/٥/٨", "2024-05-08", "2024-05-08", "2024-05-08"},
        {"8 May 2024", "2024-05-08", "2024-05-08", "2024-05-08"},
        {"08-May-24", "2024-05-08", "2024-05-08", "2024-05-08"},
        {"May 8", "2024-05-08", "2024-05-08", "2024-05-08"},
        {"Monday, May 13, 2024", "2024-05-13", "2024-05-13", "2024-05-13"},
        {"Mittwoch, 8. Mai 2024", "none", "2024-05-08", "none"},
        {"Mo, 13.5.2024", "none", "2024-05-13", "none"},
        {"2024年5月13日月曜日", "none", "none", "2024-05-13"},
        {"5/8/202", "none", "none", "none"},
        {"5/8/2", "none", "none", "none"},
        {"2024-13-08", "none", "none", "none"},
        {"2/30/2024", "none", "none", "none"},
        {"5/8/2024 2:30 PM", "2024-05-08 14:30:00", "2024-08-05 14:30:00", "none"},
        {"2024-05-08T14:30:15Z", "2024-05-08 14:30:15", "2024-05-08 14:30:15", "2024-05-08 14:30:15"},
        {"14:30", "none", "none", "none"},
        {"555 123 4567", "none", "none", "none"},
        {"", "none", "none", "none"},
    };
    for (const auto& [text, american, german, japanese] : cases)
        for (const auto& [region, date] :
             {std::pair("en_US", american), std::pair("de_DE", german), std::pair("ja_JP", japanese)}) {
            SetRegional(TRegionalSettings(QLocale(region)));
            EXPECT_EQ(Written(text), date) << region << ": " << text;
        }
}

TEST(DateUtils, ReadNamesWithEitherI) {
    SetRegional(TRegionalSettings(QLocale("tr_TR")));
    for (const char* text : {"5 Haziran 2024", "5 HAZİRAN 2024", "5 HAZIRAN 2024", "5 hazıran 2024"})
        EXPECT_EQ(Written(text), "2024-06-05") << text;
    SetRegional(TRegionalSettings());
}

TEST(DateUtils, ReadWrittenTimesInEachRegion) {
    const struct {
        const char *Text, *Time;
    } cases[] = {
        {"9:30", "09:30:00"},
        {"2:05 PM", "14:05:00"},
        {"2:05p", "14:05:00"},
        {"2:05 p.m.", "14:05:00"},
        {"0:15", "00:15:00"},
        {"12 am", "00:00:00"},
        {"14.30", "14:30:00"},
        {"14h30", "14:30:00"},
        {"14 h 30", "14:30:00"},
        {"午後2:05", "14:05:00"},
        {"14時30分", "14:30:00"},
        {"14:30:15.250Z", "14:30:15"},
        {"14:30:15 -05:00", "14:30:15"},
        {"９：３０", "09:30:00"},
        {"9:00-10:00", "none"},
        {"May 8 14:30", "14:30:00"},
        {"25:00", "none"},
        {"13:00 PM", "none"},
        {"7", "none"},
        {"9:5", "none"},
        {"12.10.2023", "none"},
    };
    for (const char* region : {"en_US", "de_DE", "ja_JP"}) {
        SetRegional(TRegionalSettings(QLocale(region)));
        for (const auto& [text, expected] : cases) {
            const auto time = ReadWrittenTime(text);
            const bool isForeign = QString(text).contains(u'後') && QString(region) != "ja_JP";
            EXPECT_EQ(time ? FormatDateTime("hh:nn:ss", *time) : "none", isForeign ? "none" : expected)
                << region << ": " << text;
        }
    }
}

// What any program writes there for a moment is that moment, or none.
TEST(DateUtils, ReadTheFormatsOfAllRegions) {
    const QDate day(2024, 5, 13);
    int dates = 0, times = 0, regions = 0;
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory)) {
        SetRegional(TRegionalSettings(locale));
        ++regions;
        const TDateTime own = 45425 + EncodeTime(9, 5, 0, 0);
        const auto ownRead = ReadWrittenDate(DateTimeToStr(own));
        EXPECT_NEAR(ownRead ? ownRead->Moment() : 0, own, 1e-9)
            << locale.name().toStdString() << ": " << DateTimeToStr(own).toStdString();
        for (const auto format : {QLocale::ShortFormat, QLocale::LongFormat}) {
            const QString text = locale.toString(day, format);
            const auto read = ReadWrittenDate(text);
            EXPECT_TRUE(!read || read->Date == 45425)
                << locale.name().toStdString() << ": " << text.toStdString();
            dates += format == QLocale::ShortFormat && read;
        }
        for (const QTime time : {QTime(0, 15), QTime(9, 30), QTime(12, 5), QTime(14, 5)}) {
            const QString text = locale.toString(time, QLocale::ShortFormat);
            const auto read = ReadWrittenTime(text);
            EXPECT_TRUE(!read || std::abs(*read - time.msecsSinceStartOfDay() / 86400000.0) < 1e-9)
                << locale.name().toStdString() << ": " << text.toStdString();
            times += bool(read);
        }
    }
    EXPECT_GT(dates, regions * 9 / 10);
    EXPECT_GT(times, regions * 4 * 9 / 10);
}

TEST(DateUtils, ShiftMonths) {
    const struct {
        int Month, Delta, NewYear, NewMonth;
    } cases[] = {
        {1, -13, 2022, 12}, {1, -1, 2023, 12}, {12, 1, 2025, 1}, {6, 30, 2026, 12}, {6, -6, 2023, 12}};
    for (const auto& c : cases) {
        int year = 2024;
        int month = c.Month;
        ShiftYearMonth(year, month, c.Delta);
        EXPECT_EQ(year, c.NewYear);
        EXPECT_EQ(month, c.NewMonth);
    }
    EXPECT_EQ(ClampDayToMonth(2024, 2, 31), 29);
    EXPECT_EQ(ClampDayToMonth(1900, 2, 31), 28);
    EXPECT_EQ(DayNumberOf(37000.99999999999), 37001);
    EXPECT_EQ(DayNumberOf(-1.5), -1);
}

TEST(DateUtils, WriteDates) {
    EXPECT_EQ(DateToLocaleText(NullDate), "");
    EXPECT_EQ(DateToLocaleText(45427), "5/15/2024");
    EXPECT_EQ(DateToLocaleText(45427.25), "5/15/2024 6:00:00 AM");
    EXPECT_EQ(DateToDisplayText(45427.25, true), "05/15/2024");
}

bool Accepts(const QString& mask, const QString& text) {
    TcxRegExpr regExpr;
    regExpr.CaseInsensitive = true;
    regExpr.Compile(mask);
    return regExpr.FilterText(text).size() == text.size() && regExpr.AtFinal();
}

TEST(DateUtils, MaskTakesWhatCanBeTyped) {
    const QString mask = FormatControllerInstance().RegExprDateEditMask();
    for (const char* text :
         {"7/4/2025", "07/04/2025", "jul/4/2025", "today", "today+3", "today-9999", "monday+1"})
        EXPECT_TRUE(Accepts(mask, text)) << text;
    for (const char* text : {"13/1/2024", "1/32/2024", "today+12345", "today+", "1/1/24"})
        EXPECT_FALSE(Accepts(mask, text)) << text;

    TcxRegExpr typing;
    typing.Compile(mask);
    EXPECT_EQ(typing.FilterText("12"), "12");
    EXPECT_EQ(typing.ForcedText(), "/");

    EXPECT_EQ(DateFormatToRegExprMask("gg y", true), "");
    TRegionalSettings settings;
    settings.ShortMonthNames[0] = "Gen'";
    settings.DateSeparator = '\'';
    SetRegional(settings);
    EXPECT_TRUE(Accepts(FormatControllerInstance().RegExprDateEditMask(), "Gen''4'2025"));
}

// In every country the date that an editor shows can be typed there, with the month's name too.
TEST(DateUtils, DatesOfAllCountriesCanBeTyped) {
    const TRegionalSettings old = Regional();
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory)) {
        SetRegional(TRegionalSettings(locale));
        const QString format = FormatControllerInstance().MaskDateFormat();
        TcxMaskEditRegExprExMode mask(FormatControllerInstance().RegExprDateEditMask(), true);
        TcxMaskEditStandardMode fixed(FormatControllerInstance().StandardDateEditMask());
        const QString placed = fixed.MaskedText(FormatDateTime(format, 45322));
        EXPECT_TRUE(fixed.AcceptsText(placed, false) && Written(placed) == "2024-01-31")
            << locale.name().toStdString() << ": " << placed.toStdString();
        for (const TDateTime day : {45322, 45351, 45417, 45657})
            for (const QString& each : {format, QString(format).replace("MM", "MMM")}) {
                const QString text = mask.MaskedText(FormatDateTime(each, day));
                EXPECT_TRUE(mask.AcceptsText(text, false) &&
                            Written(text) == FormatDateTime("yyyy-MM-dd", day))
                    << locale.name().toStdString() << ": " << FormatDateTime(each, day).toStdString()
                    << " is " << text.toStdString() << ", read as " << Written(text).toStdString();
            }
    }
    SetRegional(old);
}

TEST(FormatController, FollowsTheUser) {
    struct TListener : IcxFormatControllerListener {
        void FormatChanged() override { Heard += FormatControllerInstance().DateFormat(); }
        QStringList Heard;
    } listener;
    TcxFormatController& formats = FormatControllerInstance();
    EXPECT_EQ(formats.CurrencyDisplayFormat(), "$,0.00;($,0.00)");
    EXPECT_EQ(formats.DateFormat(), "MM/dd/yyyy");
    EXPECT_EQ(formats.StandardDateEditMask(), "!99/99/9999;1; ");
    EXPECT_EQ(formats.FirstWeekDay(), 0);

    formats.AddListener(&listener);
    formats.AddListener(&listener);
    TRegionalSettings settings;
    settings.ShortDateFormat = "d.M.yy";
    settings.CurrencyString = "";
    settings.NegCurrFormat = 1;
    settings.CurrencyDecimals = 0;
    SetRegional(settings);
    EXPECT_EQ(listener.Heard, QStringList("dd.MM.yy"));
    EXPECT_EQ(formats.StandardDateEditMask(), "!99.99.99;1; ");
    EXPECT_EQ(formats.CurrencyDisplayFormat(), ",0.;-,0."); // also without a currency
    formats.RemoveListener(&listener);

    settings.ShortDateFormat = "d-MMMM-yyyy";
    SetRegional(settings);
    EXPECT_EQ(formats.MaskDateFormat(), "dd-MMM-yyyy");
    EXPECT_EQ(formats.StandardDateEditMask(), "!99-lll-9999;1; ");
    settings.ShortDateFormat = "gg y/M/d";
    SetRegional(settings);
    EXPECT_EQ(formats.StandardDateEditMask(), "");
    EXPECT_EQ(listener.Heard.size(), 1);
}

} // namespace
