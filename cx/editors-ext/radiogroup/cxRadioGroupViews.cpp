#include "cxRadioGroupViews.h"

#include "cxRadioPainting.h"

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomRadioGroupProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomRadioGroupViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomRadioGroupProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomRadioGroupViewData>(*this, style, isInplace);
}

void TcxCustomRadioGroupViewData::ComputeDisplayContent(TcxCanvas&, const TVariant& editValue,
                                                        TcxCustomEditViewInfo& info) const {
    static_cast<TcxCustomRadioGroupViewInfo&>(info).CheckedIndex = RadioProperties_.IndexOfValue(editValue);
}

TcxButtonGroupMetrics TcxCustomRadioGroupViewData::GlyphMetrics() const {
    const TcxPainter painter = ItemPainter();
    const bool themed = painter == &TcxWinXPLookAndFeelPainter::Instance();
    TcxButtonGroupMetrics metrics;
    metrics.Glyph = painter->RadioGlyphSize();
    metrics.CaptionMargins = themed ? 3 : IsInplace() ? 6 : 8;
    metrics.ColumnExtra = themed ? 5 : 7;
    metrics.TotalExtra = IsInplace() ? 1 : 6;
    metrics.LeftOffset = IsInplace() ? 1 : 6;
    metrics.LayoutAdjustment = IsInplace() ? -2 : -6;
    return metrics;
}

void TcxCustomRadioGroupViewInfo::PaintButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) {
    if (Box.HasControl)
        return;
    canvas.ReplaceFont(*Font);
    canvas.WrappedFont().SetColor(TextColor);
    TcxRadioImage image;
    image.Painter = ItemPainter;
    image.Bounds = button.Bounds;
    image.State = button.State;
    image.Checked = button.ButtonIndex == CheckedIndex;
    image.Focused = IsFocused() && !IsInplace && image.Checked;
    image.Caption = ItemCaptions[button.ButtonIndex];
    image.WordWrap = WordWrap;
    image.IsInplace = IsInplace;
    image.BackgroundColor = Transparent ? TColor(clNone) : FillColor;
    DrawRadioButton(canvas, image);
}
