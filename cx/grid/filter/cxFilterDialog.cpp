#include "cxFilterDialog.h"

#include "cxFilterOperators.h"
#include "cxFilterValueEditing.h"
#include "cxValueTypes.h"
#include "cxVariants.h"

namespace {

const char ConditionsForm[] = R"(
object FilterDialog: TcxFilterDialog
  BorderIcons = [biSystemMenu]
  BorderStyle = bsDialog
  Caption = 'Custom Filter'
  ClientWidth = 414
  ClientHeight = 175
  Color = clBtnFace
  Position = poScreenCenter
  ActiveControl = cbOperator1
  OnCloseQuery = FormCloseQuery
  object lblTitle: TLabel
    Left = 8
    Top = 8
    Caption = 'Show rows where:'
  end
  object bvlLine: TBevel
    Left = 8
    Top = 34
    Width = 396
    Height = 4
    Shape = bsTopLine
  end
  object lblColumnCaption: TLabel
    Left = 8
    Top = 27
    Transparent = False
    ShowAccelChar = False
  end
  object cbOperator1: TcxComboBox
    Left = 8
    Top = 46
    Width = 193
    Height = 21
    Properties.DropDownListStyle = lsFixedList
  end
  object lblEdit1PlaceHolder: TLabel
    Left = 208
    Top = 46
    Width = 193
    Height = 21
    AutoSize = False
    Visible = False
  end
  object rbAnd: TcxRadioButton
    Left = 56
    Top = 74
    Width = 60
    Height = 17
    Caption = 'AND'
    Checked = True
  end
  object rbOr: TcxRadioButton
    Left = 120
    Top = 74
    Width = 65
    Height = 17
    Caption = 'OR'
  end
  object cbOperator2: TcxComboBox
    Left = 8
    Top = 96
    Width = 193
    Height = 21
    Properties.DropDownListStyle = lsFixedList
  end
  object lblEdit2PlaceHolder: TLabel
    Left = 208
    Top = 96
    Width = 193
    Height = 21
    AutoSize = False
    Visible = False
  end
  object lblSingle: TLabel
    Left = 8
    Top = 134
    ShowAccelChar = False
  end
  object lblSeries: TLabel
    Left = 8
    Top = 153
    ShowAccelChar = False
  end
  object btnOK: TcxButton
    Left = 248
    Top = 144
    Width = 75
    Height = 23
    Caption = 'OK'
    Default = True
    ModalResult = 1
  end
  object btnCancel: TcxButton
    Left = 330
    Top = 144
    Width = 75
    Height = 23
    Caption = 'Cancel'
    Cancel = True
    ModalResult = 2
  end
end
)";

QString WildcardHint(QChar wildcard, const TcxResourceString& meaning) {
    static constexpr TcxResourceString use{u"Use"};
    return ResolveResourceString(use) + ' ' + wildcard + ' ' + ResolveResourceString(meaning);
}

} // namespace

// The conditions

TcxConditionOperator TcxFilterDialog::TLine::Operator() const {
    const int index = Operators->SelectedItemIndex();
    return index < 0 ? copNone : Choices[size_t(index)];
}

void TcxFilterDialog::TLine::Offer(TcxConditionOperator op) {
    Choices.push_back(op);
    Operators->Properties()->Items()->Add(OperatorDisplayName(op));
    Operators->Properties()->SetDropDownRows(int(Choices.size()));
}

// An operator that isn't offered changes nothing.
bool TcxFilterDialog::TLine::Choose(TcxConditionOperator op) {
    const auto found = std::ranges::find(Choices, op);
    if (found == Choices.end())
        return false;
    Operators->SelectItemIndex(int(found - Choices.begin()));
    return true;
}

void TcxFilterDialog::Create(TcxFilterCriteria& criteria, const TcxFilteredColumn& column,
                             const TcxCustomFilterEditHelper& helper, TcxLookAndFeel* lookAndFeel) {
    Criteria_ = &criteria;
    Column_ = column;
    Item_ = column.Item.Item();
    Properties_ = column.Properties;
    ColumnData_ = column.Properties->DefaultValuesProvider();
    Helper_ = &helper;
    Create(ConditionsForm);

    static constexpr TcxResourceString single{u"to represent any single character"};
    static constexpr TcxResourceString series{u"to represent any series of characters"};
    lblSingle->SetText(WildcardHint(criteria.UnderscoreWildcard(), single));
    lblSeries->SetText(WildcardHint(criteria.PercentWildcard(), series));
    lblColumnCaption->SetText(column.Caption + ' ');
    MakeLine(Lines_[0], cbOperator1, *lblEdit1PlaceHolder, /*canBeEmpty*/ false);
    MakeLine(Lines_[1], cbOperator2, *lblEdit2PlaceHolder, /*canBeEmpty*/ true);
    if (!(column.ValueType && column.ValueType->IsText() && Lines_[0].Choose(copLike)) &&
        !Lines_[0].Choose(copEqual))
        cbOperator1->SelectItemIndex(0);
    ShowCriteria();
    for (TLine& line : Lines_) {
        OperatorChanged(line);
        line.Operators->Properties()->OnChange = [this, &line](QObject*) { OperatorChanged(line); };
    }
    FollowLookAndFeel(lookAndFeel);
}

