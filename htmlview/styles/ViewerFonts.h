#pragma once

#include "Canvas.h"
#include "Lengths.h"

#include <memory>

// How a run of text looks.
struct ThtFontInfo {
    QString Name;
    double Size = 0; // points
    TFontStyles Style;
    TColor Color = clBlack;
    TColor BackgroundColor = TransparentColor;
    int Charset = DefaultCharset;
    TStyleValue LetterSpacing;

    bool operator==(const ThtFontInfo&) const = default;
};

// A link's looks: as it is, visited, under the mouse, and both.
enum TLinkState { lkPlain, lkVisited, lkHover, lkVisitedHover };
using TFontInfoArray = std::array<ThtFontInfo, 4>;

// A font with what layout and painting need to know of it. It never changes and is shared by all that looks
// alike.
class TMyFont final : public TFont {
    Q_OBJECT

public:
    TColor BackgroundColor = TransparentColor;
    int TextHeight = 0;
    int Descent = 0;
    int ExternalLeading = 0;
    int MaxCharWidth = 0;
    int LetterSpacing = 0; // pixels after each character
    TFontUnits Units;

    void ApplyTo(TCanvas& canvas) const;
    const TFontFace& Face() const { return FontFace(*this); } // widths without the letter spacing
};
using TFontRef = std::shared_ptr<const TMyFont>;

TFontRef FontFor(const ThtFontInfo& info);

// The first family of a comma list that is installed; "serif" and its like stand for one. Empty when none is.
QString FirstInstalledFont(const QString& families);
