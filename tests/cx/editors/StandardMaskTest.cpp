#include "Regional.h"
#include "cxStandardMask.h"

#include <gtest/gtest.h>

namespace {

TcxStandardMask MaskOf(const QString& text) {
    TcxStandardMask mask;
    mask.SetMask(text);
    return mask;
}

TEST(StandardMask, SpreadsTexts) {
    const struct {
        const char *Mask, *Text, *Masked, *Value;
    } cases[] = {
        {"00/00", "1234", "12/34", "12/34"},
        {"00/00", "12/34", "12/34", "12/34"},
        {"00/00", "1", "1_/__", "1 /  "},
        {"00/00;0", "1x2", "12/__", "12  "},
        {">LL<LL<>LL", "abCDeF", "ABcdeF", "ABcdeF"},
        {"\\0-0;1;*", "", "0-*", "0- "},
        {"00;1;", "12", "12;1;", "12;1;"}, // two characters are no fields
        {"!99/99/00;1; ", "7", "7 /  /  ", "7 /  /  "},
        // Literals that look like the value
        {"+1 (000) 000-0000;0", "5551234567", "+1 (555) 123-4567", "5551234567"},
        {"+1 (000) 000-0000;0", "  1 234567", "+1 (__1) _23-4567", "  1 234567"},
        {"+1 (000) 000-0000;0", "+1 (555) 123-4567", "+1 (555) 123-4567", "5551234567"},
        // A blank can be typed where any character can
        {"cccccccc;0", "New York", "New York", "New York"},
        {"cccc;0", "ab  ", "ab__", "ab  "},
        {"", "abc", "", ""},
        {"00;1-_", "12", "12;1-_", "12;1-_"},
        {"00;2", "12", "12;2", "12;2"},
        {"+1 (000) 0;1;_", "1555", "+1 (555) _", "+1 (555)  "}, // it has its literals
        {">LL;1;x", "", "xx", "  "},
        {"(00)", " 1", "(_1)", "( 1)"},
        {"L0", "1a", "a1", "a1"},
        {"00;0", "a1", "1_", "1 "},
        // A separator that the text has, too, ends its part
        {"99999.99;1;_", "1234.5", "1234_.5_", "1234 .5 "},
        {"99-99-99;1;_", "5-6-24", "5_-6_-24", "5 -6 -24"},
        {"+1 (000) 000-0000;1;_", "555-2345678", "+1 (555) 234-5678", "+1 (555) 234-5678"},
    };
    for (const auto& c : cases) {
        const TcxStandardMask mask = MaskOf(c.Mask);
        const QString masked = mask.SpreadText(c.Text, true);
        EXPECT_EQ(masked, c.Masked) << c.Mask;
        EXPECT_EQ(mask.ValueText(masked), c.Value) << c.Mask;
        EXPECT_EQ(mask.SpreadText(masked, true), masked) << c.Mask;
    }
    EXPECT_EQ(MaskOf(">LL").SpreadText("ab", false), "ab");
    EXPECT_EQ(MaskOf(">LL;0").SpreadText("ab", false), "ab");
}

TEST(StandardMask, KnowsWhatIsMissing) {
    const struct {
        const char *Mask, *Text;
        bool IsComplete;
    } cases[] = {
        {"99", "1_", true},  {"99", "__", true},       {"00", "1_", false},       {"##", "+1", true},
        {"aa", "a-", false}, {"00/00", "12/34", true}, {"00/00", "12-34", false}, {"00", "123", false},
        {"00", "1", false},  {"", "", true},           {"AAL#", "a1b-", true},    {"L", "[", false},
        {"L", "{", false},
    };
    for (const auto& c : cases) {
        QString text = c.Text;
        EXPECT_EQ(MaskOf(c.Mask).IsComplete(text), c.IsComplete) << c.Mask << ' ' << c.Text;
    }
    EXPECT_TRUE(MaskOf("00-00").Holds("1_-34"));
    EXPECT_FALSE(MaskOf("00-00").Holds("12 34"));
    QString text = "ab";
    EXPECT_TRUE(MaskOf(">LL").IsComplete(text));
    EXPECT_EQ(text, "AB");
}

TEST(StandardMask, TakesTheSeparatorsOfTheUser) {
    TRegionalSettings settings;
    settings.DateSeparator = '.';
    settings.TimeSeparator = '-';
    SetRegional(settings);
    const TcxStandardMask mask = MaskOf("00/00 00:00;0");
    EXPECT_EQ(mask.EmptyMaskText(), "__.__ __-__");
    EXPECT_EQ(mask.EmptyValueText(), QString(8, ' '));
}

} // namespace
