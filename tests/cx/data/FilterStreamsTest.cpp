#include "TestFilter.h"

#include "Exceptions.h"

#include <gtest/gtest.h>

#include <random>

namespace {

QByteArray Hex(const char* bytes) {
    return QByteArray::fromHex(bytes);
}

TEST(FilterStreams, HoldTheWholeTree) {
    const auto filter = NewOwned<TTestFilter>();
    filter->Root().ChangeBoolOperator(fjkOr);
    filter->Add(2, focLike, "a%");
    TcxFilterCriteriaItemList& nested = *filter->Root().AddSubList(fjkNotAnd);
    filter->Add(nested, 3, focBetween, TVariant::Array({10, 300}), "10;300");
    filter->Add(nested, 1, focEqual, TVariant::Null());
    const QByteArray stored = Hex("FFFFFFFF010200000000060200000061250200000006026125010202000000000806000000"
                                  "31303B33303003000000010202020A032C01000005000000626C616E6B0100000000");
    EXPECT_EQ(stored.size(), 71);
    EXPECT_EQ(filter->Stored(), stored);

    const auto read = NewOwned<TTestFilter>();
    read->Add(1, focLess, 1);
    read->Load(stored);
    EXPECT_EQ(read->Stored(), stored);
    EXPECT_EQ(read->BuildCaption(), filter->BuildCaption());
}

TEST(FilterStreams, TakeEveryForm) {
    const struct {
        const char *Stored, *Expression;
    } cases[] = {{"FFFFFFFF0000000000", ""},
                 {"FFFFFFFF0300000000", "NOT ()"},
                 {"FFFFFFFF00FBFFFFFF", ""}, // fewer than no nodes
                 {"00000000", ""},           // without the join kind
                 {"0100000000000100000035030000000205", "(Price = 5)"},
                 {"FFFFFFFF000100000000000100000035030000000205", "(Price = 5)"}};
    const auto filter = NewOwned<TTestFilter>();
    for (const auto& [stored, expression] : cases) {
        filter->Load(Hex(stored));
        EXPECT_EQ(filter->BuildFilterExpression(), expression) << stored;
    }
}

// What stands before the damage stays, and its change is told once.
TEST(FilterStreams, RefuseWhatIsDamaged) {
    const QByteArray good = Hex("FFFFFFFF0002000000000001000000350300000002 05");
    const struct {
        const char* Name;
        QByteArray Rest;
    } cases[] = {{"nothing more", {}},
                 {"unknown kind of value", Hex("0000000000000100000013")},
                 {"unknown operator", Hex("0018000000000100000000")},
                 {"unknown join kind", Hex("010400000000")},
                 {"text of negative length", Hex("0000FFFFFFFF0100000000")},
                 {"text longer than the stream", Hex("0000FFFFFF7F0100000000")},
                 {"too many elements", Hex("000000000000010000000104FFFFFF7F00")},
                 {"lists too deep", Hex("010001000000").repeated(100'000)},
                 {"values too deep", Hex("00000000000001000000") + Hex("010201").repeated(100'000)}};
    for (const auto& [name, rest] : cases) {
        int changes = 0; // one more when the filter goes
        const auto filter = NewOwned<TTestFilter>();
        filter->OnChanged = [&](QObject*) { ++changes; };
        EXPECT_THROW(filter->Load(good + rest), EReadError) << name;
        EXPECT_TRUE(filter->BuildFilterExpression().startsWith("(Price = 5)")) << name;
        EXPECT_EQ(changes, 1) << name;
    }
}

class TRandomTree {
public:
    explicit TRandomTree(unsigned seed) : Random_(seed) {}

    void Fill(TTestFilter& filter, TcxFilterCriteriaItemList& list, int depth) {
        for (int i = Below(4); i > 0; --i)
            if (depth < 4 && Below(3) == 0)
                Fill(filter, *list.AddSubList(TcxFilterJoinKind(Below(4))), depth + 1);
            else
                filter.Add(list, Below(5) - 1, TcxFilterOperatorCode(Below(FilterOperatorCount)), Value(0),
                           Text());
    }

    TVariant Value(int depth) {
        switch (Below(depth < 3 ? 13 : 12)) {
        case 0:
            return TVariant::Null();
        case 1:
            return {};
        case 2:
            return Below(2) == 0;
        case 3:
            return int(Random_()) >> Below(32);
        case 4:
            return qint16(Random_());
        case 5:
            return qint64(Random_()) << Below(32);
        case 6:
            return std::ldexp(double(int(Random_())), Below(200) - 100);
        case 7:
            return float(int(Random_()));
        case 8:
            return TVariant::Currency(int(Random_()));
        case 9:
            return TVariant::Date(Below(100'000) + 0.25);
        case 10:
            return TVariant::OleStr(Text());
        case 11:
            return Text();
        default: {
            std::vector<TVariant> items;
            for (int i = Below(4); i > 0; --i)
                items.push_back(Value(depth + 1));
            return TVariant::Array(std::move(items));
        }
        }
    }

private:
    int Below(int count) { return int(Random_() % unsigned(count)); }
    QString Text() { return QStringLiteral("aü'%;€").sliced(0, Below(7)).repeated(Below(60)); }

    std::mt19937 Random_;
};

TEST(FilterStreams, BringBackAnyTree) {
    for (unsigned seed = 0; seed < 500; ++seed) {
        const auto filter = NewOwned<TTestFilter>(), read = NewOwned<TTestFilter>();
        TRandomTree(seed).Fill(*filter, filter->Root(), 0);
        read->Load(filter->Stored());
        ASSERT_EQ(read->Stored(), filter->Stored()) << seed;
        ASSERT_EQ(read->BuildCaption(), filter->BuildCaption()) << seed;
    }
}

} // namespace
