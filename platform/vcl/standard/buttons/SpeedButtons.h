#pragma once

#include "Bitmap.h"
#include "WinControls.h"

namespace SpeedButtons {
Q_NAMESPACE

enum TButtonLayout { blGlyphLeft, blGlyphRight, blGlyphTop, blGlyphBottom };
Q_ENUM_NS(TButtonLayout)
} // namespace SpeedButtons
using namespace SpeedButtons;

// A button that never takes the focus. Buttons of one group are down one at a time.
class TSpeedButton : public TGraphicControl {
    Q_OBJECT
    Q_PROPERTY(bool AllowAllUp READ AllowAllUp WRITE SetAllowAllUp)
    Q_PROPERTY(int GroupIndex READ GroupIndex WRITE SetGroupIndex)
    Q_PROPERTY(bool Down READ Down WRITE SetDown)
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(bool Flat READ Flat WRITE SetFlat)
    Q_PROPERTY(TBitmap* Glyph READ Glyph WRITE SetGlyph)
    Q_PROPERTY(SpeedButtons::TButtonLayout Layout READ Layout WRITE SetLayout)
    Q_PROPERTY(int Margin READ Margin WRITE SetMargin)
    Q_PROPERTY(int NumGlyphs READ NumGlyphs WRITE SetNumGlyphs)
    Q_PROPERTY(int Spacing READ Spacing WRITE SetSpacing)

public:
    Q_INVOKABLE TSpeedButton();
    void Create(TComponent* owner) override;

    bool AllowAllUp() const { return AllowAllUp_; }
    void SetAllowAllUp(bool allow);
    int GroupIndex() const { return GroupIndex_; } // 0: never stays down
    void SetGroupIndex(int index);
    bool Down() const { return Down_; }
    void SetDown(bool down);
    bool Flat() const { return Flat_; }
    void SetFlat(bool flat);
    TBitmap* Glyph() const { return Glyph_.get(); }
    void SetGlyph(const TBitmap* glyph);
    int NumGlyphs() const { return NumGlyphs_; } // up, disabled, clicked, down
    void SetNumGlyphs(int count);
    TButtonLayout Layout() const { return Layout_; }
    void SetLayout(TButtonLayout layout);
    int Margin() const { return Margin_; } // -1: centred
    void SetMargin(int margin);
    int Spacing() const { return Spacing_; }
    void SetSpacing(int spacing);

    void Click() override; // also toggles Down of a button in a group

protected:
    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void WMCaptureChanged(TMessage& message) override;
    void CMMouseEnter(TMessage& message) override;
    void CMMouseLeave(TMessage& message) override;
    void CMTextChanged(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;

private:
    template <class T>
    void Change(T& field, T value);
    void PaintFace(bool sunken);
    QImage GlyphImage() const;

    Owned<TBitmap> Glyph_;
    bool AllowAllUp_ = false;
    int GroupIndex_ = 0;
    bool Down_ = false;
    bool Flat_ = false;
    int NumGlyphs_ = 1;
    TButtonLayout Layout_ = blGlyphLeft;
    int Margin_ = -1;
    int Spacing_ = 4;
    bool Pressed_ = false; // by the mouse, while the pointer is over it
    bool MouseInside_ = false;
};

// Where a button's glyph and text go.
struct TButtonContent {
    TRect Glyph;
    TRect Text;
};
// A margin of -1 centres both; a spacing of -1 shares what is left.
TButtonContent PlaceButtonContent(const TRect& client, TSize glyph, TSize text, TButtonLayout layout,
                                  int margin, int spacing, const TTextDirection& direction = {});
