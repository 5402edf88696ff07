#include "StVInfo.h"

#include "Regional.h"

#include <QDir>
#include <gtest/gtest.h>

TEST(Version, OfTheProgram) {
    const auto version = NewOwned<TStVersionInfo>(nullptr);
    version->SetFileName("");
    EXPECT_EQ(version->GetFileVersionText(), "1.3.2.40");
    EXPECT_EQ(version->FileVersionNumber(), 1.3);

    TRegionalSettings german;
    german.DecimalSeparator = ',';
    SetRegional(german);
    EXPECT_EQ(version->FileVersionNumber(), 1.3);
}

TEST(Version, HasAFixedPartAndALanguage) {
    const auto version = NewOwned<TStVersionInfo>(nullptr);
    const TVersionBlock& block = version->Block();
    EXPECT_EQ(block.FileVersion, 0x0001'0003'0002'0028u);
    EXPECT_EQ(block.FileType, 1u);
    EXPECT_EQ(block.FileFlags & block.FileFlagsMask, 0u);
    EXPECT_TRUE(block.FileDate.isValid());
    EXPECT_EQ(block.Translations.size(), 1);
    EXPECT_EQ(version->LanguageName(), "English (United States)");
}

TEST(Version, ErrorsTellWhatIsMissing) {
    const auto version = NewOwned<TStVersionInfo>(nullptr);
    const auto errorOf = [](const auto& action) {
        try {
            action();
        } catch (const EStVersionInfoError& error) {
            EXPECT_FALSE(error.Message().isEmpty());
            return error.ErrorCode();
        }
        return 0;
    };
    EXPECT_EQ(errorOf([&] { version->NamedText("Colour"); }), 134);
    EXPECT_EQ(errorOf([&] { version->SetFileName("/no/such/file"); }), 73);
    version->SetFileName("/bin/sh");
    EXPECT_EQ(errorOf([&] { version->GetFileVersionText(); }), 100);

    version->SetFileName("");
    const TVersionBlock whole = version->Block();
    const auto other = NewOwned<TStVersionInfo>(nullptr);
    TVersionBlock incomplete = whole;
    incomplete.Translations.clear();
    SetVersionBlock(incomplete);
    EXPECT_EQ(errorOf([&] { other->GetFileVersionText(); }), 101);
    SetVersionBlock(whole);
    EXPECT_EQ(other->GetFileVersionText(), "1.3.2.40");
}
