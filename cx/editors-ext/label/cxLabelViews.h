#pragma once

#include "cxEditViewData.h"
#include "cxLabelProperties.h"

// A label as it is painted.
class TcxCustomLabelViewInfo : public TcxCustomEditViewInfo {
public:
    TcxLabelText Label;

    void RenderTo(TcxCanvas& canvas) override;
};

class TcxCustomLabelViewData : public TcxCustomEditViewData {
public:
    TcxCustomLabelViewData(const TcxCustomLabelProperties& properties, const TcxCustomEditStyle& style,
                           bool isInplace)
        : TcxCustomEditViewData(properties, style, isInplace), LabelProperties_(properties) {}

    std::optional<QString> Caption; // of the control, if there is one

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;

private:
    TcxLabelText LabelText() const;
    QString Marked(QString text) const;
    QString TextOf(const TVariant& editValue) const;

    const TcxCustomLabelProperties& LabelProperties_;
};
