#pragma once

#include "cxEditViewData.h"

namespace cxGroupBox {
Q_NAMESPACE

// On which side the caption stands, and where along it. At the left and right it runs up and down.
enum TcxCaptionAlignment {
    alTopLeft,
    alTopCenter,
    alTopRight,
    alBottomLeft,
    alBottomCenter,
    alBottomRight,
    alLeftTop,
    alLeftCenter,
    alLeftBottom,
    alRightTop,
    alRightCenter,
    alRightBottom,
    alCenterCenter // in the middle of the box
};
Q_ENUM_NS(TcxCaptionAlignment)
} // namespace cxGroupBox
using namespace cxGroupBox;

bool IsVerticalCaption(TcxCaptionAlignment alignment);

// Where the caption goes in a box; the width of the text is its length. The shadow takes some pixels of the
// box at its right and bottom.
TRect PlaceGroupBoxCaption(TSize box, TSize text, TcxCaptionAlignment alignment, int shadow = 0);

// The caption's font is that of the style, turned when the caption is vertical.
void TakeGroupBoxFont(TcxCanvas& canvas, const TFont& font, TcxCaptionAlignment alignment);

// What decides how a group box looks, beside its style.
struct TcxGroupBoxSettings {
    QString Caption; // "&" marks the accelerator
    TcxCaptionAlignment Alignment = alTopLeft;
    bool HasControl = false;        // then its buttons are controls, too, and paint themselves
    bool Ctl3D = true;              // else a 3D frame is a line
    TColor ParentColor = clBtnFace; // beside the shadow
};

// A group box as it is painted: a frame that its caption interrupts.
class TcxGroupBoxViewInfo : public TcxCustomEditViewInfo {
public:
    TcxGroupBoxSettings Box;
    TTextDirection Direction;
    int CaptionHeight = 0;

    TRect FrameRect() const override;
    void RenderFrameAndBackground(TcxCanvas& canvas) override;

private:
    TRect CaptionRect(TcxCanvas& canvas) const;
    void PaintThemedFrame(TcxCanvas& canvas, const TRect& caption);
    void PaintPlainFrame(TcxCanvas& canvas);
    void PaintCaption(TcxCanvas& canvas, const TRect& rect);
};

class TcxGroupBoxViewData : public TcxCustomEditViewData {
public:
    using TcxCustomEditViewData::TcxCustomEditViewData;

    TcxGroupBoxSettings Box;

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    TInsets BorderExtents() const override;
    TInsets EditExtents(const TcxCustomEditViewInfo& info) const override;

protected:
    bool HasShadow() const override;
    TcxContainerBorderStyle BorderToPaint(TcxHotLevel level) const override;

private:
    int CaptionHeight() const;
    TInsets WithCaptionSide(TInsets extents, int width) const;
};
