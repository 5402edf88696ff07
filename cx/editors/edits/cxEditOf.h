#pragma once

#include "cxEdit.h"

// An edit on top of TBase whose properties are of the class TProperties. It publishes them as "Properties".
template <class TBase, class TProperties>
class TcxEditOf : public TBase {
public:
    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override {
        return ClassOf<TcxCustomEditProperties>::Of<TProperties>();
    }
    TProperties* Properties() const { return static_cast<TProperties*>(this->CurrentProperties()); }
    void SetProperties(const TProperties* properties) { this->OwnProperties()->Assign(properties); }
};
