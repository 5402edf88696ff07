#pragma once

#include "WinControls.h"

// Shows edits with masks, to be used by hand, and the value of each.
class TMaskSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TMaskSheet() = default;
    void Create(TComponent* owner) override;
};
