#include "GridFixture.h"
#include "cxButtonEdit.h"
#include "cxCalcEdit.h"
#include "cxCheckBox.h"
#include "cxColorComboBox.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxFilterEditKinds.h"
#include "cxHyperLinkEdit.h"
#include "cxImageComboBox.h"
#include "cxLabel.h"
#include "cxMRUEdit.h"
#include "cxMemo.h"
#include "cxPopupEdit.h"
#include "cxProgressBar.h"
#include "cxRadioGroup.h"
#include "cxTimeEdit.h"
#include "cxTrackBar.h"

namespace {

class FilterEditsTest : public GridTest {
protected:
    static const TcxCustomFilterEditHelper& HelperFor(const TcxCustomEditProperties& properties) {
        return *GlobalFilterEditHelpers().HelperFor(properties);
    }
    // In the form, so that it can be used.
    TcxCustomEdit* Place(Owned<TcxCustomEdit> edit) {
        Edit = std::move(edit);
        Edit->SetParent(Form.get());
        return Edit.get();
    }
    void TearDown() override { Edit.reset(); }

    Owned<TcxCustomEdit> Edit;
};

template <class T>
Owned<TcxCustomEditProperties> Properties() {
    return NewOwned<T>(nullptr);
}

constexpr ulong Basic = 2046, Extended = 32766, NoLike = 1662, NoLikeExtended = 32382, Memo = 1920,
                EqualOnly = 1542, EqualOnlyExtended = 26118, Dates = 134217342;

} // namespace

TEST_F(FilterEditsTest, SuitTheKindOfTheColumn) {
    struct TCase {
        Owned<TcxCustomEditProperties> Properties;
        const char* Edit;
        ulong Operators, ExtendedOperators;
    };
    const TCase cases[] = {
        {Properties<TcxTextEditProperties>(), "TcxTextEdit", Basic, Extended},
        {Properties<TcxLabelProperties>(), "TcxTextEdit", Basic, Extended},
        {Properties<TcxMRUEditProperties>(), "TcxTextEdit", Basic, Extended},
        {Properties<TcxMemoProperties>(), "TcxTextEdit", Memo, Memo},
        {Properties<TcxHyperLinkEditProperties>(), "TcxHyperLinkEdit", Basic, Extended},
        {Properties<TcxMaskEditProperties>(), "TcxMaskEdit", Basic, Extended},
        {Properties<TcxButtonEditProperties>(), "TcxMaskEdit", Basic, Extended},
        {Properties<TcxPopupEditProperties>(), "TcxMaskEdit", Basic, Extended},
        {Properties<TcxComboBoxProperties>(), "TcxComboBox", Basic, Extended},
        {Properties<TcxCalcEditProperties>(), "TcxCalcEdit", NoLike, NoLikeExtended},
        {Properties<TcxCurrencyEditProperties>(), "TcxCurrencyEdit", NoLike, NoLikeExtended},
        {Properties<TcxSpinEditProperties>(), "TcxSpinEdit", NoLike, NoLikeExtended},
        {Properties<TcxTrackBarProperties>(), "TcxSpinEdit", NoLike, NoLikeExtended},
        {Properties<TcxProgressBarProperties>(), "TcxSpinEdit", NoLike, NoLikeExtended},
        {Properties<TcxTimeEditProperties>(), "TcxTimeEdit", NoLike, NoLikeExtended},
        {Properties<TcxDateEditProperties>(), "TcxDateEdit", NoLike, Dates},
        {Properties<TcxImageComboBoxProperties>(), "TcxImageComboBox", EqualOnly, EqualOnlyExtended},
        {Properties<TcxColorComboBoxProperties>(), "TcxColorComboBox", EqualOnly, EqualOnlyExtended},
        {Properties<TcxRadioGroupProperties>(), "TcxComboBox", EqualOnly, EqualOnlyExtended},
        {Properties<TcxCheckBoxProperties>(), "TcxComboBox", EqualOnly, EqualOnly},
    };
    for (const TCase& each : cases) {
        TcxCustomEditProperties& source = *each.Properties;
        SCOPED_TRACE(source.metaObject()->className());
        const TcxCustomFilterEditHelper& helper = HelperFor(source);
        EXPECT_EQ(helper.FilterEditClass().Name(), each.Edit);
        EXPECT_EQ(helper.SupportedOperators(source, false).to_ulong(), each.Operators);
        EXPECT_EQ(helper.SupportedOperators(source, true).to_ulong(), each.ExtendedOperators);

        bool changed = false;
        source.OnEditValueChanged = [&](QObject*) { changed = true; };
        source.SetReadOnly(true);
        TcxCustomEdit* edit = Place(CreateFilterEdit(helper, source));
        Form->Show();
        helper.PutEditValue(*edit, source, TVariant::Null());
        EXPECT_TRUE(edit->RequestEditing());
        EXPECT_FALSE(changed);
        Edit.reset();
    }
    const auto group = Properties<TcxCustomGroupBoxProperties>();
    EXPECT_EQ(GlobalFilterEditHelpers().HelperFor(*group), nullptr);
}

TEST_F(FilterEditsTest, TakePatternsOnlyWithoutAMask) {
    const auto source = NewOwned<TcxMaskEditProperties>(nullptr);
    source->SetMaskKind(emkRegExpr);
    source->SetEditMask("\\d+");
    EXPECT_EQ(HelperFor(*source).SupportedOperators(*source, false).to_ulong(), NoLike);
    EXPECT_EQ(HelperFor(*source).SupportedOperators(*source, true).to_ulong(), NoLikeExtended);
    const auto edit = CreateFilterEdit(HelperFor(*source), *source);
    const auto& properties = static_cast<TcxMaskEditProperties&>(*edit->OwnProperties());
    EXPECT_EQ(properties.MaskKind(), emkRegExprEx);
    EXPECT_EQ(properties.EditMask(), "\\d+");
    EXPECT_FALSE(properties.AutoSelect());
}

