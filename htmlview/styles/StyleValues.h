#pragma once

#include "Colors.h"

#include <QString>

#include <array>
#include <variant>

// The properties that an element or a rule can have, named as in style sheets.
enum TStyleProperty : quint8 {
    spFontFamily,
    spFontSize, // a text; points after the cascade
    spFontStyle,
    spFontWeight,
    spTextAlign,
    spTextDecoration,
    spLetterSpacing,
    spBorderStyle,
    spColor,
    spBackgroundColor, // from here to spLeft: the values of a box
    spBorderColor,
    spMarginTop,
    spMarginRight,
    spMarginBottom,
    spMarginLeft,
    spPaddingTop,
    spPaddingRight,
    spPaddingBottom,
    spPaddingLeft,
    spBorderTopWidth,
    spBorderRightWidth,
    spBorderBottomWidth,
    spBorderLeftWidth,
    spBorderTopColor,
    spBorderRightColor,
    spBorderBottomColor,
    spBorderLeftColor,
    spBorderTopStyle,
    spBorderRightStyle,
    spBorderBottomStyle,
    spBorderLeftStyle,
    spWidth,
    spHeight,
    spTop,
    spLeft,
    spVisibility,
    spLineHeight,
    spBackgroundImage,
    spBackgroundPosition,
    spBackgroundRepeat,
    spBackgroundAttachment,
    spVerticalAlign,
    spPosition,
    spZIndex,
    spListStyleType,
    spListStyleImage,
    spFloat,
    spClear,
    spTextIndent,
    spPageBreakBefore,
    spPageBreakAfter,
    spPageBreakInside,
    spTextTransform,
    spFontVariant,
    spDisplay,
    StylePropertyCount
};

// Nothing, a text as it was written, a whole number (also a colour or a code), or points.
using TStyleValue = std::variant<std::monostate, QString, int, double>;

inline constexpr int NotSet = -12345678;      // no value
inline constexpr int AutoSpacing = -12348766; // the usual distance of paragraphs, 14 pixels
inline constexpr int AutoLength = -12348765;  // "auto"

// Lengths stay below, so that no sum of them reaches one of these marks.
inline constexpr int MaxLength = 1'000'000;

inline constexpr TColor TransparentColor = clNone;
inline constexpr quint32 PaletteRelative = 0x02000000; // marks colours given by numbers; drawn as without it
inline TColor WithPaletteFlag(TColor color) {
    return TColor(color | PaletteRelative);
}

// The sides of a box in the order of its values.
enum TSide { sdTop, sdRight, sdBottom, sdLeft };

// The box values of an element as written, and in pixels. Both are indexed by property.
template <class T>
class TBoxOf {
public:
    T& operator[](TStyleProperty property) { return Values_[property - spBackgroundColor]; }
    const T& operator[](TStyleProperty property) const { return Values_[property - spBackgroundColor]; }

    T& Margin(TSide side) { return Values_[IndexOf(spMarginTop, side)]; }
    T& Padding(TSide side) { return Values_[IndexOf(spPaddingTop, side)]; }
    T& BorderWidth(TSide side) { return Values_[IndexOf(spBorderTopWidth, side)]; }
    T& BorderColor(TSide side) { return Values_[IndexOf(spBorderTopColor, side)]; }
    T& BorderStyle(TSide side) { return Values_[IndexOf(spBorderTopStyle, side)]; }
    const T& Margin(TSide side) const { return Values_[IndexOf(spMarginTop, side)]; }
    const T& Padding(TSide side) const { return Values_[IndexOf(spPaddingTop, side)]; }
    const T& BorderWidth(TSide side) const { return Values_[IndexOf(spBorderTopWidth, side)]; }
    const T& BorderColor(TSide side) const { return Values_[IndexOf(spBorderTopColor, side)]; }
    const T& BorderStyle(TSide side) const { return Values_[IndexOf(spBorderTopStyle, side)]; }

private:
    static size_t IndexOf(TStyleProperty top, TSide side) {
        return size_t(top - spBackgroundColor + int(side));
    }

    std::array<T, spLeft - spBackgroundColor + 1> Values_{};
};
using TBoxValues = TBoxOf<TStyleValue>; // the side styles are TBorderLine codes already
using TBoxPixels = TBoxOf<int>;

// How a side of a border is drawn.
enum TBorderLine { blNone, blSolid, blInset, blOutset, blGroove, blRidge, blDashed, blDotted, blDouble };

// Where a background picture lies along one axis, and whether it repeats there.
enum TPositionKind { pkTop, pkCenter, pkBottom, pkLeft, pkRight, pkPercent, pkPixels };
struct TAxisPosition {
    TPositionKind Kind = pkPixels;
    int Value = 0;
    bool Repeat = true;
};
struct TBackgroundPosition {
    TAxisPosition X;
    TAxisPosition Y;
    bool Fixed = false; // to the view, not to the document
};

// One numbering for where text, pictures and cells go.
enum TAlignCode {
    acNone = 0,
    acTop = 1,
    acMiddle = 2,
    acBaseline = 3,
    acBottom = 4,
    acLeft = 5, // floats, as the next
    acRight = 6,
    acJustify = 7,
    acSub = 8,
    acSuper = 9
};

// "top", "middle" or "absmiddle" or "center", "baseline", "bottom", "left", "right", "justify", in any letter
// case; acNone for anything else.
TAlignCode AlignmentFromName(const QString& name);

enum TClearSide { csNone, csLeft, csRight, csBoth };
enum TPositioning { poStatic, poAbsolute, poRelative };
enum TListStyle {
    lsBlank, // none set
    lsCircle,
    lsDecimal,
    lsDisc,
    lsLowerAlpha,
    lsLowerRoman,
    lsNone,
    lsSquare,
    lsUpperAlpha,
    lsUpperRoman
};
enum TVisibility { tvHidden, tvVisible };
enum TTextTransform { ttNone, ttUpper, ttLower };
