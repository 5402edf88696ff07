#include "cxImageComboBoxViews.h"

static constexpr int ImageMargin = 2; // on both sides

// Painting

void TcxImageComboBoxViewInfo::ShowItem(const TcxImageComboBoxItem* item,
                                        const TcxImageComboBoxProperties& properties) {
    ImageIndex = item ? item->ImageIndex() : properties.DefaultImageIndex();
    if (!properties.ShowDescriptions())
        Text.clear();
}

void TcxImageComboBoxViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    TcxCustomTextEditViewInfo::RenderFrameAndBackground(canvas);
    if (!Images)
        return;
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(ImageRect.Intersected(EdgeRect));
    Images->Draw(canvas.Wrapped(), ImageRect.Left, ImageRect.Top, ImageIndex, IsEnabled());
}

void TcxImageComboBoxViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomTextEditViewInfo::ShiftBy(dx, dy);
    ImageRect = ImageRect.Moved(dx, dy);
}

// Working it out

std::unique_ptr<TcxCustomEditViewInfo> TcxImageComboBoxProperties::NewViewInfo() const {
    return std::make_unique<TcxImageComboBoxViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxImageComboBoxProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxImageComboBoxViewData>(*this, style, isInplace);
}

void TcxImageComboBoxViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                               TcxCustomEditViewInfo& info, const TcxEditMouse& mouse) const {
    TcxCustomDropDownEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    auto& combo = static_cast<TcxImageComboBoxViewInfo&>(info);
    combo.Images = ItemProperties_.Images();
    TRect room = combo.InnerRect;
    if (combo.Images) {
        const TSize size{combo.Images->Width(), combo.Images->Height()};
        const bool atRight = ItemProperties_.ImageAlign() == iaRight;
        int left = atRight ? room.Right - size.Width - ImageMargin : room.Left + ImageMargin;
        if (!ItemProperties_.ShowDescriptions())
            left = room.Left + (room.Width() - size.Width) / 2;
        else if (atRight)
            room.Right = left - ImageMargin;
        else
            room.Left = left + size.Width + ImageMargin;
        const int top = room.Top + (room.Height() - size.Height) / 2;
        combo.ImageRect = TRect::Bounds(left, top, size.Width, size.Height);
    }
    if (!IsInplace()) {
        combo.InnerRect = room;
        combo.SelectedLook = false;
    }
    combo.TextRect = room.Inflated(-2, -1);
}

void TcxImageComboBoxViewData::ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                                                     TcxCustomEditViewInfo& info) const {
    TcxCustomDropDownEditViewData::ComputeDisplayContent(canvas, editValue, info);
    static_cast<TcxImageComboBoxViewInfo&>(info).ShowItem(ItemProperties_.FindItemByValue(editValue),
                                                          ItemProperties_);
}

TSize TcxImageComboBoxViewData::MeasureContent(TcxCanvas& canvas, const TVariant& editValue,
                                               TcxEditLimits limits) const {
    const int beside = ItemProperties_.Images() ? ItemProperties_.Images()->Width() + 5 : 1;
    if (limits.Width >= 0)
        limits.Width = std::max(limits.Width - beside, 0);
    TSize size = TcxCustomDropDownEditViewData::MeasureContent(canvas, editValue, limits);
    if (!ItemProperties_.ShowDescriptions())
        size.Width = TextSurround().Width;
    size.Width += beside;
    return size;
}
