#pragma once

#include "DataSets.h"

// A table by its name. Views, and tables whose rows have no numbers, are shown but can't be written.
class TDbTable : public TDataSet {
    Q_OBJECT
    Q_PROPERTY(QString TableName MEMBER TableName)
    Q_PROPERTY(QString IndexFieldNames MEMBER IndexFieldNames)

public:
    Q_INVOKABLE TDbTable() = default;

    // Both take effect at the next opening or Refresh.
    QString TableName;
    QString IndexFieldNames; // the order of the rows, as "a;b"

protected:
    TTableSource OpenSource(const std::shared_ptr<sqlite3>& connection) override;
    QString RowOrder() const override { return IndexFieldNames; }
};

// Values for a query's parameters, which its text has as ":name". Those that weren't set are Null.
class TParams : public TPersistent {
    Q_OBJECT

public:
    TVariant Value(const QString& name) const;
    void SetValue(const QString& name, const TVariant& value);
    TVariant ParamValues(const QString& names) const; // as "a;b"; a list when there are several
    void SetParamValues(const QString& names, const TVariant& values);

private:
    std::map<QString, TVariant> Values_; // by the name in small letters
};

// The rows that a SELECT answers; read-only.
class TDbQuery : public TDataSet {
    Q_OBJECT
    Q_PROPERTY(QString SQL MEMBER SQL)
    Q_PROPERTY(TParams* Params READ Params)

public:
    Q_INVOKABLE TDbQuery() = default;

    QString SQL; // takes effect, as the parameters do, at the next opening or Refresh
    TParams* Params() const { return Params_.get(); }

    void Create(TComponent* owner) override;

protected:
    TTableSource OpenSource(const std::shared_ptr<sqlite3>& connection) override;

private:
    Owned<TParams> Params_;
};
