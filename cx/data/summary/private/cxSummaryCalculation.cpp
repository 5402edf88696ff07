#include "cxSummaryCalculation.h"

#include "cxCustomDataController.h"

#include "Numbers.h"

TcxSummaryCalculation::TcxSummaryCalculation(const TcxDataSummary& summary)
    : Controller_(summary.Controller()), IgnoreNull_(summary.Options().testFlag(soNullIgnore)),
      OnlySelected_(summary.Options().testFlag(soSelectedRecords)) {}

void TcxSummaryCalculation::ListRecords() {
    if (std::exchange(Listed_, true) || Controller_.InGridMode())
        return;
    const TcxCustomDataControllerInfo& info = Controller_.Info();
    const TcxDataSelection& selection = info.Selection();
    Records_.resize(info.RecordListCount());
    for (size_t i = 0; i < Records_.size(); ++i) {
        const int record = info.RecordListItem(int(i));
        Records_[i] = OnlySelected_ && !selection.IsRecordSelected(record) ? -1 : record;
    }
}

TVariant TcxSummaryCalculation::Summarize(const TcxDataSummaryItems& items, int firstPosition,
                                          int lastPosition) {
    if (items.Count() == 0)
        return TVariant::Array(std::vector<TVariant>());
    ListRecords();
    lastPosition = std::min(lastPosition, int(Records_.size()) - 1);
    std::vector<TRunning> running(items.Count());
    if (items.OnSummary) {
        for (int position = firstPosition; position <= lastPosition; ++position)
            for (int i = 0; i < items.Count() && Records_[position] != -1; ++i)
                Accumulate(*items.ItemAt(i), Records_[position], running[i]);
    } else {
        for (int i = 0; i < items.Count(); ++i)
            if (!AddNumbers(*items.ItemAt(i), firstPosition, lastPosition, running[i]))
                for (int position = firstPosition; position <= lastPosition; ++position)
                    if (Records_[position] != -1)
                        Accumulate(*items.ItemAt(i), Records_[position], running[i]);
    }
    std::vector<TVariant> values;
    for (int i = 0; i < items.Count(); ++i)
        values.push_back(Finish(*items.ItemAt(i), running[i]));
    return TVariant::Array(std::move(values));
}

void TcxSummaryCalculation::Accumulate(TcxDataSummaryItem& item, int record, TRunning& running) const {
    if (!item.SummaryField())
        return;
    TcxSummaryEventOutArguments arguments = {Controller_.FieldValue(record, *item.SummaryField()),
                                             running.Value, running.Count};
    item.Items().OnSummary(&item.Items(), {record, &item}, arguments);
    running = {arguments.SummaryValue, arguments.CountValue};
    if (!arguments.Done)
        Add(item, arguments.Value, running);
}

// Texts that are no numbers don't count in sums.
void TcxSummaryCalculation::Add(const TcxDataSummaryItem& item, TVariant value, TRunning& running) const {
    const TcxSummaryKind kind = item.Kind();
    const bool sums = kind == skSum || kind == skAverage;
    if (kind == skNone || (IgnoreNull_ && VarIsNull(value)))
        return;
    if (sums && VarIsStr(value)) {
        double number = 0;
        if (!TextToFloat(value.ToText(), number))
            return;
        value = number;
    }
    ++running.Count;
    if (kind == skCount)
        return;
    if (VarIsEmpty(running.Value)) {
        if (!VarIsNull(value))
            running.Value = value;
        else if (sums)
            running.Value = 0;
    } else if (!VarIsNull(value) && !VarIsNull(running.Value)) {
        running.Value = Combine(kind, running.Value, value);
    }
}

TVariant TcxSummaryCalculation::Combine(TcxSummaryKind kind, const TVariant& a, const TVariant& b) {
    switch (kind) {
    case skSum:
    case skAverage:
        return a + b;
    case skMin:
        return b < a ? b : a;
    case skMax:
        return b > a ? b : a;
    case skNone:
    case skCount:
        break;
    }
    return a;
}

// Does what Accumulate does, but without a variant for each value: for counts, and for sums and averages of
// plain numbers. False: it can't.
bool TcxSummaryCalculation::AddNumbers(const TcxDataSummaryItem& item, int firstPosition, int lastPosition,
                                       TRunning& running) const {
    const TcxCustomDataField* field = item.SummaryField();
    const TcxValueDef* def = field ? field->ActualValueDef() : nullptr;
    const bool sums = item.Kind() == skSum || item.Kind() == skAverage;
    if (!def || Controller_.HasExternalSource() || !(sums || item.Kind() == skCount))
        return false;
    const TcxDataStorage& storage = Controller_.Storage();
    qint64 whole = 0;
    double number = 0;
    int nulls = 0, values = 0;
    const TVarKind kind = def->ValueType()->VariantKind();
    const bool isFloat = kind == TVarKind::Double;
    if (sums && !isFloat && !def->ValueType()->IsWhole())
        return false;
    for (int position = firstPosition; position <= lastPosition; ++position) {
        if (Records_[position] == -1)
            continue;
        const void* data = storage.DataOf(Records_[position], def);
        if (!data) {
            ++nulls;
            continue;
        }
        ++values;
        if (sums && isFloat)
            number += def->ValueType()->FloatData(data);
        else if (sums && qAddOverflow(whole, def->ValueType()->WholeData(data), &whole))
            return false; // Accumulate then adds them as variants
    }
    running.Count = values + (IgnoreNull_ ? 0 : nulls);
    if (sums && running.Count > 0)
        running.Value = isFloat && values > 0                      ? TVariant(number)
                        : kind == TVarKind::Currency && values > 0 ? TVariant::Currency(whole)
                                                                   : TVariant(whole);
    return true;
}

TVariant TcxSummaryCalculation::Finish(const TcxDataSummaryItem& item, const TRunning& running) {
    if (item.SummaryField() && item.Kind() == skCount)
        return running.Count;
    if (!item.SummaryField() || VarIsEmpty(running.Value))
        return TVariant::Null();
    return item.Kind() == skAverage && running.Count > 0 ? running.Value / running.Count : running.Value;
}
