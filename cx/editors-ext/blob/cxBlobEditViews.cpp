#include "cxBlobEditViews.h"

#include "cxBlobGlyphs.h"

// Painting

QRegion TcxBlobEditViewInfo::ChangedArea(const TcxContainerViewInfo& oldInfo) const {
    const auto& old = static_cast<const TcxBlobEditViewInfo&>(oldInfo);
    const auto look = [](const TcxBlobEditViewInfo& info) {
        return std::tuple(info.Text, info.IconIndex, info.PopupShown, info.IsFocused());
    };
    return look(*this) != look(old) ? QRegion(AreaRect) : TcxCustomTextEditViewInfo::ChangedArea(old);
}

void TcxBlobEditViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomTextEditViewInfo::ShiftBy(dx, dy);
    IconRect = IconRect.Moved(dx, dy);
}

void TcxBlobEditViewInfo::PaintContent(TcxCanvas& canvas) {
    if (IconIndex >= 0) {
        const TcxClipScope clip(canvas);
        canvas.NarrowClipRect(InnerRect);
        return BlobGlyphs().Draw(canvas.Wrapped(), IconRect.Left, IconRect.Top, IconIndex, IsEnabled());
    }
    if (Text.isEmpty() || !Font)
        return;
    canvas.ReplaceFont(*Font);
    const auto paint = [&](int shift, TColor color) {
        canvas.WrappedFont().SetColor(color);
        TRect rect = TextRect.Moved(shift, shift);
        DrawTextEx(canvas.Wrapped(), Text, rect, etfMiddle | etfSingleLine | etfEndEllipsis);
    };
    if (!IsEnabled())
        paint(1, clBtnHighlight);
    paint(0, TextColor);
}

// Working it out

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomBlobEditProperties::NewViewInfo() const {
    return std::make_unique<TcxBlobEditViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomBlobEditProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxBlobEditViewData>(*this, style, isInplace);
}

void TcxBlobEditViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                                          const TcxEditMouse& mouse) const {
    TcxCustomDropDownEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    auto& blob = static_cast<TcxBlobEditViewInfo&>(info);
    const TSize icon{BlobGlyphs().Width(), BlobGlyphs().Height()};
    const TPoint place = CenterSizeInRect(blob.InnerRect, icon, /*pressed*/ false);
    blob.IconRect = TRect::Bounds(place.X, place.Y, icon.Width, icon.Height);
    blob.SelectedLook = false;
    if (ControlValue)
        ComputeDisplayContent(canvas, *ControlValue, info);
}

static bool IsEmptyValue(const TVariant& value) {
    const bool isBytes = value.Kind() == TVarKind::Bytes;
    return isBytes ? value.ToBytes().isEmpty()
                   : VarIsNull(value) || VarIsEmpty(value) || VarToStr(value).isEmpty();
}

void TcxBlobEditViewData::ComputeDisplayContent(TcxCanvas&, const TVariant& editValue,
                                                TcxCustomEditViewInfo& info) const {
    static constexpr int icons[] = {0, 2, 4, 6, 0}; // by kind, of an empty value
    auto& blob = static_cast<TcxBlobEditViewInfo&>(info);
    const bool hasIcon = BlobProperties_.BlobPaintStyle() == bpsIcon;
    blob.IconIndex = hasIcon ? icons[BlobProperties_.BlobEditKind()] + !IsEmptyValue(editValue) : -1;
    blob.Text = DisplayText(editValue);
}

// Words and icons tell whether there is a value, whatever its text.
QString TcxBlobEditViewData::DisplayText(const TVariant& editValue) const {
    const bool showsText = ReadyText && BlobProperties_.BlobPaintStyle() == bpsText;
    return BlobProperties_.LineText(showsText ? TVariant(*ReadyText) : editValue);
}

TSize TcxBlobEditViewData::MeasureContent(TcxCanvas& canvas, const TVariant& editValue,
                                          TcxEditLimits limits) const {
    TSize size = TcxCustomDropDownEditViewData::MeasureContent(canvas, editValue, limits);
    if (BlobProperties_.BlobPaintStyle() == bpsIcon) {
        size.Width += BlobGlyphs().Width();
        size.Height = std::max(size.Height, BlobGlyphs().Height());
    }
    return size;
}
