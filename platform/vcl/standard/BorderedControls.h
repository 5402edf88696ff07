#pragma once

#include "Borders.h"
#include "InputControls.h"
#include "ScrollBarBody.h"

// An input control with a border. Border and system scroll bars lie outside of its client area.
class TBorderedControl : public TInputControl {
    Q_OBJECT
    Q_PROPERTY(Borders::TBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)

public:
    void Create(TComponent* owner) override;

    Borders::TBorderStyle BorderStyle() const { return BorderStyle_; }
    void SetBorderStyle(Borders::TBorderStyle style);

protected:
    // The position that a message of a system scroll bar asks for.
    int ScrollTarget(TScrollBarKind bar, const TMessage& message, int line = 1);
    virtual bool ScrollRows(int rows); // by the wheel; false: there is nothing to scroll
    virtual void ViewChanged() {}      // after a change of content, size or scroll position

    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void WMNCCalcSize(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;
    void WMSetCursor(TMessage& message) override;
    void CMCtl3DChanged(TMessage& message) override;

private:
    Borders::TBorderStyle BorderStyle_ = Borders::bsSingle;
};
