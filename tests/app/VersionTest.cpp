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
}
