#include "cxTypedDate.h"

#include "Regional.h"
#include "Text.h"
#include "cxDateUtils.h"

#include <QRegularExpression>

namespace {

constexpr QStringView OtherSeparators = u"/.-"; // than the region's

bool IsNumber(const QString& text) {
    return !text.isEmpty() && std::ranges::all_of(text, [](QChar each) { return each.isDigit(); });
}

bool SeparatesDates(QChar character) { // in any region
    return character == Regional().DateSeparator || OtherSeparators.contains(character);
}

// The names of months may have others within them.
QChar SeparatorOf(const QString& date) {
    const auto other = std::ranges::find_if(OtherSeparators, [&](QChar each) { return date.contains(each); });
    const bool isRegional = date.contains(Regional().DateSeparator) || other == OtherSeparators.end();
    return isRegional ? Regional().DateSeparator : *other;
}

// What one part of a date or time can hold.
struct TPartKind {
    QChar Letter;       // as in formats
    qsizetype Digits;   // that have room; who types all of a year may add its century
    QStringList Months; // where they have names

    bool HasRoom(const QString& text, const QString& typed) const {
        const bool beginsWithCentury = typed.startsWith("19") || typed.startsWith("20");
        const bool isWholeYear = Letter == 'y' && text == typed && beginsWithCentury;
        return IsNumber(text) && text.size() <= (isWholeYear ? 4 : Digits);
    }
    bool CanBe(const QString& text, const QString& typed) const { // so far
        const int largest = Letter == 'd'   ? 31
                            : Letter == 'm' ? 12
                            : Letter == 'h' ? 23
                            : Letter == 'y' ? 9999
                                            : 59;
        const bool isNumber = HasRoom(text, typed) && text.toInt() <= largest;
        const bool isFromOne = Letter == 'd' || Letter == 'm';
        return (isNumber && !(isFromOne && text == "00")) || !MonthsFrom(text).empty();
    }
    bool IsFull(const QString& text) const {
        const QStringList months = MonthsFrom(text);
        if (!months.empty())
            return months.size() == 1 && SameText(months[0], text);
        return !CanBe(text + '1', text + '1');
    }
    QStringList MonthsFrom(const QString& typed) const {
        QStringList found;
        for (const QString& name : typed.isEmpty() ? QStringList() : Months)
            if (BeginsWithText(name, typed))
                found += name;
        return found;
    }
};

// In the order of the region.
std::vector<TPartKind> DateKinds(bool hasPlaces) {
    const QString format = Regional().ShortDateFormat.toLower();
    const auto& months =
        format.contains("mmmm") && !hasPlaces ? Regional().LongMonthNames : Regional().ShortMonthNames;
    std::vector<TPartKind> kinds;
    for (const QChar letter : format) {
        if (!QStringView(u"dmye").contains(letter) || (!kinds.empty() && kinds.back().Letter == letter))
            continue;
        kinds.push_back({letter, letter == 'y' && format.contains("yyyy") ? 4 : 2, {}});
        if (letter == 'm' && format.contains("mmm"))
            kinds.back().Months = QStringList(months.begin(), months.end());
    }
    return kinds;
}

// A date or time while it is typed.
class TTypedParts {
public:
    TTypedParts(const TcxWriting& writing, std::vector<TPartKind> kinds, QChar separator, bool hasPlaces);

    bool HasParts() const;
    bool Take(QChar key);
    TcxShownText Shown() const;

private:
    const TPartKind& Kind() const { return Kinds_[Part_]; }
    bool TypeIntoPart(const QString& typed);
    void SetPart(const QString& text, qsizetype caret);
    bool GoOn();

