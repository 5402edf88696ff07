#include "cxConditionEditing.h"

#include "cxFilterEditKinds.h"
#include "cxValueTypes.h"

std::shared_ptr<TcxConditionEditing> MakeConditionEditing(const TcxCustomEditProperties& source,
                                                          const TcxValueType* valueType) {
    auto editing = std::make_shared<TcxConditionEditing>();
    const TcxCustomFilterEditHelper* known = GlobalFilterEditHelpers().HelperFor(source);
    const TcxCustomFilterEditHelper& helper = known ? *known : FilterEditHelper<TcxFilterTextEditHelper>();
    const Owned<TcxCustomEdit> edit(helper.FilterEditClass().New(nullptr, /*isInplace*/ true));
    editing->Helper = &helper;
    editing->SourceClass = source.metaObject();
    editing->Properties.reset(edit->EditPropertiesClass().New(nullptr));
    helper.PrepareProperties(*editing->Properties, source, helper.KeepsEditButtons(*editing->Properties));
    editing->Operators = helper.SupportedOperators(source, /*extended*/ true);
    editing->ValueType = valueType;
    if (valueType && !valueType->IsText())
        editing->Operators.reset(copLike).reset(copNotLike);
    return editing;
}

TcxConditionOperator TcxConditionEditing::DefaultOperator() const {
    if (Operators[copLike] && ValueType && ValueType->IsText())
        return copLike;
    int first = copNone;
    while (first < ConditionOperatorCount && !Operators[first])
        ++first;
    return first < ConditionOperatorCount ? TcxConditionOperator(first) : copNone;
}
