#include "LookupLink.h"

#include "DataSets.h"
#include "TableRows.h"

#include <algorithm>

// The same for a number of any kind.
static QString TextOfKey(const TVariant& key) {
    const TVarKind kind = key.Kind();
    if (VarIsStr(key))
        return 's' + key.ToText();
    if (kind == TVarKind::Bytes)
        return 'b' + QString::fromLatin1(key.ToBytes());
    if (kind == TVarKind::Double || kind == TVarKind::Date)
        return QString::number(key.ToDouble(), 'g', 17);
    if (!VarIsArray(key))
        return VarToStr(key);
    QString texts;
    for (int i = key.LowBound(); i <= key.HighBound(); ++i) {
        const QString text = TextOfKey(key[i]);
        texts += QString::number(text.size()) + ':' + text;
    }
    return texts;
}

TLookupLink::TLookupLink(TField& field, TDataSet* dataSet)
    : Field_(field), Source_(NewOwned<TDataSource>(nullptr)) {
    VisualControl = true;
    Source_->SetDataSet(dataSet);
    SetDataSource(Source_.get());
    WasOpen_ = Active();
}

const TVariant& TLookupLink::Value() {
    TakeNews();
    const TVariant key = Field_.DataSet()->FieldValues(Field_.Lookup().KeyFields);
    const QString text = TextOfKey(key);
    auto found = Found_.find(text);
    if (found == Found_.end())
        found = Found_.insert(text, Find(key));
    found->Records.insert(Field_.DataSet()->RowId());
    return found->Value;
}

TLookupLink::TFound TLookupLink::Find(const TVariant& key) const {
    const TField::TLookup& lookup = Field_.Lookup();
    const int row = Active() ? DataSet()->FindRow(lookup.LookupKeyFields, key, {}) : -1;
    if (row < 0)
        return {std::nullopt, TVariant::Null(), {}};
    return {DataSet()->Rows_->IdAt(row), DataSet()->RowValues(row, lookup.ResultField), {}};
}

// Those that changed are looked for again, by the keys that they had and those that they have.
void TLookupLink::TakeNews() {
    const bool wasOpen = std::exchange(WasOpen_, Active());
    if (wasOpen && !WasOpen_)
        DoubtAllRows();
    if (WasOpen_ && !wasOpen) // its fields may have other types, too
        News_.AddAll();
    const TRowChanges rows = TakeChanges();
    if (rows.IsEmpty())
        return;
    QSet<QString> keys;
    for (const qint64 id : rows.Ids())
        if (const int row = DataSet()->Rows_->PlaceOf(id); row >= 0)
            keys.insert(TextOfKey(DataSet()->RowValues(row, Field_.Lookup().LookupKeyFields)));
    Found_.removeIf([&](const auto& each) {
        const std::optional<qint64> row = each->Row;
        const bool hasChanged = row && std::ranges::binary_search(rows.Ids(), *row);
        if (!rows.All() && !hasChanged && !keys.contains(each.key()))
            return false;
        for (const qint64 record : each->Records)
            News_.Add(record);
        return true;
    });
}

// Once for all fields that look there.
void TLookupLink::DataSetChanged() {
    TDataSet* dataSet = Field_.DataSet();
    if (!dataSet || dataSet->IsGoing())
        return;
    TRowChanges news;
    for (const TField* field : dataSet->Fields())
        if (TLookupLink* link = field->Link_.get()) {
            link->TakeNews();
            news.Add(std::exchange(link->News_, {}));
        }
    if (dataSet->Active() && !news.IsEmpty())
        dataSet->TellLooks(news);
}
