#include "cxMaskEdit.h"

ClassOf<TcxCustomEditProperties> TcxCustomMaskEdit::EditPropertiesClass() const {
    return ClassOf<TcxCustomEditProperties>::Of<TcxMaskEditProperties>();
}

ClassOf<TcxCustomEdit> TcxCustomMaskEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxMaskEdit>();
}
