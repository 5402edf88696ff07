#pragma once

#include "cxFilterEditHelpers.h"

// The helpers that other kinds build on.

class TcxFilterTextEditHelper : public TcxCustomFilterEditHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override;
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override;
    void PutEditValue(TcxCustomEdit& edit, const TcxCustomEditProperties& source,
                      const TVariant& value) const override;
};

class TcxFilterMaskEditHelper : public TcxFilterTextEditHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override;
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties& source,
                                               bool extended) const override;
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override;
};

class TcxFilterComboBoxHelper : public TcxFilterMaskEditHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override;
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override;
};

// Operators for values that have an order, and for those of a fixed list. Extended ones take several values.
TcxConditionOperatorSet OrderOperators(bool extended);
TcxConditionOperatorSet EqualityOperators(bool extended);

void RegisterFilterEditHelpers();
