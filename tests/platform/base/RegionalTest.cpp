#include "Regional.h"
#include "Dates.h"
#include "Numbers.h"
#include "Variant.h"

#include <QTextBoundaryFinder>
#include <gtest/gtest.h>

#include <set>

namespace {

class TRegionalScope {
public:
    explicit TRegionalScope(const char* locale) : Saved_(Regional()) {
        SetRegional(TRegionalSettings(QLocale(locale)));
    }
    ~TRegionalScope() { SetRegional(Saved_); }

private:
    TRegionalSettings Saved_;
};

} // namespace

TEST(Regional, EveryLocaleReadsWhatItWrites) {
    for (const char* name :
         {"en_US", "de_DE", "fr_CA", "bg_BG", "ko_KR", "fi_FI", "da_DK", "ar_EG", "dz_BT", "C"}) {
        const TRegionalScope scope(name);
        for (const TDateTime value : {EncodeDate(1951, 12, 3) + 0.75, EncodeDate(2024, 1, 12) + 0.25})
            EXPECT_DOUBLE_EQ(StrToDateTime(DateTimeToStr(value)), value) << name;
        EXPECT_EQ(StrToFloat(FloatToStr(-1234.5)), -1234.5) << name;
    }
}

TEST(Regional, AmountsAsTheLocaleWritesThem) {
    const struct {
        const char* Locale;
        const char* Text;
    } cases[] = {{"en_US", "($1,234.50)"},
                 {"de_DE", "-1.234,50 €"},
                 {"pt_BR", "R$ -1.234,50"},
                 {"ccp_BD", "(1,234.50৳)"}};
    for (const auto& [locale, text] : cases) {
        const TRegionalScope scope(locale);
        EXPECT_EQ(FloatToStrF(-1234.5, TFloatFormat::Currency, 15, Regional().CurrencyDecimals), text);
    }
}

TEST(Regional, ShortestNamesTellTheDaysApart) {
    for (const char* language : {"ar", "he", "zh"}) {
        const auto days = TRegionalSettings(QLocale(language)).ShortestDayNames;
        EXPECT_EQ(std::set<QString>(days.begin(), days.end()).size(), 7) << language;
    }
}

// In the columns of calendars.
TEST(Regional, ShortestNamesHaveRoomForTwoLetters) {
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory))
        for (const QString& name : TRegionalSettings(locale).ShortestDayNames) {
            QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, name);
            int count = 0;
            while (letters.toNextBoundary() > 0)
                ++count;
            EXPECT_TRUE(count == 1 || count == 2) << locale.name().toStdString() << name.toStdString();
        }
}

TEST(Regional, GroupsDigitsAsTheLocaleDoes) {
    for (const auto& [locale, text] :
         {std::pair("en_IN", "12,34,56,789.50"), {"hi_IN", "12,34,56,789.50"}, {"de_DE", "123.456.789,50"}}) {
        const TRegionalScope scope(locale);
        EXPECT_EQ(FormatFloat(",0.00", 123456789.5), text) << locale;
        EXPECT_EQ(FloatToStrF(123456789.5, TFloatFormat::Number, 15, 2), text) << locale;
    }
}

TEST(Regional, WritesNoArabicSeparatorsBesideEnglishDigits) {
    for (const char* locale : {"ar_EG", "ar_SA", "fa_IR"}) {
        const TRegionalScope scope(locale);
        EXPECT_EQ(FormatFloat(",0.00", 1234.5), "1,234.50") << locale;
    }
}

TEST(Regional, ListenerMayRemoveTheNext) {
    int calls = 0, second = 0;
    const int first = AddRegionalListener([&] {
        ++calls;
        RemoveRegionalListener(second);
    });
    second = AddRegionalListener([&] { ++calls; });
    SetRegional(TRegionalSettings());
    RemoveRegionalListener(first);
    SetRegional(TRegionalSettings());
    EXPECT_EQ(calls, 1);
}
