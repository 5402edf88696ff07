#pragma once

#include "WinControls.h"

// Shows containers with every border, in all their states, and lists in every look.
class TContainerSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TContainerSheet() = default;
    void Create(TComponent* owner) override;

protected:
    void Paint() override;

private:
    void AddBorders();
    void AddLists();
};
