#include "Dates.h"
#include "Clock.h"
#include "Exceptions.h"

#include <gtest/gtest.h>

namespace {

// 5 May 2024: two-digit years lie in 1974 to 2073.
class TFixedClock : public TClock {
public:
    TFixedClock() { SetClock(this); }
    ~TFixedClock() override { SetClock(nullptr); }
    TDateTime Now() const override { return 45417.5; }
};

} // namespace

TEST(Dates, TakenApartToTheNearestMillisecond) {
    const struct {
        TDateTime Value;
        const char* Text;
        int DayOfWeek;
    } cases[] = {{0, "1899-12-30 00:00:00.000", 7},
                 {-1.25, "1899-12-29 06:00:00.000", 6},
                 {45417.5, "2024-05-05 12:00:00.000", 1},
                 {1.9999999999, "1900-01-01 00:00:00.000", 2},
                 {-1.9999999999, "1899-12-30 00:00:00.000", 7}};
    for (const auto& [value, text, dayOfWeek] : cases) {
        EXPECT_EQ(FormatDateTime("yyyy-mm-dd hh:nn:ss.zzz", value), text);
        EXPECT_EQ(DayOfWeek(value), dayOfWeek) << text;
    }
    EXPECT_EQ(EncodeDate(2024, 2, 29), 45351);
    EXPECT_THROW(EncodeDate(2023, 2, 29), EConvertError);
    int year = 1, month = 1, day = 1;
    DecodeDate(-700000, year, month, day);
    EXPECT_EQ(day, 0) << "before the year 1";
}

TEST(Dates, Formats) {
    const TDateTime value = EncodeDate(2024, 5, 5) + EncodeTime(0, 7, 9, 30);
    const struct {
        const char* Format;
        const char* Text;
    } cases[] = {{"c", "5/5/2024 12:07:09 AM"},
                 {"ddd dddd d/m/yy", "Sun Sunday 5/5/24"},
                 {"mmm mmmm mm", "May May 05"},
                 {"dddddd", "Sunday, May 5, 2024"},
                 {"h:m m", "0:7 5"},
                 {"hh:mm:ss", "00:07:09"},
                 {"hh:nn am/pm", "12:07 am"},
                 {"t", "12:07 AM"},
                 {"z 'o''clock' \"m\"", "30 oclock m"}};
    for (const auto& [format, text] : cases)
        EXPECT_EQ(FormatDateTime(format, value), text) << format;
    EXPECT_EQ(FormatDateTime("hh:mm:ss", 3661.0 / 86400), "01:01:01");
    EXPECT_EQ(DateTimeToStr(45417), "5/5/2024");
}

TEST(Dates, FromText) {
    const TFixedClock clock;
    const TDateTime day = 45417;
    const struct {
        const char* Text;
        TDateTime Value;
    } cases[] = {{" 5/5/2024 ", day},
                 {"5 5 24", day},
                 {"5/5", day},
                 {"May 5 2024", day},
                 {"5 may 2024", day},
                 {"5/5/2024 12:00:00 PM", day + 0.5},
                 {"5/5/2024 12 am", day},
                 {"5/5 6:00", day + 0.25},
                 {"18:00", 0.75},
                 {"1/1/74", 27030},
                 {"1/1/73", 63190},
                 {"12/29/1899 6:00", -1.25},
                 {"2/30/2024", -9},
                 {"2/30/2024 10:00", -9},
                 {"5/5/2024 25:00", -9},
                 {"5/5/2024 13:00 PM", -9},
                 {"5/5/2024 x", -9},
                 {"5", -9},
                 {"", -9},
                 {"5/5/20245", -9}};
    for (const auto& [text, expected] : cases) {
        TDateTime value = -9;
        TryStrToDateTime(text, value);
        EXPECT_DOUBLE_EQ(value, expected) << text;
    }
    EXPECT_THROW(StrToDate("5/5/2024 6:00"), EConvertError);
}
