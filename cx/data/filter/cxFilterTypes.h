#pragma once

#include <QObject>

class TcxCustomDataField;

namespace FilterTypes {
Q_NAMESPACE

// Files store the numbers of the first two enums.
enum TcxFilterJoinKind : quint8 { fjkAnd, fjkOr, fjkNotAnd, fjkNotOr };

enum TcxFilterOperatorCode : quint8 {
    focEqual,
    focNotEqual,
    focLess,
    focLessEqual,
    focGreater,
    focGreaterEqual,
    focLike,
    focNotLike,
    focBetween,
    focNotBetween,
    focInList,
    focNotInList,
    focYesterday,
    focToday,
    focTomorrow,
    focLastWeek,
    focLastMonth,
    focLastYear,
    focThisWeek,
    focThisMonth,
    focThisYear,
    focNextWeek,
    focNextMonth,
    focNextYear,
    FilterOperatorCount
};

enum TcxFilterOperand { fodNone, fodValue, fodBounds, fodList }; // what an operator compares with

enum TcxFilterCriteriaOption {
    fcoCaseInsensitive = 1,
    fcoShowOperatorDescription = 2,
    fcoSoftNull = 4,    // an empty text counts as no value
    fcoSoftCompare = 8, // what cannot be compared does not match, instead of an error
};
Q_DECLARE_FLAGS(TcxFilterCriteriaOptions, TcxFilterCriteriaOption)
Q_FLAG_NS(TcxFilterCriteriaOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxFilterCriteriaOptions)
} // namespace FilterTypes
using namespace FilterTypes;

// What a criterion tests. Depending on the filter this is a column, a field of a data controller, or a
// number.
class TcxFilterItemLink {
public:
    TcxFilterItemLink() = default;
    TcxFilterItemLink(std::nullptr_t) {}
    TcxFilterItemLink(QObject* item) : Item_(item) {}
    TcxFilterItemLink(TcxCustomDataField* field) : Field_(field) {}
    static TcxFilterItemLink ByNumber(int number) {
        TcxFilterItemLink link;
        link.Number_ = number;
        return link;
    }

    QObject* Item() const { return Item_; }
    TcxCustomDataField* Field() const { return Field_; }
    int Number() const { return Number_; } // -1: none

    bool operator==(const TcxFilterItemLink&) const = default;

private:
    QObject* Item_ = nullptr;
    TcxCustomDataField* Field_ = nullptr;
    int Number_ = -1;
};
