#include "Charsets.h"

#include "CodePages.h"
#include "StyleProperties.h"

#include <QRegularExpression>

namespace {

struct XRec {
    const char* Name;
    int Charset;
};

constexpr int EucJp = 30;
constexpr int ShiftJis = 128;

// The first of these names that a text contains counts. Its number is a charset of fonts or, where none of
// those has the same bytes, a code page.
constexpr XRec Charsets[] = {
    {"1252", 0},        {"8859-1", 0},       {"1253", 161},     {"8859-7", 28597},   {"1250", 238},
    {"8859-2", 28592},  {"1251", 204},       {"8859-5", 28595}, {"koi8-u", 21866},   {"koi", 20866},
    {"866", 866},       {"1254", 162},       {"8859-3", 28593}, {"8859-9", 162},     {"1257", 186},
    {"8859-4", 28594},  {"932", 128},        {"949", 129},      {"936", 134},        {"950", 136},
    {"1255", 177},      {"1256", 178},       {"1258", 163},     {"874", 222},        {"ansi", 0},
    {"default", 1},     {"symbol", 2},       {"shiftjis", 128}, {"shift_jis", 128},  {"x-sjis", 128},
    {"hangeul", 129},   {"gb2312", 134},     {"gbk", 134},      {"gb18030", 134},    {"big5", 136},
    {"oem", 255},       {"johab", 130},      {"hebrew", 177},   {"arabic", 178},     {"greek", 161},
    {"turkish", 162},   {"vietnamese", 163}, {"thai", 222},     {"easteurope", 238}, {"russian", 204},
    {"euc-kr", 129},    {"5601", 129},       {"euc-jp", EucJp}, {"8859-6", 28596},   {"8859-8", 28598},
    {"8859-10", 28600}, {"8859-11", 222},    {"tis-620", 222},  {"8859-13", 28603},  {"8859-14", 28604},
    {"8859-15", 28605}, {"8859-16", 28606},  {"utf-8", 65001}};

// Whether the text contains the name, but not as the beginning of a longer number: "8859-15" doesn't name
// "8859-1".
bool Names(const QString& text, QLatin1String name) {
    const qsizetype place = text.indexOf(name), end = place + name.size();
    return place >= 0 && !(end < text.size() && text[end - 1].isDigit() && text[end].isDigit());
}

// Appends the character in a row and cell of the Japanese character table, both counted from 0x21.
void AddShiftJis(QByteArray& result, int row, int cell) {
    const int lead = (row - 0x21) / 2 + 0x81;
    result += char(lead > 0x9F ? lead + 0x40 : lead);
    if (row % 2 == 0)
        result += char(cell + 0x7E);
    else
        result += char(cell + (cell >= 0x60 ? 0x20 : 0x1F));
}

} // namespace

std::optional<TCharsetFound> FindCharset(const QString& text) {
    const QString lower = text.toLower();
    for (const XRec& charset : Charsets)
        if (Names(lower, QLatin1String(charset.Name)))
            return charset.Charset == EucJp ? TCharsetFound{ShiftJis, true} : TCharsetFound{charset.Charset};
    return std::nullopt;
}

QByteArray ShiftJisFromEucJp(const QByteArray& text) {
    QByteArray result;
    constexpr uchar narrow = 0x8E; // before a narrow letter, which is one byte in Shift-JIS
    for (qsizetype i = 0; i < text.size(); ++i) {
        const uchar byte = uchar(text[i]);
        const bool hasSecond = i + 1 < text.size() && uchar(text[i + 1]) > 0xA0;
        if (byte == narrow && hasSecond)
            result += text[++i];
        else if (byte > 0xA0 && hasSecond)
            AddShiftJis(result, byte & 0x7F, uchar(text[++i]) & 0x7F);
        else
            result += text[i];
    }
    return result;
}

int UnnamedCodePage(const QByteArray& text) {
    return text.isValidUtf8() ? 0 : 1252;
}

bool IsIso2022(const QByteArray& text) {
    return !text.startsWith(Utf8Mark) && (text.contains("\x1B$@") || text.contains("\x1B$B"));
}

QByteArray ShiftJisFromIso2022(const QByteArray& text) {
    QByteArray result;
    bool inPairs = false;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QByteArray escape = text.mid(i, 3);
        if (escape == "\x1B(B" || escape == "\x1B(J" || escape == "\x1B$@" || escape == "\x1B$B") {
            inPairs = escape[1] == '$';
            i += 2;
        } else if (inPairs && i + 1 < text.size() && uchar(text[i]) > 0x20) {
            AddShiftJis(result, uchar(text[i]) & 0x7F, uchar(text[i + 1]) & 0x7F);
            ++i;
        } else {
            result += char(uchar(text[i]) & 0x7F);
        }
    }
    return result;
}

QString TextOfPage(const QByteArray& bytes, int charset) {
    static const QRegularExpression meta( // or a comment, in which none counts
        QStringLiteral("<!--.*?(?:-->|\\z)|<meta\\s[^<>]*charset\\s*=\\s*[\"']?([\\w-]+)"),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::DotMatchesEverythingOption);
    if (bytes.startsWith(Utf8Mark))
        return QString::fromUtf8(bytes);
    if (IsIso2022(bytes))
        return TextFromBytes(932, ShiftJisFromIso2022(bytes));
    std::optional<TCharsetFound> named;
    const QString page = QString::fromLatin1(bytes);
    for (const QRegularExpressionMatch& match : meta.globalMatch(page))
        if (const auto found = FindCharset(match.captured(1)))
            named = found;
    TProperties style;
    style.AssignCharset(named ? named->Number : charset);
    const QByteArray text = named && named->IsEucJp ? ShiftJisFromEucJp(bytes) : bytes;
    return TextFromBytes(style.CodePage() == 0 ? UnnamedCodePage(text) : style.CodePage(), text);
}
