#include "cxTypedDate.h"

#include "Regional.h"
#include "Text.h"
#include "cxDateUtils.h"

#include <QRegularExpression>

namespace {

// The one that the text has. The region's comes first: names of months may have others within them.
QChar SeparatorOf(const QString& text, const QString& separators) {
    const auto found = std::ranges::find_if(separators, [&](QChar each) { return text.contains(each); });
    return found == separators.end() ? separators[0] : *found;
}

bool IsNumber(const QString& text) {
    return !text.isEmpty() && std::ranges::all_of(text, [](QChar each) { return each.isDigit(); });
}

// What one part of a date or time can hold.
struct TPartKind {
    int Largest;
    qsizetype Digits = 2;    // that have room; a year has room for four when its century is typed
    QStringList Months = {}; // where they have names

    static bool HasCentury(const QString& year) { return year.startsWith("19") || year.startsWith("20"); }
    bool HasRoom(const QString& text, const QString& typed) const {
        const bool isWholeYear = Largest == 9999 && text == typed && HasCentury(typed);
        return IsNumber(text) && text.size() <= (isWholeYear ? 4 : Digits);
    }
    bool CanBe(const QString& text, const QString& typed) const { // so far
        return (HasRoom(text, typed) && text.toInt() <= Largest) || !MonthsFrom(text).empty();
    }
    bool IsWhole(const QString& typed) const {
        return typed.size() > 1 && (Digits == 2 || HasCentury(typed));
    }
    bool IsFull(const QString& text) const { // no more fits behind it
        const QStringList months = MonthsFrom(text);
        return months.empty() ? !CanBe(text + '1', text + '1') : SameText(months[0], text);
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
    static const QRegularExpression parts("d+|m+|y+|e+");
    for (auto found = parts.globalMatch(format); found.hasNext();) {
        const QString part = found.next().captured();
        const int largest = part[0] == 'd' ? 31 : part[0] == 'm' ? 12 : 9999;
        kinds.push_back({largest, part.startsWith("yyyy") ? 4 : 2});
        if (part.startsWith("mmm"))
            kinds.back().Months = QStringList(months.begin(), months.end());
    }
    return kinds;
}

// A date or time while it is typed, key by key: each goes into the part where the caret is, or leads on to
// the next.
class TTypedParts {
public:
    TTypedParts(const TcxWriting& writing, std::vector<TPartKind> kinds, QChar separator, bool hasPlaces);
    std::optional<TcxShownText> Type();

private:
    const TPartKind& Kind() const { return Kinds_[Part_]; }
    bool Take(QChar key);
    bool TypeIntoPart(const QString& typed);
    void SetPart(const QString& typed, const QString& rest = {});
    bool GoToNextPart();