    const bool HasPlaces_; // each digit takes one
    const bool IsClicked_; // then more digits than its part has room for are all of it
    const bool IsPasted_;  // else the user sees what no such part can be, and goes on to the next one
    const std::vector<TPartKind> Kinds_;
    const QChar Separator_;
    QStringList Parts_;
    int Part_ = 0;            // where the user types
    QString Before_, Behind_; // what stood there around it
    QString Typed_;
    int Caret_ = 0;
    bool IsSeparated_ = false; // by the last key
};

// Of what is selected, the separators stay.
TTypedParts::TTypedParts(const TcxWriting& writing, std::vector<TPartKind> kinds, QChar separator,
                         bool hasPlaces)
    : HasPlaces_(hasPlaces), IsClicked_(writing.IsClicked), IsPasted_(writing.IsPasted),
      Kinds_(std::move(kinds)), Separator_(separator) {
    const TcxShownText& found = writing.Found;
    const QString before = found.Text.left(found.SelStart());
    QString selected = found.Text.mid(found.SelStart(), found.SelLength());
    if (!hasPlaces)
        selected = QString(selected.count(Separator_), Separator_);
    else if (selected.size() > 1) // one character is only the caret
        for (QChar& each : selected)
            each = each == Separator_ ? each : ' ';
    Parts_ = (before + selected + found.Text.mid(found.SelEnd())).split(Separator_);
    Part_ = int(before.count(Separator_));
    Before_ = before.section(Separator_, -1);
    Behind_ = Parts_[Part_].mid(Before_.size());
    Caret_ = int(Before_.size());
}

bool TTypedParts::HasParts() const {
    if (Parts_.size() >= qsizetype(Kinds_.size()))
        return Parts_.size() == qsizetype(Kinds_.size());
    for (qsizetype i = 0; i < Parts_.size(); ++i) {
        const QString part = Parts_[i].trimmed();
        if (!part.isEmpty() && !IsNumber(part) && Kinds_[i].MonthsFrom(part).empty())
            return false;
    }
    return true;
}

void TTypedParts::SetPart(const QString& text, qsizetype caret) {
    Parts_[Part_] = HasPlaces_ ? text.leftJustified(Parts_[Part_].size()) : text;
    Caret_ = int(caret);
}

// It is added to what stands there, or replaces what is behind it, or all.
bool TTypedParts::TypeIntoPart(const QString& typed) {
    if (!HasPlaces_ && Before_.isEmpty() && Kind().IsFull(typed.chopped(1)))
        return false;
    const std::pair<QString, QString> ways[] = {
        {Before_ + typed, HasPlaces_ ? Behind_.mid(typed.size()) : Behind_},
        {Before_ + typed, {}},
        {typed, {}}};
    const auto end = std::end(ways) - !IsClicked_;
    const auto find = [&](bool (TPartKind::*takes)(const QString&, const QString&) const) {
        return std::find_if(std::begin(ways), end, [&](const auto& way) {
            return (Kind().*takes)((way.first + way.second).trimmed(), typed);
        });
    };
    auto way = find(&TPartKind::CanBe);
    if (way == end && !IsPasted_)
        way = find(&TPartKind::HasRoom);
    if (way == end)
        return false;
    Typed_ = typed;
    const QStringList months = Kind().MonthsFrom(way->first);
    months.size() == 1 ? SetPart(months[0], months[0].size())
                       : SetPart(way->first + way->second, way->first.size());
    return true;
}

bool TTypedParts::GoOn() {
    if (Part_ + 1 == int(Kinds_.size()))
        return false;
    ++Part_;
    if (Part_ == Parts_.size())
        Parts_ += QString();
    Before_.clear();
    Behind_.clear();
    Typed_.clear();
    Caret_ = 0;
    return true;
}

bool TTypedParts::Take(QChar key) {
    const bool separates =
        (key == Separator_ || SeparatesDates(key)) && Kind().MonthsFrom(Typed_ + key).empty();
    const bool wasSeparated = std::exchange(IsSeparated_, separates);
    if (wasSeparated && !Typed_.isEmpty()) // behind the last part
        return false;
    if (!separates)
        return TypeIntoPart(Typed_ + key) || (!IsPasted_ && !Typed_.isEmpty() && GoOn() && TypeIntoPart(key));
    if (Typed_.isEmpty() && Before_.isEmpty())
        return !wasSeparated; // it stands there already
    if (!Typed_.isEmpty())
        SetPart(Parts_[Part_].left(Caret_), Caret_);
    return GoOn() || !Typed_.isEmpty();
}

TcxShownText TTypedParts::Shown() const {
    QStringList parts = Parts_;
    const QString& part = parts[Part_];
    const bool isFull = HasPlaces_ ? Caret_ >= part.size() : Caret_ == part.size() && Kind().IsFull(part);
    const bool goesOn = isFull && Part_ + 1 < int(Kinds_.size());
    if (goesOn && Part_ + 1 == parts.size())
        parts += QString();
    const qsizetype start = parts.first(Part_).join(Separator_).size() + (Part_ > 0);
    TcxShownText shown{parts.join(Separator_)};
    shown.MoveTo(int(start) + Caret_ + goesOn);
    return shown;
}

std::optional<TcxShownText> TypeParts(const QString& keys, TTypedParts typed) {
    if (!typed.HasParts())
        return std::nullopt;
    for (const QChar key : keys)
        if (!typed.Take(PlainDigit(key)))
            return std::nullopt;
    return typed.Shown();
}

// It gets no more parts than it has.
std::optional<TcxShownText> TypeWrittenTime(const TcxWriting& writing) {
    const QString& time = writing.Found.Text;
    const QChar separator = time.contains(':') ? QChar(':') : Regional().TimeSeparator;
    std::vector<TPartKind> kinds{{'h', 2, {}}, {'n', 2, {}}, {'s', 2, {}}};
    kinds.resize(std::min(kinds.size(), size_t(time.count(separator) + 1)));
    return TypeParts(writing.Keys, {writing, kinds, separator, /*hasPlaces*/ false});
}

} // namespace

