#pragma once

#include "cxEditViewData.h"
#include "cxImageProperties.h"

// A picture as it is painted, in a cell or in its editor.
class TcxImageViewInfo : public TcxCustomEditViewInfo {
public:
    std::shared_ptr<const TPicture> Picture; // null: none
    QString Caption;                         // in its place
    bool Center = false;
    bool Stretch = false;
    bool FocusFrameShown = false;
    TPoint ScrollOffset;

    TRect PictureRect() const; // may be larger than the inside

    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxImageViewInfo>(*this);
    }
    QRegion ChangedArea(const TcxContainerViewInfo& old) const override;
    void RenderFrameAndBackground(TcxCanvas& canvas) override;

private:
    void PaintCaption(TcxCanvas& canvas);
};

class TcxImageViewData : public TcxCustomEditViewData {
public:
    TcxImageViewData(const TcxCustomImageProperties& properties, const TcxCustomEditStyle& style,
                     bool isInplace)
        : TcxCustomEditViewData(properties, style, isInplace), ImageProperties_(properties) {}

    const TPicture* Picture = nullptr; // of a control
    TPoint ScrollOffset;

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;

private:
    const TcxCustomImageProperties& ImageProperties_;
};
