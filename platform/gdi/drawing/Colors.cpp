#include "Colors.h"

#include <QMetaEnum>

#include <array>

namespace {

constexpr quint32 SystemColorBase = 0xFF000000;

std::array<quint32, SystemColorCount> systemColors = {
    0xC8D0D4, 0xA56E3A, 0x6A240A, 0x808080, 0xC8D0D4, 0xFFFFFF, 0x000000, 0x000000,
    0x000000, 0xFFFFFF, 0xC8D0D4, 0xC8D0D4, 0x808080, 0x6A240A, 0xFFFFFF, 0xC8D0D4,
    0x808080, 0x808080, 0x000000, 0xC8D0D4, 0xFFFFFF, 0x404040, 0xC8D0D4, 0x000000,
    0xE1FFFF, 0xC8D0D4, 0x800000, 0xF0CAA6, 0xC0C0C0, 0x6A240A, 0xC8D0D4,
};

void (*systemColorListener)() = nullptr;

} // namespace

TColor GetSysColor(int index) {
    return index >= 0 && index < SystemColorCount ? TColor(systemColors[index]) : clBlack;
}

void SetSysColor(int index, TColor color) {
    Q_ASSERT(index >= 0 && index < SystemColorCount);
    const quint32 rgb = ColorToRGB(color);
    if (systemColors[index] == rgb)
        return;
    systemColors[index] = rgb;
    if (systemColorListener)
        systemColorListener();
}

void SetSysColorListener(void (*listener)()) {
    systemColorListener = listener;
}

quint32 ColorToRGB(TColor color) {
    if (color >= SystemColorBase)
        return GetSysColor(color - SystemColorBase);
    return color & 0xFFFFFF;
}

QColor ToQColor(TColor color) {
    const quint32 rgb = ColorToRGB(color);
    return QColor(rgb & 0xFF, rgb >> 8 & 0xFF, rgb >> 16);
}

TColor FromQColor(const QColor& color) {
    return RGB(color.red(), color.green(), color.blue());
}

QString ColorToString(TColor color) {
    if (const char* name = QMetaEnum::fromType<TColor>().valueToKey(color))
        return QString::fromLatin1(name);
    return "$" + QString::number(quint32(color), 16).toUpper().rightJustified(8, '0');
}

bool TryStringToColor(const QString& text, TColor& color) {
    const QMetaEnum names = QMetaEnum::fromType<TColor>();
    for (int i = 0; i < names.keyCount(); ++i)
        if (text.compare(QLatin1String(names.key(i)), Qt::CaseInsensitive) == 0) {
            color = TColor(names.value(i));
            return true;
        }

    // Stored forms write system colours as negative numbers.
    bool valid = false;
    const qint64 number =
        text.startsWith('$') ? QStringView(text).mid(1).toUInt(&valid, 16) : text.toLongLong(&valid);
    if (!valid || number < INT_MIN || number > UINT_MAX)
        return false;
    color = TColor(quint32(number));
    return true;
}
