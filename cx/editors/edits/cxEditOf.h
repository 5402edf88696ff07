#pragma once

#include "cxEdit.h"

// An edit on top of TBase whose properties are of the class TProperties. It publishes them as "Properties": a
// form keeps the edit's own, even while those of a repository count.
template <class TBase, class TProperties>
class TcxEditOf : public TBase {
public:
    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override {
        return ClassOf<TcxCustomEditProperties>::Of<TProperties>();
    }
    TProperties* Properties() const {
        const bool isStreamed = this->ComponentState() & (csReading | csWriting);
        return static_cast<TProperties*>(isStreamed ? this->OwnProperties() : this->CurrentProperties());
    }
    void SetProperties(const TProperties* properties) { this->OwnProperties()->Assign(properties); }
};
