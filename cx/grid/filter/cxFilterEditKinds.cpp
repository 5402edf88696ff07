#include "cxFilterEditKinds.h"

#include "cxCalcEdit.h"
#include "cxCheckBoxProperties.h"
#include "cxColorComboBox.h"
#include "cxComboBox.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxHyperLinkEdit.h"
#include "cxImageComboBox.h"
#include "cxLabelProperties.h"
#include "cxMRUEdit.h"
#include "cxMaskEdit.h"
#include "cxMemoProperties.h"
#include "cxProgressBarProperties.h"
#include "cxRadioGroupProperties.h"
#include "cxSpinEdit.h"
#include "cxTextEdit.h"
#include "cxTimeEdit.h"
#include "cxTrackBarProperties.h"

// Operators

static TcxConditionOperatorSet
Operators(std::initializer_list<std::pair<TcxConditionOperator, TcxConditionOperator>> ranges) {
    TcxConditionOperatorSet operators;
    for (const auto& [first, last] : ranges)
        for (int op = first; op <= last; ++op)
            operators.set(op);
    return operators;
}

TcxConditionOperatorSet OrderOperators(bool extended) {
    const auto operators = Operators({{copEqual, copGreaterEqual}, {copBlank, copNotBlank}});
    return extended ? operators | Operators({{copBetween, copNotInList}}) : operators;
}

TcxConditionOperatorSet EqualityOperators(bool extended) {
    const auto operators = Operators({{copEqual, copNotEqual}, {copBlank, copNotBlank}});
    return extended ? operators | Operators({{copInList, copNotInList}}) : operators;
}

TcxConditionOperatorSet TcxCustomFilterEditHelper::SupportedOperators(const TcxCustomEditProperties&,
                                                                      bool extended) const {
    return OrderOperators(extended) | Operators({{copLike, copNotLike}});
}

// Texts

ClassOf<TcxCustomEdit> TcxFilterTextEditHelper::FilterEditClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxTextEdit>();
}

void TcxFilterTextEditHelper::PrepareProperties(TcxCustomEditProperties& properties,
                                                const TcxCustomEditProperties& source,
                                                bool keepButtons) const {
    TcxCustomFilterEditHelper::PrepareProperties(properties, source, keepButtons);
    auto& text = static_cast<TcxCustomTextEditProperties&>(properties);
    text.SetAutoSelect(true);
    text.SetHideCursor(false);
    text.SetHideSelection(true);
}

void TcxFilterTextEditHelper::PutEditValue(TcxCustomEdit& edit, const TcxCustomEditProperties&,
                                           const TVariant& value) const {
    edit.SetEditValue(value);
}

ClassOf<TcxCustomEdit> TcxFilterMaskEditHelper::FilterEditClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxMaskEdit>();
}

// A pattern would not fit into the mask.
TcxConditionOperatorSet TcxFilterMaskEditHelper::SupportedOperators(const TcxCustomEditProperties& source,
                                                                    bool extended) const {
    const auto* mask = qobject_cast<const TcxCustomMaskEditProperties*>(&source);
    return mask && mask->MaskIsSet() ? OrderOperators(extended)
                                     : TcxFilterTextEditHelper::SupportedOperators(source, extended);
}

void TcxFilterMaskEditHelper::PrepareProperties(TcxCustomEditProperties& properties,
                                                const TcxCustomEditProperties& source,
                                                bool keepButtons) const {
    TcxFilterTextEditHelper::PrepareProperties(properties, source, keepButtons);
    auto& mask = static_cast<TcxCustomMaskEditProperties&>(properties);
    if (mask.MaskKind() == emkRegExpr)
        mask.SetMaskKind(emkRegExprEx);
    mask.SetAutoSelect(!mask.MaskIsSet());
}

ClassOf<TcxCustomEdit> TcxFilterComboBoxHelper::FilterEditClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxComboBox>();
}

