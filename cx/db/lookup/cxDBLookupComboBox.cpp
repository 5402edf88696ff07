#include "cxDBLookupComboBox.h"

ClassOf<TcxCustomEdit> TcxLookupComboBoxProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxLookupComboBox>();
}

// The list comes first, as the names of the key and of the text's column refer to it.
void TcxLookupComboBoxProperties::AssignSettings(const TcxCustomEditProperties& source) {
    const auto* other = qobject_cast<const TcxLookupComboBoxProperties*>(&source);
    if (other) {
        SetGridMode(other->GridMode());
        SetListOptions(other->ListOptions());
        SetOnSortingChanged(other->OnSortingChanged());
        if (!IsDefinedByField())
            SetListSource(other->ListSource());
        SetListColumns(other->ListColumns());
    }
    TcxCustomDBLookupEditProperties::AssignSettings(source);
}

void TcxLookupComboBoxProperties::SetListColumns(const TcxLookupDBGridColumns* columns) {
    WhileAlive(
        this, [&] { ListColumns()->Assign(columns); }, [this] { EnsureLookupResultColumn(); },
        [this] { ClampListFieldIndex(); });
}

void TcxLookupComboBoxProperties::SetListSource(TDataSource* source) {
    RefuseFieldDefined();
    CheckCircularLink(BoundField(), source);
    WhileAlive(
        this, [&] { ListGrid()->SetDataSource(source); }, [this] { NotifyChanged(); });
}
