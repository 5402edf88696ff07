#pragma once

#include "cxInnerListBox.h"

// A list framed as the editors are.
class TListContainer : public TcxContainer {
    Q_OBJECT

public:
    Q_INVOKABLE TListContainer() = default;
    void Create(TComponent* owner) override;

    TcxCustomInnerListBox* List() const { return static_cast<TcxCustomInnerListBox*>(InnerControl()); }
};
