#include "cxFilterOperators.h"

#include "cxColumnValues.h"
#include "cxDataUtils.h"
#include "cxFilterCriteria.h"
#include "cxLikePattern.h"
#include "cxVariants.h"

#include "Clock.h"
#include "Regional.h"
#include "Text.h"

std::function<QString(const TcxResourceString&)> FilterResourceStringHook;

QString GetFilterResourceString(const TcxResourceString& text) {
    return FilterResourceStringHook ? FilterResourceStringHook(text) : ResolveResourceString(text);
}

const TcxFilterCriteria& TcxFilterOperator::Criteria() const {
    return Item_.OwnerCriteria();
}

bool TcxFilterOperator::ComparesColumn(const TcxColumnValues&) const {
    return false;
}

bool TcxFilterOperator::IsSatisfiedByData(const void*, const TcxColumnValues&) const {
    return false;
}

bool TcxFilterOperator::CustomValueText(const TVariant&, QString&) const {
    return false;
}

// A quote within a text is doubled: the text must not end early and go on as a part of the expression.
QString TcxFilterOperator::QuotedText(const QString& text) const {
    return "'" + QString(text).replace('\'', "''") + "'";
}

static bool IsFraction(const TVariant& value) {
    const TVarKind kind = value.Kind();
    return kind == TVarKind::Single || kind == TVarKind::Double || kind == TVarKind::Currency;
}

// Numbers have a decimal point in every locale, and all their digits.
QString TcxFilterOperator::ValueFilterText(const TVariant& value) const {
    QString text;
    if (CustomValueText(value, text))
        return text;
    if (VarIsNull(value)) {
        text = QStringLiteral("NULL");
    } else if (IsDateVariant(value)) {
        const QString& format = Criteria().DateTimeFormat();
        text = QuotedText(format.isEmpty() ? value.ToText() : FormatDateTime(format, value.ToDate()));
    } else if (IsFraction(value)) {
        text = QString::number(value.ToDouble(), 'g', QLocale::FloatingPointShortest);
    } else if (value.Kind() == TVarKind::Decimal) {
        text = value.ToText().replace(Regional().DecimalSeparator, '.');
    } else {
        text = VarIsStr(value) ? QuotedText(value.ToText()) : value.ToText();
    }
    Criteria().AdjustValueText(Item_, value, text);
    return text;
}

bool TcxFilterNullOperator::IsSatisfiedBy(const TVariant& recordValue, const TVariant&) const {
    return Item_.IsNullValue(recordValue);
}

QString TcxFilterNullOperator::OperatorSymbol() const {
    return QStringLiteral("=");
}

QString TcxFilterNullOperator::DisplayName() const {
    return GetFilterResourceString(FilterIsBlank);
}

// An empty text is written so, too, where it counts as no value.
bool TcxFilterNullOperator::CustomValueText(const TVariant& value, QString& text) const {
    text = QStringLiteral("NULL");
    Criteria().AdjustValueText(Item_, value, text);
    return true;
}

void TcxFilterNullOperator::AdjustDisplayText(QString& text) const {
    if (Criteria().Options() & fcoShowOperatorDescription)
        text.clear();
}

bool TcxFilterNotNullOperator::IsSatisfiedBy(const TVariant& recordValue, const TVariant&) const {
    return !Item_.IsNullValue(recordValue);
}

QString TcxFilterNotNullOperator::OperatorSymbol() const {
    return QStringLiteral("<>");
}

QString TcxFilterNotNullOperator::DisplayName() const {
    return GetFilterResourceString(FilterIsNotBlank);
}

namespace {

// All that is known of an operator. Each has its row in the table below.
struct TOperatorRow {
    TcxFilterOperatorCode Code;
    const char* Symbol; // none: its name
    TcxResourceString Name;
    TcxFilterOperand Operand;
    std::unique_ptr<TcxFilterOperator> (*Make)(TcxFilterCriteriaItem& item, const TOperatorRow& row);
    bool Denies = false; // it negates the operator of the row before
};

class TcxFilterCodeOperator : public TcxFilterOperator {
public:
    TcxFilterCodeOperator(TcxFilterCriteriaItem& item, const TOperatorRow& row)
        : TcxFilterOperator(item), Row_(row) {}

