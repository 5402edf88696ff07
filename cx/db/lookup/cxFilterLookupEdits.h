#pragma once

#include "cxDBLookupComboBox.h"
#include "cxFilterEditKinds.h"

// Filters look for the key of a record, which is chosen by its text.
class TcxFilterLookupComboBoxHelper : public TcxFilterComboBoxHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override {
        return ClassOf<TcxCustomEdit>::Of<TcxLookupComboBox>();
    }
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool) const override {
        return EqualityOperators(/*extended*/ false);
    }
    bool ValueFitsType(const TcxValueType&, TVariant&) const override { return true; }
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override;
};
