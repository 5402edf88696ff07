#pragma once

#include "cxScrollBar.h"

class TcxControl;

// What a control asks of one of its own scroll bars. It takes effect when both bars have been worked out.
struct TcxBarSettings {
    int Min = 0;
    int Max = 0;
    int Position = 0;
    int PageSize = 0;
    int SmallChange = 1;
    int LargeChange = 1;
    bool Enabled = true;
    bool Visible = false;
    bool AllowHide = true; // when there is nothing to scroll

    qint64 Range() const { return qint64(Max) - Min + 1; }
};

// An own scroll bar of a control, drawn as the control is.
class TcxControlScrollBar : public TcxScrollBar {
    Q_OBJECT

public:
    TcxControlScrollBar();
    void Create(TcxControl* owner);

    TcxBarSettings PendingValues;
    void ApplyPendingData();

protected:
    virtual void FocusOwnerOnClick();
    void WMLButtonDown(TMessage& message) override;

private:
    using TcxScrollBar::Create;
};

// Fills the corner between both bars.
class TcxSizeGrip : public TCustomControl {
    Q_OBJECT

public:
    TcxSizeGrip();

protected:
    void Paint() override;
};
