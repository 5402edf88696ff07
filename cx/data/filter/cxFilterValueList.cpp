#include "cxFilterValueList.h"

#include "MergeSort.h"
#include "cxCustomDataController.h"
#include "cxDistinctRecords.h"
#include "cxVariants.h"

#include "Text.h"

#include <numeric>
#include <unordered_set>

int TcxFilterValueList::IndexOfKind(TcxFilterValueItemKind kind) const {
    const auto place = std::find_if(Items_.begin(), Items_.end(),
                                    [kind](const TcxFilterValueItem& item) { return item.Kind == kind; });
    return place == Items_.end() ? -1 : int(place - Items_.begin());
}

int TcxFilterValueList::TopDividerIndex() const {
    return IndexOfKind(fviTopDivider);
}

int TcxFilterValueList::FirstValueIndex() const {
    const int index = IndexOfKind(fviValue);
    return index == -1 ? ValueCount() : index;
}

int TcxFilterValueList::IndexOfCriterion(const TcxFilterCriteriaItem* criterion) const {
    if (!criterion)
        return -1;
    const TcxFilterOperatorCode code = criterion->OperatorCode();
    if (criterion->IsNullValue(criterion->Value()) && (code == focEqual || code == focNotEqual))
        return IndexOfKind(code == focEqual ? fviBlanks : fviNonBlanks);
    const bool isText = code == focInList && SortByDisplayText; // of several values that look alike
    if (criterion->Parent() != &Criteria_.Root() || !(code == focEqual || isText))
        return IndexOfKind(fviCustom);
    int index = 0;
    if (Find(criterion->Value(), criterion->DisplayValue(), index))
        return index;
    if (isText)
        return IndexOfKind(fviCustom);
    // The filter may show the value by another text than the column does.
    const TVariant value = Criteria_.NormalizeValue(criterion->Value());
    const auto place =
        std::find_if(Items_.begin() + FirstValueIndex(), Items_.end(), [&](const TcxFilterValueItem& item) {
            return CompareVariants(Criteria_.NormalizeValue(item.Value), value) == 0;
        });
    return place == Items_.end() ? IndexOfKind(fviAll) : int(place - Items_.begin());
}

bool TcxFilterValueList::IsFull(int count) const {
    return Criteria_.MaxValueListCount > 0 && count >= Criteria_.MaxValueListCount;
}

void TcxFilterValueList::Add(TcxFilterValueItemKind kind, const TVariant& value, bool append,
                             const QString& displayText) {
    int index = ValueCount();
    if (kind == fviTopValue) {
        if (TopDividerIndex() == -1)
            Items_.insert(Items_.begin(), {fviTopDivider, TVariant::Null(), {}});
        index = TopDividerIndex();
    } else if (kind != fviValue) {
        index = FirstValueIndex();
    } else if (!append && (IsFull(ValueCount()) || Find(value, displayText, index))) {
        return;
    }
    Items_.insert(Items_.begin() + index, {kind, value, displayText});
}

void TcxFilterValueList::Move(int index, int newIndex) {
    const TcxFilterValueItem item = ValueAt(index);
    Delete(index);
    Items_.insert(Items_.begin() + std::clamp(newIndex, 0, ValueCount()), item);
}

void TcxFilterValueList::Delete(int index) {
    ValueAt(index);
    Items_.erase(Items_.begin() + index);
}

TVariant TcxFilterValueList::KeyOf(const TVariant& value, const QString& displayText) const {
    if (!SortByDisplayText)
        return Criteria_.NormalizeValue(value);
    return Criteria_.Options() & fcoCaseInsensitive ? WithoutCase(displayText) : displayText;
}

int TcxFilterValueList::CompareKeys(const TVariant& a, const TVariant& b) const {
    return SortByDisplayText ? AnsiCompareStr(a.ToText(), b.ToText()) : CompareVariants(a, b);
}

