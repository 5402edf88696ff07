#pragma once

#include <QColor>
#include <QObject>

namespace Colors {
Q_NAMESPACE

// 0x00BBGGRR, or $FF000000 plus the index of a system colour, which is looked up when it is drawn.
enum TColor : quint32 {
    clBlack = 0x000000,
    clMaroon = 0x000080,
    clGreen = 0x008000,
    clOlive = 0x008080,
    clNavy = 0x800000,
    clPurple = 0x800080,
    clTeal = 0x808000,
    clGray = 0x808080,
    clSilver = 0xC0C0C0,
    clRed = 0x0000FF,
    clLime = 0x00FF00,
    clYellow = 0x00FFFF,
    clBlue = 0xFF0000,
    clFuchsia = 0xFF00FF,
    clAqua = 0xFFFF00,
    clWhite = 0xFFFFFF,
    clMoneyGreen = 0xC0DCC0,
    clSkyBlue = 0xF0CAA6,
    clCream = 0xF0FBFF,
    clMedGray = 0xA4A0A0,

    clNone = 0x1FFFFFFF,    // no colour: nothing is drawn
    clDefault = 0x20000000, // keep or take the default

    clScrollBar = 0xFF000000,
    clBackground,
    clActiveCaption,
    clInactiveCaption,
    clMenu,
    clWindow,
    clWindowFrame,
    clMenuText,
    clWindowText,
    clCaptionText,
    clActiveBorder,
    clInactiveBorder,
    clAppWorkSpace,
    clHighlight,
    clHighlightText,
    clBtnFace,
    clBtnShadow,
    clGrayText,
    clBtnText,
    clInactiveCaptionText,
    clBtnHighlight,
    cl3DDkShadow,
    cl3DLight,
    clInfoText,
    clInfoBk,
    clHotLight = 0xFF00001A,
    clGradientActiveCaption,
    clGradientInactiveCaption,
    clMenuHighlight,
    clMenuBar,
};
Q_ENUM_NS(TColor)
} // namespace Colors
using namespace Colors;

inline constexpr int SystemColorCount = 31;

TColor GetSysColor(int index);
void SetSysColor(int index, TColor color); // tells the listener, which tells all windows
void SetSysColorListener(void (*listener)());

quint32 ColorToRGB(TColor color); // 0x00BBGGRR, system colours looked up
QColor ToQColor(TColor color);
TColor FromQColor(const QColor& color);
inline TColor RGB(int red, int green, int blue) {
    return TColor(red | green << 8 | blue << 16);
}

QString ColorToString(TColor color); // "clRed", or "$00123456"
bool TryStringToColor(const QString& text, TColor& color);
