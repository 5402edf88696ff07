#pragma once

#include "cxFilterEditHelpers.h"

// How the values of a condition are shown and entered, by the column that it is on.
struct TcxConditionEditing {
    const TcxCustomFilterEditHelper* Helper = nullptr;
    const QMetaObject* SourceClass = nullptr;  // of the column's properties, which the helper expects
    Owned<TcxCustomEditProperties> Properties; // of the helper's kind, not the column's
    std::shared_ptr<TcxCustomEditData> EditData;
    TcxConditionOperatorSet Operators;
    const TcxValueType* ValueType = nullptr; // may be null

    TcxConditionOperator DefaultOperator() const;
};

std::shared_ptr<TcxConditionEditing> MakeConditionEditing(const TcxCustomEditProperties& source,
                                                          const TcxValueType* valueType);
