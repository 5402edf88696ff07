#include "cxColorComboBoxViews.h"

#include "Asking.h"
#include "cxExtendedPainting.h"

// Painting

void TcxCustomColorComboBoxViewInfo::ShowColor(const TcxCustomColorComboBoxProperties::TShown& shown,
                                               const TcxCustomColorComboBoxProperties& properties) {
    Color = shown.Color;
    IsListed = shown.IsListed;
    if (!IsListed && DefaultColorStyle == cxdcCustom) {
        const TAsking asking(properties.Owner());
        properties.OnGetDefaultColor(properties.Owner(), Color);
    }
    if (!ShowDescriptions)
        Text.clear();
    PlaceColorBox();
}

void TcxCustomColorComboBoxViewInfo::PlaceColorBox() {
    ColorBoxRect = InnerRect = ContentRect;
    if (!HasColorBox()) {
        ColorBoxRect = {};
    } else if (ShowDescriptions && ColorBoxAlign == cbaLeft) {
        ColorBoxRect.Right = InnerRect.Left = std::min(ContentRect.Left + ColorBoxWidth, ContentRect.Right);
    } else if (ShowDescriptions) {
        ColorBoxRect.Left = InnerRect.Right = std::max(ContentRect.Right - ColorBoxWidth, ContentRect.Left);
    }
    TextRect = InnerRect.Inflated(-2, IsInplace ? -1 : -2);
}

void TcxCustomColorComboBoxViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    static constexpr TcxColorBoxContent contents[] = {
        TcxColorBoxContent::Background, TcxColorBoxContent::Color, TcxColorBoxContent::Hatched,
        TcxColorBoxContent::Background, TcxColorBoxContent::Color};
    TcxCustomTextEditViewInfo::RenderFrameAndBackground(canvas);
    DrawColorBox(canvas, ColorBoxRect, ColorBoxFrameColor,
                 IsListed ? TcxColorBoxContent::Color : contents[DefaultColorStyle], FillColor, Color);
    if (ShowDescriptions || IsInplace || !IsFocused() || PopupShown)
        return;
    canvas.WrappedFont().SetColor(clBtnText);
    canvas.ChangeBrushColor(FillColor);
    canvas.PaintFocusFrame(InnerRect);
}

void TcxCustomColorComboBoxViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomTextEditViewInfo::ShiftBy(dx, dy);
    ContentRect = ContentRect.Moved(dx, dy);
    ColorBoxRect = ColorBoxRect.Moved(dx, dy);
}

// Working it out

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomColorComboBoxProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomColorComboBoxViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomColorComboBoxProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomColorComboBoxViewData>(*this, style, isInplace);
}

void TcxCustomColorComboBoxViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                                     TcxCustomEditViewInfo& info,
                                                     const TcxEditMouse& mouse) const {
    TcxCustomDropDownEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    auto& color = static_cast<TcxCustomColorComboBoxViewInfo&>(info);
    color.ColorBoxAlign = ColorProperties_.ColorBoxAlign();
    color.ColorBoxWidth = ColorProperties_.ColorBoxWidth();
    color.ColorBoxFrameColor = ColorProperties_.ColorBoxFrameColor();
    color.ShowDescriptions = ColorProperties_.ShowDescriptions();
    color.DefaultColorStyle = ColorProperties_.DefaultColorStyle();
    color.ContentRect = color.InnerRect;
    color.PlaceColorBox();
}

void TcxCustomColorComboBoxViewData::ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                                                           TcxCustomEditViewInfo& info) const {
    auto& color = static_cast<TcxCustomColorComboBoxViewInfo&>(info);
    const auto shown = ColorProperties_.ShownValue(editValue);
    ShowDisplayText(canvas, ReadyText.value_or(shown.Text), color);
    color.ShowColor(shown, ColorProperties_);
}

TSize TcxCustomColorComboBoxViewData::MeasureContent(TcxCanvas& canvas, const TVariant& editValue,
                                                     TcxEditLimits limits) const {
    const int beside = ColorProperties_.ShowDescriptions() ? ColorProperties_.ColorBoxWidth() + 6 : 0;
    if (limits.Width >= 0)
        limits.Width = std::max(limits.Width - beside, 0);
    TSize size = TcxCustomDropDownEditViewData::MeasureContent(canvas, editValue, limits);
    size.Width += beside;
    return size;
}
