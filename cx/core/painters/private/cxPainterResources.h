#pragma once

#include "cxLookAndFeelPainters.h"

#include <map>

// The small pictures that all painters share. Each is drawn when it is first needed, and anew when the system
// colours have changed. One object of the library, see cxCore.h.
class TcxPainterResources {
public:
    struct TRadio {
        TcxPainterStyle Style = TcxPainterStyle::Standard;
        TcxButtonState State = cxbsNormal;
        bool Checked = false;
        bool Emphasized = false; // or focused
        auto operator<=>(const TRadio&) const = default;
    };

    const QImage& Indicator(TcxIndicatorGlyph glyph); // not igNone
    const QImage& Pin(bool off);
    const QImage& ScrollBarPage(bool pressed); // a tile
    const QImage& Radio(const TRadio& radio);

private:
    std::map<TcxIndicatorGlyph, QImage> Indicators_;
    std::map<bool, QImage> Pins_;
    std::map<bool, QImage> Pages_;
    std::map<TRadio, QImage> Radios_;
    TcxSystemPaletteChangedNotifier ColorsNotifier_{true, [this] {
                                                        Indicators_.clear();
                                                        Pins_.clear();
                                                        Pages_.clear();
                                                        Radios_.clear();
                                                    }};
};

TcxPainterResources& PainterResources();

// A picture from rows of characters: "#" is drawn in the colour, "+" in the shadow colour, all else is
// transparent.
QImage PictureFromRows(std::span<const char* const> rows, TColor color);
