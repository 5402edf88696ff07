#pragma once

#include "WinControls.h"

namespace Labels {
Q_NAMESPACE

enum TTextLayout { tlTop, tlCenter, tlBottom };
Q_ENUM_NS(TTextLayout)
} // namespace Labels
using namespace Labels;

// A text on a form. Its accelerator focuses another control.
class TLabel : public TGraphicControl {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(TWinControl* FocusControl READ FocusControl WRITE SetFocusControl)
    Q_PROPERTY(Labels::TTextLayout Layout READ Layout WRITE SetLayout)
    Q_PROPERTY(bool ShowAccelChar READ ShowAccelChar WRITE SetShowAccelChar)
    Q_PROPERTY(bool Transparent READ Transparent WRITE SetTransparent)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)

public:
    Q_INVOKABLE TLabel();
    void Create(TComponent* owner) override;

    TAlignment Alignment() const { return Alignment_; }
    void SetAlignment(TAlignment alignment);
    TTextLayout Layout() const { return Layout_; }
    void SetLayout(TTextLayout layout);
    TWinControl* FocusControl() const { return FocusControl_; }
    void SetFocusControl(TWinControl* control);
    bool ShowAccelChar() const { return ShowAccelChar_; }
    void SetShowAccelChar(bool show);
    bool Transparent() const { return !ControlStyle().testFlag(csOpaque); }
    void SetTransparent(bool transparent);
    bool WordWrap() const { return WordWrap_; }
    void SetWordWrap(bool wrap);

protected:
    void Notification(TComponent* component, TOperation operation) override;
    bool CanAutoSize(int& width, int& height) override;
    bool BeginsAtRight() const override { return TextDirection().IsMirrored; }
    void Resize() override;
    void Paint() override;
    void CMTextChanged(TMessage& message) override;
    void CMFontChanged(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;

private:
    quint32 TextFlags() const;

    TAlignment Alignment_ = taLeftJustify;
    TTextLayout Layout_ = tlTop;
    TWinControl* FocusControl_ = nullptr;
    bool ShowAccelChar_ = true;
    bool WordWrap_ = false;
};