std::optional<TcxShownText> TypeDate(const TcxWriting& writing, bool hasPlaces) {
    return TypeParts(writing.Keys,
                     {writing, DateKinds(hasPlaces), SeparatorOf(writing.Found.Text), hasPlaces});
}

std::optional<TcxShownText> TypeWrittenDate(const TcxWriting& writing, bool hasPlaces) {
    static const QRegularExpression beforeTime("(?<=\\d)[T ]+(?=\\d)| +(?=\\d\\d?:)");
    const TcxShownText& found = writing.Found;
    const auto gap = beforeTime.match(found.Text);
    if (!gap.hasMatch())
        return TypeDate(writing, hasPlaces);
    const bool isInTime = found.SelStart() >= gap.capturedEnd();
    const int start = isInTime ? int(gap.capturedEnd()) : 0;
    const int end = int(isInTime ? (found.Text + ' ').indexOf(' ', start) : gap.capturedStart());
    if (found.SelEnd() > end)
        return std::nullopt;
    TcxWriting inside = writing;
    inside.Found = {found.Text.mid(start, end - start), found.Anchor - start, found.Caret - start};
    const auto typed = isInTime ? TypeWrittenTime(inside) : TypeDate(inside, hasPlaces);
    if (!typed)
        return std::nullopt;
    return TcxShownText{found.Text.left(start) + typed->Text + found.Text.mid(end), start + typed->Anchor,
                        start + typed->Caret};
}

bool BeginsNewDate(const TcxWriting& writing, bool hasPlaces) {
    return writing.IsNewValue(SeparatesDates,
                              [&](const TcxWriting& begun) { return TypeDate(begun, hasPlaces); });
}

std::optional<TcxWrittenDate> ReadChangedDate(const QString& text) {
    auto written = ReadWrittenDate(text);
    const QChar separator = Regional().DateSeparator;
    if (!text.contains(separator)) // "8 May 2023" or "2023-05-08": nothing is left of the old one
        return written;
    const QStringList parts = PlainWriting(text).split(separator, Qt::SkipEmptyParts);
    TDateTime moment = 0;
    if (!written || parts.size() < 3 || !TryStrToDateTime(parts.join(separator), moment))
        return std::nullopt;
    written->Date = DayNumberOf(moment);
    return written;
}