    bool IsSatisfiedBy(const TVariant& recordValue, const TVariant& criterionValue) const final {
        return Holds(recordValue, criterionValue) != Denies();
    }
    // With fcoCaseInsensitive the column's texts can't be compared as they are stored.
    bool ComparesColumn(const TcxColumnValues& values) const override {
        return VarIsArray(Item_.Value()) == (Row_.Operand >= fodBounds) &&
               !(values.Type()->IsText() && Criteria().Options() & fcoCaseInsensitive);
    }
    bool IsSatisfiedByData(const void* data, const TcxColumnValues& values) const final {
        return DataHolds(data, values) != Denies();
    }
    QString OperatorSymbol() const final { return Row_.Symbol ? Row_.Symbol : DisplayName(); }
    QString DisplayName() const override { return GetFilterResourceString(Row_.Name); }
    QString ArrayFilterText(const TVariant& value) const final {
        return Denies() ? "NOT (" + Comparisons(value) + ")" : Comparisons(value);
    }

protected:
    virtual bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const = 0;
    virtual bool DataHolds(const void*, const TcxColumnValues&) const { return false; }
    virtual QString Comparisons(const TVariant& value) const { return ValueFilterText(value); }

    bool Denies() const { return Row_.Denies; }
    QString Comparison(const QString& left, const char* symbol, const QString& right) const {
        return "(" + left + " " + symbol + " " + right + ")";
    }

private:
    const TOperatorRow& Row_;
};

class TcxFilterEqualOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;
    bool ValueIsArray() const override { return VarIsArray(Item_.Value()); }

protected:
    bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const override {
        return VariantsCompareEqual(recordValue, criterionValue);
    }
    bool DataHolds(const void* data, const TcxColumnValues& values) const override {
        return values.Compare(data, 0) == 0;
    }
    // A criterion on the fields "A;B" compares each with its own element: (A = 1) AND (B = 2).
    QString Comparisons(const TVariant& value) const override {
        const QString names = Item_.ItemName();
        int position = 0;
        QStringList texts;
        for (int i = value.LowBound(); i <= value.HighBound(); ++i)
            texts += Comparison(ExtractSemicolonItem(names, position), "=", ValueFilterText(value[i]));
        return texts.join(" AND ");
    }
};

using Below = std::less<>;
using AtMost = std::less_equal<>;
using Above = std::greater<>;
using AtLeast = std::greater_equal<>;

template <class TFits>
class TcxFilterOrderOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;

protected:
    bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const override {
        return TFits()(CompareVariants(recordValue, criterionValue), 0);
    }
    bool DataHolds(const void* data, const TcxColumnValues& values) const override {
        return TFits()(values.Compare(data, 0), 0);
    }
};

class TcxFilterLikeOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;

    QString DisplayName() const override {
        static constexpr TcxResourceString names[] = {{u"begins with"},       {u"ends with"},
                                                      {u"contains"},          {u"does not begin with"},
                                                      {u"does not end with"}, {u"does not contain"}};
        QString pattern = VarIsStr(Item_.Value()) ? Item_.Value().ToText() : QString();
        const TcxLikeShape shape = LikePatternShape(pattern, Criteria().PercentWildcard());
        return shape == TcxLikeShape::Plain ? TcxFilterCodeOperator::DisplayName()
                                            : GetFilterResourceString(names[int(shape) - 1 + 3 * Denies()]);
    }
    bool ComparesColumn(const TcxColumnValues& values) const override {
        return values.Type()->IsText() && VarIsStr(Item_.Value());
    }
    void AdjustDisplayText(QString& text) const override {
        if (Criteria().Options() & fcoShowOperatorDescription)
            LikePatternShape(text, Criteria().PercentWildcard());
    }

protected:
    bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const override {
        return LikeMatch(VarToStr(recordValue), VarToStr(criterionValue), Criteria().PercentWildcard(),
                         Criteria().UnderscoreWildcard());
    }
    // Expressions always use % and _ as wildcards. Where the criteria use others, a % or _ in the text is
    // escaped.
    QString QuotedText(const QString& text) const override {
        const QChar many = Criteria().PercentWildcard(), one = Criteria().UnderscoreWildcard();
        const auto misleads = [&](QChar c) { return (c == '%' || c == '_') && c != many && c != one; };
        const bool escapes = std::any_of(text.begin(), text.end(), misleads);
        QString pattern;
        for (const QChar c : text) {
            if (misleads(c) || (escapes && c == '\\'))
                pattern += '\\';
            pattern += c == many ? '%' : c == one ? '_' : c;
        }
        return TcxFilterCodeOperator::QuotedText(pattern) + (escapes ? " ESCAPE '\\'" : "");
    }
    bool DataHolds(const void* data, const TcxColumnValues& values) const override {
        static const QString none;
        const auto& text = data ? *static_cast<const QString*>(data) : none;
        const auto& pattern = *static_cast<const QString*>(values.Data(0));
        const TcxFilterCriteria& criteria = Criteria();
        return LikeMatch(criteria.Options() & fcoCaseInsensitive ? WithoutCase(text) : text, pattern,
                         criteria.PercentWildcard(), criteria.UnderscoreWildcard());
    }
};

