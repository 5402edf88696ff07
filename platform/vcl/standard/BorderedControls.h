#pragma once

#include "InputControls.h"
#include "ScrollBarBody.h"

namespace BorderedControls {
Q_NAMESPACE

enum TBorderStyle { bsNone, bsSingle };
Q_ENUM_NS(TBorderStyle)
} // namespace BorderedControls

// A field that is filled by the user, sunken into the form. Border and system scroll bars lie outside of its
// client area.
class TBorderedControl : public TInputControl {
    Q_OBJECT
    Q_PROPERTY(BorderedControls::TBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)

public:
    void Create(TComponent* owner) override;

    BorderedControls::TBorderStyle BorderStyle() const { return BorderStyle_; }
    void SetBorderStyle(BorderedControls::TBorderStyle style);

protected:
    int BorderWidth() const { return BorderStyle_ == BorderedControls::bsSingle ? 2 : 0; }

    // Where a message of a system scroll bar leads.
    int ScrollTarget(TScrollBarKind bar, const TMessage& message, int line = 1);
    virtual bool ScrollRows(int rows); // by the wheel; false: there is nothing to scroll
    virtual void ViewChanged() {}      // the content, the size or what is seen of it

    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void WndProc(TMessage& message) override;
    void WMNCCalcSize(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;
    void WMSetCursor(TMessage& message) override;

private:
    BorderedControls::TBorderStyle BorderStyle_ = BorderedControls::bsSingle;
};
