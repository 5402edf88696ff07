#pragma once

#include "cxMaskEditProperties.h"
#include "cxTextEdit.h"

// The control of all editors whose text an input mask may describe. The mask decides about each key before
// the inner edit does.
class TcxCustomMaskEdit : public TcxCustomTextEdit {
    Q_OBJECT

public:
    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override;
    TcxCustomMaskEditProperties* CurrentMaskProperties() const {
        return static_cast<TcxCustomMaskEditProperties*>(CurrentProperties());
    }
};

class TcxMaskEdit : public TcxCustomMaskEdit {
    Q_OBJECT
    Q_PROPERTY(TcxMaskEditProperties* Properties READ Properties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxMaskEdit() = default;

    TcxMaskEditProperties* Properties() const { return static_cast<TcxMaskEditProperties*>(OwnProperties()); }
    void SetProperties(const TcxMaskEditProperties* properties) { OwnProperties()->Assign(properties); }
};