QStringList DisplayTexts(const QString& text) {
    QStringList texts = text.split(';');
    for (QString& part : texts)
        part = part.trimmed();
    return texts;
}

class TcxFilterBetweenOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;
    bool ShowsDescription() const override { return true; }
    bool ComparesColumn(const TcxColumnValues& values) const override {
        return values.Count() >= 2 && TcxFilterCodeOperator::ComparesColumn(values);
    }
    bool ValueIsArray() const override { return Criteria().TranslateBetween; }
    void AdjustDisplayText(QString& text) const override {
        const QStringList texts = DisplayTexts(text);
        if (texts.size() == 2)
            text = texts.join(" " + GetFilterResourceString(FilterAnd) + " ");
    }

protected:
    bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const override {
        return CompareVariants(criterionValue[0], recordValue) <= 0 &&
               CompareVariants(recordValue, criterionValue[1]) <= 0;
    }
    bool DataHolds(const void* data, const TcxColumnValues& values) const override {
        return values.Compare(data, 0) >= 0 && values.Compare(data, 1) <= 0;
    }
    QString Comparisons(const TVariant& value) const override {
        const QString name = Item_.ItemName();
        return Comparison(ValueFilterText(value[0]), "<=", name) + " AND " +
               Comparison(name, "<=", ValueFilterText(value[1]));
    }
    bool CustomValueText(const TVariant& value, QString& text) const override {
        if (!VarIsArray(value))
            return false;
        text = ValueFilterText(value[0]) + " AND " + ValueFilterText(value[1]);
        return true;
    }
};

class TcxFilterInListOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;
    bool ShowsDescription() const override { return true; }
    bool ValueIsArray() const override { return Criteria().TranslateIn; }
    void AdjustDisplayText(QString& text) const override { text = "(" + DisplayTexts(text).join(", ") + ")"; }

protected:
    bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const override {
        for (int i = criterionValue.LowBound(); i <= criterionValue.HighBound(); ++i)
            if (recordValue == criterionValue[i])
                return true;
        return false;
    }
    bool DataHolds(const void* data, const TcxColumnValues& values) const override {
        for (int i = 0; i < values.Count(); ++i)
            if (values.Compare(data, i) == 0)
                return true;
        return false;
    }
    QString Comparisons(const TVariant& value) const override {
        QStringList texts = ElementTexts(value);
        for (QString& text : texts)
            text = Comparison(Item_.ItemName(), "=", text);
        return texts.join(" OR ");
    }
    bool CustomValueText(const TVariant& value, QString& text) const override {
        if (!VarIsArray(value))
            return false;
        text = "(" + ElementTexts(value).join(", ") + ")";
        return true;
    }

private:
    QStringList ElementTexts(const TVariant& value) const {
        QStringList texts;
        for (int i = value.LowBound(); i <= value.HighBound(); ++i)
            texts += ValueFilterText(value[i]);
        return texts;
    }
};

struct TDateRange {
    TDateTime Start;
    TDateTime End; // the first moment after it
};

// Distance 0 is the day, week, month or year of today, -1 the one before.
TDateRange DayAt(int distance, TDateTime today) {
    return {today + distance, today + distance + 1};
}

TDateRange WeekAt(int distance, TDateTime today) {
    const TDateTime start = StartOfWeek(today) + 7 * distance;
    return {start, start + 7};
}

TDateRange MonthsFrom(int year, int month, int distance, int count) {
    const auto start = [&](int months) {
        months += year * 12 + month - 1;
        return EncodeDate(months / 12, months % 12 + 1, 1);
    };
    return {start(distance), start(distance + count)};
}

TDateRange MonthAt(int distance, TDateTime today) {
    int year = 0, month = 0, day = 0;
    DecodeDate(today, year, month, day);
    return MonthsFrom(year, month, distance, 1);
}

TDateRange YearAt(int distance, TDateTime today) {
    int year = 0, month = 0, day = 0;
    DecodeDate(today, year, month, day);
    return MonthsFrom(year, 1, 12 * distance, 12);
}

template <TDateRange (*RangeAt)(int, TDateTime), int Distance>
class TcxFilterDateOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;
    void PrepareRange() override {
        const auto [start, end] = RangeAt(Distance, Date());
        Start_ = TVariant::Date(start);
        End_ = TVariant::Date(end);
    }
    bool ComparesColumn(const TcxColumnValues&) const override { return false; }
    bool ValueIsArray() const override { return true; }
    void AdjustDisplayText(QString& text) const override { text.clear(); }

