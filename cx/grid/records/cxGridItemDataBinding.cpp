#include "cxGridItemDataBinding.h"

#include "cxEditRegisteredRepositoryItems.h"
#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"

namespace {

// Knows the data only by their type, and whether they have texts of their own.
class TcxTypedValuesProvider : public TcxCustomEditDefaultValuesProvider {
public:
    bool DataIsFloat() const override { return !IsWhole(); }
    bool DataIsNumber() const override {
        const TVarKind kind = Kind();
        return IsWhole() || kind == TVarKind::Double || kind == TVarKind::Currency ||
               kind == TVarKind::Decimal;
    }
    bool DataHasDisplayFormat(bool forEditing) const override {
        return !forEditing && Binding().HasCustomDisplayText();
    }

private:
    const TcxGridItemDataBinding& Binding() const {
        return static_cast<const TcxGridItemDataBinding&>(*Owner());
    }
    TVarKind Kind() const {
        const TcxValueType* type = Binding().ValueTypeClass();
        return type ? type->VariantKind() : TVarKind::Variant;
    }
    bool IsWhole() const {
        const TVarKind kind = Kind();
        return kind == TVarKind::SmallInt || kind == TVarKind::Integer || kind == TVarKind::Word ||
               kind == TVarKind::Int64;
    }
};

} // namespace

void TcxGridItemDataBinding::Create(TcxCustomGridTableItem* item) {
    Item_ = item;
    TPersistent::Create();
}

void TcxGridItemDataBinding::Destroy() {
    Provider_.reset();
    TPersistent::Destroy();
}

TPersistent* TcxGridItemDataBinding::GetOwner() const {
    return Item_;
}

void TcxGridItemDataBinding::Assign(const TPersistent* source) {
    const auto* binding = qobject_cast<const TcxGridItemDataBinding*>(source);
    if (!binding)
        return TPersistent::Assign(source);
    Data = binding->Data;
    ApplyValueTypeClass(binding->ValueTypeClass());
}

TcxCustomDataController* TcxGridItemDataBinding::DataController() const {
    return Item_->GridView()->DataController();
}

const TcxValueType* TcxGridItemDataBinding::ValueTypeClass() const {
    return DataController()->ValueTypeClassOfItem(Item_->Index());
}

void TcxGridItemDataBinding::ApplyValueTypeClass(const TcxValueType* type) {
    DataController()->SetItemValueType(Item_->Index(), type);
}

TcxEditRepositoryItem* TcxGridItemDataBinding::DefaultRepositoryItem() const {
    return DataRepositoryItemsInstance().ItemFor(ValueTypeClass());
}

TcxCustomEditDefaultValuesProvider* TcxGridItemDataBinding::ValuesProvider() {
    if (!Provider_)
        Provider_ = NewOwned<TcxTypedValuesProvider>(this);
    return Provider_.get();
}

bool TcxGridItemDataBinding::HasCustomDisplayText() const {
    return Item_->OnGetDisplayText || DataController()->ItemTextStored(Item_->Index());
}

// Filtering

TcxFilterCriteriaItem* TcxGridItemDataBinding::ItemFilterCriterion() const {
    return DataController()->Filter()->FindCriterionFor(Item_);
}

void TcxGridItemDataBinding::ClearFilter() {
    DataController()->Filter()->RemoveCriteriaFor(Item_);
}

TcxFilterCriteriaItem* TcxGridItemDataBinding::AddFilterCriterion(TcxFilterCriteriaItemList* list,
                                                                  TcxFilterOperatorCode code,
                                                                  const TVariant& value, QString displayText,
                                                                  bool replaceExisting) {
    if (displayText.isEmpty() && !VarIsArray(value))
        displayText = VarToStr(value);
    const DestroyGuard guard(this);
    Item_->OnGetFilterDisplayText(Item_, value, displayText);
    if (guard.Fired())
        return nullptr;
    TcxDataFilterCriteria* filter = DataController()->Filter();
    if (replaceExisting)
        filter->RemoveCriteriaFor(Item_);
    return filter->CreateItemIn(list, Item_, code, value, displayText);
}

void TcxGridItemDataBinding::FillFilterValueStrings(QStringList& strings, TcxDataFilterValueList& values) {
    const DestroyGuard guard(this);
    values.Load(Item_->Index()); // asks the filter's handler, too
    strings.clear();
    if (!guard.Fired())
        Item_->OnGetFilterValues(Item_, &values);
    for (int i = 0; i < values.ValueCount() && !guard.Fired(); ++i) {
        QString text = values.ValueAt(i).DisplayText;
        Item_->OnGetFilterDisplayText(Item_, values.ValueAt(i).Value, text);
        strings.push_back(text);
    }
}
