#pragma once

#include "cxEditStyle.h"

// The style of editors that lie flush in their parent: without a frame, in its colour.
class TcxFlushEditStyle : public TcxEditStyle {
    Q_OBJECT

public:
    TcxContainerBorderStyle StandardBorderStyle() const override { return cbsNone; }
    TColor StandardColor() const override { return clBtnFace; }
    bool StandardHotTrack() const override { return false; }
    void RevertToDefaults() override;
};
