#pragma once

#include "Bitmap.h"
#include "UsableSize.h"
#include "cxEditProperties.h"
#include "cxProgressBarLayout.h"

namespace cxProgressBarProperties {
Q_NAMESPACE

enum TcxProgressBarBevelOuter { cxbvNone, cxbvLowered, cxbvRaised };
Q_ENUM_NS(TcxProgressBarBevelOuter)

enum TcxProgressBarTextStyle { cxtsPercent, cxtsPosition };
Q_ENUM_NS(TcxProgressBarTextStyle)
} // namespace cxProgressBarProperties
using namespace cxProgressBarProperties;

// How a bar is drawn, whatever it shows.
struct TcxProgressBarSettings {
    TcxProgressBarOrientation Orientation = cxorHorizontal;
    TcxProgressBarBarStyle BarStyle = cxbsSolid;
    TcxProgressBarBevelOuter Bevel = cxbvNone;
    int BorderWidth = 0;
    TColor BeginColor = TColor(0x800000);
    TColor EndColor = TColor(0xFFFFFF);

    bool ShowText = true;
    TcxProgressBarTextStyle TextStyle = cxtsPercent;
    TcxProgressBarOrientation TextOrientation = cxorHorizontal;
    bool SolidTextColor = false; // else it is inverted over the filled part

    bool ShowOverload = false;
    TColor OverloadBeginColor = TColor(0x8080FF);
    TColor OverloadEndColor = TColor(0xFF00FF);
    bool ShowPeak = false;
    TColor PeakColor = TColor(0x0000FF);
    int PeakSize = 2;
    bool operator==(const TcxProgressBarSettings&) const = default;
};

class TcxCustomProgressBarProperties : public TcxCustomEditProperties {
    Q_OBJECT
    Q_PROPERTY(Colors::TColor BeginColor READ BeginColor WRITE SetBeginColor)
    Q_PROPERTY(cxProgressBarProperties::TcxProgressBarBevelOuter BarBevelOuter READ BarBevelOuter WRITE
                   SetBarBevelOuter)
    Q_PROPERTY(Colors::TColor EndColor READ EndColor WRITE SetEndColor)
    Q_PROPERTY(TBitmap* ForegroundImage READ ForegroundImage WRITE SetForegroundImage)
    Q_PROPERTY(double Min READ Min WRITE SetMin)
    Q_PROPERTY(double Max READ Max WRITE SetMax)
    Q_PROPERTY(
        cxProgressBarLayout::TcxProgressBarOrientation Orientation READ Orientation WRITE SetOrientation)
    Q_PROPERTY(bool ShowText READ ShowText WRITE SetShowText)
    Q_PROPERTY(cxProgressBarProperties::TcxProgressBarTextStyle ShowTextStyle READ ShowTextStyle WRITE
                   SetShowTextStyle)
    Q_PROPERTY(cxProgressBarLayout::TcxProgressBarOrientation TextOrientation READ TextOrientation WRITE
                   SetTextOrientation)
    Q_PROPERTY(bool SolidTextColor READ SolidTextColor WRITE SetSolidTextColor)
    Q_PROPERTY(cxProgressBarLayout::TcxProgressBarBarStyle BarStyle READ BarStyle WRITE SetBarStyle)
    Q_PROPERTY(bool TransparentImage READ TransparentImage WRITE SetTransparentImage)
    Q_PROPERTY(int BorderWidth READ BorderWidth WRITE SetBorderWidth)
    Q_PROPERTY(double OverloadValue READ OverloadValue WRITE SetOverloadValue)
    Q_PROPERTY(bool ShowOverload READ ShowOverload WRITE SetShowOverload)
    Q_PROPERTY(Colors::TColor OverloadBeginColor READ OverloadBeginColor WRITE SetOverloadBeginColor)
    Q_PROPERTY(Colors::TColor OverloadEndColor READ OverloadEndColor WRITE SetOverloadEndColor)
    Q_PROPERTY(double PeakValue READ PeakValue WRITE SetPeakValue)
    Q_PROPERTY(bool ShowPeak READ ShowPeak WRITE SetShowPeak)
    Q_PROPERTY(Colors::TColor PeakColor READ PeakColor WRITE SetPeakColor)
    Q_PROPERTY(int PeakSize READ PeakSize WRITE SetPeakSize)
    Q_PROPERTY(bool Transparent READ Transparent WRITE SetTransparent)

public:
    using TcxCustomEditProperties::Create;
    void Create(TPersistent* owner) override;

    const TcxProgressBarSettings& Settings() const { return Settings_; }
    const TcxProgressBarRange& Range() const { return Range_; }