protected:
    bool Holds(const TVariant& recordValue, const TVariant&) const override {
        return !Item_.IsNullValue(recordValue) && Start_ <= recordValue && recordValue < End_;
    }
    QString Comparisons(const TVariant&) const override {
        const QString name = Item_.ItemName();
        return Comparison(ValueFilterText(Start_), "<=", name) + " AND " +
               Comparison(name, "<", ValueFilterText(End_));
    }

private:
    TVariant Start_, End_;
};

template <class T>
std::unique_ptr<TcxFilterOperator> Make(TcxFilterCriteriaItem& item, const TOperatorRow& row) {
    return std::make_unique<T>(item, row);
}

constexpr bool Denied = true;
constexpr TOperatorRow Rows[] = {
    {focEqual, "=", {u"equals"}, fodValue, Make<TcxFilterEqualOperator>},
    {focNotEqual, "<>", {u"does not equal"}, fodValue, Make<TcxFilterEqualOperator>, Denied},
    {focLess, "<", {u"is less than"}, fodValue, Make<TcxFilterOrderOperator<Below>>},
    {focLessEqual, "<=", {u"is less than or equal to"}, fodValue, Make<TcxFilterOrderOperator<AtMost>>},
    {focGreater, ">", {u"is greater than"}, fodValue, Make<TcxFilterOrderOperator<Above>>},
    {focGreaterEqual,
     ">=",
     {u"is greater than or equal to"},
     fodValue,
     Make<TcxFilterOrderOperator<AtLeast>>},
    {focLike, "LIKE", {u"like"}, fodValue, Make<TcxFilterLikeOperator>},
    {focNotLike, "NOT LIKE", {u"not like"}, fodValue, Make<TcxFilterLikeOperator>, Denied},
    {focBetween, "BETWEEN", {u"between"}, fodBounds, Make<TcxFilterBetweenOperator>},
    {focNotBetween, "NOT BETWEEN", {u"not between"}, fodBounds, Make<TcxFilterBetweenOperator>, Denied},
    {focInList, "IN", {u"in"}, fodList, Make<TcxFilterInListOperator>},
    {focNotInList, "NOT IN", {u"not in"}, fodList, Make<TcxFilterInListOperator>, Denied},
    {focYesterday, nullptr, {u"is yesterday"}, fodNone, Make<TcxFilterDateOperator<DayAt, -1>>},
    {focToday, nullptr, {u"is today"}, fodNone, Make<TcxFilterDateOperator<DayAt, 0>>},
    {focTomorrow, nullptr, {u"is tomorrow"}, fodNone, Make<TcxFilterDateOperator<DayAt, 1>>},
    {focLastWeek, nullptr, {u"is last week"}, fodNone, Make<TcxFilterDateOperator<WeekAt, -1>>},
    {focLastMonth, nullptr, {u"is last month"}, fodNone, Make<TcxFilterDateOperator<MonthAt, -1>>},
    {focLastYear, nullptr, {u"is last year"}, fodNone, Make<TcxFilterDateOperator<YearAt, -1>>},
    {focThisWeek, nullptr, {u"is this week"}, fodNone, Make<TcxFilterDateOperator<WeekAt, 0>>},
    {focThisMonth, nullptr, {u"is this month"}, fodNone, Make<TcxFilterDateOperator<MonthAt, 0>>},
    {focThisYear, nullptr, {u"is this year"}, fodNone, Make<TcxFilterDateOperator<YearAt, 0>>},
    {focNextWeek, nullptr, {u"is next week"}, fodNone, Make<TcxFilterDateOperator<WeekAt, 1>>},
    {focNextMonth, nullptr, {u"is next month"}, fodNone, Make<TcxFilterDateOperator<MonthAt, 1>>},
    {focNextYear, nullptr, {u"is next year"}, fodNone, Make<TcxFilterDateOperator<YearAt, 1>>},
};
static_assert(std::size(Rows) == FilterOperatorCount &&
                  std::ranges::adjacent_find(Rows, std::greater_equal{}, &TOperatorRow::Code) ==
                      std::end(Rows),
              "each operator has its row, at its place");

} // namespace

std::unique_ptr<TcxFilterOperator> MakeFilterOperator(TcxFilterOperatorCode code,
                                                      TcxFilterCriteriaItem& item) {
    return Rows[code].Make(item, Rows[code]);
}

QString FilterOperatorName(TcxFilterOperatorCode code) {
    return GetFilterResourceString(Rows[code].Name);
}

TcxFilterOperand FilterOperatorOperand(TcxFilterOperatorCode code) {
    return Rows[code].Operand;
}
