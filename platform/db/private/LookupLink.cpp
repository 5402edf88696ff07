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

// The same for those that a column may take for equal, as "Oslo" and "OSLO".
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
    const std::vector<TVariant>& keys = condition.Values; // as the list holds them
    found.Alike = TextOfAlike(keys.size() == 1 ? keys[0] : TVariant::Array(keys));
    if (const int row = DataSet()->Rows_->Find(condition); row >= 0) {
        found.Row = DataSet()->Rows_->IdAt(row);
        const TField* result = DataSet()->FieldByName(lookup.ResultField);
        if (result->HasColumn()) // also what isn't of its type, for the text
            found.Value = DataSet()->Rows_->Value(row, result->Column_);
    }
    return found;
}

// Those that changed are looked for again, by the keys that they had and those that they have.
void TLookupLink::TakeNews() {
    const bool wasOpen = std::exchange(WasOpen_, Active());
    if (wasOpen && !WasOpen_)
        DoubtAllRows();
    if (WasOpen_ && !wasOpen) // its fields may have other types, too
        News_.AddAll();
    if (Changes().IsEmpty())
        return;
    QSet<QString> keys;
    for (const qint64 id : Changes().Ids()) // what can't be read now is news later
        if (const int row = DataSet()->Rows_->PlaceOf(id); row >= 0)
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
