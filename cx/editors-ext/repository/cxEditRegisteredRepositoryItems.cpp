#include "cxEditRegisteredRepositoryItems.h"

#include "cxEditRepositoryItems.h"
#include "cxValueTypes.h"

TcxEditDataRegisteredRepositoryItems& DataRepositoryItemsInstance() {
    static TcxEditDataRegisteredRepositoryItems items;
    return items;
}

void RegisterValueTypeDefaults() {
    TcxEditDataRegisteredRepositoryItems& items = DataRepositoryItemsInstance();
    items.SetDefaultItem(NewSharedItem<TcxEditRepositoryTextItem>());
    items.AddItem(ValueType<TcxBooleanValueType>(), NewSharedItem<TcxEditRepositoryCheckBoxItem>());
    items.AddItem(ValueType<TcxCurrencyValueType>(), NewSharedItem<TcxEditRepositoryCurrencyItem>());
    items.AddItem(ValueType<TcxDateTimeValueType>(), NewSharedItem<TcxEditRepositoryDateItem>());
    items.AddItem(ValueType<TcxFMTBcdValueType>(), NewSharedItem<TcxEditRepositoryCurrencyItem>());
    items.AddItem(ValueType<TcxSQLTimeStampValueType>(), NewSharedItem<TcxEditRepositoryDateItem>());
}

void UnregisterValueTypeDefaults() {
    DataRepositoryItemsInstance() = {};
}
