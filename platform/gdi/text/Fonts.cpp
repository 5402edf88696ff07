#include "Fonts.h"

#include <cmath>

namespace {
constexpr double PixelsPerPoint = 96.0 / 72;
}

template <class T>
void TFont::Change(T& field, const T& value, const TFontFace* face) {
    if (field == value)
        return;
    field = value;
    Face_ = face;
    OnChange(this);
}

void TFont::Assign(const TPersistent* source) {
    if (const auto* font = qobject_cast<const TFont*>(source))
        Change(Data_, font->Data_, font->Face_);
    else
        TPersistent::Assign(source);
}

void TFont::SetName(const QString& name) {
    Change(Data_.Name, name);
}

void TFont::SetHeight(int height) {
    Change(Data_.Height, height);
}

int TFont::Size() const {
    return -int(std::lround(Data_.Height / PixelsPerPoint));
}

void TFont::SetSize(int size) {
    SetHeight(-int(std::lround(size * PixelsPerPoint)));
}

void TFont::SetStyle(TFontStyles style) {
    Change(Data_.Style, style);
}

void TFont::SetColor(TColor color) {
    Change(Data_.Color, color, Face_);
}

void TFont::SetCharset(int charset) {
    Change(Data_.Charset, charset);
}

void TFont::SetOrientation(int orientation) {
    Change(Data_.Orientation, orientation);
}

void TFont::SetPitch(TFontPitch pitch) {
    Change(Data_.Pitch, pitch);
}
