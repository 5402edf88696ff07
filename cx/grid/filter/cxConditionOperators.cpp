#include "cxConditionOperators.h"

#include "cxFilterOperators.h"

QString OperatorDisplayName(TcxConditionOperator op) {
    if (op == copNone || op >= ConditionOperatorCount)
        return {};
    if (IsBlankOperator(op))
        return GetFilterResourceString(op == copBlank ? FilterIsBlank : FilterIsNotBlank);
    return FilterOperatorName(ConditionOperatorToKind(op));
}

// Both lists have the same order, but for the blanks in the middle of the first.
constexpr int FirstPart = copEqual - int(focEqual);
constexpr int SecondPart = copBetween - int(focBetween);
static_assert(ConditionOperatorCount - int(FilterOperatorCount) == SecondPart, "one list has more operators");

TcxFilterOperatorCode ConditionOperatorToKind(TcxConditionOperator op) {
    if (op == copNone || op == copBlank)
        return focEqual;
    if (op == copNotBlank)
        return focNotEqual;
    return TcxFilterOperatorCode(op - (op < copBlank ? FirstPart : SecondPart));
}

TcxConditionOperator KindToConditionOperator(TcxFilterOperatorCode code, bool valueIsNull) {
    if (valueIsNull && code <= focNotEqual)
        return code == focEqual ? copBlank : copNotBlank;
    return TcxConditionOperator(code + (code < focBetween ? FirstPart : SecondPart));
}

TcxFilterOperand OperatorOperand(TcxConditionOperator op) {
    return op == copNone || IsBlankOperator(op) ? fodNone
                                                : FilterOperatorOperand(ConditionOperatorToKind(op));
}