    // Values
    double Min() const { return Range_.Min; }
    void SetMin(double min);
    double Max() const { return Range_.Max; }
    void SetMax(double max);
    double OverloadValue() const { return Range_.Overload; }
    void SetOverloadValue(double value) { Store(Range_.Overload, Range_.Clamp(value)); }
    double PeakValue() const { return Range_.Peak; }
    void SetPeakValue(double value) { Store(Range_.Peak, value); }
    // Showing a position raises the peak, also in a cell. That is no change of the settings.
    void RaisePeak(double position) const { Range_.Peak = std::max(Range_.Peak, Range_.Clamp(position)); }
    double PositionOf(const TVariant& editValue) const; // within the range; 0 for what is no number

    // The bar
    TcxProgressBarOrientation Orientation() const { return Settings_.Orientation; }
    void SetOrientation(TcxProgressBarOrientation orientation) { Store(Settings_.Orientation, orientation); }
    TcxProgressBarBarStyle BarStyle() const { return Settings_.BarStyle; }
    void SetBarStyle(TcxProgressBarBarStyle style) { Store(Settings_.BarStyle, style); }
    TcxProgressBarBevelOuter BarBevelOuter() const { return Settings_.Bevel; }
    void SetBarBevelOuter(TcxProgressBarBevelOuter bevel) { Store(Settings_.Bevel, bevel); }
    int BorderWidth() const { return Settings_.BorderWidth; }
    void SetBorderWidth(int width) { Store(Settings_.BorderWidth, UsableSize(width)); }
    TColor BeginColor() const { return Settings_.BeginColor; }
    void SetBeginColor(TColor color) { Store(Settings_.BeginColor, color); }
    TColor EndColor() const { return Settings_.EndColor; } // of a gradient
    void SetEndColor(TColor color) { Store(Settings_.EndColor, color); }
    TBitmap* ForegroundImage() const { return ForegroundImage_.get(); } // that tiles a bar of bitmaps
    void SetForegroundImage(const TBitmap* image) { ForegroundImage_->Assign(image); }
    bool TransparentImage() const { return TransparentImage_; }
    void SetTransparentImage(bool transparent) { Store(TransparentImage_, transparent); }
    bool Transparent() const { return Transparent_; } // what lies behind is seen
    void SetTransparent(bool transparent) { Store(Transparent_, transparent); }

    // Its text
    bool ShowText() const { return Settings_.ShowText; }
    void SetShowText(bool show) { Store(Settings_.ShowText, show); }
    TcxProgressBarTextStyle ShowTextStyle() const { return Settings_.TextStyle; }
    void SetShowTextStyle(TcxProgressBarTextStyle style) { Store(Settings_.TextStyle, style); }
    TcxProgressBarOrientation TextOrientation() const { return Settings_.TextOrientation; }
    void SetTextOrientation(TcxProgressBarOrientation orientation) {
        Store(Settings_.TextOrientation, orientation);
    }
    bool SolidTextColor() const { return Settings_.SolidTextColor; }
    void SetSolidTextColor(bool solid) { Store(Settings_.SolidTextColor, solid); }

    // Overload and peak
    bool ShowOverload() const { return Settings_.ShowOverload; }
    void SetShowOverload(bool show) { Store(Settings_.ShowOverload, show); }
    TColor OverloadBeginColor() const { return Settings_.OverloadBeginColor; }
    void SetOverloadBeginColor(TColor color) { Store(Settings_.OverloadBeginColor, color); }
    TColor OverloadEndColor() const { return Settings_.OverloadEndColor; }
    void SetOverloadEndColor(TColor color) { Store(Settings_.OverloadEndColor, color); }
    bool ShowPeak() const { return Settings_.ShowPeak; }
    void SetShowPeak(bool show) { Store(Settings_.ShowPeak, show); }
    TColor PeakColor() const { return Settings_.PeakColor; }
    void SetPeakColor(TColor color) { Store(Settings_.PeakColor, color); }
    int PeakSize() const { return Settings_.PeakSize; }
    void SetPeakSize(int size) { Store(Settings_.PeakSize, UsableSize(size, 1)); }

    TcxEditFeatures SupportedFeatures() const override { return efMouseActivation | efFiltering | efSorting; }
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void Destroy() override;

private:
    TcxProgressBarSettings Settings_;
    mutable TcxProgressBarRange Range_; // its peak follows what is shown
    Owned<TBitmap> ForegroundImage_;
    bool TransparentImage_ = true;
    bool Transparent_ = false;
};

class TcxProgressBarProperties : public TcxCustomProgressBarProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxProgressBarProperties() = default;
};
