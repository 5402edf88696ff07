#include "cxImageComboBoxProperties.h"

#include "Text.h"
#include "cxVariants.h"

// Items

void TcxImageComboBoxItem::Create(TCollection* collection) {
    TCollectionItem::Create(collection);
    const auto* items = qobject_cast<const TcxImageComboBoxItems*>(collection);
    const TImageList* images = items ? items->Properties().Images() : nullptr;
    if (images && images->Count() >= collection->Count())
        SetImageIndex(Index());
}

void TcxImageComboBoxItem::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxImageComboBoxItem*>(source);
    if (!other)
        return TCollectionItem::Assign(source);
    SetDescription(other->Description_);
    SetImageIndex(other->ImageIndex_);
    SetValue(other->Value_);
}

void TcxImageComboBoxItem::SetDescription(const QString& description) {
    if (std::exchange(Description_, description) != description)
        Changed();
}

void TcxImageComboBoxItem::SetImageIndex(int index) {
    if (std::exchange(ImageIndex_, index) != index)
        Changed();
}

void TcxImageComboBoxItem::SetValue(const TVariant& value) {
    if (VariantsIdentical(Value_, value))
        return;
    Value_ = value;
    Changed();
}

// Settings

void TcxImageComboBoxProperties::Create(TPersistent* owner) {
    TcxCustomComboBoxProperties::Create(owner);
    Items_ = NewOwned<TcxImageComboBoxItems>(this, ClassOf<TCollectionItem>::Of<TcxImageComboBoxItem>());
    for (TChangeLink* link : {&Images_, &LargeImages_})
        link->OnChange = [this] { NotifyChanged(); };
    SetDropDownListStyle(lsFixedList);
}

void TcxImageComboBoxProperties::Destroy() {
    Images_.SetList(nullptr);
    LargeImages_.SetList(nullptr);
    Items_.reset();
    TcxCustomComboBoxProperties::Destroy();
}

// Forms don't store these: usually the list is as large as its items need, and only their texts can be typed.
bool TcxImageComboBoxProperties::StoresProperty(const QByteArray& name) const {
    static constexpr QByteArrayView unstored[] = {
        "DropDownAutoWidth", "DropDownListStyle", "DropDownSizeable", "DropDownWidth",
        "ItemHeight",        "LookupItems",       "LookupItemsSorted"};
    return std::ranges::find(unstored, name) == std::end(unstored) &&
           TcxCustomComboBoxProperties::StoresProperty(name);
}

void TcxImageComboBoxProperties::AssignSettings(const TcxCustomEditProperties& source) {
    if (const auto* other = qobject_cast<const TcxImageComboBoxProperties*>(&source)) {
        DefaultDescription_ = other->DefaultDescription_;
        DefaultImageIndex_ = other->DefaultImageIndex_;
        ImageAlign_ = other->ImageAlign_;
        SetImages(other->Images());
        SetLargeImages(other->LargeImages());
        SetItems(other->Items());
        MultiLineText_ = other->MultiLineText_;
        ShowDescriptions_ = other->ShowDescriptions_;
    }
    TcxCustomComboBoxProperties::AssignSettings(source);
}

void TcxImageComboBoxProperties::SetItems(const TcxImageComboBoxItems* items) {
    Items_->Assign(items);
}

void TcxImageComboBoxProperties::SetList(TChangeLink& link, TImageList* images) {
    if (link.List() == images)
        return;
    link.SetList(images);
    NotifyChanged();
}

TcxEditFeatures TcxImageComboBoxProperties::SupportedFeatures() const {
    return efFiltering | efSelectable | efSorting | efSortsByDisplayText |
           (Buttons()->Count() > 0 ? efButtons : 0) | (ShowDescriptions_ ? efIncrementalSearch : 0);
}

// Values and items

int TcxImageComboBoxProperties::ItemIndexOfValue(const TVariant& value) const {
    for (int i = 0; i < Items_->Count(); ++i)
        if (VariantsCompareEqual(Items_->ItemAt(i)->Value(), value))
            return i;
    return -1;
}

const TcxImageComboBoxItem* TcxImageComboBoxProperties::FindItemByValue(const TVariant& value) const {
    const int index = ItemIndexOfValue(value);
    return index < 0 ? nullptr : Items_->ItemAt(index);
}

const TcxImageComboBoxItem* TcxImageComboBoxProperties::FindItemByDescription(const QString& text) const {
    for (int i = 0; ShowDescriptions_ && i < Items_->Count(); ++i)
        if (SameText(Items_->ItemAt(i)->Description(), text))
            return Items_->ItemAt(i);
    return nullptr;
}

TVariant TcxImageComboBoxProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    const TcxImageComboBoxItem* item = FindItemByValue(editValue);
    return item ? item->Description() : DefaultDescription_;
}

QString TcxImageComboBoxProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    return VarToStr(MakeDisplayValue(editValue, /*isEditing*/ false));
}
