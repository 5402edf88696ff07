#pragma once

#include "cxEditProperties.h"
#include "cxTrackBarLayout.h"

#include "UsableSize.h"

class TcxCanvas;

namespace cxTrackBarProperties {
Q_NAMESPACE

enum TcxTrackBarThumbStep { cxtsNormal, cxtsJump }; // a click beside the thumb: one step, or all the way
Q_ENUM_NS(TcxTrackBarThumbStep)
} // namespace cxTrackBarProperties
using namespace cxTrackBarProperties;

using TcxGetThumbRectEvent = TEvent<QObject*, TRect&>; // only its size counts
using TcxDrawThumbEvent = TEvent<QObject*, TcxCanvas&, const TRect&>;

// The settings of a slider. They never move its position, which may lie outside of the range.
class TcxCustomTrackBarProperties : public TcxCustomEditProperties {
    Q_OBJECT
    Q_PROPERTY(bool AutoSize READ AutoSize WRITE SetAutoSize)
    Q_PROPERTY(int BorderWidth READ BorderWidth WRITE SetBorderWidth)
    Q_PROPERTY(int Frequency READ Frequency WRITE SetFrequency)
    Q_PROPERTY(int Min READ Min WRITE SetMin)
    Q_PROPERTY(int Max READ Max WRITE SetMax)
    Q_PROPERTY(cxTrackBarLayout::TcxTrackBarOrientation Orientation READ Orientation WRITE SetOrientation)
    Q_PROPERTY(cxTrackBarLayout::TcxTrackBarTextOrientation TextOrientation READ TextOrientation WRITE
                   SetTextOrientation)
    Q_PROPERTY(int PageSize READ PageSize WRITE SetPageSize)
    Q_PROPERTY(int SelectionStart READ SelectionStart WRITE SetSelectionStart)
    Q_PROPERTY(int SelectionEnd READ SelectionEnd WRITE SetSelectionEnd)
    Q_PROPERTY(Colors::TColor SelectionColor READ SelectionColor WRITE SetSelectionColor)
    Q_PROPERTY(bool ShowTicks READ ShowTicks WRITE SetShowTicks)
    Q_PROPERTY(cxTrackBarLayout::TcxTrackBarThumbType ThumbType READ ThumbType WRITE SetThumbType)
    Q_PROPERTY(bool ShowTrack READ ShowTrack WRITE SetShowTrack)
    Q_PROPERTY(Colors::TColor TickColor READ TickColor WRITE SetTickColor)
    Q_PROPERTY(cxTrackBarLayout::TcxTrackBarTickType TickType READ TickType WRITE SetTickType)
    Q_PROPERTY(cxTrackBarLayout::TcxTrackBarTickMarks TickMarks READ TickMarks WRITE SetTickMarks)
    Q_PROPERTY(int TickSize READ TickSize WRITE SetTickSize)
    Q_PROPERTY(Colors::TColor TrackColor READ TrackColor WRITE SetTrackColor)
    Q_PROPERTY(int TrackSize READ TrackSize WRITE SetTrackSize)
    Q_PROPERTY(int ThumbHeight READ ThumbHeight WRITE SetThumbHeight)
    Q_PROPERTY(int ThumbWidth READ ThumbWidth WRITE SetThumbWidth)
    Q_PROPERTY(Colors::TColor ThumbColor READ ThumbColor WRITE SetThumbColor)
    Q_PROPERTY(Colors::TColor ThumbHighlightColor READ ThumbHighlightColor WRITE SetThumbHighlightColor)
    Q_PROPERTY(cxTrackBarProperties::TcxTrackBarThumbStep ThumbStep MEMBER ThumbStep)
    Q_PROPERTY(TcxGetThumbRectEvent OnGetThumbRect MEMBER OnGetThumbRect)
    Q_PROPERTY(TcxDrawThumbEvent OnDrawThumb MEMBER OnDrawThumb)

public:
    const TcxTrackBarSettings& Settings() const { return Settings_; }

    // The range
    int Min() const { return Settings_.Min; }
    void SetMin(int min); // moves Max when it is below
    int Max() const { return Settings_.Max; }
    void SetMax(int max); // ignored unless it is above Min
    virtual int ClampPosition(int value) const { return Settings_.Clamp(value); }
    int PositionOf(const TVariant& editValue) const; // what is no whole number counts as Min