void TcxFilterComboBoxHelper::PrepareProperties(TcxCustomEditProperties& properties,
                                                const TcxCustomEditProperties& source,
                                                bool keepButtons) const {
    TcxFilterMaskEditHelper::PrepareProperties(properties, source, keepButtons);
    auto& combo = static_cast<TcxCustomComboBoxProperties&>(properties);
    combo.SetButtonGlyph(nullptr);
    combo.SetDropDownRows(7);
    combo.SetDropDownListStyle(lsEditList);
    combo.ImmediateDropDown = false;
    combo.SetPopupAlignment(taLeftJustify);
    combo.Revertable = false;
}

namespace {

class TcxFilterMemoHelper : public TcxFilterTextEditHelper {
public:
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool) const override {
        return Operators({{copLike, copNotBlank}});
    }
};

class TcxFilterHyperLinkEditHelper : public TcxFilterTextEditHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override {
        return ClassOf<TcxCustomEdit>::Of<TcxHyperLinkEdit>();
    }
};

// Numbers, dates and times: an editor of the same kind, whatever mask it types through.
template <class TBase, class TEdit>
class TcxFilterOrderedHelper : public TBase {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override { return ClassOf<TcxCustomEdit>::Of<TEdit>(); }
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool extended) const override {
        return OrderOperators(extended);
    }
};

class TcxFilterCalcEditHelper : public TcxFilterOrderedHelper<TcxFilterMaskEditHelper, TcxCalcEdit> {
public:
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override {
        TcxFilterMaskEditHelper::PrepareProperties(properties, source, keepButtons);
        static_cast<TcxCalcEditProperties&>(properties).SetQuickClose(true);
    }
};

class TcxFilterDateEditHelper : public TcxFilterOrderedHelper<TcxFilterMaskEditHelper, TcxDateEdit> {
public:
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool extended) const override {
        const TcxConditionOperatorSet operators = OrderOperators(extended);
        return extended ? operators | Operators({{copYesterday, copNextYear}}) : operators;
    }
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override {
        TcxFilterMaskEditHelper::PrepareProperties(properties, source, keepButtons);
        auto& date = static_cast<TcxDateEditProperties&>(properties);
        date.SetDateButtons(btnClear | btnToday);
        date.SetDateOnError(deNoChange); // else a typing error would find all records without a date
        date.SetInputKind(ikRegExpr);
        date.SetSaveTime(true);
    }
};

class TcxFilterCurrencyEditHelper : public TcxFilterOrderedHelper<TcxFilterTextEditHelper, TcxCurrencyEdit> {
public:
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override {
        TcxFilterTextEditHelper::PrepareProperties(properties, source, keepButtons);
        auto& currency = static_cast<TcxCurrencyEditProperties&>(properties);
        currency.SetMinValue(0);
        currency.SetMaxValue(0);
        currency.SetNullable(true);
        currency.SetNullString({});
    }
};

class TcxFilterSpinEditHelper : public TcxFilterOrderedHelper<TcxFilterMaskEditHelper, TcxSpinEdit> {
public:
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override {
        TcxFilterMaskEditHelper::PrepareProperties(properties, source, keepButtons);
        static_cast<TcxCustomSpinEditProperties&>(properties).SetCanEdit(true);
    }
};

class TcxFilterTimeEditHelper : public TcxFilterSpinEditHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override {
        return ClassOf<TcxCustomEdit>::Of<TcxTimeEdit>();
    }
    void InitializeFilterEdit(TcxCustomEdit& edit, const TcxCustomEditProperties& source) const override {
        TcxFilterSpinEditHelper::InitializeFilterEdit(edit, source);
        static_cast<TcxTimeEdit&>(edit).SetTime(0);
    }
};

