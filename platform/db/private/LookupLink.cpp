#include "LookupLink.h"

#include "DataSets.h"
#include "TableRows.h"

#include <algorithm>

// The number 7 has the same text in any numeric type.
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

// The same text for keys that a column may take for equal, as "Oslo" and "OSLO".
static QString TextOfAlike(const TVariant& key) {
    return TextOfKey(key).toCaseFolded();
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
    TFound found;
    TSqlCondition condition;
    if (!Active() || !DataSet()->MakeCondition(lookup.LookupKeyFields, key, {}, condition))
        return found;
    const std::vector<TVariant>& keys = condition.Values; // converted to the types of the lookup columns
    found.Alike = TextOfAlike(keys.size() == 1 ? keys[0] : TVariant::Array(keys));
    if (const int row = DataSet()->Rows_->Find(condition); row >= 0) {
        found.Row = DataSet()->Rows_->IdAt(row);
        const TField* result = DataSet()->FieldByName(lookup.ResultField);
        if (result->HasColumn()) // also a value of another type, which the text shows
            found.Value = DataSet()->Rows_->Value(row, result->Column_);
    }
    return found;
}

// Forgets what was found in rows that have changed, or would be found there now by their new keys.
void TLookupLink::TakeNews() {
    const bool wasOpen = std::exchange(WasOpen_, Active());
    if (wasOpen && !WasOpen_)
        DoubtAllRows();
    if (WasOpen_ && !wasOpen) // the lookup dataset's fields may have other types now
        News_.AddAll();
    if (Changes().IsEmpty())
        return;
    QSet<QString> keys;
    for (const qint64 id : Changes().Ids()) // if reading raises, the changes stay for the next call
        if (const int row = DataSet()->Rows_->RowOf(id); row >= 0)
            keys.insert(TextOfAlike(DataSet()->RowValues(row, Field_.Lookup().LookupKeyFields)));
    const TRowChanges rows = TakeChanges();
    Found_.removeIf([&](const auto& each) {
        const bool hasChanged = each->Row && rows.Has(*each->Row);
        if (!rows.All() && !hasChanged && !keys.contains(each->Alike))
            return false;
        for (const qint64 record : each->Records)
            News_.Add(record);
        return true;
    });
}

// Tells the changes of all lookup fields together, so that controls are told only once.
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
