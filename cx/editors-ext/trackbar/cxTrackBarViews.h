#pragma once

#include "cxEditViewData.h"
#include "cxTrackBarProperties.h"

enum class TcxThumbState { Normal = 1, Hot = 2, Pressed = 3, Disabled = 5 }; // as themes number them

// A track bar as it is painted.
class TcxCustomTrackBarViewInfo : public TcxCustomEditViewInfo {
public:
    struct TLook {
        TcxTrackBarSettings Settings;
        TcxTrackBarLayout Layout;
        TcxLookAndFeelKind Kind = lfFlat;
        bool Themed = false;
        TcxThumbState ThumbState = TcxThumbState::Normal;
        int Position = 0; // that the thumb shows
        bool operator==(const TLook&) const = default;
    };
    TLook Look;
    TcxTrackBarRoom Room;
    const TcxCustomTrackBarProperties* Properties = nullptr; // whose handler may draw the thumb
    TPoint Mouse{-1, -1};                                    // lights up the thumb
    bool ThumbDragged = false;

    void PlaceAt(int position);
    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxCustomTrackBarViewInfo>(*this);
    }
    QRegion ChangedArea(const TcxContainerViewInfo& old) const override;
    void RenderTo(TcxCanvas& canvas) override;
    void ShiftBy(int dx, int dy) override;

private:
    void DrawTrack(TcxCanvas& canvas) const;
    void DrawTicks(TcxCanvas& canvas) const;
    void DrawTickLine(TcxCanvas& canvas, int place, int length) const;
    void DrawTickNumber(TcxCanvas& canvas, int place, int value) const;
    void DrawThumb(TcxCanvas& canvas) const;
    void DrawOwnThumb(TcxCanvas& canvas) const;
    TColor ThumbFaceColor() const;
};

class TcxCustomTrackBarViewData : public TcxCustomEditViewData {
public:
    TcxCustomTrackBarViewData(const TcxCustomTrackBarProperties& properties, const TcxCustomEditStyle& style,
                              bool isInplace)
        : TcxCustomEditViewData(properties, style, isInplace), TrackBarProperties_(properties) {}

    int Position = 0;
    bool ThumbDragged = false;

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;

private:
    int TickDepth(TcxCanvas& canvas) const;
    std::optional<TSize> CustomThumbSize() const;

    const TcxCustomTrackBarProperties& TrackBarProperties_;
};
