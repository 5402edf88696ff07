#include "cxRadioGroupProperties.h"

#include "cxVariants.h"

// Items

void TcxRadioGroupItem::Assign(const TPersistent* source) {
    if (const auto* other = qobject_cast<const TcxRadioGroupItem*>(source))
        SetValue(other->Value_);
    TcxButtonGroupItem::Assign(source);
}

void TcxRadioGroupItem::SetValue(const TVariant& value) {
    if (VariantsIdentical(value, Value_))
        return;
    Value_ = value;
    Changed();
}

bool TcxRadioGroupItem::StandsFor(const TVariant& editValue) const {
    return VarIsNull(Value_) ? Caption() == VarToStr(editValue) : VariantsEqual(editValue, Value_);
}

// Properties

Owned<TcxButtonGroupItems> TcxCustomRadioGroupProperties::CreateItems() {
    return NewOwned<TcxRadioGroupItems>(this, ClassOf<TCollectionItem>::Of<TcxRadioGroupItem>());
}

void TcxCustomRadioGroupProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomButtonGroupProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomRadioGroupProperties*>(&source);
    if (!other)
        return;
    DefaultCaption = other->DefaultCaption;
    DefaultValue_ = other->DefaultValue_;
}

void TcxCustomRadioGroupProperties::SetDefaultValue(const TVariant& value) {
    if (VariantsIdentical(value, DefaultValue_))
        return;
    DefaultValue_ = value;
    NotifyChanged();
}

int TcxCustomRadioGroupProperties::IndexOfValue(const TVariant& editValue) const {
    for (int i = 0; i < Items()->Count(); ++i)
        if (Items()->RadioItemAt(i)->StandsFor(editValue))
            return i;
    return -1;
}

TVariant TcxCustomRadioGroupProperties::ValueOfIndex(int index) const {
    return index < 0 ? DefaultValue_ : Items()->RadioItemAt(index)->ValueOrCaption();
}

QString TcxCustomRadioGroupProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    const int index = IndexOfValue(editValue);
    return index < 0 ? DefaultCaption : Items()->ItemAt(index)->Caption();
}

TcxEditFeatures TcxCustomRadioGroupProperties::SupportedFeatures() const {
    return efMouseActivation | efWordWrap | efFiltering | efSelectable | efSorting | efSortsByDisplayText |
           (Items()->Count() > 0 ? efButtons : 0);
}
