#pragma once

#include "cxTextEditViews.h"

namespace cxSpinButtons {
Q_NAMESPACE

enum TcxSpinEditButtonsPosition {
    sbpHorzLeftRight, // the text between them
    sbpHorzRight,
    sbpVert, // up above down
};
Q_ENUM_NS(TcxSpinEditButtonsPosition)
} // namespace cxSpinButtons
using namespace cxSpinButtons;

// The buttons of a spin edit, by their index. The same number is the direction of a step.
enum TcxSpinDirection { sdDown, sdUp, sdFastDown, sdFastUp };
constexpr int SpinButtonCount = 4;

// How large an arrow fits into a box. Its base is odd and twice its height less one.
TSize ComputeArrowSize(TSize box, TcxArrowDir direction);
// One arrow, or two behind each other, in the middle of a rectangle. The size is that from base to tip.
void DrawSpinArrows(TcxCanvas& canvas, const TRect& rect, int size, TColor color, TcxArrowDir direction,
                    bool isDouble);

// A text edit with its spin buttons, as it is painted.
class TcxSpinEditViewInfo : public TcxCustomTextEditViewInfo {
public:
    TcxSpinEditButtonsPosition Position = sbpVert;
    int ArrowSize = 0;
    TRect SeparatorLine; // between themed buttons

    void RenderFrameAndBackground(TcxCanvas& canvas) override;
    void ShiftBy(int dx, int dy) override;

protected:
    void PaintButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) override;
    void PaintButtonContent(TcxCanvas& canvas, const TcxEditButtonViewInfo& button, const TRect& rect,
                            TColor backColor, TColor arrowColor) override;
    TcxBorders OwnLines(const TcxEditButtonViewInfo& button) const override;
    TcxBorders LitSides(const TcxEditButtonViewInfo& button) const override;
    TColor LitArrowColor() const override { return clBtnHighlight; }
};