TEST_F(FilterEditsTest, OfferTheFewValuesByTheirTexts) {
    const auto box = NewOwned<TcxCheckBoxProperties>(nullptr);
    box->DisplayChecked = "Computer";
    box->DisplayUnchecked = "You";
    box->SetValueChecked("C");
    box->SetValueUnchecked("H");
    const auto group = NewOwned<TcxRadioGroupProperties>(nullptr);
    for (const char* caption : {"Limit", "No Limit"})
        static_cast<TcxRadioGroupItem*>(group->Items()->Add())->SetCaption(caption);
    group->Items()->RadioItemAt(1)->SetValue(7);
    group->SetDefaultValue(0);
    group->DefaultCaption = "Any";

    struct TCase {
        const TcxCustomEditProperties& Source;
        QStringList Texts;
        std::vector<TVariant> Values;
        TcxFilterEditValue None;
    };
    for (const TCase& each : {TCase{*box, {"Computer", "You"}, {"C", "H"}, {}},
                              TCase{*group, {"Limit", "No Limit"}, {"Limit", 7}, {0, "Any"}}}) {
        const TcxCustomFilterEditHelper& helper = HelperFor(each.Source);
        EXPECT_TRUE(helper.FiltersByDisplayText());
        TcxCustomEdit* edit = Place(CreateFilterEdit(helper, each.Source));
        Form->Show();
        const auto read = [&] { return helper.ReadEditValue(*edit, each.Source); };
        EXPECT_EQ(static_cast<TcxComboBox*>(edit)->Properties()->Items()->ToStringList(), each.Texts);
        EXPECT_EQ(read().DisplayText, each.None.DisplayText);
        for (int i = 0; i < 2; ++i) {
            helper.PutEditValue(*edit, each.Source, each.Values[i]);
            EXPECT_EQ(read().DisplayText, each.Texts[i]);
            EXPECT_EQ(read().Value, each.Values[i]);
            EXPECT_EQ(edit->DisplayText(), each.Texts[i]);
        }
        helper.PutEditValue(*edit, each.Source, "?");
        EXPECT_EQ(read().DisplayText, each.None.DisplayText);
        EXPECT_EQ(VarIsNull(read().Value), VarIsNull(each.None.Value));
        Edit.reset();
    }
}

TEST_F(FilterEditsTest, TakeOnlyWhatFitsTheColumn) {
    const auto source = NewOwned<TcxTextEditProperties>(nullptr);
    const TcxCustomFilterEditHelper& helper = HelperFor(*source);
    TcxCustomEdit* edit = Place(CreateFilterEdit(helper, *source));
    Form->Show();
    const TcxValueType* whole = ValueType<TcxIntegerValueType>();
    const TcxValueType* text = ValueType<TcxStringValueType>();
    const TcxValueType* date = ValueType<TcxDateTimeValueType>();
    const TVariant none = TVariant::Null();
    struct TCase {
        const TcxValueType* Type;
        TcxConditionOperator Operator;
        TVariant Value, Result;
    };
    for (const auto& [type, op, value, result] :
         {TCase{whole, copEqual, "", none}, TCase{text, copEqual, "", ""}, TCase{whole, copLess, "2.5", 2.5},
          TCase{whole, copEqual, "20", 20}, TCase{whole, copEqual, "1,020", 1020},
          TCase{date, copLess, "5/6/2024", TVariant::Date(45418)}, TCase{whole, copLike, "5%", "5%"},
          TCase{whole, copBlank, "abc", "abc"}, TCase{nullptr, copEqual, "abc", "abc"}}) {
        TVariant checked = value;
        CheckFilterValue(*edit, checked, op, type, helper);
        EXPECT_EQ(checked.Kind(), result.Kind()) << VarToStr(value).toStdString();
        EXPECT_EQ(checked, result) << VarToStr(value).toStdString();
    }
    struct TRaisingHelper : TcxFilterTextEditHelper {
        bool ValueFitsType(const TcxValueType&, TVariant&) const override { throw Exception("no"); }
    };
    const TRaisingHelper raising;
    for (const TcxCustomFilterEditHelper* each :
         {&helper, static_cast<const TcxCustomFilterEditHelper*>(&raising)}) {
        Form->SetActiveControl(nullptr);
        TVariant wrong = "abc";
        EXPECT_THROW(CheckFilterValue(*edit, wrong, copEqual, whole, *each), EcxFilterControlError);
        EXPECT_TRUE(edit->IsFocusedNow());
    }
}

TEST(ConditionOperators, AreKeptInFilters) {
    for (int op = copEqual; op < ConditionOperatorCount; ++op) {
        const auto each = TcxConditionOperator(op);
        EXPECT_EQ(KindToConditionOperator(ConditionOperatorToKind(each), IsBlankOperator(each)), each);
    }
    EXPECT_EQ(ConditionOperatorToKind(copNotInList), focNotInList);
    EXPECT_EQ(OperatorDisplayName(copNone), "");
    EXPECT_EQ(OperatorDisplayName(copGreaterEqual), "is greater than or equal to");
    EXPECT_EQ(OperatorDisplayName(copNotBlank), "is not blank");
    EXPECT_EQ(OperatorDisplayName(copBetween), "between");
    EXPECT_EQ(OperatorDisplayName(copNextYear), "is next year");
}
