// How a tree of conditions is stored.

#include "cxFilterWrapper.h"
#include "cxVariantStreams.h"

#include "Exceptions.h"
#include "FormText.h"
#include "Guards.h"
#include "Streams.h"

namespace {

// Stands in front of the root's join kind. The oldest files have neither and begin with the number of nodes.
constexpr qint32 JoinKindFollows = -1;

void WriteList(TStream& stream, const TcxFilterCriteriaItemList& list) {
    stream.WriteValue(list.JoinKind());
    stream.WriteValue(qint32(list.ItemCount()));
    for (int i = 0; i < list.ItemCount(); ++i) {
        const TcxCustomFilterCriteriaItem* node = list.ItemAt(i);
        stream.WriteValue(node->IsList());
        if (node->IsList()) {
            WriteList(stream, static_cast<const TcxFilterCriteriaItemList&>(*node));
            continue;
        }
        const auto& item = static_cast<const TcxFilterCriteriaItem&>(*node);
        stream.WriteValue(item.OperatorCode());
        WriteStreamString(stream, item.DisplayValue());
        stream.WriteValue(qint32(item.OwnerCriteria().ItemToStreamID(item.TargetItem())));
        WriteTaggedVariant(stream, item.Value());
    }
}

template <class T>
T ReadCode(TStream& stream, T last) {
    const quint8 code = stream.ReadValue<quint8>();
    if (code > last)
        throw EReadError();
    return T(code);
}

void ReadCriterion(TStream& stream, TcxFilterCriteriaItemList& list) {
    const auto code = ReadCode(stream, TcxFilterOperatorCode(FilterOperatorCount - 1));
    const QString displayValue = ReadStreamString(stream);
    const TcxFilterItemLink item = list.OwnerCriteria().StreamIDToItem(stream.ReadValue<qint32>());
    const TVariant value = ReadTaggedVariant(stream);
    list.AddCriterion(item, code, value, displayValue);
}

void ReadNodes(TStream& stream, TcxFilterCriteriaItemList& list, qint32 count, int depth) {
    for (qint32 i = 0; i < count; ++i) {
        if (stream.ReadValue<bool>()) {
            if (depth == MaxStreamDepth)
                throw EReadError(); // the nodes read so far stay, and can be stored again
            TcxFilterCriteriaItemList* nested = list.AddSubList(ReadCode(stream, fjkNotOr));
            ReadNodes(stream, *nested, stream.ReadValue<qint32>(), depth + 1);
        } else {
            ReadCriterion(stream, list);
        }
    }
}

} // namespace

void TcxFilterCriteria::WriteToStream(TStream& stream) const {
    stream.WriteValue(JoinKindFollows);
    WriteList(stream, *Root_);
}

void TcxFilterCriteria::ReadFromStream(TStream& stream) {
    Update([&] {
        ClearItems();
        qint32 count = stream.ReadValue<qint32>();
        if (count == JoinKindFollows) {
            Root_->ChangeBoolOperator(ReadCode(stream, fjkNotOr));
            count = stream.ReadValue<qint32>();
        }
        ReadNodes(stream, *Root_, count, 0);
    });
}

void TcxFilterCriteria::WriteAsComponent(TStream& stream) {
    const auto wrapper = NewOwned<TFilterWrapper>(this);
    const TcxHeldValue<bool> alone(this, WrittenAlone_, true);
    WriteStreamString(stream, WriteFormText(wrapper.get()));
}

void TcxFilterCriteria::ReadAsComponent(TStream& stream) {
    Update([&] {
        const auto wrapper = NewOwned<TFilterWrapper>(this);
        ReadFormText(ReadStreamString(stream), wrapper.get());
    });
}