    // Steps
    int PageSize() const { return PageSize_; }
    void SetPageSize(int size) { Store(PageSize_, std::max(size, 1)); }
    TcxTrackBarThumbStep ThumbStep = cxtsNormal;

    // Shape
    TcxTrackBarOrientation Orientation() const { return Settings_.Orientation; }
    void SetOrientation(TcxTrackBarOrientation orientation) { Store(Settings_.Orientation, orientation); }
    bool AutoSize() const { return Settings_.AutoSize; }
    void SetAutoSize(bool autoSize) { Store(Settings_.AutoSize, autoSize); }
    int BorderWidth() const { return Settings_.BorderWidth; }
    void SetBorderWidth(int width) { Store(Settings_.BorderWidth, UsableSize(width)); }

    // Track and selection
    bool ShowTrack() const { return Settings_.ShowTrack; }
    void SetShowTrack(bool show) { Store(Settings_.ShowTrack, show); }
    TColor TrackColor() const { return Settings_.TrackColor; }
    void SetTrackColor(TColor color) { Store(Settings_.TrackColor, color); }
    int TrackSize() const { return Settings_.TrackSize; }
    void SetTrackSize(int size) { Store(Settings_.TrackSize, size); }
    int SelectionStart() const { return Settings_.SelectionStart; }
    void SetSelectionStart(int start) { Store(Settings_.SelectionStart, start); }
    int SelectionEnd() const { return Settings_.SelectionEnd; }
    void SetSelectionEnd(int end) { Store(Settings_.SelectionEnd, end); }
    TColor SelectionColor() const { return Settings_.SelectionColor; }
    void SetSelectionColor(TColor color) { Store(Settings_.SelectionColor, color); }
    void PutSelection(int start, int end); // fires no event

    // Ticks
    int Frequency() const { return Settings_.Frequency; }
    void SetFrequency(int frequency) { Store(Settings_.Frequency, std::max(frequency, 0)); }
    bool ShowTicks() const { return Settings_.ShowTicks; }
    void SetShowTicks(bool show) { Store(Settings_.ShowTicks, show); }
    TColor TickColor() const { return Settings_.TickColor; }
    void SetTickColor(TColor color) { Store(Settings_.TickColor, color); }
    TcxTrackBarTickType TickType() const { return Settings_.TickType; }
    void SetTickType(TcxTrackBarTickType type) { Store(Settings_.TickType, type); }
    TcxTrackBarTickMarks TickMarks() const { return Settings_.TickMarks; }
    void SetTickMarks(TcxTrackBarTickMarks marks) { Store(Settings_.TickMarks, marks); }
    int TickSize() const { return Settings_.TickSize; }
    void SetTickSize(int size) { Store(Settings_.TickSize, UsableSize(size, 1)); }
    TcxTrackBarTextOrientation TextOrientation() const { return Settings_.TextOrientation; }
    void SetTextOrientation(TcxTrackBarTextOrientation orientation) {
        Store(Settings_.TextOrientation, orientation);
    }

    // The thumb
    TcxTrackBarThumbType ThumbType() const { return Settings_.ThumbType; }
    void SetThumbType(TcxTrackBarThumbType type) { Store(Settings_.ThumbType, type); }
    int ThumbHeight() const { return Settings_.ThumbHeight; }
    void SetThumbHeight(int height) { Store(Settings_.ThumbHeight, height); }
    int ThumbWidth() const { return Settings_.ThumbWidth; }
    void SetThumbWidth(int width) { Store(Settings_.ThumbWidth, width); }
    TColor ThumbColor() const { return Settings_.ThumbColor; }
    void SetThumbColor(TColor color) { Store(Settings_.ThumbColor, color); }
    TColor ThumbHighlightColor() const { return Settings_.ThumbHighlightColor; }
    void SetThumbHighlightColor(TColor color) { Store(Settings_.ThumbHighlightColor, color); }

    // For a custom thumb
    TcxGetThumbRectEvent OnGetThumbRect;
    TcxDrawThumbEvent OnDrawThumb;

    bool DetectsValueChange() const override { return true; }
    TcxEditFeatures SupportedFeatures() const override { return efMouseActivation | efFiltering | efSorting; }
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;

private:
    TcxTrackBarSettings Settings_;
    int PageSize_ = 1;
};

class TcxTrackBarProperties : public TcxCustomTrackBarProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxTrackBarProperties() = default;
};
