#pragma once

#include <QStringView>
#include <QtGlobal>

class TCanvas;
struct TRect;

// How DrawText places a text in its rectangle.
enum TDrawTextFlag : quint32 {
    DT_LEFT = 0,
    DT_TOP = 0,
    DT_CENTER = 0x1,
    DT_RIGHT = 0x2,
    DT_VCENTER = 0x4, // as DT_BOTTOM, with DT_SINGLELINE only
    DT_BOTTOM = 0x8,
    DT_WORDBREAK = 0x10,
    DT_SINGLELINE = 0x20,
    DT_EXPANDTABS = 0x40, // every 8 average characters
    DT_NOCLIP = 0x100,
    DT_CALCRECT = 0x400,     // only sets the rectangle's right and bottom
    DT_NOPREFIX = 0x800,     // "&" is an ordinary character
    DT_EDITCONTROL = 0x2000, // breaks a word that is wider than the line
    DT_PATH_ELLIPSIS = 0x4000,
    DT_END_ELLIPSIS = 0x8000,
    DT_RTLREADING = 0x20000, // the lines as a whole run from right to left
};

// Draws or measures; answers the height of the text. When drawing, lines that cannot be seen may be left out
// of it.
int DrawText(TCanvas& canvas, const QString& text, TRect& rect, quint32 flags);
int DrawText(TCanvas& canvas, const QString& text, const TRect& rect, quint32 flags);

// The text without its "&" marks, and the character that one of them underlines (0 when none does).
QString StripHotkey(const QString& text);
QChar HotkeyOf(const QString& text);
