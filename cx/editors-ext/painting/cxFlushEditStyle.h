#pragma once

#include "cxEditStyle.h"

// The style of editors that have the colour of their parent until they get another.
class TcxParentColorStyle : public TcxEditStyle {
    Q_OBJECT

public:
    TColor StandardColor() const override { return clBtnFace; }
    void RevertToDefaults() override;
};

// The style of editors that lie flush in their parent: without a frame, in its colour.
class TcxFlushEditStyle : public TcxParentColorStyle {
    Q_OBJECT

public:
    TcxContainerBorderStyle StandardBorderStyle() const override { return cbsNone; }
    bool StandardHotTrack() const override { return false; }
};
