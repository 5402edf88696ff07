#pragma once

#include "cxButtonGroupViews.h"
#include "cxRadioGroupProperties.h"

// A radio group as it is painted.
class TcxCustomRadioGroupViewInfo : public TcxButtonGroupViewInfo {
public:
    int CheckedIndex = -1;

    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxCustomRadioGroupViewInfo>(*this);
    }

protected:
    void PaintButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) override;
};

class TcxCustomRadioGroupViewData : public TcxButtonGroupViewData {
public:
    TcxCustomRadioGroupViewData(const TcxCustomRadioGroupProperties& properties,
                                const TcxCustomEditStyle& style, bool isInplace)
        : TcxButtonGroupViewData(properties, style, isInplace), RadioProperties_(properties) {}

    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TcxButtonGroupMetrics GlyphMetrics() const override;

private:
    const TcxCustomRadioGroupProperties& RadioProperties_;
};
