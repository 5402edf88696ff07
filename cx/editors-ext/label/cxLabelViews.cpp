#include "cxLabelViews.h"

static constexpr int CellMargin = 1; // around the text

void TcxCustomLabelViewInfo::RenderTo(TcxCanvas& canvas) {
    TcxCustomEditViewInfo::RenderTo(canvas);
    DrawLabelText(canvas, IsInplace ? InnerRect.Inflated(-CellMargin, -CellMargin) : InnerRect, Label);
}

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomLabelProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomLabelViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData> TcxCustomLabelProperties::NewViewData(const TcxCustomEditStyle& style,
                                                                             bool isInplace) const {
    return std::make_unique<TcxCustomLabelViewData>(*this, style, isInplace);
}

TcxLabelText TcxCustomLabelViewData::LabelText() const {
    TcxLabelText label;
    label.Settings = LabelProperties_.Settings();
    label.Direction = Direction;
    label.Horz = LabelProperties_.Alignment()->Horz();
    label.Vert = LabelProperties_.Alignment()->Vert();
    label.Font = Style().Font();
    label.Texture = LabelProperties_.Glyph();
    return label;
}

// A cell shows data, in which "&" marks no accelerator.
QString TcxCustomLabelViewData::Marked(QString text) const {
    return IsInplace() ? text.replace('&', "&&") : text;
}

QString TcxCustomLabelViewData::TextOf(const TVariant& editValue) const {
    return Marked(ReadyText ? *ReadyText : LabelProperties_.DisplayTextOf(editValue));
}

void TcxCustomLabelViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                             TcxCustomEditViewInfo& info, const TcxEditMouse& mouse) const {
    TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    info.ThemeUsed = false; // a theme's frame is that of text fields
    info.ApplyBackgroundColor(Enabled ? Style().Color() : clBtnFace);
    if (!IsInplace()) // the host of a cell sets this itself
        info.Transparent = LabelProperties_.Transparent();

    auto& view = static_cast<TcxCustomLabelViewInfo&>(info);
    const QString text = Caption ? Marked(*Caption) : view.Label.Text;
    view.Label = LabelText();
    view.Label.Text = text;
    view.Label.TextColor = info.TextColor;
    view.Label.BackColor = info.FillColor;
}

void TcxCustomLabelViewData::ComputeDisplayContent(TcxCanvas&, const TVariant& editValue,
                                                   TcxCustomEditViewInfo& info) const {
    static_cast<TcxCustomLabelViewInfo&>(info).Label.Text = TextOf(editValue);
}

TSize TcxCustomLabelViewData::MeasureContent(TcxCanvas& canvas, const TVariant& editValue,
                                             TcxEditLimits limits) const {
    TcxLabelText label = LabelText();
    label.Text = TextOf(editValue);
    const int around = IsInplace() ? 2 * CellMargin : 0;
    const int width = limits.Width < 0 ? -1 : std::max(limits.Width - around, 0);
    const TSize text = MeasureLabelText(canvas, label, width);
    return {text.Width + around, text.Height + around};
}