bool TcxFilterValueList::Find(const TVariant& value, const QString& displayText, int& index) const {
    const TVariant key = KeyOf(value, displayText);
    const auto compare = [&](const TcxFilterValueItem& item) {
        return CompareKeys(KeyOf(item.Value, item.DisplayText), key);
    };
    for (index = 0; index < TopDividerIndex(); ++index)
        if (compare(Items_[index]) == 0)
            return true;
    const auto place =
        std::partition_point(Items_.begin() + FirstValueIndex(), Items_.end(),
                             [&](const TcxFilterValueItem& item) { return compare(item) < 0; });
    index = int(place - Items_.begin());
    return place != Items_.end() && compare(*place) == 0;
}

TcxDataFilterValueList::TcxDataFilterValueList(TcxDataFilterCriteria& criteria)
    : TcxFilterValueList(criteria), DataCriteria_(criteria) {}

void TcxDataFilterValueList::Load(int itemIndex) {
    static constexpr TcxResourceString all{u"(All)"}, custom{u"(Custom...)"}, blanks{u"(Blanks)"},
        nonBlanks{u"(NonBlanks)"};
    const TcxCustomDataController& controller = DataCriteria_.Controller();
    Clear();
    SortByDisplayText = controller.ItemComparedAsText(itemIndex);
    Add(fviAll, TVariant::Null(), false, GetFilterResourceString(all));
    Add(fviCustom, TVariant::Null(), false, GetFilterResourceString(custom));
    if (controller.InGridMode() || LoadValues(controller, itemIndex)) {
        Add(fviBlanks, TVariant::Null(), false, GetFilterResourceString(blanks));
        Add(fviNonBlanks, TVariant::Null(), false, GetFilterResourceString(nonBlanks));
    }
    DataCriteria_.OnGetValueList(&DataCriteria_, itemIndex, this);
}

namespace {

struct TValue {
    TVariant Key;
    int Record;
};

// Records that together have every value of the field: only one for each value when the storage has the
// column.
std::vector<int> RecordsWithAllValues(const TcxCustomDataController& controller,
                                      const TcxCustomDataField& field, bool byText) {
    const TcxValueDef* def = byText ? nullptr : controller.FilterValueDef(field);
    if (def && def->ValueType()->VariantKind() != TVarKind::Variant)
        return DistinctRecords(controller.Storage(), *def);
    std::vector<int> records(controller.StoredRecordCount());
    std::iota(records.begin(), records.end(), 0);
    return records;
}

// Keeps at most `room` values: those that occur first in the records.
void KeepFirst(std::vector<TValue>& values, size_t room) {
    if (values.size() <= room)
        return;
    std::vector<int> records;
    for (const TValue& value : values)
        records.push_back(value.Record);
    std::ranges::nth_element(records, records.begin() + room);
    std::erase_if(values, [end = records[room]](const TValue& value) { return value.Record >= end; });
}

} // namespace

// A column may have as many values as there are records, so they are sorted all at once, not inserted one by
// one.
bool TcxDataFilterValueList::LoadValues(const TcxCustomDataController& controller, int itemIndex) {
    const TcxCustomDataField& field = *controller.Fields().FieldAt(itemIndex);
    std::vector<TValue> values;
    bool blanks = false;
    std::unordered_set<QString> texts; // drops equal texts early, as comparing by the locale is slow
    for (const int record : RecordsWithAllValues(controller, field, SortByDisplayText)) {
        const TVariant value = controller.FilterFieldValue(record, field);
        const QString text = SortByDisplayText ? controller.GroupDisplayText(record, itemIndex) : QString();
        if (Criteria_.ValueIsNull(value))
            blanks = true;
        else if (!SortByDisplayText || texts.insert(text).second)
            values.push_back({KeyOf(value, text), record});
    }
    MergeSort(std::span(values), [this](const TValue& a, const TValue& b) {
        const int order = CompareKeys(a.Key, b.Key);
        return order != 0 ? order < 0 : a.Record < b.Record;
    });
    const auto isSame = [this](const TValue& a, const TValue& b) { return CompareKeys(a.Key, b.Key) == 0; };
    values.erase(std::unique(values.begin(), values.end(), isSame), values.end());
    if (Criteria_.MaxValueListCount > 0)
        KeepFirst(values, size_t(std::max(Criteria_.MaxValueListCount - ValueCount(), 0)));
    for (const TValue& value : values)
        Append({fviValue, controller.FilterFieldValue(value.Record, field),
                controller.GroupDisplayText(value.Record, itemIndex)});
    return blanks;
}
