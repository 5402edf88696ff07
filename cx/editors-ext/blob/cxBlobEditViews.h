#pragma once

#include "cxBlobEditProperties.h"
#include "cxDropDownEditViews.h"

// A large value as it is painted: an icon for its kind, or a line of text.
class TcxBlobEditViewInfo : public TcxCustomTextEditViewInfo {
public:
    TRect IconRect;
    int IconIndex = -1; // in BlobGlyphs; -1: text

    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxBlobEditViewInfo>(*this);
    }
    QRegion ChangedArea(const TcxContainerViewInfo& old) const override;
    void ShiftBy(int dx, int dy) override;
    std::optional<THint> TextHintAt(TcxCanvas&, TPoint, const TRect&) const override { return std::nullopt; }

protected:
    void PaintContent(TcxCanvas& canvas) override;
};

class TcxBlobEditViewData : public TcxCustomDropDownEditViewData {
public:
    TcxBlobEditViewData(const TcxCustomBlobEditProperties& properties, const TcxCustomEditStyle& style,
                        bool isInplace)
        : TcxCustomDropDownEditViewData(properties, style, isInplace), BlobProperties_(properties) {}

    const TVariant* ControlValue = nullptr; // of a control; null for cells

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;
    void ShowDisplayText(TcxCanvas& canvas, const QString& text,
                         TcxCustomTextEditViewInfo& info) const override {
        ComputeDisplayContent(canvas, text, info);
    }

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;
    QString DisplayText(const TVariant& editValue) const override;

private:
    const TcxCustomBlobEditProperties& BlobProperties_;
};
