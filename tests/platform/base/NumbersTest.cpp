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

TEST(Numbers, FloatsFromText) {
    const struct {
        const char* Text;
        double Value;
    } cases[] = {{" 12.5 ", 12.5}, {"1e", 1},     {"1e-", 1},     {"-2.5E-1", -0.25}, {".", 0},    {"5.", 5},
                 {".5", 0.5},      {"1,000", -9}, {"inf", -9},    {"", -9},           {"-", -9},   {"e5", -9},
                 {"1 2", -9},      {"1e999", -9}, {"1e-999", -9}, {"0.1", 0.1},       {"0e999", 0}};
    for (const auto& [text, expected] : cases) {
        double value = -9;
        TextToFloat(text, value);
        EXPECT_EQ(value, expected) << text;
    }
    EXPECT_THROW(StrToFloat("x"), EConvertError);
}

TEST(Numbers, FloatsToText) {
    const struct {
        double Value;
        TFloatFormat Format;
        int Precision, Digits;
        const char* Text;
    } cases[] = {{0.1 + 0.2, TFloatFormat::General, 15, 0, "0.3"},
                 {-1234567.875, TFloatFormat::General, 15, 0, "-1234567.875"},
                 {1e15, TFloatFormat::General, 15, 0, "1E15"},
                 {0.0001, TFloatFormat::General, 15, 0, "0.0001"},
                 {0.000012, TFloatFormat::General, 15, 0, "1.2E-5"},
                 {199.96, TFloatFormat::General, 4, 0, "200"},
                 {1234.5, TFloatFormat::Exponent, 3, 2, "1.23E+03"},
                 {2.675, TFloatFormat::Fixed, 15, 2, "2.68"},
                 {-0.001, TFloatFormat::Fixed, 15, 2, "0.00"},
                 {999999.995, TFloatFormat::Number, 15, 2, "1,000,000.00"},
                 {-1234.5, TFloatFormat::Currency, 15, 2, "($1,234.50)"}};
    for (const auto& [value, format, precision, digits, text] : cases)
        EXPECT_EQ(FloatToStrF(value, format, precision, digits), text);
}

TEST(Numbers, FormatFloat) {
    const struct {
        const char* Format;
        TVariant Value;
        const char* Text;
    } cases[] = {{"#,##0.00;(#,##0.00)", -1234.5, "(1,234.50)"},
                 {"#,##0", qint64(1234567890123456), "1,234,567,890,123,456"},
                 {"0", qint64(9223372036854775807), "9223372036854775807"},
                 {"0.00", 1234567.25f, "1234567.25"},
                 {"$,0.00;($,0.00)", 1234567.891, "$1,234,567.89"},
                 {",0.", 1234.5, "1,235"},
                 {"SUM=0.00;SUM=-0.00", -2, "SUM=-2.00"},
                 {"0.00;-0.00", -0.001, "0.00"},
                 {"0.0;;'none'", 0.01, "none"},
                 {"0.0;;'none'", -1.25, "-1.3"},
                 {"#.##", 0, ""},
                 {"#.##", 0.5, ".5"},
                 {"000-00", 12345, "123-45"},
                 {"000-00", 7, "000-07"},
                 {"00000,", 1234, "01,234"},
                 {"0.00E+00", 123456, "1.23E+05"},
                 {"0.0E-0", 99.96, "1.0E2"},
                 {"0' kr.'", 2.5, "3 kr."},
                 {"", 0.25, "0.25"},
                 {";-0", 3, "3"},
                 {"0.00", 1e20, "1E20"}};
    for (const auto& [format, value, text] : cases)
        EXPECT_EQ(FormatFloat(format, value), text) << format << " of " << VarToStr(value).toStdString();
}
