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

// Numbers are the same in every country, and have all their digits.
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

// Also for the empty text, where that counts as no value.
bool TcxFilterNullOperator::CustomValueText(const TVariant&, QString& text) const {
    text = QStringLiteral("NULL");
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

struct TOperatorTexts {
    const char* Symbol; // none: its name
    TcxResourceString Name;
};

constexpr TOperatorTexts Texts[] = {{"=", {u"equals"}},
                                    {"<>", {u"does not equal"}},
                                    {"<", {u"is less than"}},
                                    {"<=", {u"is less than or equal to"}},
                                    {">", {u"is greater than"}},
                                    {">=", {u"is greater than or equal to"}},
                                    {"LIKE", {u"like"}},
                                    {"NOT LIKE", {u"not like"}},
                                    {"BETWEEN", {u"between"}},
                                    {"NOT BETWEEN", {u"not between"}},
                                    {"IN", {u"in"}},
                                    {"NOT IN", {u"not in"}},
                                    {nullptr, {u"is yesterday"}},
                                    {nullptr, {u"is today"}},
                                    {nullptr, {u"is tomorrow"}},
                                    {nullptr, {u"is last week"}},
                                    {nullptr, {u"is last month"}},
                                    {nullptr, {u"is last year"}},
                                    {nullptr, {u"is this week"}},
                                    {nullptr, {u"is this month"}},
                                    {nullptr, {u"is this year"}},
                                    {nullptr, {u"is next week"}},
                                    {nullptr, {u"is next month"}},
                                    {nullptr, {u"is next year"}}};
static_assert(std::size(Texts) == focNextYear + 1);

} // namespace

QString FilterOperatorName(TcxFilterOperatorCode code) {
    return GetFilterResourceString(Texts[code].Name);
}

namespace {

// An operator that is known by its code. Of those that come in pairs, the second denies the first.
class TcxFilterCodeOperator : public TcxFilterOperator {
public:
    TcxFilterCodeOperator(TcxFilterCriteriaItem& item, TcxFilterOperatorCode code)
        : TcxFilterOperator(item), Code_(code) {}

    bool IsSatisfiedBy(const TVariant& recordValue, const TVariant& criterionValue) const final {
        return Holds(recordValue, criterionValue) != Denies();
    }
    // Where texts count without their case, those of the column are not what is compared.
    bool ComparesColumn(const TcxColumnValues& values) const override {
        const bool takesList = Code_ >= focBetween && Code_ <= focNotInList;
        return VarIsArray(Item_.Value()) == takesList &&
               !(values.Type()->IsText() && Criteria().Options() & fcoCaseInsensitive);
    }
    bool IsSatisfiedByData(const void* data, const TcxColumnValues& values) const final {
        return DataHolds(data, values) != Denies();
    }
    QString OperatorSymbol() const final { return Texts[Code_].Symbol ? Texts[Code_].Symbol : DisplayName(); }
    QString DisplayName() const override { return FilterOperatorName(Code_); }
    QString ArrayFilterText(const TVariant& value) const final {
        return Denies() ? "NOT (" + Comparisons(value) + ")" : Comparisons(value);
    }

protected:
    virtual bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const = 0;
    virtual bool DataHolds(const void*, const TcxColumnValues&) const { return false; }
    virtual QString Comparisons(const TVariant& value) const { return ValueFilterText(value); }

    bool Denies() const {
        return Code_ == focNotEqual || Code_ == focNotLike || Code_ == focNotBetween || Code_ == focNotInList;
    }
    QString Comparison(const QString& left, const char* symbol, const QString& right) const {
        return "(" + left + " " + symbol + " " + right + ")";
    }

    const TcxFilterOperatorCode Code_;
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
    // One field of several for each element.
    QString Comparisons(const TVariant& value) const override {
        const QString names = Item_.ItemName();
        int position = 0;
        QStringList texts;
        for (int i = value.LowBound(); i <= value.HighBound(); ++i)
            texts += Comparison(ExtractSemicolonItem(names, position), "=", ValueFilterText(value[i]));
        return texts.join(" AND ");
    }
};

class TcxFilterOrderOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;

protected:
    bool Holds(const TVariant& recordValue, const TVariant& criterionValue) const override {
        return Fits(CompareVariants(recordValue, criterionValue));
    }
    bool DataHolds(const void* data, const TcxColumnValues& values) const override {
        return Fits(values.Compare(data, 0));
    }

private:
    bool Fits(int order) const {
        switch (Code_) {
        case focLess:
            return order < 0;
        case focLessEqual:
            return order <= 0;
        case focGreater:
            return order > 0;
        default:
            return order >= 0;
        }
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
    // Expressions have their own wildcards, and what is one there may be a plain character here.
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
        return LikeMatch(criteria.Options() & fcoCaseInsensitive ? UpperCase(text) : text, pattern,
                         criteria.PercentWildcard(), criteria.UnderscoreWildcard());
    }
};

QStringList DisplayTexts(const QString& text) {
    QStringList texts;
    for (int position = 0; position < text.size();)
        texts += ExtractSemicolonItem(text, position);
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

TDateRange DateRangeOf(TcxFilterOperatorCode code, TDateTime today) {
    int year = 0, month = 0, day = 0;
    DecodeDate(today, year, month, day);
    const auto days = [today](int first) { return TDateRange{today + first, today + first + 1}; };
    const auto week = [today](int distance) {
        const TDateTime start = StartOfWeek(today) + 7 * distance;
        return TDateRange{start, start + 7};
    };
    const auto monthStart = [&](int distance) {
        const int months = year * 12 + month - 1 + distance;
        return EncodeDate(months / 12, months % 12 + 1, 1);
    };
    const auto months = [&](int distance) {
        return TDateRange{monthStart(distance), monthStart(distance + 1)};
    };
    const auto years = [&](int distance) {
        return TDateRange{EncodeDate(year + distance, 1, 1), EncodeDate(year + distance + 1, 1, 1)};
    };
    switch (code) {
    case focYesterday:
        return days(-1);
    case focToday:
        return days(0);
    case focTomorrow:
        return days(1);
    case focLastWeek:
        return week(-1);
    case focThisWeek:
        return week(0);
    case focNextWeek:
        return week(1);
    case focLastMonth:
        return months(-1);
    case focThisMonth:
        return months(0);
    case focNextMonth:
        return months(1);
    case focLastYear:
        return years(-1);
    case focThisYear:
        return years(0);
    default:
        return years(1);
    }
}

class TcxFilterDateOperator : public TcxFilterCodeOperator {
public:
    using TcxFilterCodeOperator::TcxFilterCodeOperator;
    void PrepareRange() override {
        const auto [start, end] = DateRangeOf(Code_, Date());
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

} // namespace

std::unique_ptr<TcxFilterOperator> MakeFilterOperator(TcxFilterOperatorCode code,
                                                      TcxFilterCriteriaItem& item) {
    switch (code) {
    case focEqual:
    case focNotEqual:
        return std::make_unique<TcxFilterEqualOperator>(item, code);
    case focLess:
    case focLessEqual:
    case focGreater:
    case focGreaterEqual:
        return std::make_unique<TcxFilterOrderOperator>(item, code);
    case focLike:
    case focNotLike:
        return std::make_unique<TcxFilterLikeOperator>(item, code);
    case focBetween:
    case focNotBetween:
        return std::make_unique<TcxFilterBetweenOperator>(item, code);
    case focInList:
    case focNotInList:
        return std::make_unique<TcxFilterInListOperator>(item, code);
    default:
        return std::make_unique<TcxFilterDateOperator>(item, code);
    }
}
