#include "cxEditDBRegisteredRepositoryItems.h"

#include "Fields.h"
#include "cxDBEditRepository.h"
#include "cxEditRepositoryItems.h"

TcxEditDBRegisteredRepositoryItems& DBRepositoryItemsInstance() {
    static TcxEditDBRegisteredRepositoryItems items;
    return items;
}

TcxEditRepositoryItem* TcxEditDBRegisteredRepositoryItems::ItemForField(const TField* field) const {
    if (!field)
        return DefaultItem();
    if (field->IsLookup())
        return LookupItem();
    if (qobject_cast<const TNumericField*>(field) && field->property("currency").toBool())
        return CurrencyItem();
    return ItemFor(field->DataType());
}

void RegisterFieldTypeDefaults() {
    TcxEditDBRegisteredRepositoryItems& items = DBRepositoryItemsInstance();
    items.SetDefaultItem(NewSharedItem<TcxEditRepositoryMaskItem>());
    items.SetCurrencyItem(NewSharedItem<TcxEditRepositoryCurrencyItem>());
    items.AddItem(ftBoolean, NewSharedItem<TcxEditRepositoryCheckBoxItem>());
    items.AddItem(ftDate, NewSharedItem<TcxEditRepositoryDateItem>());
    items.AddItem(ftTime, NewSharedItem<TcxEditRepositoryTimeItem>());
    items.AddItem(ftDateTime, NewSharedItem<TcxEditRepositoryDateItem>());
    items.AddItem(ftBlob, NewSharedItem<TcxEditRepositoryBlobItem>());
    items.AddItem(ftMemo, NewSharedItem<TcxEditRepositoryMemoItem>());
    items.AddItem(ftGraphic, NewSharedItem<TcxEditRepositoryImageItem>());

    auto* lookup = NewSharedItem<TcxEditRepositoryLookupComboBoxItem>();
    lookup->Properties()->SetDropDownListStyle(lsEditFixedList);
    lookup->Properties()->ListOptions()->SetGridLines(glNone);
    lookup->Properties()->ListOptions()->SetShowHeader(false);
    items.SetLookupItem(lookup);
}

void UnregisterFieldTypeDefaults() {
    DBRepositoryItemsInstance() = {};
}