// A bar's position is entered as a number of its range.
template <class TBarProperties>
class TcxFilterBarHelper : public TcxFilterSpinEditHelper {
public:
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override {
        TcxFilterSpinEditHelper::PrepareProperties(properties, source, keepButtons);
        auto& spin = static_cast<TcxCustomSpinEditProperties&>(properties);
        while (spin.Buttons()->Count() < 2) // the bar has none
            spin.Buttons()->Add();
        const auto& bar = static_cast<const TBarProperties&>(source);
        spin.SetMinValue(bar.Min());
        spin.SetMaxValue(bar.Max());
        if constexpr (std::is_same_v<TBarProperties, TcxCustomTrackBarProperties>) {
            spin.SetValueType(vtInt); // it knows no others
            spin.LargeIncrement = bar.PageSize();
        }
    }
};
using TcxFilterTrackBarHelper = TcxFilterBarHelper<TcxCustomTrackBarProperties>;
using TcxFilterProgressBarHelper = TcxFilterBarHelper<TcxCustomProgressBarProperties>;

class TcxFilterImageComboBoxHelper : public TcxFilterComboBoxHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override {
        return ClassOf<TcxCustomEdit>::Of<TcxImageComboBox>();
    }
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool extended) const override {
        return EqualityOperators(extended);
    }
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override {
        TcxFilterComboBoxHelper::PrepareProperties(properties, source, keepButtons);
        auto& combo = static_cast<TcxImageComboBoxProperties&>(properties);
        combo.SetDropDownListStyle(lsFixedList);
        combo.ImmediateDropDown = true;
        combo.SetShowDescriptions(true);
    }
};

class TcxFilterColorComboBoxHelper : public TcxFilterComboBoxHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override {
        return ClassOf<TcxCustomEdit>::Of<TcxColorComboBox>();
    }
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool extended) const override {
        return EqualityOperators(extended);
    }
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool keepButtons) const override {
        TcxFilterComboBoxHelper::PrepareProperties(properties, source, keepButtons);
        static_cast<TcxColorComboBoxProperties&>(properties).SetDropDownListStyle(lsFixedList);
    }
};

// Editors without a text, whose values are few: a list of the texts that stand for them.
class TcxFilterFewValuesHelper : public TcxCustomFilterEditHelper {
public:
    ClassOf<TcxCustomEdit> FilterEditClass() const override {
        return ClassOf<TcxCustomEdit>::Of<TcxComboBox>();
    }
    bool FiltersByDisplayText() const override { return true; }
    void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                           bool) const override {
        auto& combo = static_cast<TcxComboBoxProperties&>(properties);
        combo.Items()->Clear();
        combo.Items()->AddStrings(Texts(source));
        combo.SetDropDownListStyle(lsFixedList);
        combo.AttachDefaultValuesProvider(nullptr);
        ClearPropertiesEvents(combo);
    }
    TcxFilterEditValue ReadEditValue(const TcxCustomEdit& edit,
                                     const TcxCustomEditProperties& source) const override {
        return ValueAt(source, static_cast<const TcxCustomComboBox&>(edit).SelectedItemIndex());
    }
    void PutEditValue(TcxCustomEdit& edit, const TcxCustomEditProperties& source,
                      const TVariant& value) const override {
        static_cast<TcxCustomComboBox&>(edit).SelectItemIndex(IndexOf(source, value));
    }

protected:
    virtual QStringList Texts(const TcxCustomEditProperties& source) const = 0;
    virtual TcxFilterEditValue ValueAt(const TcxCustomEditProperties& source, int index) const = 0;
    virtual int IndexOf(const TcxCustomEditProperties& source, const TVariant& value) const = 0;
};

class TcxFilterCheckBoxHelper : public TcxFilterFewValuesHelper {
public:
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool) const override {
        return EqualityOperators(/*extended*/ false);
    }

