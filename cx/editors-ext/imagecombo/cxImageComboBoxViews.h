#pragma once

#include "cxDropDownEditViews.h"
#include "cxImageComboBoxProperties.h"

// An item as it is painted: its image, and the text beside it.
class TcxImageComboBoxViewInfo : public TcxCustomTextEditViewInfo {
public:
    QPointer<TImageList> Images; // may be freed before the properties hear of it
    TRect ImageRect;
    int ImageIndex = -1;

    void ShowItem(const TcxImageComboBoxItem* item,
                  const TcxImageComboBoxProperties& properties); // null: none
    void RenderFrameAndBackground(TcxCanvas& canvas) override;
    void ShiftBy(int dx, int dy) override;
};

class TcxImageComboBoxViewData : public TcxCustomDropDownEditViewData {
public:
    TcxImageComboBoxViewData(const TcxImageComboBoxProperties& properties, const TcxCustomEditStyle& style,
                             bool isInplace)
        : TcxCustomDropDownEditViewData(properties, style, isInplace), ItemProperties_(properties) {}

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;

private:
    const TcxImageComboBoxProperties& ItemProperties_;
};
