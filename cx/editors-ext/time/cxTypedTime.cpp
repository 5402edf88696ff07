#include "cxTypedTime.h"

#include "Regional.h"
#include "Text.h"

#include <QRegularExpression>

static bool SeparatesTimes(QChar character) { // in any region
    return QStringLiteral(":.,").contains(character);
}

// Digits of any script, and colons for all that stands between them.
static QString PlainKeys(QString keys) {
    for (QChar& key : keys)
        key = SeparatesTimes(key) || key == ' ' ? QChar(':') : PlainDigit(key);
    return keys;
}

// The number with which keys begin. It is whole, and captured, with two digits, with one that no other can
// follow, or before a separator. "930" begins with the hour 9, but "93:" with none.
static QRegularExpressionMatch NumberOf(const QString& keys, bool isHour, bool uses24Hours) {
    static const QRegularExpression hourOf24("^(?:([01]\\d|2[0-3]|[3-9](?!\\d:)|\\d(?=:))|[0-2]$)");
    static const QRegularExpression hourOf12("^(?:(0[1-9]|1[0-2]|1(?=:)|(?!2[0-3])[2-9](?!\\d:))|[01]$)");
    static const QRegularExpression sixtieth("^(?:([0-5]\\d|[6-9](?!\\d)|\\d(?=:))|[0-5]$)");
    return (!isHour ? sixtieth : uses24Hours ? hourOf24 : hourOf12).match(keys);
}

// With only the hours selected, "11 pm" keeps the minutes: "pm" belongs behind the whole time.
static std::optional<TcxShownText> TypeHalfOfDay(const TcxWriting& writing, qsizetype start,
                                                 bool uses24Hours) {
    const QString half = writing.Keys.mid(start);
    const QString halves[] = {Regional().TimeAMString, Regional().TimePMString, "AM", "PM"};
    const auto isIts = [&](const QString& each) { return BeginsWithText(each, half.left(1)); };
    if (writing.IsPasted || start == 0 || std::ranges::none_of(halves, isIts))
        return std::nullopt;
    const auto time = TypeTime(writing.With(writing.Keys.left(start) + ':'), uses24Hours);
    if (!time)
        return std::nullopt;
    return WithCaretBehind(time->Text.section(' ', 0, 0) + ' ' + half);
}

// One character is only the caret.
static void EraseSelectedDigits(TcxShownText& time) {
    for (int i = time.SelStart(); time.SelLength() > 1 && i < time.SelEnd(); ++i)
        if (time.Text[i].isDigit())
            time.Text[i] = '0';
}

// The first digit of a part counts as typed with what is typed behind it, unless that is a whole number, or
// no number begins with both and the part was clicked: a 9 on the 0 of "10 AM".
static QString WithDigitBefore(const QString& keys, const QString& time, int part, bool isClicked,
                               bool uses24Hours) {
    const QString all = time.mid(part, keys.startsWith(':') ? 2 : 1) + keys;
    const bool isWhole = NumberOf(keys, part == 0, /*uses24Hours*/ true).capturedLength(1) == 2;
    return isWhole || (isClicked && !NumberOf(all, part == 0, uses24Hours).hasMatch()) ? keys : all;
}

// Among 12 hours, the last two of three or four digits are the minutes: "115" and "1115".
static QString WithMinutesApart(QString keys) {
    static const QRegularExpression hourOfOneDigit("^([1-9])(?=(\\d\\d)+(?!\\d))");
    return keys.replace(hourOfOneDigit, "\\1:");
}

std::optional<TcxShownText> TypeTime(const TcxWriting& writing, bool uses24Hours) {
    const QString& keys = writing.Keys;
    const auto letter = std::ranges::find_if(keys, [](QChar key) { return key.isLetter(); });
    if (letter != keys.end())
        return TypeHalfOfDay(writing, letter - keys.begin(), uses24Hours);
    TcxShownText time = writing.Found;
    EraseSelectedDigits(time);
    constexpr int partSize = 3; // two digits and a separator
    const int end = int((time.Text + ' ').indexOf(' '));
    int place = (time.SelStart() + 1) / partSize * partSize; // behind a part the next one is meant
    QString rest = PlainKeys(keys);
    if (place < time.SelStart())
        rest = WithDigitBefore(rest, time.Text, place, writing.IsClicked, uses24Hours);
    if (place == 0 && !uses24Hours)
        rest = WithMinutesApart(rest);

    bool isEmpty = time.Text.mid(place, 2) == "00"; // else one digit is typed over the old number
    while (!rest.isEmpty()) {
        const auto numberOf = [&](const QString& keys) { return NumberOf(keys, place == 0, uses24Hours); };
        const auto found = numberOf(rest);
        if (place >= end || !found.hasMatch())
            return std::nullopt;
        const QString number = found.captured(), over = number + time.Text[place + 1];
        const bool isWhole = found.hasCaptured(1);
        const bool keepsUnits = !isWhole && !isEmpty && numberOf(over).hasCaptured(1);
        time.Text.replace(place, 2, keepsUnits ? over : number.rightJustified(2, '0'));
        place += isWhole ? partSize : 1;
        rest.remove(0, number.size());
        if (writing.IsPasted && !rest.isEmpty() && !rest.startsWith(':'))
            return std::nullopt; // it would run into the next part
        for (isEmpty = false; rest.startsWith(':'); isEmpty = true)
            rest.remove(0, 1);
    }
    time.MoveTo(std::min(place, int(time.Text.size())));
    return time;
}

bool BeginsNewTime(const TcxWriting& writing) {
    if (writing.IsPasted || writing.ReplacesAll())
        return false;
    if (writing.Found.SelStart() == writing.Found.Text.size())
        return writing.Keys.size() > 2 || !writing.Keys.back().isDigit(); // "45" may be meant for the seconds
    static const QRegularExpression begun("^.*\\d[:.,].?");
    const auto found = begun.match(writing.Keys);
    return found.hasMatch() && !TypeTime(writing.With(found.captured()), /*uses24Hours*/ true);
}
