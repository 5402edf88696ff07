#include "Numbers.h"
#include "Exceptions.h"

#include <gtest/gtest.h>

TEST(Numbers, WholeNumbersFromText) {
    const struct {
        const char* Text;
        int Value;
    } cases[] = {{" 12", 12},
                 {"12 ", 7},
                 {"$FF", 255},
                 {"0x10", 16},
                 {"2147483648", 7},
                 {"-$10", -16},
                 {"-2147483648", INT_MIN},
                 {"$FF000005", -0xFFFFFB},
                 {"$100000000", 7},
                 {"", 7},
                 {"-", 7},
                 {"$", 7},
                 {"99999999999999999999", 7}};
    for (const auto& [text, value] : cases)
        EXPECT_EQ(StrToIntDef(text, 7), value) << text;
    EXPECT_THROW(StrToInt("x"), EConvertError);
}

TEST(Numbers, RoundingToTheNearest) {
    EXPECT_EQ(MulDiv(-5, 1, 2), -3);
    EXPECT_EQ(MulDiv(5, 1, -2), -3);
    EXPECT_EQ(MulDiv(2000000000, 3, 4), 1500000000);
    EXPECT_EQ(MulDiv(1, 1, 0), -1);
    EXPECT_EQ(Round(2.5), 2);
    EXPECT_EQ(Round(3.5), 4);
}
