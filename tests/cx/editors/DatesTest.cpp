#include "Clock.h"
#include "Regional.h"
#include "cxDateUtils.h"
#include "cxFormatController.h"
#include "cxMaskEditModes.h"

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

TEST(DateUtils, ReadDatesAndWords) {
    const TFixedClock clock(45427.25); // Wednesday, 15 May 2024
    const struct {
        const char* Text;
        TDateTime Date;
    } cases[] = {
        {" today + 2 ", 45429},
        {"TODAY", 45427},
        {"today+x", 45427},
        {"today-", 45427},
        {"yesterday-1", 45425},
        {"Monday", 45432},
        {"wednesday", 45427},
        {"first", 45424},
        {"seventh", 45430},
        {"bom", 45413},
        {"eom", 45443},
        {"nowhere", 45427.25},
        {"2/1/2004", EncodeDate(2004, 2, 1)},
        {"x", 0},
        {"13/45/2004", 0},
        {"today-9999999", 0}, // before the year 1
        {"today+9999999", 0},
    };
    for (const auto& c : cases) {
        TDateTime date = 1;
        EXPECT_EQ(ParseDateText(c.Text, date), c.Date != 0) << c.Text;
        if (c.Date != 0) {
            EXPECT_EQ(date, c.Date) << c.Text;
        }
    }
    TDateTime date = 5;
    EXPECT_FALSE(ParseDateText(" ", date));
    EXPECT_EQ(date, 5);
    EXPECT_FALSE(ParseDateText("x", date));
    EXPECT_EQ(date, NullDate);

    TRegionalSettings german;
    german.DateSeparator = '.';
    german.ShortDateFormat = "d.M.yyyy";
    SetRegional(german);
    EXPECT_TRUE(ParseDateText("1.2.2004", date));
    EXPECT_EQ(date, EncodeDate(2004, 2, 1));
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
    QString forced;
    typing.OnSymbolAdded = [&](QChar symbol) { forced += symbol; };
    typing.Compile(mask);
    typing.SetAutoComplete(true);
    for (QChar key : QString("12"))
        EXPECT_TRUE(typing.StepForward(key));
    EXPECT_EQ(forced, "/");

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
        TDateTime date = 0;
        EXPECT_TRUE(fixed.AcceptsText(placed, false) && ParseDateText(placed, date) && date == 45322)
            << locale.name().toStdString() << ": " << placed.toStdString();
        for (const TDateTime day : {45322, 45351, 45417, 45657})
            for (const QString& each : {format, QString(format).replace("MM", "MMM")}) {
                const QString text = mask.MaskedText(FormatDateTime(each, day));
                TDateTime read = 0;
                EXPECT_TRUE(mask.AcceptsText(text, false) && ParseDateText(text, read) && read == day)
                    << locale.name().toStdString() << ": " << FormatDateTime(each, day).toStdString()
                    << " is " << text.toStdString() << ", read as " << read;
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
