#include "DbTables.h"

#include "Database.h"
#include "TableRows.h"

TTableSource TDbTable::OpenSource(const std::shared_ptr<sqlite3>& connection) {
    return OpenTable(connection, TableName);
}

// Only A to Z ignore case, as in all names: "Ä" and "ä" are different.
static QString SmallName(const QString& name) {
    return QString::fromUtf8(name.toUtf8().toLower());
}

TVariant TParams::Value(const QString& name) const {
    const auto value = Values_.find(SmallName(name));
    return value == Values_.end() ? TVariant::Null() : value->second;
}

void TParams::SetValue(const QString& name, const TVariant& value) {
    Values_[SmallName(name)] = value;
}

TVariant TParams::ParamValues(const QString& names) const {
    std::vector<TVariant> values;
    for (const QString& name : names.split(';'))
        values.push_back(Value(name.trimmed()));
    return values.size() == 1 ? values[0] : TVariant::Array(std::move(values));
}

void TParams::SetParamValues(const QString& names, const TVariant& values) {
    const QStringList list = names.split(';');
    for (int i = 0; i < int(list.size()); ++i)
        SetValue(list[i].trimmed(), list.size() == 1 ? values : values[values.LowBound() + i]);
}

void TDbQuery::Create(TComponent* owner) {
    TDataSet::Create(owner);
    Params_ = NewOwned<TParams>();
}

TTableSource TDbQuery::OpenSource(const std::shared_ptr<sqlite3>& connection) {
    return RunQuery(connection, SQL,
                    [this](const QString& name) { return ToStored(Params_->Value(name), ftUnknown); });
}
