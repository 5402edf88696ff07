#pragma once

#include "cxFilterTypes.h"

#include <bitset>

// How a condition compares, as the user chooses it. Blanks are operators here, not values.
enum TcxConditionOperator : quint8 {
    copNone,
    copEqual,
    copNotEqual,
    copLess,
    copLessEqual,
    copGreater,
    copGreaterEqual,
    copLike,
    copNotLike,
    copBlank,
    copNotBlank,
    copBetween,
    copNotBetween,
    copInList,
    copNotInList,
    copYesterday,
    copToday,
    copTomorrow,
    copLastWeek,
    copLastMonth,
    copLastYear,
    copThisWeek,
    copThisMonth,
    copThisYear,
    copNextWeek,
    copNextMonth,
    copNextYear,
    ConditionOperatorCount
};
using TcxConditionOperatorSet = std::bitset<ConditionOperatorCount>;

QString OperatorDisplayName(TcxConditionOperator op); // none for copNone

// In filters copBlank is focEqual with the value Null.
TcxFilterOperatorCode ConditionOperatorToKind(TcxConditionOperator op);
TcxConditionOperator KindToConditionOperator(TcxFilterOperatorCode code, bool valueIsNull);

constexpr bool IsBlankOperator(TcxConditionOperator op) {
    return op == copBlank || op == copNotBlank;
}
constexpr bool IsLikeOperator(TcxConditionOperator op) {
    return op == copLike || op == copNotLike;
}
TcxFilterOperand OperatorOperand(TcxConditionOperator op);
inline bool OperatorHasValue(TcxConditionOperator op) {
    return OperatorOperand(op) != fodNone;
}
