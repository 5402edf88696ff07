#include "CodePages.h"

#include "Exceptions.h"

#include <algorithm>
#include <iterator>

#include <iconv.h>

namespace {

struct TByteRange {
    uchar First = 1, Last = 0; // empty
};

struct TCodePage {
    int Number;
    const char* Name; // as the C library knows it
    TByteRange LeadBytes[3] = {};
};

constexpr TCodePage CodePages[] = {
    {1, "CP437"},
    {2, "MACINTOSH"},
    {866, "CP866"},
    {874, "CP874"},
    {932, "CP932", {{0x81, 0x9F}, {0xE0, 0xFC}}},
    {936, "CP936", {{0x81, 0xFE}}},
    {949, "CP949", {{0x81, 0xFE}}},
    {950, "CP950", {{0x81, 0xFE}}},
    {1250, "CP1250"},
    {1251, "CP1251"},
    {1252, "CP1252"},
    {1253, "CP1253"},
    {1254, "CP1254"},
    {1255, "CP1255"},
    {1256, "CP1256"},
    {1257, "CP1257"},
    {1258, "CP1258"},
    {1361, "CP1361", {{0x84, 0xD3}, {0xD8, 0xDE}, {0xE0, 0xF9}}},
    {20866, "KOI8-R"},
    {21866, "KOI8-U"},
    {28592, "ISO-8859-2"},
    {28593, "ISO-8859-3"},
    {28594, "ISO-8859-4"},
    {28595, "ISO-8859-5"},
    {28596, "ISO-8859-6"},
    {28597, "ISO-8859-7"},
    {28598, "ISO-8859-8"},
    {28600, "ISO-8859-10"},
    {28603, "ISO-8859-13"},
    {28604, "ISO-8859-14"},
    {28605, "ISO-8859-15"},
    {28606, "ISO-8859-16"},
};

// Null for UTF-8.
const TCodePage* FindCodePage(int number) {
    const auto* page = std::find_if(std::begin(CodePages), std::end(CodePages),
                                    [number](const TCodePage& page) { return page.Number == number; });
    return page == std::end(CodePages) ? nullptr : page;
}

constexpr char Utf16[] = "UTF-16LE";

// What cannot be converted is replaced, unit by unit. No character set here needs more than two bytes for
// each byte of another.
QByteArray Convert(const char* from, const char* to, const char* input, size_t size, size_t unitSize,
                   QByteArrayView replacement) {
    const iconv_t converter = iconv_open(to, from);
    if (converter == iconv_t(-1))
        throw EConvertError(QStringLiteral("The character sets %1 and %2 are not installed").arg(from, to));
    QByteArray output(2 * size, Qt::Uninitialized);
    char* source = const_cast<char*>(input); // only read
    char* target = output.data();
    size_t room = output.size();
    for (bool done = false; !done;) {
        done = iconv(converter, &source, &size, &target, &room) != size_t(-1);
        iconv(converter, nullptr, nullptr, &target, &room); // writes a letter kept back for an accent to come
        if (!done) {
            target = std::copy(replacement.begin(), replacement.end(), target);
            room -= replacement.size();
            const size_t skipped = std::min(unitSize, size); // 0 when a broken end is already passed
            source += skipped;
            size -= skipped;
        }
    }
    iconv_close(converter);
    output.truncate(target - output.constData());
    return output;
}

} // namespace

QString TextFromBytes(int codePage, const QByteArray& bytes) {
    const TCodePage* page = FindCodePage(codePage);
    if (!page)
        return QString::fromUtf8(bytes);
    const QByteArray units =
        Convert(page->Name, Utf16, bytes.constData(), bytes.size(), 1, QByteArrayView("\xFD\xFF", 2));
    return QString(reinterpret_cast<const QChar*>(units.constData()), units.size() / 2);
}

QByteArray BytesFromText(int codePage, const QString& text) {
    const TCodePage* page = FindCodePage(codePage);
    if (!page)
        return text.toUtf8();
    return Convert(Utf16, page->Name, reinterpret_cast<const char*>(text.constData()), 2 * text.size(), 2,
                   "?");
}

int CharacterLength(int codePage, const QByteArray& bytes, qsizetype position) {
    const TCodePage* page = FindCodePage(codePage);
    const uchar first = bytes[position];
    int length = 1;
    if (page) {
        for (const TByteRange& range : page->LeadBytes)
            if (first >= range.First && first <= range.Last)
                length = 2;
    } else if (first >= 0xC0) {
        length = first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    }
    return int(std::min<qsizetype>(length, bytes.size() - position));
}