void TcxFilterDialog::Destroy() {
    for (TLine& line : Lines_)
        line.Edit.reset();
    TcxFormOfText::Destroy();
}

void TcxFilterDialog::MakeLine(TLine& line, TcxComboBox* operators, const TLabel& place, bool canBeEmpty) {
    line.Operators = operators;
    if (canBeEmpty)
        line.Offer(copNone);
    const TcxConditionOperatorSet supported =
        Helper_->SupportedOperators(*Column_.Properties, /*extended*/ false);
    for (int op = copEqual; op < ConditionOperatorCount; ++op)
        if (supported[op])
            line.Offer(TcxConditionOperator(op));

    line.Edit = CreateFilterEdit(*Helper_, *Column_.Properties);
    line.Edit->SetParent(this);
    line.Edit->SetBoundsRect(place.BoundsRect());
    line.Edit->SetTabOrder(operators->TabOrder() + 1);
}

// The wildcards

// Only copLike and copNotLike know wildcards. When the user changes from these to another operator, the
// wildcards that he has typed meanwhile are removed.
void TcxFilterDialog::OperatorChanged(TLine& line) {
    if (!Criteria_)
        return;
    AllowWildcards(*line.Edit, *Criteria_, line.Operator());
    const bool isPattern = IsLikeOperator(line.Operator());
    const QString text = line.Edit->DisplayText();
    const bool wasPattern = std::exchange(line.IsPattern, isPattern);
    if (isPattern && !wasPattern)
        line.Plain = text;
    else if (wasPattern && !isPattern && text != line.Plain)
        line.Edit->SetText(WithoutWildcards(text, *Criteria_));
    const bool isLike = IsLikeOperator(Lines_[0].Operator()) || IsLikeOperator(Lines_[1].Operator());
    lblSingle->SetVisible(isLike);
    lblSeries->SetVisible(isLike);
}

// From the criteria

void TcxFilterDialog::ShowCriteria() {
    const TcxFilterCriteriaItem* first = Criteria_->FindCriterionFor(Column_.Item);
    if (!first)
        return;
    ShowCriterion(Lines_[0], first);
    const TcxFilterCriteriaItemList* list = first->Parent();
    if (list == &Criteria_->Root() || list->ItemCount() < 2)
        return;
    (list->JoinKind() == fjkAnd ? rbAnd : rbOr)->SetChecked(true);
    ShowCriterion(Lines_[1], list->ItemAt(1));
}

void TcxFilterDialog::ShowCriterion(TLine& line, const TcxCustomFilterCriteriaItem* item) {
    if (item->IsList())
        return;
    const auto& criterion = static_cast<const TcxFilterCriteriaItem&>(*item);
    const bool isNull = VarIsNull(criterion.Value());
    const TcxConditionOperator op = KindToConditionOperator(criterion.OperatorCode(), isNull);
    if (!line.Choose(op)) { // the filter drop-down has set it: the user can keep it
        line.Offer(op);
        line.Choose(op);
    }
    OperatorChanged(line); // before there is a text
    if (!isNull)
        line.Found.PutInto(*line.Edit, *Column_.Properties, *Helper_,
                           {criterion.Value(), criterion.DisplayValue()});
}

// Back to the criteria

bool TcxFilterDialog::ColumnIsThere() const {
    return Criteria_ && Properties_ && (Item_ || !Column_.Item.Item());
}

// All values are read and checked before the dialog may close.
void TcxFilterDialog::FormCloseQuery(QObject*, bool&) {
    if (ModalResult != mrOk)
        return;
    const DestroyGuard gone(this);
    for (TLine& line : Lines_)
        if (OperatorHasValue(line.Operator())) {
            line.Edit->PostValidValue();
            if (gone.Fired())
                return;
        }
    btnOK->SetFocus();
    for (TLine& line : Lines_)
        if (!gone.Fired())
            ReadValue(line);
}

