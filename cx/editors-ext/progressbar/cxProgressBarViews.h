#pragma once

#include "cxEditViewData.h"
#include "cxProgressBarProperties.h"

// A progress bar as it is painted.
class TcxCustomProgressBarViewInfo : public TcxCustomEditViewInfo {
public:
    struct TLook {
        TcxProgressBarSettings Settings;
        TcxProgressBarRange Range;
        TcxProgressBarRoom Room;
        TRect Bar; // with its border
        double Position = 0;
        bool Themed = false;
        bool operator==(const TLook&) const = default;
    };
    TLook Look;
    QImage Tile; // of a bar of bitmaps

    TRect ProgressRect() const; // that is filled, up to the overload
    TRect OverloadRect() const; // empty: none
    QString ValueText() const;

    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxCustomProgressBarViewInfo>(*this);
    }
    QRegion ChangedArea(const TcxContainerViewInfo& old) const override;
    void RenderTo(TcxCanvas& canvas) override;
    void ShiftBy(int dx, int dy) override;

private:
    int Filled() const { return Look.Room.OffsetOf(Look.Position, Look.Range); }
    bool IsFull() const { return Look.Position >= Look.Range.Max; }
    bool HasOverload() const;
    int OverloadStart() const;
    TColor ColorAt(int offset, bool isOverload) const;
    void PaintBar(TcxCanvas& canvas) const;
    void PaintPlain(TcxCanvas& canvas) const;
    void PaintGradient(TcxCanvas& canvas) const;
    void PaintLights(TcxCanvas& canvas) const;
    void PaintTiles(TcxCanvas& canvas) const;
    void PaintPart(TcxCanvas& canvas, const TRect& rect, TColor color) const;
    void PaintBevel(TcxCanvas& canvas, const TRect& rect) const;
    void PaintValueText(TcxCanvas& canvas) const;
};

class TcxCustomProgressBarViewData : public TcxCustomEditViewData {
public:
    TcxCustomProgressBarViewData(const TcxCustomProgressBarProperties& properties,
                                 const TcxCustomEditStyle& style, bool isInplace)
        : TcxCustomEditViewData(properties, style, isInplace), BarProperties_(properties) {}

    std::optional<double> Position; // of a control

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;

private:
    void ShowPosition(double position, TcxCustomProgressBarViewInfo& info) const;
    QImage Tile(TColor background) const;

    const TcxCustomProgressBarProperties& BarProperties_;
};
