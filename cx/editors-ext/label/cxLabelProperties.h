#pragma once

#include "cxEditProperties.h"
#include "cxLabelText.h"

// The settings of a label: how its text is turned, decorated and laid out.
class TcxCustomLabelProperties : public TcxCustomEditProperties {
    Q_OBJECT
    Q_PROPERTY(int Angle READ Angle WRITE SetAngle)
    Q_PROPERTY(int Depth READ Depth WRITE SetDepth)
    Q_PROPERTY(TBitmap* Glyph READ Glyph WRITE SetGlyph)
    Q_PROPERTY(cxLabelText::TcxLabelEffect LabelEffect READ LabelEffect WRITE SetLabelEffect)
    Q_PROPERTY(cxLabelText::TcxLabelStyle LabelStyle READ LabelStyle WRITE SetLabelStyle)
    Q_PROPERTY(cxLabelText::TcxLabelOrientation Orientation READ Orientation WRITE SetOrientation)
    Q_PROPERTY(int PenWidth READ PenWidth WRITE SetPenWidth)
    Q_PROPERTY(Colors::TColor ShadowedColor READ ShadowedColor WRITE SetShadowedColor)
    Q_PROPERTY(bool ShowEndEllipsis READ ShowEndEllipsis WRITE SetShowEndEllipsis STORED false)
    Q_PROPERTY(bool Transparent READ Transparent WRITE SetTransparent)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)

public:
    using TcxCustomEditProperties::Create;
    void Create(TPersistent* owner) override;

    const TcxLabelSettings& Settings() const { return Settings_; }

    int Angle() const { return Settings_.Angle; }
    void SetAngle(int angle) { Store(Settings_.Angle, angle % 360); }
    int Depth() const { return Settings_.Depth; }
    void SetDepth(int depth) { Store(Settings_.Depth, std::clamp(depth, 0, 0xFFFF)); }
    TBitmap* Glyph() const { return Glyph_.get(); } // fills the letters
    void SetGlyph(const TBitmap* glyph) { Glyph_->Assign(glyph); }
    TcxLabelEffect LabelEffect() const { return Settings_.Effect; }
    void SetLabelEffect(TcxLabelEffect effect) { Store(Settings_.Effect, effect); }
    TcxLabelStyle LabelStyle() const { return Settings_.Style; }
    void SetLabelStyle(TcxLabelStyle style) { Store(Settings_.Style, style); }
    TcxLabelOrientation Orientation() const { return Settings_.Orientation; }
    void SetOrientation(TcxLabelOrientation orientation) { Store(Settings_.Orientation, orientation); }
    int PenWidth() const { return Settings_.PenWidth; }
    void SetPenWidth(int width) { Store(Settings_.PenWidth, width); }
    TColor ShadowedColor() const { return Settings_.ShadowedColor; }
    void SetShadowedColor(TColor color) { Store(Settings_.ShadowedColor, color); }
    bool ShowEndEllipsis() const { return Settings_.ShowEndEllipsis; }
    void SetShowEndEllipsis(bool show) { Store(Settings_.ShowEndEllipsis, show); }
    bool Transparent() const { return Transparent_; } // what lies behind is seen
    void SetTransparent(bool transparent) { Store(Transparent_, transparent); }
    bool WordWrap() const { return Settings_.WordWrap; }
    void SetWordWrap(bool wrap) { Store(Settings_.WordWrap, wrap); }

    bool DetectsValueChange() const override { return true; }
    bool SignalsChangeItself() const override { return true; }
    bool UsesTextForState(bool) const override { return true; }
    TcxEditFeatures SupportedFeatures() const override { return efWordWrap | efFiltering | efSorting; }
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
    TcxLabelSettings Settings_;
    bool Transparent_ = false;
    Owned<TBitmap> Glyph_;
};

class TcxLabelProperties : public TcxCustomLabelProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxLabelProperties() = default;
};
