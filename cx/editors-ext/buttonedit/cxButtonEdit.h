#pragma once

#include "cxEditOf.h"
#include "cxMaskEdit.h"

// A text with buttons beside it, for which the program decides what they do.
class TcxButtonEditProperties : public TcxCustomMaskEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxButtonEditProperties() = default;
    using TcxCustomMaskEditProperties::Create;
    void Create(TPersistent* owner) override; // with a first button, "..."

    ClassOf<TcxCustomEdit> EditControlClass() const override;
};

class TcxButtonEdit : public TcxEditOf<TcxCustomMaskEdit, TcxButtonEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxButtonEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxButtonEdit() = default;

    TcxContainerStyleValues UnstoredStyleValues() const override { return svPopupBorderStyle; }
    void SetParentComponent(TComponent* parent) override; // drops the first button: a form lists all
};