void TcxFilterDialog::ReadValue(TLine& line) {
    line.Value = {};
    if (!OperatorHasValue(line.Operator()) || !ColumnIsThere())
        return;
    Column_.Properties->AnswerFor(ColumnData_);
    line.Value = line.Found.ReadFrom(*line.Edit, *Column_.Properties, *Helper_);
    CheckFilterValue(*line.Edit, line.Value.Value, line.Operator(), Column_.ValueType, *Helper_);
}

bool TcxFilterDialog::WriteCriteria() {
    if (!ColumnIsThere())
        return false;
    const QPointer<TcxFilterCriteria> criteria = Criteria_;
    criteria->BeginUpdate();
    InAnyCase(
        [&] {
            TcxFilterCriteriaItemList& root = criteria->Root();
            criteria->JoinRootByAnd();
            criteria->RemoveCriteriaFor(Column_.Item);
            const bool isPair = Lines_[1].Operator() != copNone;
            TcxFilterCriteriaItemList& list =
                isPair ? *root.AddSubList(rbOr->Checked() ? fjkOr : fjkAnd) : root;
            for (const TLine& line : Lines_)
                AddDialogCondition(list, line);
        },
        [&] { criteria->EndUpdate(); });
    return true;
}

void TcxFilterDialog::AddDialogCondition(TcxFilterCriteriaItemList& list, const TLine& line) {
    const TcxConditionOperator op = line.Operator();
    if (op == copNone)
        return;
    const auto& [value, text] = line.Value;
    list.AddCriterion(Column_.Item, ConditionOperatorToKind(op), value,
                      IsNullOrEmptyTextVariant(value) ? GetFilterResourceString(FilterBlank) : text);
}

bool ShowCustomFilterDialog(TcxFilterCriteria& criteria, const TcxFilteredColumn& column,
                            TcxLookAndFeel* lookAndFeel) {
    const TcxCustomFilterEditHelper* helper = GlobalFilterEditHelpers().HelperFor(*column.Properties);
    if (!helper)
        return false;
    const QPointer<TcxFilterDialog> dialog = New<TcxFilterDialog>(criteria, column, *helper, lookAndFeel);
    bool changed = false;
    InAnyCase([&] { changed = dialog->ShowModal() == mrOk && dialog && dialog->WriteCriteria(); },
              [&] { Free(dialog.data()); });
    return changed;
}

// Which filters it can show

namespace {

bool IsSimpleCondition(const TcxCustomFilterCriteriaItem& item) {
    return !item.IsList() &&
           FilterOperatorOperand(static_cast<const TcxFilterCriteriaItem&>(item).OperatorCode()) == fodValue;
}

// The item of a condition, or of two that AND or OR joins. Null: it is something else.
const TcxFilterCriteriaItem* ItemOfCondition(const TcxCustomFilterCriteriaItem& item) {
    if (!item.IsList())
        return IsSimpleCondition(item) ? static_cast<const TcxFilterCriteriaItem*>(&item) : nullptr;
    const auto& list = static_cast<const TcxFilterCriteriaItemList&>(item);
    if (list.JoinKind() > fjkOr || list.ItemCount() != 2 || !IsSimpleCondition(*list.ItemAt(0)) ||
        !IsSimpleCondition(*list.ItemAt(1)))
        return nullptr;
    const auto* first = static_cast<const TcxFilterCriteriaItem*>(list.ItemAt(0));
    const auto* second = static_cast<const TcxFilterCriteriaItem*>(list.ItemAt(1));
    return first->ItemLink() == second->ItemLink() ? first : nullptr;
}

// A list of values, as the headers' lists add it for a text that stands for several.
bool IsListOfOther(const TcxFilterItemLink& column, const TcxCustomFilterCriteriaItem& item) {
    if (column == TcxFilterItemLink() || item.IsList())
        return false;
    const auto& condition = static_cast<const TcxFilterCriteriaItem&>(item);
    return condition.OperatorCode() == focInList && condition.ItemLink() != column;
}

} // namespace

bool IsComplexFilter(const TcxFilterCriteria& criteria, const TcxFilterItemLink& column) {
    const TcxFilterCriteriaItemList& root = criteria.Root();
    std::vector<TcxFilterItemLink> items;
    for (int i = 0; i < root.ItemCount(); ++i) {
        if (IsListOfOther(column, *root.ItemAt(i)))
            continue;
        const TcxFilterCriteriaItem* condition = ItemOfCondition(*root.ItemAt(i));
        if (!condition || std::ranges::find(items, condition->ItemLink()) != items.end())
            return true;
        items.push_back(condition->ItemLink());
    }
    return root.JoinKind() != fjkAnd;
}
