#include "cxRecordOrder.h"

#include "KeySort.h"
#include "cxCustomDataController.h"

#include "Text.h"

namespace {

// NullKey stands for Null only. Values have at least LeastKey, which the two least possible keys share.
constexpr quint64 NullKey = 0;
constexpr quint64 LeastKey = 1;

int Sign(quint64 a, quint64 b) {
    return int(a > b) - int(a < b);
}

} // namespace

struct TcxRecordOrder::TField {
    const TcxCustomDataController& Controller;
    const TcxCustomDataField& Field;
    bool Descending;
    TcxFieldComparison Comparison;

    std::vector<quint64> Keys{};  // by record; the greater value never has the lesser key
    bool KeysDecide = false;      // equal keys mean equal values
    std::vector<QString> Texts{}; // by record, where texts are compared; null for Null

    // Whether all values with this key are equal.
    bool Decides(quint64 key) const { return key == NullKey || (KeysDecide && key != LeastKey); }

    int Compare(int record1, int record2) const {
        const int result = CompareAscending(record1, record2);
        return Descending ? (result < 0) - (result > 0) : result;
    }

    int CompareAscending(int record1, int record2) const {
        const bool arePrepared = record1 >= 0 && record2 >= 0; // unlike scratch records
        if (arePrepared && !Keys.empty()) {
            const quint64 key1 = Keys[record1], key2 = Keys[record2];
            if (key1 != key2)
                return Sign(key1, key2);
            if (Decides(key1))
                return 0;
        }
        if (arePrepared && !Texts.empty())
            return Comparison.CompareTexts(Texts[record1], Texts[record2]);
        if (Comparison.Way == TcxFieldComparison::Storage)
            return Controller.Storage().CompareRecords(record1, record2, Field.ActualValueDef());
        return Controller.Fields().Has(Field) ? Controller.CompareRecords(record1, record2, Field)
                                              : 0; // an earlier comparison freed it: all is sorted again
    }

    void PrepareKeys(const std::vector<int>& records) {
        if (Comparison.Way == TcxFieldComparison::Storage)
            PrepareValueKeys(records);
        else if (Comparison.Way == TcxFieldComparison::Texts)
            PrepareTexts(records);
    }

    void PrepareValueKeys(const std::vector<int>& records) {
        const TcxDataStorage& storage = Controller.Storage();
        const TcxValueDef* def = Field.ActualValueDef();
        Keys.assign(storage.RecordCount(), NullKey);
        KeysDecide = true;
        for (const int record : records)
            if (const void* data = storage.DataOf(record, def)) {
                quint64 key = 0;
                KeysDecide &= def->ValueType()->SortKey(data, key);
                Keys[record] = std::max(key, LeastKey);
            }
    }

    void PrepareTexts(const std::vector<int>& records) {
        Texts.assign(Controller.StoredRecordCount(), {});
        if (!Comparison.AnsiSort)
            Keys.assign(Texts.size(), NullKey);
        for (const int record : records) {
            Texts[record] = Comparison.TextOf(Controller, Field, record);
            if (!Comparison.AnsiSort && !Texts[record].isNull())
                Keys[record] = std::max(TextSortKey(Texts[record]), LeastKey);
        }
    }
};

TcxRecordOrder::TcxRecordOrder() = default;

TcxRecordOrder::TcxRecordOrder(const TcxCustomDataController& controller, const TcxSortingFieldList& fields) {
    for (const auto& [field, order] : fields.Entries())
        Fields_.push_back(std::unique_ptr<TField>(
            new TField{controller, *field, order == soDescending, controller.ComparisonOf(*field)}));
}

TcxRecordOrder::~TcxRecordOrder() = default;
TcxRecordOrder& TcxRecordOrder::operator=(TcxRecordOrder&&) noexcept = default;

void TcxRecordOrder::PrepareKeys(const std::vector<int>& records) {
    for (const auto& field : Fields_)
        field->PrepareKeys(records);
}

void TcxRecordOrder::DropKeys() {
    for (const auto& field : Fields_) {
        field->Keys = {};
        field->Texts = {};
    }
}

int TcxRecordOrder::CompareField(int index, int record1, int record2) const {
    return Fields_[index]->Compare(record1, record2);
}

int TcxRecordOrder::Compare(int record1, int record2) const {
    return CompareFrom(0, record1, record2);
}

int TcxRecordOrder::CompareFrom(int index, int record1, int record2) const {
    if (record1 == record2)
        return 0;
    for (int i = index; i < Count(); ++i)
        if (const int result = Fields_[i]->Compare(record1, record2))
            return result;
    return record1 < record2 ? -1 : 1;
}

void TcxRecordOrder::Sort(std::vector<int>& records) const {
    std::vector<TcxKeyedRecord> items;
    items.reserve(records.size());
    for (const int record : records)
        items.push_back({quint64(record), record});
    if (!std::ranges::is_sorted(records))
        SortByKeys(items);
    SortFrom(0, items);
    std::ranges::transform(items, records.begin(), &TcxKeyedRecord::Record);
}

// Sorts items that are in storage order and equal by the fields before this one. The next field only sorts
// those that are equal by this one, too.
void TcxRecordOrder::SortFrom(int index, std::span<TcxKeyedRecord> items) const {
    if (index == Count() || items.size() < 2)
        return;
    const TField& field = *Fields_[index];
    const auto sortByComparing = [this, index](std::span<TcxKeyedRecord> run) {
        MergeSort(run, [this, index](const TcxKeyedRecord& a, const TcxKeyedRecord& b) {
            return CompareFrom(index, a.Record, b.Record) < 0;
        });
    };
    if (field.Keys.empty()) {
        sortByComparing(items);
        return;
    }
    for (TcxKeyedRecord& item : items) {
        const quint64 key = field.Keys[item.Record];
        item.Key = field.Descending ? ~key : key;
    }
    SortByKeys(items);
    ForEachKey(items, [&](std::span<TcxKeyedRecord> sameKey) {
        if (field.Decides(field.Keys[sameKey.front().Record]))
            SortFrom(index + 1, sameKey);
        else if (sameKey.size() > 1)
            sortByComparing(sameKey);
    });
}
