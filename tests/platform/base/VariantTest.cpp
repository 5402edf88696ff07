#include "Variant.h"
#include "Exceptions.h"

#include <gtest/gtest.h>

namespace {

const TVariant Null = TVariant::Null();
const TVariant Empty;

QString ErrorOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const EVariantError& error) {
        return error.Message();
    }
    return {};
}

std::string Shown(const TVariant& value) {
    return "kind " + std::to_string(int(value.Kind())) + ": " + VarToStr(value).toStdString();
}

} // namespace

TEST(Variant, ConvertsToEveryKind) {
    const TDateTime noon = 45417.5;
    const struct {
        TVariant From;
        TVariant To; // says the kind too
    } cases[] = {{2.5, 2},
                 {3.5, 4},
                 {"-2.5", -2},
                 {TVariant::Currency(25000), 2},
                 {true, 1},
                 {"9007199254740993", qint64(9007199254740993)},
                 {Empty, 0},
                 {Empty, ""},
                 {Empty, false},
                 {"12", quint8(12)},
                 {" true ", true},
                 {"0.0", false},
                 {" 1.25 ", 1.25},
                 {0.07, TVariant::Currency(700)},
                 {"922337203685477.5807", TVariant::Currency(9223372036854775807)},
                 {TVariant::Currency(-700), "-0.07"},
                 {0.1f, "0.1"},
                 {0.1f, 0.1},
                 {16777215.0f, 16777215.0},
                 {1234567.25f, "1234567.25"},
                 {std::numeric_limits<float>::max(), double(std::numeric_limits<float>::max())},
                 {1e20f, "1E20"},
                 {1.0 / 3, "0.333333333333333"},
                 {false, "False"},
                 {TVariant::Date(noon), "5/5/2024 12:00:00 PM"},
                 {TVariant::Date(45417), "5/5/2024"},
                 {TVariant::Date(0.5), "12:00:00 PM"},
                 {"5/5/2024 12:00", TVariant::Date(noon)},
                 {"5 5 24", TVariant::Date(45417)},
                 {TVariant::Date(-1.25), TTimeStamp{1899, 12, 29, 6}},
                 {TTimeStamp{1899, 12, 29, 6}, -1.25},
                 {"0.125", TDecimal(125, 3)},
                 {TDecimal(125, 3), "0.125"}};
    for (const auto& [from, to] : cases) {
        const TVariant result = from.ConvertTo(to.Kind());
        EXPECT_EQ(result.Kind(), to.Kind());
        EXPECT_TRUE(result == to) << Shown(from) << " gave " << Shown(result);
    }
    EXPECT_EQ(VarToStr(Null), "");
    EXPECT_EQ(VarToStr(QByteArray("\xFF\xD8")), "");
    EXPECT_EQ(VarToStr(TVariant("-12345678901234567890.12").ToDecimal()), "-12345678901234567890.12");
}

TEST(Variant, RefusesWhatDoesNotFit) {
    EXPECT_EQ(ErrorOf([] { Null.ToInteger(); }),
              "Could not convert variant of type (Null) into type (Integer)");
    const struct {
        TVariant From;
        TVarKind To;
    } cases[] = {{300, TVarKind::Byte},
                 {-1, TVarKind::LongWord},
                 {9.3e18, TVarKind::Int64},
                 {std::nan(""), TVarKind::Integer},
                 {1e300, TVarKind::Single},
                 {1e300, TVarKind::Currency},
                 {"x", TVarKind::Double},
                 {"2/30/2024", TVarKind::Date},
                 {TTimeStamp(), TVarKind::Date},
                 {TVariant::Date(-700000), TVarKind::String},
                 {QByteArray("12"), TVarKind::String},
                 {"12", TVarKind::Bytes},
                 {Null, TVarKind::String},
                 {TVariant::Array(0, 1), TVarKind::String}};
    for (const auto& [from, to] : cases)
        EXPECT_THROW(from.ConvertTo(to), EVariantError) << int(from.Kind()) << " to " << int(to);
}

TEST(Variant, Order) {
    // Each is less than the next.
    const std::vector<std::vector<TVariant>> rows = {
        {Null, Empty, ""},
        {Null, Empty, false, true},
        {Null, Empty, -1, 0, 0.5, true, 2, quint32(4000000000)},
        {qint64(9007199254740992), "9007199254740993"},
        {"9", 12, "12.5", TVariant::Currency(126000)},
        {"B", "a", TVariant::OleStr("b")},
        {TVariant::Date(45417), "5/5/2024 12:00", TVariant::Date(45418), TTimeStamp{2024, 5, 6, 1}},
        {TDecimal(-2, 0), TDecimal(-1, 0), 0, 0.1, TDecimal(11, 2), "0.12", 1},
        {QByteArray("a"), QByteArray("b")}};
    for (const auto& row : rows) {
        for (size_t i = 0; i < row.size(); ++i) {
            EXPECT_TRUE(row[i] == row[i]);
            if (i > 0) {
                EXPECT_TRUE(row[i - 1] < row[i]) << Shown(row[i - 1]) << " < " << Shown(row[i]);
                EXPECT_FALSE(row[i - 1] == row[i]);
            }
        }
    }
    EXPECT_TRUE(TVariant("12") == 12);
    EXPECT_TRUE(TVariant::Currency(700) == 0.07);
    EXPECT_THROW((void)(TVariant("x") == 12), EVariantError);
    EXPECT_THROW((void)(TVariant::Array(0, 1) == 12), EVariantError);
}

TEST(Variant, SumsAndAverages) {
    const struct {
        TVariant Result, Expected;
    } cases[] = {{TVariant(qint16(30000)) + qint16(30000), 60000},
                 {TVariant(2147483647) + 1, qint64(2147483648)},
                 {TVariant(qint64(1)) + 1, qint64(2)},
                 {TVariant(std::numeric_limits<qint64>::max()) + 1, 9223372036854775808.0},
                 {TVariant(1) + 0.5, 1.5},
                 {TVariant::Currency(700) + 1, TVariant::Currency(10700)},
                 {TVariant::Date(45417) + 0.5, TVariant::Date(45417.5)},
                 {TVariant(1) + Null, Null},
                 {TVariant(7) / 2, 3.5},
                 {TVariant::Currency(700) / 7, TVariant::Currency(100)},
                 {TVariant::Date(45417) / 2, TVariant::Date(22708.5)},
                 {Null / 2, Null}};
    for (const auto& [result, expected] : cases) {
        EXPECT_EQ(result.Kind(), expected.Kind()) << Shown(expected);
        EXPECT_TRUE(result == expected) << Shown(result) << " for " << Shown(expected);
    }
    EXPECT_THROW(TVariant("1") + "2", EVariantError);
    EXPECT_THROW(TVariant(1) / 0, EVariantError);
    EXPECT_THROW(TVariant::Currency(std::numeric_limits<qint64>::max()) + 1, EVariantError);
}

TEST(Variant, ArraysAreCopiedByValue) {
    TVariant array = TVariant::Array(1, 2);
    array[1] = "a";
    TVariant copy = array;
    copy[1] = TVariant::Array({1, Null});
    EXPECT_TRUE(array[1] == "a");
    EXPECT_TRUE(copy[1][0] == 1);
    EXPECT_TRUE(VarIsEmpty(copy[2]));
    EXPECT_EQ(ErrorOf([&] { array[0]; }), "Variant array index out of bounds (0)");
    EXPECT_EQ(TVariant::Array(0, -1).HighBound(), -1);
    EXPECT_THROW(TVariant(5).HighBound(), EVariantError);
}
