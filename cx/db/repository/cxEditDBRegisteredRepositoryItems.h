#pragma once

#include "FieldTypes.h"
#include "cxEditRegisteredRepositoryItems.h"

class TField;

// Which shared settings edit the values of a field.
class TcxEditDBRegisteredRepositoryItems : public TcxEditRegisteredRepositoryItems<TFieldType> {
public:
    TcxEditRepositoryItem* ItemForField(const TField* field) const;

    // For money fields and for lookup fields. Where none is set, the default item.
    TcxEditRepositoryItem* CurrencyItem() const { return LivingOrDefault(CurrencyItem_); }
    void SetCurrencyItem(TcxEditRepositoryItem* item) { CurrencyItem_ = item; }
    TcxEditRepositoryItem* LookupItem() const { return LivingOrDefault(LookupItem_); }
    void SetLookupItem(TcxEditRepositoryItem* item) { LookupItem_ = item; }

private:
    QPointer<TcxEditRepositoryItem> CurrencyItem_;
    QPointer<TcxEditRepositoryItem> LookupItem_;
};
TcxEditDBRegisteredRepositoryItems& DBRepositoryItemsInstance();

void RegisterFieldTypeDefaults();
void UnregisterFieldTypeDefaults();
