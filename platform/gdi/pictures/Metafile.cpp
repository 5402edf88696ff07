#include "Metafile.h"

#include "Exceptions.h"

#include <cmath>
#include <limits>

namespace {

struct TFrame {
    qint64 Left = 0, Top = 0, Right = 0, Bottom = 0;
    int UnitsPerInch = 0;
};

TFrame ReadFrame(const QByteArray& file) {
    TMemoryStream stream(file);
    TFrame frame;
    if (file.startsWith("\xD7\xCD\xC6\x9A")) {
        stream.SetPosition(6);
        for (qint64* edge : {&frame.Left, &frame.Top, &frame.Right, &frame.Bottom})
            *edge = stream.ReadValue<qint16>();
        frame.UnitsPerInch = stream.ReadValue<quint16>();
    } else if (file.mid(40, 4) == " EMF") {
        stream.SetPosition(24);
        for (qint64* edge : {&frame.Left, &frame.Top, &frame.Right, &frame.Bottom})
            *edge = stream.ReadValue<qint32>();
        frame.UnitsPerInch = 2540; // hundredths of a millimetre
    }
    return frame;
}

} // namespace

TFileGraphic::TContent TMetafile::Decode(const QByteArray& file) const {
    constexpr double dotsPerInch = 96;
    try {
        const TFrame frame = ReadFrame(file);
        const double width = std::round(double(frame.Right - frame.Left) * dotsPerInch / frame.UnitsPerInch);
        const double height = std::round(double(frame.Bottom - frame.Top) * dotsPerInch / frame.UnitsPerInch);
        constexpr int most = std::numeric_limits<int>::max();
        if (frame.UnitsPerInch > 0 && width > 0 && height > 0 && width <= most && height <= most)
            return {{int(width), int(height)}, {}};
    } catch (const EReadError&) {
    }
    throw EInvalidGraphic(QStringLiteral("Metafile is not valid"));
}
