#include "Exceptions.h"
#include "Fuzz.h"
#include "Streams.h"
#include "cxFilterCriteria.h"

namespace {

// Its one record has a value for each item, of a kind that goes by the item's number.
class TFilter : public TcxFilterCriteria {
public:
    int ItemToStreamID(const TcxFilterItemLink& item) const override { return item.Number(); }
    TcxFilterItemLink StreamIDToItem(int id) const override { return TcxFilterItemLink::ByNumber(id); }

protected:
    std::unique_ptr<TcxFilterCriteriaItem> MakeItem() override {
        class TItem : public TcxFilterCriteriaItem {
            TVariant RecordValue(int) const override {
                switch (ItemLink().Number() & 7) {
                case 0:
                    return TVariant::Null();
                case 1:
                    return 5;
                case 2:
                    return "5/1/2024";
                case 3:
                    return 0.1;
                case 4:
                    return TVariant::Currency(-12345);
                case 5:
                    return TVariant::Date(45000.5);
                case 6:
                    return true;
                default:
                    return TVariant::Array({1, "a"});
                }
            }
            QString ItemCaption() const override { return ItemName(); }
            QString ItemName() const override { return QString::number(ItemLink().Number()); }
        };
        return std::make_unique<TItem>();
    }
};

QByteArray Stored(const TcxFilterCriteria& filter) {
    TMemoryStream stream;
    filter.WriteToStream(stream);
    return stream.Content();
}

void Read(TcxFilterCriteria& filter, const QByteArray& bytes) {
    TMemoryStream stream(bytes);
    filter.ReadFromStream(stream);
}

template <class F>
void MayRaise(F function) {
    try {
        function();
    } catch (const EVariantError&) {
        // values that do not compare, or have no text
    }
}

} // namespace

std::vector<QByteArray> Seeds() {
    const auto filter = NewOwned<TFilter>();
    TcxFilterCriteriaItemList& nested = *filter->Root().AddSubList(fjkNotAnd);
    const TVariant values[] = {TVariant::Null(),
                               7,
                               1000,
                               100'000,
                               1.5,
                               1.5f,
                               "%a_",
                               TVariant::OleStr("b"),
                               false,
                               TVariant(),
                               TVariant::Currency(5),
                               TVariant::Date(45000),
                               TVariant::Array({10, 300}),
                               TVariant::Array({"x", TVariant::Array({1}), QString(300, 'y')})};
    for (int code = focEqual; code < FilterOperatorCount; ++code)
        for (int item = 0; item < 2; ++item)
            (item ? nested : filter->Root())
                .AddCriterion(TcxFilterItemLink::ByNumber(code + item), TcxFilterOperatorCode(code),
                              values[size_t(code * 2 + item) % std::size(values)], "a;b");
    return {Stored(*filter),
            QByteArray::fromHex("FFFFFFFF010200000000060200000061250200000006026125010202000000000806000000"
                                "31303B33303003000000010202020A032C01000005000000626C616E6B0100000000"),
            QByteArray::fromHex("0100000000000100000035030000000205"),
            QByteArray::fromHex("3F000000") + QByteArray(1500, '\1')}; // too deep
}

// What could be read can be asked, put in words, written and read again.
int TestOneInput(const uint8_t* data, size_t size) {
    const auto filter = NewOwned<TFilter>();
    try {
        Read(*filter, QByteArray(reinterpret_cast<const char*>(data), qsizetype(size)));
    } catch (const EReadError&) {
        // a part of the tree may be there
    }
    MayRaise([&] { filter->IsSatisfiedByRecord(0); });
    filter->SetOptions(fcoSoftCompare | fcoCaseInsensitive | fcoShowOperatorDescription);
    filter->IsSatisfiedByRecord(0);
    filter->BuildCaption();
    MayRaise([&] { filter->BuildFilterExpression(); });

    const QByteArray stored = Stored(*filter);
    const auto copy = NewOwned<TFilter>();
    Read(*copy, stored);
    Require(Stored(*copy) == stored, "what was written reads in another way");
    return 0;
}