protected:
    static constexpr TcxCheckBoxState States[] = {cbsChecked, cbsUnchecked};

    QStringList Texts(const TcxCustomEditProperties& source) const override {
        QStringList texts;
        for (const TcxCheckBoxState state : States)
            texts += source.DisplayTextOf(Box(source).ValueOf(state));
        return texts;
    }
    TcxFilterEditValue ValueAt(const TcxCustomEditProperties& source, int index) const override {
        if (index < 0)
            return {};
        const TVariant& value = Box(source).ValueOf(States[index]);
        return {value, source.DisplayTextOf(value)};
    }
    int IndexOf(const TcxCustomEditProperties& source, const TVariant& value) const override {
        const auto* found = std::ranges::find(States, Box(source).StateOf(value));
        return found == std::end(States) ? -1 : int(found - States);
    }

private:
    static const TcxCustomCheckBoxProperties& Box(const TcxCustomEditProperties& source) {
        return static_cast<const TcxCustomCheckBoxProperties&>(source);
    }
};

class TcxFilterRadioGroupHelper : public TcxFilterFewValuesHelper {
public:
    TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties&, bool extended) const override {
        return EqualityOperators(extended);
    }

protected:
    QStringList Texts(const TcxCustomEditProperties& source) const override {
        QStringList texts;
        for (int i = 0; i < Group(source).Items()->Count(); ++i)
            texts += Group(source).Items()->ItemAt(i)->Caption();
        return texts;
    }
    TcxFilterEditValue ValueAt(const TcxCustomEditProperties& source, int index) const override {
        const TcxCustomRadioGroupProperties& group = Group(source);
        return {group.ValueOfIndex(index),
                index < 0 ? group.DefaultCaption : group.Items()->ItemAt(index)->Caption()};
    }
    int IndexOf(const TcxCustomEditProperties& source, const TVariant& value) const override {
        return Group(source).IndexOfValue(value);
    }

private:
    static const TcxCustomRadioGroupProperties& Group(const TcxCustomEditProperties& source) {
        return static_cast<const TcxCustomRadioGroupProperties&>(source);
    }
};

} // namespace

void RegisterFilterEditHelpers() {
    TcxFilterEditsController& helpers = GlobalFilterEditHelpers();
    helpers.Register<TcxCustomTextEditProperties, TcxFilterTextEditHelper>();
    helpers.Register<TcxCustomMemoProperties, TcxFilterMemoHelper>();
    helpers.Register<TcxHyperLinkEditProperties, TcxFilterHyperLinkEditHelper>();
    helpers.Register<TcxCurrencyEditProperties, TcxFilterCurrencyEditHelper>();
    helpers.Register<TcxCustomMaskEditProperties, TcxFilterMaskEditHelper>();
    helpers.Register<TcxCalcEditProperties, TcxFilterCalcEditHelper>();
    helpers.Register<TcxDateEditProperties, TcxFilterDateEditHelper>();
    helpers.Register<TcxCustomSpinEditProperties, TcxFilterSpinEditHelper>();
    helpers.Register<TcxTimeEditProperties, TcxFilterTimeEditHelper>();
    helpers.Register<TcxCustomComboBoxProperties, TcxFilterComboBoxHelper>();
    helpers.Register<TcxImageComboBoxProperties, TcxFilterImageComboBoxHelper>();
    helpers.Register<TcxCustomColorComboBoxProperties, TcxFilterColorComboBoxHelper>();
    helpers.Register<TcxMRUEditProperties, TcxFilterTextEditHelper>(); // its list holds only old entries
    helpers.Register<TcxCustomCheckBoxProperties, TcxFilterCheckBoxHelper>();
    helpers.Register<TcxCustomRadioGroupProperties, TcxFilterRadioGroupHelper>();
    helpers.Register<TcxCustomLabelProperties, TcxFilterTextEditHelper>();
    helpers.Register<TcxCustomTrackBarProperties, TcxFilterTrackBarHelper>();
    helpers.Register<TcxCustomProgressBarProperties, TcxFilterProgressBarHelper>();
}