    const TcxWriting& Writing_;
    const std::vector<TPartKind> Kinds_;
    const QChar Separator_;
    const bool HasPlaces_; // each digit takes one
    bool SelectsInPart_ = false;
    QStringList Parts_;
    int Part_ = 0;            // where the caret is
    QString Before_, Behind_; // what stood in that part on both sides of the caret
    QString Typed_;           // into that part
    bool IsTorn_ = false;     // one digit filled a part, and the next led on: "325" is 3/25
    int Caret_ = 0;
};

// What is selected goes, but for its separators.
TTypedParts::TTypedParts(const TcxWriting& writing, std::vector<TPartKind> kinds, QChar separator,
                         bool hasPlaces)
    : Writing_(writing), Kinds_(std::move(kinds)), Separator_(separator), HasPlaces_(hasPlaces) {
    const TcxShownText& found = writing.Found;
    const QString before = found.Text.left(found.SelStart());
    QString selected = found.Text.mid(found.SelStart(), found.SelLength());
    const bool isSelected = selected.size() > int(hasPlaces); // there one character is only the caret
    SelectsInPart_ = isSelected && !writing.KeepsRest && !selected.contains(separator);
    if (isSelected)
        selected.replace(QRegularExpression(QString("[^\\%1]").arg(separator)), hasPlaces ? " " : "");
    Parts_ = (before + selected + found.Text.mid(found.SelEnd())).split(separator);
    Part_ = int(before.count(separator));
    Before_ = before.section(separator, -1);
    Behind_ = Parts_[Part_].mid(Before_.size());
    Caret_ = int(Before_.size());
}

void TTypedParts::SetPart(const QString& typed, const QString& rest) {
    Parts_[Part_] = (typed + rest).leftJustified(HasPlaces_ ? Parts_[Part_].size() : 0);
    Caret_ = int(typed.size());
}

// What was typed into the part is added to what stood there; if that can't be, it replaces what stood behind
// it, or all of the part: after a click there, or if a whole number is typed over some of its digits, as 1986
// over the last two of 2024. A number that has room but is too large, as a month 15, is shown all the same:
// the user sees that it is wrong. False: there is no room.
bool TTypedParts::TypeIntoPart(const QString& typed) {
    if (!HasPlaces_ && Before_.isEmpty() && Kind().IsFull(typed.chopped(1)))
        return false; // the caret stands in the next one
    const struct {
        QString Text, Rest; // before and behind the caret
    } ways[] = {{Before_ + typed, HasPlaces_ ? Behind_.mid(typed.size()) : Behind_},
                {Before_ + typed, {}},
                {typed, {}}};
    const auto find = [&](auto takes, bool replacesAll) {
        const auto end = std::end(ways) - !replacesAll;
        const auto way = std::find_if(std::begin(ways), end, [&](const auto& each) {
            return (Kind().*takes)((each.Text + each.Rest).trimmed(), typed);
        });
        return way == end ? nullptr : way;
    };
    const bool isClicked = Writing_.IsClicked;
    const auto* way = find(&TPartKind::CanBe, isClicked || (SelectsInPart_ && Kind().IsWhole(typed)));
    if (!way && !Writing_.IsPasted)
        way = find(&TPartKind::HasRoom, isClicked);
    if (!way)
        return false;
    Typed_ = typed;
    const QStringList months = Kind().MonthsFrom(way->Text);
    months.size() == 1 ? SetPart(months[0]) : SetPart(way->Text, way->Rest);
    return true;
}

bool TTypedParts::GoToNextPart() {
    if (Part_ + 1 == int(Kinds_.size()))
        return false;
    ++Part_;
    if (Part_ == Parts_.size())
        Parts_ += QString();
    Before_ = Behind_ = Typed_ = QString();
    Caret_ = 0;
    return true;
}

bool TTypedParts::Take(QChar key) {
    if (key != Separator_ && key != ' ' && !DateSeparators.contains(key)) {
        if (TypeIntoPart(Typed_ + key))
            return true;
        IsTorn_ |= Typed_.size() == 1 && IsNumber(Typed_);
        return !Writing_.IsPasted && GoToNextPart() && TypeIntoPart(key);
    }
    if (IsTorn_ && Typed_.size() == 1)
        return false; // "25/" over a month is a day, not 2/5/
    if (Typed_.isEmpty())
        return Before_.isEmpty() || GoToNextPart(); // the separator stands there already
    SetPart(Parts_[Part_].left(Caret_));
    if (!GoToNextPart())
        Typed_ += key; // nothing more fits behind it
    return true;
}

std::optional<TcxShownText> TTypedParts::Type() {
    const qsizetype missing = qsizetype(Kinds_.size()) - Parts_.size();
    const QString part = Parts_[Part_].trimmed();
    if (missing < 0 || (missing > 0 && !part.isEmpty() && !IsNumber(part)))
        return std::nullopt;
    for (const QChar key : Writing_.Keys)
        if (!Take(PlainDigit(key)))
            return std::nullopt;
    if (Caret_ == Parts_[Part_].size() && Kind().IsFull(Parts_[Part_]))
        GoToNextPart();
    TcxShownText shown{Parts_.join(Separator_)};
    shown.MoveTo(int(Parts_.first(Part_).join(Separator_).size()) + (Part_ > 0) + Caret_);
    return shown;
}

// A time keeps the number of its parts: without seconds it gets none.
std::optional<TcxShownText> TypeWrittenTime(const TcxWriting& writing) {
    const QString& time = writing.Found.Text;
    const QChar separator = SeparatorOf(time, Regional().TimeSeparator + QString(":"));
    std::vector<TPartKind> kinds{{23}, {59}, {59}};
    kinds.resize(std::min(kinds.size(), size_t(time.count(separator) + 1)));
    return TTypedParts(writing, kinds, separator, /*hasPlaces*/ false).Type();
}

} // namespace

std::optional<TcxShownText> TypeDate(const TcxWriting& writing, bool hasPlaces) {
    static const QRegularExpression beforeTime("(?<=\\d)[T ]+(?=\\d)| +(?=\\d\\d?:)");
    static const QRegularExpression noParts("^ | \\pL"); // as " 14:30" and "8 May"
    const TcxShownText& found = writing.Found;
    if (writing.Keys.contains(noParts))
        return std::nullopt;
    const auto gap = hasPlaces ? QRegularExpressionMatch() : beforeTime.match(found.Text);
    if (!gap.hasMatch()) {
        const QChar separator = SeparatorOf(found.Text, Regional().DateSeparator + DateSeparators.toString());
        return TTypedParts(writing, DateKinds(hasPlaces), separator, hasPlaces).Type();
    }
    const bool isInTime = found.SelStart() >= gap.capturedEnd();
    const int start = isInTime ? int(gap.capturedEnd()) : 0;
    const int end = int(isInTime ? (found.Text + ' ').indexOf(' ', start) : gap.capturedStart());
    if (found.SelEnd() > end)
        return std::nullopt;
    TcxWriting inside = writing;
    inside.Found = {found.Text.mid(start, end - start), found.Anchor - start, found.Caret - start};
    auto typed = isInTime ? TypeWrittenTime(inside) : TypeDate(inside, hasPlaces);
    if (typed)
        typed = {found.Text.left(start) + typed->Text + found.Text.mid(end), start + typed->Anchor,
                 start + typed->Caret};
    return typed;
}

// They are three numbers or eight digits, or go on behind a separator as no part does, as with a time. One
// digit too much is only a slip.
bool BeginsNewDate(const TcxWriting& writing, bool hasPlaces) {
    static const QRegularExpression begun(QString("^(\\d+\\D+\\d+\\D+\\d+.?|\\d{8}|.* \\d\\d?:|.*\\d[ %1].?)")
                                              .arg(QRegularExpression::escape(DateSeparators)));
    const auto found = begun.match(writing.Keys);
    return found.hasMatch() && !writing.IsPasted && !writing.ReplacesAll() &&
           !TypeDate(writing.With(found.captured()), hasPlaces);
}

std::optional<TcxWrittenDate> ReadChangedDate(const QString& text) {
    auto written = ReadWrittenDate(text);
    const QChar separator = Regional().DateSeparator;
    if (!text.contains(separator)) // "8 May 2023" or "2023-05-08": nothing is left of the old one
        return written;
    static const QRegularExpression time("(?<=\\d) \\d\\d?[:.]\\d\\d.*"); // in any region's way
    const QStringList parts = PlainWriting(text).remove(time).split(separator, Qt::SkipEmptyParts);
    TDateTime moment = 0;
    if (!written || parts.size() < 3 || !TryStrToDateTime(parts.join(separator), moment))
        return std::nullopt;
    written->Date = DayNumberOf(moment);
    return written;
}
