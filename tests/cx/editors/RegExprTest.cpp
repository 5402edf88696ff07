#include "Regional.h"
#include "cxRegExpr.h"

#include <gtest/gtest.h>

namespace {

bool Matches(const QString& expression, const QString& text, bool caseInsensitive = false) {
    TcxRegExpr regExpr;
    regExpr.CaseInsensitive = caseInsensitive;
    regExpr.Compile(expression);
    return regExpr.FilterText(text).size() == text.size() && regExpr.AtFinal();
}

QStringList ErrorsOf(const QString& expression) {
    TcxRegExpr regExpr;
    try {
        regExpr.Compile(expression);
    } catch (const EcxRegExprError& error) {
        EXPECT_FALSE(regExpr.IsCompiled());
        QStringList texts;
        for (const TcxRegExprError& e : error.Errors())
            texts += e.Text();
        return texts;
    }
    return {};
}

TEST(RegExpr, IsCompiledAnewFromItsSource) {
    TcxRegExpr regExpr;
    regExpr.Compile("a+");
    regExpr.Compile(regExpr.Source());
    EXPECT_EQ(regExpr.FilterText("aab"), "aa");
}

TEST(RegExpr, TakesWholeTexts) {
    const struct {
        const char* Expression;
        QStringList Accepted, Refused;
    } cases[] = {
        {"x{2,4}", {"xx", "xxx", "xxxx"}, {"", "x", "xxxxx"}},
        {"x{2,}", {"xx", "xxxxxx"}, {"x"}},
        {"x{0}", {""}, {"x"}},
        {"a\\d{0,2}", {"a", "a1", "a12"}, {"", "a123"}}, // complete without the optional digits
        {"(\\d?)", {"", "1"}, {"12"}},
        {"(ab|ac)d", {"abd", "acd"}, {"ab", "ad"}},
        {"(a|b+c)*", {"", "abbca"}, {"ab"}},
        {"a*?b", {"b", "aab"}, {"a"}},
        {"(ab?)*", {"", "aab"}, {"b"}},
        {"a+{2}", {"aa", "aaa"}, {"a"}},
        {"(\\d)-\\1", {"1-2"}, {"1-", "1-a"}},
        {"(a)+\\1", {"aa", "aaaa"}, {"a"}},
        {"\\d\\d / \\d\\d", {"12/34"}, {"12-34", "12 / 34"}},
        {"'a b''s'", {"a b's"}, {"ab's"}},
        {"[a-]", {"a", "-"}, {"b"}},
        {"[^0-9x]", {"a", "-"}, {"5", "x"}},
        {"[\\d'+-'/]", {"5", "+", "-", "/"}, {"a"}},
        {"\\x41\\.\\W\\0", {"A.-0"}, {"A..a"}},
        // Loops that take no character
        {"(a?){1,}", {"", "a", "aaa"}, {"b"}},
        {"((a?){1,}b?){1,}", {"", "ab", "bba"}, {"c"}},
    };
    for (const auto& c : cases) {
        for (const QString& text : c.Accepted)
            EXPECT_TRUE(Matches(c.Expression, text)) << c.Expression << ' ' << text.toStdString();
        for (const QString& text : c.Refused)
            EXPECT_FALSE(Matches(c.Expression, text)) << c.Expression << ' ' << text.toStdString();
    }
}

TEST(RegExpr, WithoutCaseTakesTheLetterOfThePattern) {
    TcxRegExpr regExpr;
    regExpr.CaseInsensitive = true;
    regExpr.Compile("a[bc][^D]");
    EXPECT_EQ(regExpr.FilterText("ACdE"), "acE");
    EXPECT_FALSE(Matches("[a-z]", "A", true)); // ranges always tell case apart
}

TEST(RegExpr, ReportsAllErrors) {
    const struct {
        const char* Expression;
        QStringList Errors;
    } cases[] = {
        {" \t", {"The source stream is empty"}},
        {"(a", {"Missing ')'"}},
        {"a)", {"Unnecessary ')'"}},
        {")(a", {"Line1, Char1: Illegal ')'"}},
        {"*a+*", {"Line1, Char1: Illegal quantifier '*'"}},
        {"(a?)*", {"Line1, Char5: The '*' quantifier cannot be applied here"}},
        {"(a?|b)*", {"Line1, Char7: The '*' quantifier cannot be applied here"}},
        {"{2}", {"Line1, Char1: Incorrect parameter quantifier"}},
        {"''", {"The alternative should not be empty"}},
        {"[\\1]", {"Line1, Char3: Illegal '1'"}},
        {"[a-\\d]", {"Line1, Char3: Illegal '-'"}},
        {"[\\d-z]", {"Line1, Char4: Illegal '-'"}},
        {"a?{2}", {"Line1, Char3: The parameter quantifier cannot be applied here"}},
        {"a{3,2}", {"Line1, Char2: Incorrect parameter quantifier", "Line1, Char6: Illegal '}'"}},
        {"a{99999999999}", {"Line1, Char2: Incorrect parameter quantifier", "Line1, Char14: Illegal '}'"}},
        {"(a{999}){999}", {"Line1, Char9: Incorrect parameter quantifier"}},
        {"a{x'}", {"Line1, Char3: Illegal 'x'", "Line1, Char4: Illegal '''"}},
        {"[z-a][]",
         {"Line1, Char4: The starting character of the subrange must be less than the finishing one",
          "Line1, Char6: Can't create empty enumeration"}},
        {"\\x4", {"Line1, Char4: Hexadecimal number expected"}},
        {"a\r\n\\x4g", {"Line2, Char4: Hexadecimal number expected but 'g' found"}},
        {"\\ a", {"Line1, Char2: The space character is not allowed after '\\'"}},
        {"(a)\\2", {"Line1, Char5: Too big reference number"}},
        {"()", {"Line1, Char2: The block should not be empty"}},
        {"|a|", {"Line1, Char1: The alternative should not be empty", "The alternative should not be empty"}},
        {"'a[", {"Line1, Char4: Missing '''"}},
        {"[a", {"Line1, Char3: Missing ']'"}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ErrorsOf(c.Expression).join('\n').toStdString(), c.Errors.join('\n').toStdString())
            << c.Expression;
    EXPECT_FALSE(ErrorsOf(QString(100'000, '(') + 'a' + QString(100'000, ')')).isEmpty());
    EXPECT_FALSE(ErrorsOf('a' + QString("{1}").repeated(10'000)).isEmpty());
}

TEST(RegExpr, StepsBackAndForth) {
    TcxRegExpr regExpr;
    EXPECT_THROW(regExpr.Restart(), Exception);
    regExpr.Compile("\\d\\d/\\d\\d");
    EXPECT_FALSE(regExpr.StepBack());
    EXPECT_EQ(regExpr.FilterText("1x2-/34"), "12/34");
    EXPECT_TRUE(regExpr.AtFinal());
    EXPECT_TRUE(regExpr.StepBack());
    EXPECT_FALSE(regExpr.AtFinal());
    EXPECT_EQ(regExpr.FilterText("56"), "5");
    regExpr.Restart();
    EXPECT_TRUE(regExpr.AtStart());
}

TEST(RegExpr, KnowsWhatMustFollow) {
    const struct {
        const char *Expression, *Typed, *Forced;
    } cases[] = {
        {"\\d\\d/\\d\\d", "12", "."},    {"\\d\\d/\\d\\d", "1", ""}, {"'+1-'\\d'-'\\d", "", "+1-"},
        {"'+1-'\\d'-'\\d", "+1-5", "-"}, {"a(bc)?", "a", ""}, // complete
        {"a(bc)?", "ab", "c"},           {"a(bc|bd)", "a", "b"},
    };
    TRegionalSettings settings;
    settings.DateSeparator = '.';
    SetRegional(settings);
    for (const auto& [expression, typed, forced] : cases) {
        TcxRegExpr regExpr;
        regExpr.Compile(expression);
        regExpr.FilterText(typed);
        EXPECT_EQ(regExpr.ForcedText(), forced) << expression << ' ' << typed;
    }
}

} // namespace
