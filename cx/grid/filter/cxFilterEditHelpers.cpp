#include "cxFilterEditHelpers.h"

#include "cxDropDownEditProperties.h"
#include "cxSpinEditProperties.h"
#include "cxValueTypes.h"
#include "cxVariants.h"
#include "cxWrittenNumbers.h"

TcxFilterEditsController& GlobalFilterEditHelpers() {
    static TcxFilterEditsController helpers;
    return helpers;
}

// What most kinds do

static bool HoldsNumbers(const TcxValueType& type) {
    const TVarKind kind = type.VariantKind();
    return !type.IsText() && !IsDateVarType(kind) && kind != TVarKind::Boolean && kind != TVarKind::Variant;
}

// Texts are converted, since they don't compare with values of other types. Numbers are read as in cells, but
// a column of whole numbers can be compared with 2.5, too.
bool TcxCustomFilterEditHelper::ValueFitsType(const TcxValueType& type, TVariant& value) const {
    const bool isWritten = VarIsStr(value) && HoldsNumbers(type);
    const TVariant read = isWritten ? ValueOfWrittenNumber(value.ToText()) : value;
    TVariant converted = read;
    if (VarIsNull(read) || !type.ConvertValue(converted))
        return false;
    if (VarIsStr(value))
        value = isWritten && converted.ToDouble() != read.ToDouble() ? read : converted;
    return true;
}

void TcxCustomFilterEditHelper::PrepareProperties(TcxCustomEditProperties& properties,
                                                  const TcxCustomEditProperties& source,
                                                  bool keepButtons) const {
    properties.Assign(&source);
    properties.SetHorzAlignment(taLeftJustify);
    properties.Alignment()->SetVert(taTopJustify);
    properties.BeepOnError = false;
    if (!keepButtons)
        properties.Buttons()->Clear();
    properties.SetReadOnly(false);
    properties.ValidateOnEnter = true;
    properties.AttachDefaultValuesProvider(nullptr);
    ClearPropertiesEvents(properties);
}

void TcxCustomFilterEditHelper::ClearPropertiesEvents(TcxCustomEditProperties& properties) {
    properties.OnChange = {};
    properties.OnEditValueChanged = {};
    properties.OnValidate = {};
}

bool TcxCustomFilterEditHelper::KeepsEditButtons(const TcxCustomEditProperties& properties) const {
    return qobject_cast<const TcxCustomDropDownEditProperties*>(&properties) ||
           qobject_cast<const TcxCustomSpinEditProperties*>(&properties);
}

// The edit may have served another column, with settings that this one hasn't.
void TcxCustomFilterEditHelper::InitializeFilterEdit(TcxCustomEdit& edit,
                                                     const TcxCustomEditProperties& source) const {
    TcxCustomEditProperties& properties = *edit.OwnProperties();
    const Owned<TcxCustomEditProperties> fresh(edit.EditPropertiesClass().New(nullptr));
    properties.BeginChangeBatch();
    properties.Assign(fresh.get());
    PrepareProperties(properties, source, KeepsEditButtons(properties));
    properties.EndChangeBatch();
}

TcxFilterEditValue TcxCustomFilterEditHelper::ReadEditValue(const TcxCustomEdit& edit,
                                                            const TcxCustomEditProperties& source) const {
    return {edit.EditValue(), source.DisplayTextOf(edit.EditValue())};
}

// For dialogs

Owned<TcxCustomEdit> CreateFilterEdit(const TcxCustomFilterEditHelper& helper,
                                      const TcxCustomEditProperties& source) {
    Owned<TcxCustomEdit> edit(helper.FilterEditClass().New(nullptr));
    helper.InitializeFilterEdit(*edit, source);
    return edit;
}

void TcxFilterOldValue::PutInto(TcxCustomEdit& edit, const TcxCustomEditProperties& source,
                                const TcxCustomFilterEditHelper& helper, const TcxFilterEditValue& value) {
    Value_ = value;
    helper.PutEditValue(edit, source, value.Value);
    Shown_ = helper.ReadEditValue(edit, source).Value;
}

TcxFilterEditValue TcxFilterOldValue::ReadFrom(const TcxCustomEdit& edit,
                                               const TcxCustomEditProperties& source,
                                               const TcxCustomFilterEditHelper& helper) const {
    const TcxFilterEditValue now = helper.ReadEditValue(edit, source);
    const bool isShown = VariantsIdentical(Shown_, Value_.Value) && !now.DisplayText.isEmpty();
    return VariantsIdentical(now.Value, Shown_) && !isShown && !edit.Edited() ? Value_ : now;
}

// A program's own helper may raise instead of refusing the value.
static bool Fits(const TcxCustomFilterEditHelper& helper, const TcxValueType& type, TVariant& value) {
    try {
        return helper.ValueFitsType(type, value);
    } catch (const std::exception&) {
        return false;
    }
}

void CheckFilterValue(TcxCustomEdit& edit, TVariant& value, TcxConditionOperator op, const TcxValueType* type,
                      const TcxCustomFilterEditHelper& helper) {
    if (!type || !OperatorHasValue(op))
        return;
    if (!type->IsText() && IsNullOrEmptyTextVariant(value))
        value = TVariant::Null();
    if (VarIsNull(value) || IsLikeOperator(op) || Fits(helper, *type, value))
        return;
    static constexpr TcxResourceString invalid{u"Invalid value"};
    WhileAlive(&edit, [&] {
        if (edit.CanFocus())
            edit.SetFocus();
    });
    throw EcxFilterControlError(ResolveResourceString(invalid));
}
