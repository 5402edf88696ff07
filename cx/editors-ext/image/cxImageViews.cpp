#include "cxImageViews.h"

static TSize SizeOf(const TPicture& picture) {
    return {picture.Width(), picture.Height()};
}

// Painting

TRect TcxImageViewInfo::PictureRect() const {
    const TRect own = TRect::Bounds(InnerRect.Left, InnerRect.Top, Picture->Width(), Picture->Height());
    const TRect rect = Stretch ? FitRectProportionally(InnerRect, SizeOf(*Picture)) : own;
    return Center
               ? rect.Moved((InnerRect.Width() - rect.Width()) / 2, (InnerRect.Height() - rect.Height()) / 2)
               : rect.Moved(-ScrollOffset.X, -ScrollOffset.Y);
}

QRegion TcxImageViewInfo::ChangedArea(const TcxContainerViewInfo& oldInfo) const {
    const auto& old = static_cast<const TcxImageViewInfo&>(oldInfo);
    const auto look = [](const TcxImageViewInfo& info) {
        return std::tie(info.Caption, info.Center, info.Stretch, info.FocusFrameShown, info.ScrollOffset);
    };
    return look(*this) != look(old) ? QRegion(AreaRect) : TcxCustomEditViewInfo::ChangedArea(old);
}

void TcxImageViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    TcxCustomEditViewInfo::RenderFrameAndBackground(canvas);
    if (!Picture || Picture->Empty()) {
        PaintCaption(canvas);
    } else {
        const TcxClipScope clip(canvas);
        canvas.NarrowClipRect(InnerRect);
        canvas.Wrapped().StretchDraw(PictureRect(), *Picture->Graphic());
    }
    if (FocusFrameShown)
        canvas.PaintFrameSides(InnerRect, clBlack);
}

void TcxImageViewInfo::PaintCaption(TcxCanvas& canvas) {
    if (Caption.isEmpty() || !Font)
        return;
    canvas.ReplaceFont(*Font);
    canvas.WrappedFont().SetColor(TextColor);
    canvas.PaintText(Caption, InnerRect, tfHCenter | tfVCenter | tfSingleLine, IsEnabled());
}

// Working it out

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomImageProperties::NewViewInfo() const {
    return std::make_unique<TcxImageViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData> TcxCustomImageProperties::NewViewData(const TcxCustomEditStyle& style,
                                                                             bool isInplace) const {
    return std::make_unique<TcxImageViewData>(*this, style, isInplace);
}

void TcxImageViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                                       const TcxEditMouse& mouse) const {
    TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    auto& image = static_cast<TcxImageViewInfo&>(info);
    if (Picture) // the control keeps it
        image.Picture = std::shared_ptr<const TPicture>(std::shared_ptr<void>(), Picture);
    image.Caption = ImageProperties_.Caption();
    image.Center = ImageProperties_.Center();
    image.Stretch = ImageProperties_.Stretch();
    image.FocusFrameShown = ImageProperties_.ShowFocusRect() && info.IsFocused() && !IsInplace();
    image.ScrollOffset = image.Center || image.Stretch ? TPoint() : ScrollOffset;
}

void TcxImageViewData::ComputeDisplayContent(TcxCanvas&, const TVariant& editValue,
                                             TcxCustomEditViewInfo& info) const {
    static_cast<TcxImageViewInfo&>(info).Picture = ImageProperties_.PictureOf(editValue);
}

TSize TcxImageViewData::MeasureContent(TcxCanvas& canvas, const TVariant& editValue,
                                       TcxEditLimits limits) const {
    constexpr int emptyHeight = 15;
    if (!IsInplace())
        return Picture ? SizeOf(*Picture) : TSize();
    if (const auto picture = ImageProperties_.PictureOf(editValue)) {
        const TSize size = SizeOf(*picture);
        if (!ImageProperties_.Stretch() || limits.Width <= 0 || size.Width == 0)
            return size;
        return {limits.Width, qRound(double(size.Height) * limits.Width / size.Width)};
    }
    if (ImageProperties_.Caption().isEmpty())
        return {0, emptyHeight};
    canvas.ReplaceFont(*Style().Font());
    return canvas.MeasureText(ImageProperties_.Caption());
}
