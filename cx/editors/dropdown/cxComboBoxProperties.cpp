#include "cxComboBoxProperties.h"

#include "cxComboBox.h"
#include "cxDropDownEditViews.h"

namespace {

class TcxCustomComboBoxViewData : public TcxCustomDropDownEditViewData {
public:
    using TcxCustomDropDownEditViewData::TcxCustomDropDownEditViewData;

protected:
    bool UsesComboBoxLook() const override { return true; }
};

} // namespace

void TcxCustomComboBoxProperties::AssignSettings(const TcxCustomEditProperties& source) {
    if (const auto* other = qobject_cast<const TcxCustomComboBoxProperties*>(&source)) {
        DropDownListStyle_ = other->DropDownListStyle_;
        DropDownRows_ = other->DropDownRows_;
        ItemHeight_ = other->ItemHeight_;
        Revertable = other->Revertable;
        OnDrawItem = other->OnDrawItem;
        OnMeasureItem = other->OnMeasureItem;
    }
    TcxCustomDropDownEditProperties::AssignSettings(source);
}

void TcxCustomComboBoxProperties::SetDropDownRows(int rows) {
    if (rows > 0)
        Store(DropDownRows_, rows);
}

TcxTextEditingMode TcxCustomComboBoxProperties::TextEditingMode() const {
    static constexpr TcxTextEditingMode modes[] = {temItemText, temFree, temItem};
    return modes[DropDownListStyle_];
}

ClassOf<TcxCustomEdit> TcxCustomComboBoxProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxComboBox>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomComboBoxProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomComboBoxViewData>(*this, style, isInplace);
}

// Forms store the items as "Items" and "Sorted".
bool TcxComboBoxProperties::StoresProperty(const QByteArray& name) const {
    return name != "LookupItems" && name != "LookupItemsSorted" &&
           TcxCustomComboBoxProperties::StoresProperty(name);
}
