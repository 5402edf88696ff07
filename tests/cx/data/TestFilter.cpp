#include "TestFilter.h"

#include "Streams.h"

class TTestFilter::TItem : public TcxFilterCriteriaItem {
public:
    TVariant RecordValue(int record) const override {
        const auto& values = Filter().Records.at(record);
        return ItemLink().Number() >= 0 && ItemLink().Number() < int(values.size())
                   ? values[ItemLink().Number()]
                   : TVariant::Null();
    }
    QString ItemCaption() const override { return ItemName(); }
    QString ItemName() const override {
        const int item = ItemLink().Number();
        return item >= 0 && item < int(Filter().Names.size()) ? Filter().Names[item] : QString();
    }

private:
    const TTestFilter& Filter() const { return static_cast<TTestFilter&>(OwnerCriteria()); }
};

std::unique_ptr<TcxFilterCriteriaItem> TTestFilter::MakeItem() {
    return std::make_unique<TItem>();
}

QByteArray TTestFilter::Stored() const {
    TMemoryStream stream;
    WriteToStream(stream);
    return stream.Content();
}

void TTestFilter::Load(const QByteArray& bytes) {
    TMemoryStream stream(bytes);
    ReadFromStream(stream);
}
