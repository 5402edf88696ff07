#pragma once

#include "ResourceStrings.h"
#include "cxFilterTypes.h"

#include "Variant.h"

#include <functional>
#include <memory>

class TcxColumnValues;
class TcxFilterCriteria;
class TcxFilterCriteriaItem;

// How a criterion compares a record's value with its own, and how it puts that in words.
class TcxFilterOperator {
public:
    explicit TcxFilterOperator(TcxFilterCriteriaItem& item) : Item_(item) {}
    virtual ~TcxFilterOperator() = default;

    // Both values as the criteria's NormalizeValue gives them. Raises EVariantError when they don't compare.
    virtual bool IsSatisfiedBy(const TVariant& recordValue, const TVariant& criterionValue) const = 0;
    virtual void PrepareRange() {} // works out the dates of "is yesterday" and the like

    // Like IsSatisfiedBy, but by the column's data as it is stored. Not every operator can do that.
    virtual bool ComparesColumn(const TcxColumnValues& values) const;
    virtual bool IsSatisfiedByData(const void* data, const TcxColumnValues& values) const;

    virtual QString OperatorSymbol() const = 0; // in filter expressions
    virtual QString DisplayName() const { return OperatorSymbol(); }
    virtual bool ShowsDescription() const { return false; } // always by its name, not its symbol
    virtual void AdjustDisplayText(QString& text) const { Q_UNUSED(text) }

    // For operators that write the criterion's whole expression themselves.
    virtual bool ValueIsArray() const { return false; }
    virtual QString ArrayFilterText(const TVariant& value) const { return ValueFilterText(value); }
    QString ValueFilterText(const TVariant& value) const;

protected:
    const TcxFilterCriteria& Criteria() const;

    // Whether the operator writes the value in its own way.
    virtual bool CustomValueText(const TVariant& value, QString& text) const;
    virtual QString QuotedText(const QString& text) const;

    TcxFilterCriteriaItem& Item_;
};

class TcxFilterNullOperator : public TcxFilterOperator {
public:
    using TcxFilterOperator::TcxFilterOperator;
    bool IsSatisfiedBy(const TVariant& recordValue, const TVariant& criterionValue) const override;
    QString OperatorSymbol() const override;
    QString DisplayName() const override;
    void AdjustDisplayText(QString& text) const override;

protected:
    bool CustomValueText(const TVariant& value, QString& text) const override;
};

class TcxFilterNotNullOperator : public TcxFilterNullOperator {
public:
    using TcxFilterNullOperator::TcxFilterNullOperator;
    bool IsSatisfiedBy(const TVariant& recordValue, const TVariant& criterionValue) const override;
    QString OperatorSymbol() const override;
    QString DisplayName() const override;
};

// The operator for a code whose criterion has a value.
std::unique_ptr<TcxFilterOperator> MakeFilterOperator(TcxFilterOperatorCode code,
                                                      TcxFilterCriteriaItem& item);

QString FilterOperatorName(TcxFilterOperatorCode code); // for the user
TcxFilterOperand FilterOperatorOperand(TcxFilterOperatorCode code);

// Replaces texts of the filters; usually not set.
extern std::function<QString(const TcxResourceString& text)> FilterResourceStringHook;
QString GetFilterResourceString(const TcxResourceString& text);

inline constexpr TcxResourceString FilterAnd{u"and"};
inline constexpr TcxResourceString FilterOr{u"or"};
inline constexpr TcxResourceString FilterNot{u"not"};
inline constexpr TcxResourceString FilterBlank{u"blank"}; // stands for no value
inline constexpr TcxResourceString FilterIsBlank{u"is blank"};
inline constexpr TcxResourceString FilterIsNotBlank{u"is not blank"};
