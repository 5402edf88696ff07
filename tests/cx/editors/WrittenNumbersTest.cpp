#include "Regional.h"
#include "cxWrittenNumbers.h"

#include <gtest/gtest.h>

namespace {

QString Read(const QString& text) {
    const auto number = ReadWrittenNumber(text);
    if (number && number->IsTooLarge())
        return "too large";
    return number ? QString::number(number->Value.ToDouble(), 'g', 15) : "none";
}

// A number is taken as the one that was written, or not at all.
TEST(WrittenNumbers, CountAsTheirRegionHasThem) {
    const struct {
        const char *Text, *American, *German, *Swedish;
    } cases[] = {
        {"1.5", "1.5", "1.5", "1.5"},
        {"1,5", "1.5", "1.5", "1.5"},
        {"1,234.50", "1234.5", "1234.5", "1234.5"},
        {"1.234,50", "1234.5", "1234.5", "1234.5"},
        {"1 234,50", "1234.5", "1234.5", "1234.5"},
        {"1'234.50", "1234.5", "1234.5", "1234.5"},
        {"12,34,567.50", "1234567.5", "1234567.5", "1234567.5"}, // as in India
        {"10,000", "10000", "10", "10"},
        {"2.500", "2.5", "2500", "none"}, // could be either there
        {"1 234", "none", "none", "1234"},
        {"1.234.567", "1234567", "1234567", "1234567"},
        {"0,500", "0.5", "0.5", "0.5"},
        {"1234,000", "none", "1234", "1234"}, // thousands were typed on, or are decimals of another region
        {"(12)", "-12", "-12", "-12"},
        {"-12", "-12", "-12", "-12"},
        {"−1,5", "-1.5", "-1.5", "-1.5"},
        {"$ 12.50", "12.5", "none", "none"},
        {"($1,234.50)", "-1234.5", "none", "none"},
        {"12 €", "none", "12", "none"},
        {"-1.234,50 €", "none", "-1234.5", "none"},
        {"1 234,50 kr", "none", "none", "1234.5"},
        {"1e3", "1000", "1000", "1000"},
        {"1e400", "too large", "too large", "too large"},
        {"٣", "3", "3", "3"},
        {"١٬٢٣٤٫٥٠", "1234.5", "1234.5", "1234.5"},
        {"1٬234", "1234", "1234", "1234"},
        {"1٫500", "1.5", "1.5", "1.5"},
        {"1,23,4", "none", "none", "none"},
        {"1.234,567.5", "none", "none", "none"},
        {"12.10.2023", "none", "none", "none"},
        {"1x000x000", "none", "none", "none"},
        {"(-5)", "none", "none", "none"},
        {"5-", "none", "none", "none"},
        {"12x", "none", "none", "none"},
        {".", "none", "none", "none"},
        {"", "none", "none", "none"},
    };
    for (const auto& [text, american, german, swedish] : cases)
        for (const auto& [region, number] :
             {std::pair("en_US", american), std::pair("de_DE", german), std::pair("sv_SE", swedish)}) {
            SetRegional(TRegionalSettings(QLocale(region)));
            EXPECT_EQ(Read(text), number) << region << ": " << text;
        }
}

TEST(WrittenNumbers, ReadTheAmountsOfAllRegions) {
    int read = 0, regions = 0;
    for (const QLocale& locale :
         QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory)) {
        SetRegional(TRegionalSettings(locale));
        ++regions;
        for (const QString& text :
             {locale.toString(-1234567.5, 'f', 2), locale.toCurrencyString(-1234567.5, {}, 2)}) {
            const QString number = Read(text);
            EXPECT_TRUE(number == "-1234567.5" || number == "none")
                << locale.name().toStdString() << ": " << text.toStdString() << " is "
                << number.toStdString();
            read += number != "none";
        }
    }
    EXPECT_GT(read, regions * 2 * 9 / 10);
}

} // namespace
