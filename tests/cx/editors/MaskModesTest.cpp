#include "cxMaskEditModes.h"

#include <gtest/gtest.h>

// Keys pressed on a mask, without an edit. Arrows and the like stand for themselves; the selection, or the
// caret, is shown in brackets: "1[2]/3_".

namespace {

QString Marked(const TcxShownText& shown) {
    return QString(shown.Text).insert(shown.SelEnd(), ']').insert(shown.SelStart(), '[');
}

TcxShownText Unmarked(QString text) {
    const int start = int(text.indexOf('['));
    text.remove('[');
    const int end = int(text.indexOf(']'));
    return {text.remove(']'), start, end};
}

// Refused keys are answered too.
QString Press(TcxMaskEditCustomMode& mode, TcxShownText shown, const QString& keys) {
    using enum TcxCaretMove;
    static const std::map<QChar, TcxCaretMove> moves{{u'←', Left}, {u'→', Right}, {u'⇤', Home}, {u'⇥', End}};
    QString refused;
    const int caretLength = dynamic_cast<TcxMaskEditStandardMode*>(&mode) ? 1 : 0;
    TcxWriting writing{shown, {}}; // what is erased is selected there
    for (const QChar key : keys) {
        const auto move = moves.find(key);
        const bool erases = key == u'⌫' || key == u'⌦';
        if (move == moves.end() && !erases) {
            const auto written = mode.Write({writing.Found, writing.Keys + key});
            shown = written.value_or(shown);
            (written ? writing.Keys : refused) += key;
            continue;
        }
        if (move != moves.end()) {
            mode.MoveCaret(shown, move->second);
            writing = {shown, {}};
            continue;
        }
        const bool isSelected = shown.SelLength() > caretLength;
        if (!writing.Keys.isEmpty() || writing.Found == shown)
            writing = {{shown.Text, shown.SelStart(), isSelected ? shown.SelEnd() : shown.SelStart()}, {}};
        if (!isSelected)
            mode.GrowGap(writing.Found, key == u'⌫');
        shown = writing.Found;
        mode.HandleDelete(shown);
    }
    return Marked(shown) + (refused.isEmpty() ? QString() : " refused " + refused);
}

struct TCase {
    const char* Mask;
    const char* Shown; // empty: as in an edit where nothing was typed
    const char* Keys;
    const char* Result;
};

void Check(const std::vector<TCase>& cases,
           const std::function<std::unique_ptr<TcxMaskEditCustomMode>(QString)>& compile) {
    for (const TCase& test : cases) {
        const auto mode = compile(test.Mask);
        TcxShownText shown{mode->MaskedText({})};
        mode->AdoptText(shown);
        if (*test.Shown)
            shown = Unmarked(test.Shown);
        EXPECT_EQ(Press(*mode, shown, test.Keys), test.Result)
            << test.Mask << " " << test.Shown << " " << test.Keys;
    }
}

TEST(MaskModes, OfFixedPositions) {
    Check(
        {
            {"00-00", "", "", "[_]_-__"},
            {"00-00", "", "12", "12-[_]_"},
            {"00-00", "", "1234", "12-34[]"},
            {"00-00", "", "1234⌫5", "12-35[]"},
            {"00-00", "", "1234←→→⌫", "12-3[_]"},
            {"00-00", "", "1a2", "12-[_]_ refused a"},
            {"00-00", "12-[3]4", "←", "1[2]-34"},
            {"00-00", "1[2]-34", "→", "12-[3]4"},
            {"00-00", "[1]2-34", "←", "[1]2-34"},
            {"00-00", "[12]-34", "→", "12[-]34"},
            {"00-00", "12[-]34", "5", "12-5[4]"},
            {"00-00", "12-3[4]", "⇥", "12-34[]"},
            {"00-00", "12-34[]", "5", "12-34[] refused 5"},
            {"00-00", "12-34[]", "⌫⌫", "12-[_]_"},
            {"00-00", "12-[3]4", "⌫", "1[_]-34"},
            {"00-00", "1[2-3]4", "⌦", "1[_]-_4"},
            {"00-00", "[12-34]", "5", "5[_]-__"},
            {"(00)", "", "1⇥⇤", "([1]_)"},
            {"(09)", "", "123⌫4", "(14)[] refused 3"},
            {">LL<LL", "", "abCD", "ABcd[]"},
            {"LL-00", "[A]B-12", "⌦", "[_]B-12"},
            {"00-00", "12[-]34", "⌦", "12-[_]4"},
            {"00-00", "12-[3]4", "⌫⌦", "1[_]-34"}, // the next part stays
            {"#00;1;0", "[-]12", "⌦", "[0]12"},
            {"LL00;1;0", "[AB]12", "⌦", "[0]012"},
            {"c", "", "२", "२[]"}, // any character
            {"", "", "x⌫⌦←→", "[] refused x"},
        },
        [](const QString& mask) { return std::make_unique<TcxMaskEditStandardMode>(mask); });
}

TEST(MaskModes, OfRegularExpressions) {
    Check(
        {
            {"\\d+", "", "1a2", "12[] refused a"},
            {"\\d\\d/\\d\\d", "", "12/34", "12/34[]"},
            {"\\d\\d/\\d\\d", "1[2]/34", "5", "15[]/34"},
            {"\\d\\d/\\d\\d", "12/34[]", "←⌫", "12/[]4"},
            {"\\d\\d/\\d\\d", "12[]/34", "⌫", "1[]/34"}, // the rest waits until the gap is filled
            {"\\d\\d/\\d\\d", "1[]2/34", "⌦", "1[]/34"},
            {"\\d\\d/\\d\\d", "1[]/34", "⇥5⌫", "1/3[] refused 5"},
            {"\\d\\d/\\d\\d", "1[2/]34", "⌦", "1[]34"},
            {"[ab]*", "ab[]ab", "⇤b⇥a", "bababa[]"},
            {"\\d\\d/\\d\\d", "1[2/3]4", "←", "1[]2/34"},
            {"\\d\\d/\\d\\d", "1[2/3]4", "→", "12/3[]4"},
            {"\\d{5}(-\\d{4})?", "[12345]-6789", "2345⇤1", "1[]2345-6789"}, // which waited behind its part
            {"[A-Z]\\d{3,5}(-\\d\\d?)?", "A[1234]-5", "13←2", "A12[]3-5"},
            {"\\d{1,2}' - '\\d\\d", "[12] - 34", "5 - ", "5 - []34"},
        },
        [](const QString& mask) { return std::make_unique<TcxMaskEditRegExprMode>(mask, true); });
}

TEST(MaskModes, OfRegularExpressionsThatCompleteThemselves) {
    Check(
        {
            {"\\d\\d/\\d\\d", "", "12", "12/[]"},
            {"\\d\\d/\\d\\d", "", "12⌫", "1[]"},
            {"\\d\\d/\\d\\d", "12/[]34", "←", "1[]2/34"},
            {"\\d\\d/\\d\\d", "1[]2/34", "→", "12/[]34"},
            {"\\d\\d/\\d\\d", "1[]/34", "→→", "1/3[]4"}, // there is a gap
            {"\\d\\d/\\d\\d", "1[2]/34", "5", "15/[]34"},
            {"\\d\\d' - '\\d\\d", "12[] - 3", "4", "12 - 4[]3"}, // before a separator is behind it
            {"\\d\\d/\\d\\d", "12[]/34", "⌫", "1[]/34"},
            {"\\d{3,5}-\\d{3,8}", "030[12]-123456", "⌦", "030[]-123456"}, // each part keeps its digits
            {"\\d{3,5}-\\d{3,8}", "030[12]-123456", "4-", "0304-[]123456"},
            {"\\d{3,5}-\\d{3,8}", "0301[]2-123456", "⌦", "0301[]-123456"},
            {"\\d{3,5}-\\d{3,8}", "03012-[]123456", "⌫", "0301[]-123456"},
            {"\\d{3,5}-\\d{3,8}", "", "03012⌫", "0301[]"},
            {"\\d{1,3}\\.\\d{1,3}\\.\\d{1,3}", "192.168.[]100", "⌫", "192.16[].100"},
            {"\\d{1,3}\\.\\d{1,3}\\.\\d{1,3}", "192.[]16.100", "255", "192.255.[]100"},
            {"\\d{1,2}:\\d\\d", "[12]:34", "9", "9[]:34"},
            {"\\d+\\.\\d+(\\.\\d+)?", "12.[3].45", "⌦", "12.[].45"}, // no other part takes its place
            {"\\d+\\.\\d+(\\.\\d+)?", "12.[3].45", "⌦7", "12.7[].45"},
            {"'+1-'\\d\\d\\d'-'\\d\\d", "", "", "+1-[]"},
            {"'+1-'\\d\\d\\d'-'\\d\\d", "", "555", "+1-555-[]"},
            {"'+1-'\\d\\d\\d'-'\\d\\d", "", "⌫", "+1-[]"},
            {"'+1-'\\d\\d\\d'-'\\d\\d", "[+1-55]5-12", "⌦", "+1-[]5-12"},
            {"'+1-'\\d\\d\\d'-'\\d\\d", "[]+1-555-12", "⌦", "+1-[]55-12"},
            {"\\d{5}(-\\d{4})?", "[12345]-6789", "2345⇤1", "1[]2345-6789"},
            {"[A-Z]\\d{3,5}(-\\d\\d?)?", "A[1234]-5", "13←2", "A12[]3-5"},
            {"\\d{1,2}' - '\\d\\d", "[12] - 34", "5 - ", "5 - []34"},
            {"\\d\\d/\\d\\d", "[12]/34", "3", "3[]/34"},
            {"'('\\d{3}') '\\d{3}'-'\\d{4}", "(5[]55) 123-4567", "252", "(525) 2[]-4567"}, // typed on
            {"'('\\d{3}') '\\d{3}'-'\\d{4}", "(5[]55) 123-4567", "252345678", "(525) 234-5678[]"},
            {"'('\\d{3}') '\\d{3}'-'\\d{4}", "[(]555) 123-4567", "2", "(2[]555) 123-4567"},
            {"\\d\\d/\\d\\d/\\d\\d", "[12]/4/56", "31", "31/[]4/56"},
        },
        [](const QString& mask) { return std::make_unique<TcxMaskEditRegExprExMode>(mask, true); });
}

TEST(MaskModes, OfPartsThatKeepTheirCharacters) {
    Check(
        {
            {"\\d+/\\d+/\\d+", "10/[]25/2023", "⌫", "1[]/25/2023"},
            {"\\d+/\\d+/\\d+", "10/25[]/2023", "⌫⌫⌫", "10[]/2023"},
            {"\\d+/\\d+/\\d+", "10/25/[]", "⌫", "10/25[]"},
            {"\\d+/\\d+/\\d+", "/[]25/2023", "⌫", "[]/25/2023"}, // nothing is before it
            {"\\d+/\\d+/\\d+", "10/2[5/]2023", "⌦", "10/2[]/2023"},
            {"\\d+/\\d+/\\d+", "10[/]25/2023", "⌦", "10[]25/2023"},
        },
        [](const QString& mask) { return std::make_unique<TcxMaskEditPartsMode>(mask, true); });
}

TEST(MaskModes, TakeWhatFitsOfAPastedText) {
    TcxMaskEditStandardMode phone("+1 (000) 000;0"), words("cc/cc"), whole("!(999) 000-0000;1;_");
    TcxMaskEditRegExprMode digits("\\d\\d/\\d\\d", true);
    TcxMaskEditRegExprExMode completed("\\d\\d/\\d\\d", true), prefixed("'+1-'\\d{3}", true);
    TcxMaskEditRegExprExMode local("\\d{3}-\\d{4}", true), area("\\d{3,5}-\\d{3,8}", true);
    const struct {
        TcxMaskEditCustomMode& Mode;
        const char *Shown, *Pasted, *Result;
    } cases[] = {
        {phone, "+1 ([_]__) ___", "(555) 12", "+1 (555) 12[_]"},
        {phone, "+1 ([_]__) ___", "55512", "+1 (555) 12[_]"},
        {phone, "+1 ([_]__) ___", "+1 (555) 123", "+1 (555) 123[]"},
        {prefixed, "+1-[]", "+1-555", "+1-555[]"},
        {prefixed, "+1-[]", "123", "+1-123[]"},
        {phone, "+1 ([5]55) 123", "x", "+1 ([5]55) 123"},
        {phone, "+1 ([_]__) ___", "+1 555 12", "+1 (555) 12[_]"},
        {whole, "([_]__) ___-____", " 555-123-4567", "(555) 123-4567[]"},
        {whole, "([_]__) ___-____", "555 123 4567", "(555) 123-4567[]"},
        {whole, "([_]__) ___-____", "555.123.45", "(555) 123-45[_]_"},
        {whole, "([_]__) ___-____", "(__5) 123-4567", "(__5) 123-4567[]"},
        {whole, "([1]23) 456-7890", "1-555-123-4567", "([1]23) 456-7890"}, // it has too many digits
        {whole, "[(123) 456-7890]", "5551234", "(555) 123-4[_]__"},
        {words, "[a]b/cd", "xy/z", "xy/z[d]"},
        {digits, "[12/34]", "5x6/7", "56/7[]"},
        {completed, "12/[]", "3456", "12/[]"}, // two digits would be lost
        {completed, "1[]", "234", "12/34[]"},
        {local, "[555]-1234", "777", "777-[]1234"},
        {local, "[555]-1234", "777-9", "777-9[]234"}, // each digit takes the place of one
        {local, "[]555-1234", "777-9876", "777-9876[]"},
        {area, "[]03012-123456", "030-5555", "[]03012-123456"}, // which are others
    };
    for (const auto& test : cases) {
        const TcxShownText shown = Unmarked(test.Shown);
        const auto pasted = test.Mode.Write({shown, test.Pasted, /*IsPasted*/ true});
        EXPECT_EQ(Marked(pasted.value_or(shown)), test.Result) << test.Shown << " " << test.Pasted;
    }
}

TEST(MaskModes, KnowWhenATextIsComplete) {
    TcxMaskEditStandardMode standard("00-99;1;_");
    TcxMaskEditRegExprMode expression("\\d\\d(-\\d)?", true);
    TcxMaskEditRegExprExMode completed("'+'\\d\\d", true);
    const struct {
        TcxMaskEditCustomMode& Mode;
        const char* Text;
        bool Accepted, IfBlankIsIgnored;
    } cases[] = {
        {standard, "12-34", true, true},  {standard, "12-__", true, true}, {standard, "1_-34", false, false},
        {standard, "__-__", false, true}, {expression, "", true, true},    {expression, "12", true, true},
        {expression, "12-", false, true}, {expression, "x", false, false}, {completed, "+", true, true},
        {completed, "", true, true},      {completed, "+1", false, true},  {completed, "+12", true, true},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(test.Mode.AcceptsText(test.Text, false), test.Accepted) << test.Text;
        EXPECT_EQ(test.Mode.AcceptsText(test.Text, true), test.IfBlankIsIgnored) << test.Text;
    }
}

} // namespace
