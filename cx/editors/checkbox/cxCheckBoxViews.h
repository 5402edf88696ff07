#pragma once

#include "cxCheckBoxProperties.h"
#include "cxEditViewData.h"

// A check box as it is painted. The style's frame goes around the mark, not around the whole control.
class TcxCustomCheckBoxViewInfo : public TcxCustomEditViewInfo {
public:
    TcxCheckImage Image;
    TRect CheckRect;

    QString Caption; // empty when the mark is centred
    TRect CaptionRect;
    quint32 CaptionFlags = 0; // TcxTextFlag
    TRect FocusRect;

    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxCustomCheckBoxViewInfo>(*this);
    }
    void RenderFrameAndBackground(TcxCanvas& canvas) override;
    QRegion ChangedArea(const TcxContainerViewInfo& old) const override;
    void ShiftBy(int dx, int dy) override;

private:
    void PaintCheckBoxCaption(TcxCanvas& canvas);
};

class TcxCustomCheckBoxViewData : public TcxCustomEditViewData {
public:
    TcxCustomCheckBoxViewData(const TcxCustomCheckBoxProperties& properties, const TcxCustomEditStyle& style,
                              bool isInplace)
        : TcxCustomEditViewData(properties, style, isInplace), Caption(properties.Caption()),
          CheckProperties_(properties) {}

    QString Caption;
    bool SpacePressed = false;

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;
    virtual quint32 CaptionDrawFlags() const; // TcxTextFlag

private:
    TAlignment CheckAlignment() const;
    void PrepareImage(TcxCustomCheckBoxViewInfo& info, const TcxEditMouse& mouse) const;
    TcxButtonState ButtonState(const TcxCustomCheckBoxViewInfo& info, const TcxEditMouse& mouse) const;
    void PlaceParts(TcxCustomCheckBoxViewInfo& info, TSize checkSize) const;
    TRect FocusRect(TcxCanvas& canvas, const TcxCustomCheckBoxViewInfo& info) const;

    const TcxCustomCheckBoxProperties& CheckProperties_;
};
