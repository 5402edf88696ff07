#include "DbTables.h"

#include "Database.h"
#include "TableRows.h"
#include "Text.h"

TTableSource TDbTable::OpenSource(const std::shared_ptr<sqlite3>& connection) {
    return OpenTable(connection, TableName);
}

TVariant TParams::Value(const QString& name) const {
    const auto value = Values_.find(LowerCase(name));
    return value == Values_.end() ? TVariant::Null() : value->second;
}

void TParams::SetValue(const QString& name, const TVariant& value) {
    Values_[LowerCase(name)] = value;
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
