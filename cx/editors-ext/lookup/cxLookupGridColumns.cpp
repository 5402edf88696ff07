#include "cxLookupGridColumns.h"

#include "cxEditRegisteredRepositoryItems.h"
#include "cxEditRepositoryItems.h"
#include "cxLookupGrid.h"

namespace {

class TcxLookupGridDefaultValuesProvider : public TcxCustomEditDefaultValuesProvider {
public:
    bool DataHasDisplayFormat(bool) const override {
        const auto& column = static_cast<const TcxLookupGridColumn&>(*Owner());
        return column.Grid() && column.Grid()->DataController()->ItemTextStored(column.Index());
    }
};

} // namespace

// Life

void TcxLookupGridColumn::Create(TCollection* collection) {
    const auto* columns = qobject_cast<const TcxLookupGridColumns*>(collection);
    DefaultValues_ = CreateDefaultValuesProvider();
    Grid_ = columns ? columns->Grid() : nullptr;
    if (!Grid_)
        return TCollectionItem::Create(collection);
    Grid_->ChangeAtOnce([&] {
        TCollectionItem::Create(collection);
        Grid_->AddColumn(this);
    });
}

void TcxLookupGridColumn::Destroy() {
    const auto leave = [this] {
        if (Grid_)
            Grid_->RemoveColumn(this);
        if (RepositoryItem_)
            RepositoryItem_->RemoveListener(this);
        TextItem_.reset();
        DefaultValues_.reset();
        TCollectionItem::Destroy();
    };
    if (Grid_ && !Grid_->IsBeingDestroyed())
        Grid_->ChangeAtOnce(leave);
    else
        leave();
}

Owned<TcxCustomEditDefaultValuesProvider> TcxLookupGridColumn::CreateDefaultValuesProvider() {
    return NewOwned<TcxLookupGridDefaultValuesProvider>(this);
}

void TcxLookupGridColumn::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxLookupGridColumn*>(source);
    if (!other)
        return TCollectionItem::Assign(source);
    const auto assign = [&] {
        RestoreDefaults();
        Caption_ = other->Caption_;
        HeaderAlignment_ = other->HeaderAlignment_;
        MinWidth_ = other->MinWidth_;
        Fixed_ = other->Fixed_;
        Sorting_ = other->Sorting_;
        Width_ = other->Width_;
        SetSortOrder(other->SortOrder());
        SetRepositoryItem(other->RepositoryItem_);
        Changed();
    };
    if (Grid_)
        Grid_->ChangeAtOnce(assign);
    else
        assign();
}

void TcxLookupGridColumn::RestoreDefaults() {
    Caption_.reset();
    Width_.reset();
    HeaderAlignment_ = taLeftJustify;
    MinWidth_ = 20;
    Fixed_ = false;
    Sorting_ = true;
    Changed();
}

std::optional<bool> TcxLookupGridColumn::IsPropertySet(const QByteArray& name) const {
    if (name == "Caption")
        return Caption_.has_value();
    if (name == "Width")
        return Width_.has_value();
    return TCollectionItem::IsPropertySet(name);
}

void TcxLookupGridColumn::SetIndex(int index) {
    const auto move = [&] {
        TCollectionItem::SetIndex(index);
        if (Grid_)
            Grid_->DataController()->ReorderFields();
    };
    if (Grid_)
        Grid_->ChangeAtOnce(move);
    else
        move();
}

// Settings

void TcxLookupGridColumn::SetCaption(const QString& caption) {
    Caption_ = caption;
    Changed();
}

void TcxLookupGridColumn::SetMinWidth(int width) {
    width = std::max(width, 0);
    if (Width_)
        Width_ = std::max(*Width_, width);
    Store(MinWidth_, width);
}

void TcxLookupGridColumn::SetWidth(int width) {
    width = CheckedWidth(width);
    const bool changes = width != Width();
    Width_ = width;
    if (changes)
        Changed();
}

// In the data

TcxDataSortOrder TcxLookupGridColumn::SortOrder() const {
    return Grid_ ? Grid_->DataController()->SortOrderOfItem(Index()) : soNone;
}

void TcxLookupGridColumn::SetSortOrder(TcxDataSortOrder order) {
    if (Grid_)
        Grid_->DataController()->ChangeSortOrder(Index(), order);
}

const TcxValueType* TcxLookupGridColumn::ValueTypeClass() const {
    return Grid_ ? Grid_->DataController()->ValueTypeClassOfItem(Index()) : nullptr;
}

void TcxLookupGridColumn::SetValueTypeClass(const TcxValueType* type) {
    if (Grid_)
        Grid_->DataController()->SetItemValueType(Index(), type);
}

// The editor

void TcxLookupGridColumn::SetRepositoryItem(TcxEditRepositoryItem* item) {
    if (item == RepositoryItem_)
        return;
    if (RepositoryItem_)
        RepositoryItem_->RemoveListener(this);
    RepositoryItem_ = item;
    if (RepositoryItem_)
        RepositoryItem_->AddListener(this);
    Changed();
}

void TcxLookupGridColumn::ItemRemoved(TcxEditRepositoryItem&) {
    SetRepositoryItem(nullptr);
}

void TcxLookupGridColumn::PropertiesChanged(TcxEditRepositoryItem&) {
    Changed();
}

TcxEditRepositoryItem* TcxLookupGridColumn::DefaultRepositoryItem() const {
    return DataRepositoryItemsInstance().DefaultItem();
}

TcxCustomEditProperties* TcxLookupGridColumn::Properties() const {
    if (RepositoryItem_)
        return RepositoryItem_->Properties();
    if (const TcxEditRepositoryItem* item = DefaultRepositoryItem())
        return item->Properties();
    if (!TextItem_)
        TextItem_ = NewOwned<TcxEditRepositoryTextItem>(nullptr);
    return TextItem_->Properties();
}

// The collection

void TcxLookupGridColumns::Create(TcxCustomLookupGrid* grid, ClassOf<TcxLookupGridColumn> columnClass) {
    Grid_ = grid;
    TCollection::Create(columnClass);
}

TPersistent* TcxLookupGridColumns::Owner() const {
    return Grid_;
}

void TcxLookupGridColumns::Update(TCollectionItem*) {
    if (Grid_ && !Grid_->IsLoading())
        Grid_->Changed();
}

void TcxLookupGridColumns::RestoreDefaults() {
    BeginUpdate();
    for (int i = 0; i < Count(); ++i)
        Items(i)->RestoreDefaults();
    EndUpdate();
}
