#pragma once

#include "cxDataSummaryItems.h"

class TcxDBDataController;
class TcxDBDataField;

// A summary whose values may come from a field that has no column.
class TcxDBDataSummaryItem : public TcxDataSummaryItem {
    Q_OBJECT
    Q_PROPERTY(QString FieldName READ FieldName WRITE SetFieldName)

public:
    Q_INVOKABLE TcxDBDataSummaryItem() = default;

    void Assign(const TPersistent* source) override;

    const QString& FieldName() const { return FieldName_; }
    void SetFieldName(const QString& name);
    TcxCustomDataField* SummaryField() const override;
    TcxDBDataController& DBDataController() const;

protected:
    void Destroy() override;

private:
    QString FieldName_;
    TcxDBDataField* OwnField_ = nullptr;
};
