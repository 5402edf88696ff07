#pragma once

#include "cxEdit.h"

// An edit on top of TBase whose properties are of the class TProperties.
template <class TBase, class TProperties>
class TcxEditOf : public TBase {
public:
    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override {
        return ClassOf<TcxCustomEditProperties>::Of<TProperties>();
    }
    TProperties* Properties() const { return static_cast<TProperties*>(this->CurrentProperties()); }
    TProperties* PublishedProperties() const { // forms keep the edit's own, even while a repository's count
        const bool isStreamed = this->ComponentState() & (csReading | csWriting);
        return isStreamed ? static_cast<TProperties*>(this->OwnProperties()) : Properties();
    }
    void SetProperties(const TProperties* properties) { this->OwnProperties()->Assign(properties); }
};
