#pragma once

#include "InputControls.h"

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

    void WndProc(TMessage& message) override;
    void WMNCCalcSize(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;
    void WMSetCursor(TMessage& message) override;

private:
    BorderedControls::TBorderStyle BorderStyle_ = BorderedControls::bsSingle;
};
