#include "cxButtonEdit.h"

void TcxButtonEditProperties::Create(TPersistent* owner) {
    TcxCustomMaskEditProperties::Create(owner);
    static_cast<TcxEditButton*>(Buttons()->Add())->SetKind(bkEllipsis);
}

ClassOf<TcxCustomEdit> TcxButtonEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxButtonEdit>();
}

void TcxButtonEdit::SetParentComponent(TComponent* parent) {
    TcxCustomMaskEdit::SetParentComponent(parent);
    OwnProperties()->Buttons()->Clear();
}
