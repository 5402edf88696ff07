#include "Text.h"
#include "CodePages.h"
#include "UnspacedWords.h"
#include "WholeCharacters.h"

#include <QLocale>
#include <gtest/gtest.h>

TEST(Text, ChangingCaseKeepsTheLength) {
    EXPECT_EQ(UpperCase("Straße ﬁ é"), "STRAßE ﬁ É");
    EXPECT_EQ(LowerCase("ÀÇE İ"), "àçe i");
}

TEST(Text, ChangesCaseByLocale) {
    const QLocale before;
    for (const auto& [locale, upper, lower] : {std::tuple("tr_TR", "Iİ ßΆ", "ıi ßά"),
                                               {"az_AZ", "Iİ ßΆ", "ıi ßά"},
                                               {"el_GR", "II ßΆ", "ii ßά"},
                                               {"lt_LT", "II ßΆ", "ii ßά"}}) {
        QLocale::setDefault(QLocale(locale));
        EXPECT_EQ(AnsiUpperCase("ıi ßά"), upper) << locale;
        EXPECT_EQ(AnsiLowerCase("Iİ ßΆ"), lower) << locale;
    }
    QLocale::setDefault(before);
}

TEST(Text, IsTheSameWhateverItsCase) {
    const struct {
        QString A, B;
        bool Same;
    } cases[] = {
        {"izmir", "İZMİR", true},
        {"ısparta", "ISPARTA", true},
        {"İ", "ı", true},
        {"Straße", "STRAẞE", true},
        {"Straße", "Strasse", false},
        {"Σοφός", "ΣΟΦΌΣ", true},
        {"a", "ä", false},
        {"a", "aa", false},
        {"\U0001E900", "\U0001E922", true},
        {"\U0001E900", "\U0001E923", false},
    };
    for (const auto& [a, b, same] : cases) {
        EXPECT_EQ(SameText(a, b), same) << a.toStdString() << ", " << b.toStdString();
        EXPECT_EQ(BeginsWithText(a + "x", b), same) << a.toStdString() << ", " << b.toStdString();
        EXPECT_EQ(WithoutCase(a) == WithoutCase(b), same) << a.toStdString() << ", " << b.toStdString();
        EXPECT_EQ(WithoutCase(a).size(), a.size());
    }
    EXPECT_TRUE(SameName(u"Name", u"nAME"));
    EXPECT_FALSE(SameName(u"Ä", u"ä"));
}

TEST(Text, OrderByLocaleAndByCode) {
    EXPECT_LT(AnsiCompareText("apple", "Banana"), 0);
    EXPECT_LT(AnsiCompareText("école", "Eton"), 0);
    EXPECT_GT(CompareStr("apple", "Banana"), 0);
    EXPECT_EQ(AnsiCompareText("ÉCOLE", "école"), 0);
    EXPECT_NE(AnsiCompareStr("ÉCOLE", "école"), 0);
    // The locale's order has no weight for control characters, but the texts differ.
    EXPECT_NE(AnsiCompareText("a\u0001", "a"), 0);
}

TEST(CodePages, BothWays) {
    struct {
        int CodePage;
        QByteArray Bytes;
        QString Text;
    } const cases[] = {
        {0, "\xC3\xA9", "é"},      {65001, "\xC3\xA9", "é"}, {4711, "\xC3\xA9", "é"},
        {1, "\x82", "é"},          {2, "\x8E", "é"},         {874, "\xA1", "ก"},
        {932, "\x82\xA0x", "あx"}, {936, "\xD6\xD0", "中"},  {949, "\xB0\xA1", "가"},
        {950, "\xA4\xA4", "中"},   {1250, "\xB9", "ą"},      {1251, "\xC6", "Ж"},
        {1252, "\x96\x80", "–€"},  {1253, "\xC1", "Α"},      {1254, "\xF0", "ğ"},
        {1255, "\xE0", "א"},       {1256, "\xC7", "ا"},      {1257, "\xE0", "ą"},
        {1258, "\xD0", "Đ"},       {1361, "\x88\x61", "가"}, {28592, "\xB1", "ą"},
        {28605, "\xA4", "€"},
    };
    for (const auto& [codePage, bytes, text] : cases) {
        EXPECT_EQ(TextFromBytes(codePage, bytes), text) << codePage;
        EXPECT_EQ(BytesFromText(codePage, text), bytes) << codePage;
    }
}

TEST(CodePages, ReplacesWhatHasNoCounterpart) {
    EXPECT_EQ(BytesFromText(1252, "a♠b"), "a?b");
    EXPECT_EQ(BytesFromText(1252, QString("a") + QChar(0xD83D)), "a?");
    EXPECT_EQ(TextFromBytes(932, "a\x82"), "a\uFFFD");
    EXPECT_EQ(TextFromBytes(949, "a\xA2\xE8"), "a\uFFFD");
    EXPECT_EQ(TextFromBytes(1255, "\xE0\xD9z"), "א\uFFFDz");
    EXPECT_EQ(TextFromBytes(1252, QByteArray("\0a", 2)), QString(QChar(0)) + 'a');
}

TEST(CodePages, LengthOfACharacter) {
    EXPECT_EQ(CharacterLength(932, "\x82\xA0", 0), 2);
    EXPECT_EQ(CharacterLength(932, "\xB1\xA0", 0), 1);
    EXPECT_EQ(CharacterLength(932, "a\x82", 1), 1);
    EXPECT_EQ(CharacterLength(1252, "\x82\xA0", 0), 1);
    EXPECT_EQ(CharacterLength(65001, "♠", 0), 3);
}

TEST(Text, IsCutOnlyBetweenWholeCharacters) {
    const QStringList emoji = {"1\uFE0F\u20E3",
                               "\u00A9\uFE0F",
                               "\U0001F1F9\U0001F1ED",
                               "\U0001F44D\U0001F3FD",
                               "\U0001F468\u200D\U0001F467",
                               "\U0001D400\u0301"};
    for (const QString letter :
         {"e\u0301", "\u0E17\u0E35\u0E48", "\u0939\u093F"}) // the last of Thai and Hindi
        for (const QString& sign : emoji) {
            const QString text = letter + sign + sign + letter;
            TWholeCharacters characters(text);
            QStringList parts;
            for (int start = 0, end; start < text.size(); start = end) {
                end = characters.Next(start);
                parts += text.mid(start, end - start);
            }
            EXPECT_EQ(parts, (QStringList{letter, sign, sign, letter})) << text.toStdString();
        }
}

TEST(Text, WithoutBlanksTearsNoSigns) {
    for (const QString text : {"漢字。「かな」、字", "ไทย)ที่", "မြန်မာ"}) {
        TUnspacedWords words(text);
        for (int i = 0; i < text.size(); ++i)
            EXPECT_FALSE(words.IsBetween(i) && (text[i].isMark() || QString("。」、)").contains(text[i])))
                << text.toStdString() << " " << i;
    }
}
