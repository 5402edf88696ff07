#pragma once

#include "cxColorComboBoxProperties.h"
#include "cxDropDownEditViews.h"

// A colour as it is painted: a box in that colour, and its name beside it.
class TcxCustomColorComboBoxViewInfo : public TcxCustomTextEditViewInfo {
public:
    TRect ColorBoxRect;
    TcxColorBoxAlign ColorBoxAlign = cbaLeft;
    int ColorBoxWidth = 0;
    TColor ColorBoxFrameColor = clBtnShadow;
    TColor Color = clWindow;
    bool ShowDescriptions = true;
    TcxDefaultColorStyle DefaultColorStyle = cxdcColor;
    bool IsListed = false;

    void ShowColor(const TcxCustomColorComboBoxProperties::TShown& shown,
                   const TcxCustomColorComboBoxProperties& properties);
    void PlaceColorBox(); // and the text beside it

    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxCustomColorComboBoxViewInfo>(*this);
    }
    void RenderFrameAndBackground(TcxCanvas& canvas) override;
    void ShiftBy(int dx, int dy) override;

    TRect ContentRect; // of box and text

private:
    bool HasColorBox() const { return IsListed || DefaultColorStyle != cxdcText; }
};

class TcxCustomColorComboBoxViewData : public TcxCustomDropDownEditViewData {
public:
    TcxCustomColorComboBoxViewData(const TcxCustomColorComboBoxProperties& properties,
                                   const TcxCustomEditStyle& style, bool isInplace)
        : TcxCustomDropDownEditViewData(properties, style, isInplace), ColorProperties_(properties) {}

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;

private:
    const TcxCustomColorComboBoxProperties& ColorProperties_;
};
