#pragma once

#include "WinControls.h"

// Shows the track bar in every look, both ways up, with all kinds of ticks.
class TSliderSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TSliderSheet() = default;
    void Create(TComponent* owner) override;
};
