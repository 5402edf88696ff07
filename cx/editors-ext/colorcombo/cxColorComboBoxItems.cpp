#include "cxColorComboBoxItems.h"

#include "cxEditProperties.h"

void TcxColorComboBoxItem::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxColorComboBoxItem*>(source);
    if (!other)
        return TCollectionItem::Assign(source);
    IsCustom = other->IsCustom;
    SetColor(other->Color_);
    SetDescription(other->Description_);
}

void TcxColorComboBoxItem::SetColor(TColor color) {
    if (std::exchange(Color_, color) != color)
        Changed();
}

void TcxColorComboBoxItem::SetDescription(const QString& description) {
    if (std::exchange(Description_, description) != description)
        Changed();
}

int TcxColorComboBoxItems::IndexOfColor(TColor color) const {
    for (int i = 0; i < Count(); ++i)
        if (ItemAt(i)->Color() == color)
            return i;
    return -1;
}

TcxColorComboBoxItem* TcxColorComboBoxItems::FindColorItem(TColor color) const {
    const int index = IndexOfColor(color);
    return index < 0 ? nullptr : ItemAt(index);
}

TColor TcxColorComboBoxItems::ColorAt(int index, TColor defaultColor) const {
    return index >= 0 && index < Count() ? ItemAt(index)->Color() : defaultColor;
}

TcxColorComboBoxItem* TcxColorComboBoxItems::InsertColor(int index, TColor color,
                                                         const QString& description) {
    if (FindColorItem(color))
        return nullptr;
    BeginUpdate();
    auto* item = static_cast<TcxColorComboBoxItem*>(Insert(index));
    item->SetColor(color);
    item->SetDescription(description);
    EndUpdate();
    return item;
}

void TcxColorComboBoxItems::ClearNonCustom() {
    BeginUpdate();
    for (int i = Count(); i-- > 0;)
        if (!ItemAt(i)->IsCustom)
            Delete(i);
    EndUpdate();
}

void TcxColorComboBoxItems::Update(TCollectionItem*) {
    if (auto* properties = qobject_cast<TcxCustomEditProperties*>(Owner()))
        properties->NotifyChanged();
}
