#include "cxLikePattern.h"

#include <gtest/gtest.h>

namespace {

// The rule as it is told: the rest of the pattern is tried at each character that is left.
bool SlowMatch(const QString& text, const QString& pattern) {
    if (pattern.isEmpty())
        return text.isEmpty();
    const QString rest = pattern.sliced(1);
    if (pattern[0] == '%') {
        if (rest.isEmpty())
            return true;
        for (int start = 0; start < text.size(); ++start)
            if (SlowMatch(text.sliced(start), rest))
                return true;
        return false;
    }
    return !text.isEmpty() && (pattern[0] == '_' || pattern[0] == text[0]) && SlowMatch(text.sliced(1), rest);
}

QStringList AllTexts(const QString& letters, int maxLength) {
    QStringList texts = {""};
    for (int i = 0; i < texts.size(); ++i)
        if (texts[i].size() < maxLength)
            for (const QChar letter : letters)
                texts += texts[i] + letter;
    return texts;
}

TEST(LikePattern, MatchesByTheRule) {
    const QStringList texts = AllTexts("ab", 5), patterns = AllTexts("ab%_", 5);
    for (const QString& pattern : patterns)
        for (const QString& text : texts)
            ASSERT_EQ(LikeMatch(text, pattern, '%', '_'), SlowMatch(text, pattern))
                << text.toStdString() << " like " << pattern.toStdString();
}

TEST(LikePattern, TakesOtherWildcards) {
    EXPECT_TRUE(LikeMatch("a%b", "*%?", '*', '?'));
    EXPECT_FALSE(LikeMatch("axb", "a%b", '*', '?'));
    EXPECT_TRUE(LikeMatch("abc", "a*", '*', '*')); // for many characters when both are one
}

TEST(LikePattern, TakesACharacterAsAWhole) {
    const QString ace = QStringLiteral(u"\U0001F0A1");
    EXPECT_TRUE(LikeMatch(ace, "_", '%', '_'));
    EXPECT_TRUE(LikeMatch("a" + ace + "b", "a_b", '%', '_'));
    EXPECT_FALSE(LikeMatch(ace, "__", '%', '_'));
    EXPECT_FALSE(LikeMatch(ace + "bc", "%___c", '%', '_'));
    EXPECT_TRUE(LikeMatch(ace + ace, "%" + ace, '%', '_'));
}

TEST(LikePattern, FailsAtOnce) {
    EXPECT_FALSE(LikeMatch(QString(100'000, 'a'), "%a%a%a%a%a%a%a%a%a%a%b", '%', '_'));
}

TEST(LikePattern, TellsItsShape) {
    const struct {
        QString Text, Inner;
        TcxLikeShape Shape;
    } cases[] = {{"%%abc%", "abc", TcxLikeShape::Contains}, {"abc%", "abc", TcxLikeShape::BeginsWith},
                 {"%abc", "abc", TcxLikeShape::EndsWith},   {"a%b", "a%b", TcxLikeShape::Plain},
                 {"%%%", "%", TcxLikeShape::Plain},         {"", "", TcxLikeShape::Plain}};
    for (auto [text, inner, shape] : cases) {
        EXPECT_EQ(LikePatternShape(text, '%'), shape);
        EXPECT_EQ(text, inner);
    }
}

} // namespace
