#pragma once

#include "Borders.h"

namespace Panels {
Q_NAMESPACE

enum TPanelBevel { bvNone, bvLowered, bvRaised, bvSpace }; // bvSpace: as wide, but invisible
Q_ENUM_NS(TPanelBevel)
} // namespace Panels
using namespace Panels;

// Holds other controls within two bevels with a border between them.
class TPanel : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(Panels::TPanelBevel BevelInner READ BevelInner WRITE SetBevelInner)
    Q_PROPERTY(Panels::TPanelBevel BevelOuter READ BevelOuter WRITE SetBevelOuter)
    Q_PROPERTY(int BevelWidth READ BevelWidth WRITE SetBevelWidth)
    Q_PROPERTY(Borders::TBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(int BorderWidth READ BorderWidth WRITE SetBorderWidth)
    Q_PROPERTY(QString Caption READ Text WRITE SetText)

public:
    Q_INVOKABLE TPanel();
    void Create(TComponent* owner) override;

    TAlignment Alignment() const { return Alignment_; }
    void SetAlignment(TAlignment alignment);
    TPanelBevel BevelInner() const { return BevelInner_; }
    void SetBevelInner(TPanelBevel bevel);
    TPanelBevel BevelOuter() const { return BevelOuter_; }
    void SetBevelOuter(TPanelBevel bevel);
    int BevelWidth() const { return BevelWidth_; }
    void SetBevelWidth(int width);
    Borders::TBorderStyle BorderStyle() const { return BorderStyle_; } // around the bevels
    void SetBorderStyle(Borders::TBorderStyle style);
    int BorderWidth() const { return BorderWidth_; }
    void SetBorderWidth(int width);

protected:
    void AdjustClientRect(TRect& rect) override;
    void Paint() override;
    void CMTextChanged(TMessage& message) override;
    void CMCtl3DChanged(TMessage& message) override;
    void WMNCCalcSize(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;

private:
    template <class T>
    void Change(T& field, T value);

    TAlignment Alignment_ = taCenter;
    TPanelBevel BevelInner_ = bvNone;
    TPanelBevel BevelOuter_ = bvRaised;
    int BevelWidth_ = 1;
    Borders::TBorderStyle BorderStyle_ = Borders::bsNone;
    int BorderWidth_ = 0;
};
