#include "cxButtonGroupProperties.h"

void TcxButtonGroupItem::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxButtonGroupItem*>(source);
    if (!other)
        return TCollectionItem::Assign(source);
    SetCaption(other->Caption_);
    SetEnabled(other->Enabled_);
}

void TcxButtonGroupItems::Update(TCollectionItem*) {
    static_cast<TcxCustomButtonGroupProperties*>(Owner())->NotifyChanged();
}

void TcxCustomButtonGroupProperties::Create(TPersistent* owner) {
    TcxCustomGroupBoxProperties::Create(owner);
    Items_ = CreateItems();
}

Owned<TcxButtonGroupItems> TcxCustomButtonGroupProperties::CreateItems() {
    return NewOwned<TcxButtonGroupItems>(this, ClassOf<TCollectionItem>::Of<TcxButtonGroupItem>());
}

void TcxCustomButtonGroupProperties::Destroy() {
    Items_.reset();
    TcxCustomGroupBoxProperties::Destroy();
}

void TcxCustomButtonGroupProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomGroupBoxProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomButtonGroupProperties*>(&source);
    if (!other)
        return;
    Columns_ = other->Columns_;
    WordWrap_ = other->WordWrap_;
    SetItems(other->Items());
}

int TcxCustomButtonGroupProperties::ColumnCount() const {
    const int count = Items_->Count();
    if (count == 0)
        return 0;
    const int rows = TcxButtonGrid{count, std::min(Columns_, count)}.Rows();
    return (count - 1) / rows + 1;
}
