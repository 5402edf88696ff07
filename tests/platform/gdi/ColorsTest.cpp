#include "Colors.h"

#include <gtest/gtest.h>

TEST(Colors, AreLookedUpWhenUsed) {
    static int told = 0;
    SetSysColorListener([] { told++; });
    const TColor before = GetSysColor(15);
    SetSysColor(15, clRed);
    SetSysColor(15, clRed);
    EXPECT_EQ(ToQColor(clBtnFace), QColor(Qt::red));
    EXPECT_EQ(told, 1);
    SetSysColor(15, before);
    SetSysColorListener(nullptr);

    EXPECT_EQ(ColorToRGB(clBtnFace), 0xC8D0D4u);
    EXPECT_EQ(ColorToRGB(TColor(0x02000000 | clNavy)), quint32(clNavy));
}

TEST(Colors, HaveNames) {
    const struct {
        const char* Text;
        TColor Color;
        const char* Written;
    } cases[] = {
        {"clRed", clRed, "clRed"},
        {"CLBTNFACE", clBtnFace, "clBtnFace"},
        {"$00123456", TColor(0x123456), "$00123456"},
        {"255", clRed, "clRed"},
        {"-16777201", clBtnFace, "clBtnFace"},
    };
    for (const auto& [text, color, written] : cases) {
        TColor read = clNone;
        EXPECT_TRUE(TryStringToColor(text, read)) << text;
        EXPECT_EQ(read, color) << text;
        EXPECT_EQ(ColorToString(color), written);
    }
    for (const char* text : {"", "red", "$", "$123456789", "99999999999"}) {
        TColor unchanged = clNone;
        EXPECT_FALSE(TryStringToColor(text, unchanged)) << text;
        EXPECT_EQ(unchanged, clNone) << text;
    }
}
