#include "Panels.h"

#include "Captions.h"
#include "Edges.h"

TPanel::TPanel() {
    SetControlStyle(ControlStyle() | csAcceptsControls | csOpaque);
}

void TPanel::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetBounds(0, 0, 185, 41);
    SetColor(clBtnFace);
}

void TPanel::SetAlignment(TAlignment alignment) {
    Alignment_ = alignment;
    Invalidate();
}

template <class T>
void TPanel::Change(T& field, T value) {
    if (std::exchange(field, value) == value)
        return;
    Realign();
    Invalidate();
}

void TPanel::SetBevelInner(TPanelBevel bevel) {
    Change(BevelInner_, bevel);
}

void TPanel::SetBevelOuter(TPanelBevel bevel) {
    Change(BevelOuter_, bevel);
}

// Limits a width so that sums with it don't overflow.
static int UsableWidth(int width) {
    return std::clamp(width, -TRect::Farthest, TRect::Farthest);
}

void TPanel::SetBevelWidth(int width) {
    Change(BevelWidth_, UsableWidth(width));
}

void TPanel::SetBorderStyle(Borders::TBorderStyle style) {
    if (std::exchange(BorderStyle_, style) != style)
        BorderChanged(*this);
}

void TPanel::SetBorderWidth(int width) {
    Change(BorderWidth_, UsableWidth(width));
}

void TPanel::CMTextChanged(TMessage& message) {
    TCustomControl::CMTextChanged(message);
    Invalidate();
}

void TPanel::CMCtl3DChanged(TMessage& message) {
    BorderChanged(*this);
    TCustomControl::CMCtl3DChanged(message);
}

void TPanel::WMNCCalcSize(TMessage& message) {
    const int border = ::BorderWidth(*this, BorderStyle_);
    *message.Insets = {border, border, border, border};
}

void TPanel::WMNCPaint(TMessage& message) {
    PaintBorder(*this, BorderStyle_, *message.Context);
}

void TPanel::AdjustClientRect(TRect& rect) {
    TCustomControl::AdjustClientRect(rect);
    const int bevels = int(BevelInner_ != bvNone) + int(BevelOuter_ != bvNone);
    const int inset = BorderWidth_ + bevels * BevelWidth_;
    rect = rect.Inflated(-inset, -inset);
}

static void DrawBevel(TCanvas& canvas, TRect& rect, TPanelBevel bevel, int width) {
    if (bevel == bvSpace)
        rect = rect.Inflated(-width, -width);
    if (bevel != bvLowered && bevel != bvRaised)
        return;
    for (int i = 0; i < width && !rect.Empty(); ++i)
        DrawEdge(canvas, rect, bevel == bvLowered ? BDR_SUNKENOUTER : BDR_RAISEDINNER, BF_RECT | BF_ADJUST);
}

void TPanel::Paint() {
    TRect rect = ClientRect();
    DrawBevel(Canvas(), rect, BevelOuter_, BevelWidth_);
    rect = rect.Inflated(-BorderWidth_, -BorderWidth_);
    DrawBevel(Canvas(), rect, BevelInner_, BevelWidth_);
    DrawCaption(Canvas(), Caption(), rect, TextDirection().Flags(Alignment_) | DT_SINGLELINE | DT_VCENTER,
                Enabled());
}
