#include "cxPopupEditProperties.h"

#include "cxPopupEdit.h"

void TcxCustomPopupEditProperties::Create(TPersistent* owner) {
    TcxCustomDropDownEditProperties::Create(owner);
    SetPopupMinWidth(100);
    SetPopupMinHeight(100);
    SetPopupWidth(250);
    SetPopupHeight(200);
    SetPopupSizeable(true);
}

void TcxPopupEditProperties::Create(TPersistent* owner) {
    TcxCustomPopupEditProperties::Create(owner);
    ImmediatePopup = true;
}

void TcxCustomPopupEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    if (const auto* other = qobject_cast<const TcxCustomPopupEditProperties*>(&source))
        SetPopupControl(other->PopupControl());
    TcxCustomDropDownEditProperties::AssignSettings(source);
}

ClassOf<TcxCustomEdit> TcxCustomPopupEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxPopupEdit>();
}
