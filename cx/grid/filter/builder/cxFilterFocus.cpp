#include "cxFilterFocus.h"

TcxFilterHitInfo MainPartOf(TcxFilterRow* row) {
    return {row->AsGroup() ? fhpBoolOperator : fhpItem, row};
}

static TcxFilterHitInfo LastValueOf(TcxFilterCondition* condition) {
    return {fhpValue, condition, int(condition->Values.size()) - 1};
}

static TcxFilterHitInfo LastPartOf(TcxFilterRow* row) {
    TcxFilterCondition* condition = row->AsCondition();
    if (!condition)
        return {fhpBoolOperator, row};
    if (!condition->HasValues())
        return {fhpOperator, row};
    return condition->IsList() ? TcxFilterHitInfo{fhpAddValue, row} : LastValueOf(condition);
}

TcxFilterHitInfo RowBelow(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap) {
    if (from.Part == fhpAddCondition || from.Row == rows.back())
        return {fhpAddCondition, rows.back()};
    TcxFilterRow* next = *(std::ranges::find(rows, from.Row) + 1);
    return wrap ? TcxFilterHitInfo{fhpRowButton, next} : MainPartOf(next);
}

TcxFilterHitInfo RowAbove(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap) {
    TcxFilterRow* target = rows.back();
    if (from.Part != fhpAddCondition) {
        if (from.Row == rows.front())
            return from;
        target = *(std::ranges::find(rows, from.Row) - 1);
    }
    return wrap ? LastPartOf(target) : MainPartOf(target);
}

TcxFilterHitInfo NextPart(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap) {
    const TcxFilterCondition* condition = from.Row->AsCondition();
    switch (from.Part) {
    case fhpRowButton:
        return MainPartOf(from.Row);
    case fhpItem:
        return {fhpOperator, from.Row};
    case fhpOperator:
        if (condition->HasValues())
            return {fhpValue, from.Row, 0};
        break;
    case fhpValue:
        if (from.ValueIndex + 1 < int(condition->Values.size()))
            return {fhpValue, from.Row, from.ValueIndex + 1};
        if (condition->IsList())
            return {fhpAddValue, from.Row};
        break;
    case fhpAddCondition:
        return wrap ? from : MainPartOf(rows.back());
    case fhpBoolOperator:
    case fhpAddValue:
        break;
    case fhpNone:
        return from;
    }
    return wrap ? RowBelow(rows, from, wrap) : from;
}

TcxFilterHitInfo PriorPart(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap) {
    switch (from.Part) {
    case fhpRowButton:
        return wrap ? RowAbove(rows, from, wrap) : from;
    case fhpAddCondition:
        return RowAbove(rows, from, wrap);
    case fhpBoolOperator:
    case fhpItem:
        return {fhpRowButton, from.Row};
    case fhpOperator:
        return {fhpItem, from.Row};
    case fhpValue:
        return from.ValueIndex > 0 ? TcxFilterHitInfo{fhpValue, from.Row, from.ValueIndex - 1}
                                   : TcxFilterHitInfo{fhpOperator, from.Row};
    case fhpAddValue:
        return LastValueOf(from.Row->AsCondition());
    case fhpNone:
        break;
    }
    return from;
}
