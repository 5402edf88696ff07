#include "cxFilterTree.h"

#include "cxVariants.h"

// Rows

int TcxFilterRow::Level() const {
    return Parent_ ? Parent_->Level() + 1 : 0;
}

bool TcxFilterRow::IsLast() const {
    return !Parent_ || Parent_->Rows().back().get() == this;
}

QString BoolOperatorCaption(TcxFilterJoinKind joinKind) {
    static constexpr TcxResourceString captions[] = {{u"AND"}, {u"OR"}, {u"NOT AND"}, {u"NOT OR"}};
    return ResolveResourceString(captions[joinKind]);
}

static void CollectRows(TcxFilterRow* row, TcxFilterRows& rows) {
    rows.push_back(row);
    if (TcxFilterGroup* group = row->AsGroup())
        for (const auto& child : group->Rows())
            CollectRows(child.get(), rows);
}

TcxFilterRows AllFilterRows(TcxFilterGroup& root) {
    TcxFilterRows rows;
    CollectRows(&root, rows);
    return rows;
}

void TcxFilterGroup::Remove(const TcxFilterRow* row) {
    std::erase_if(Rows_, [row](const auto& child) { return child.get() == row; });
}

TcxFilterRow* RowRemovedWith(TcxFilterRow* row) {
    while (row->Parent()->Parent() && row->Parent()->Rows().size() == 1)
        row = row->Parent();
    return row;
}

// Values

void TcxFilterCondition::ResetValues() {
    Values.assign(1, {});
    FitValues();
}

void TcxFilterCondition::ChangeOperator(TcxConditionOperator newOperator) {
    Operator = newOperator;
    if (HasValues())
        FitValues();
    else
        ResetValues();
}

void TcxFilterCondition::FitValues() {
    if (!IsList())
        Values.resize(IsBetween() ? 2 : 1);
}

// From criteria

void RaiseCannotBuildFilter() {
    static constexpr TcxResourceString text{u"Can't build filter from source"};
    throw EcxFilterControlError(ResolveResourceString(text));
}

static std::vector<TcxFilterEditValue> ReadValues(const TcxFilterCriteriaItem& item,
                                                  const TcxFilterValueText& textOf) {
    const TVariant& array = item.Value();
    if (!VarIsArray(array))
        RaiseCannotBuildFilter();
    std::vector<TcxFilterEditValue> values;
    for (int i = array.LowBound(); i <= array.HighBound(); ++i)
        values.push_back({array[i], {}});
    const QStringList texts = item.DisplayValue().split(';');
    const bool hasAllTexts = texts.size() == qsizetype(values.size());
    for (size_t i = 0; i < values.size(); ++i)
        values[i].DisplayText =
            hasAllTexts ? texts[qsizetype(i)].trimmed() : textOf(item.TargetItem(), values[i].Value);
    return values;
}

static std::unique_ptr<TcxFilterCondition> ReadCondition(const TcxFilterCriteriaItem& item,
                                                         const TcxFilterValueText& textOf) {
    auto condition = std::make_unique<TcxFilterCondition>();
    condition->Item = item.TargetItem();
    condition->Operator = KindToConditionOperator(item.OperatorCode(), item.IsNullValue(item.Value()));
    if (!condition->IsBetween() && !condition->IsList()) {
        if (condition->HasValues())
            condition->Values = {{item.Value(), item.DisplayValue()}};
        return condition;
    }
    condition->Values = ReadValues(item, textOf);
    if (condition->Values.empty() || (condition->IsBetween() && condition->Values.size() != 2))
        RaiseCannotBuildFilter();
    return condition;
}

static void ReadRows(const TcxFilterCriteriaItemList& list, const TcxFilterValueText& textOf,
                     TcxFilterGroup& group) {
    for (int i = 0; i < list.ItemCount(); ++i) {
        const TcxCustomFilterCriteriaItem& item = *list.ItemAt(i);
        if (!item.IsList()) {
            group.Add(ReadCondition(static_cast<const TcxFilterCriteriaItem&>(item), textOf));
            continue;
        }
        const auto& inner = static_cast<const TcxFilterCriteriaItemList&>(item);
        ReadRows(inner, textOf, *group.Add(std::make_unique<TcxFilterGroup>(inner.JoinKind())));
    }
}

std::unique_ptr<TcxFilterGroup> ReadFilterTree(const TcxFilterCriteria& criteria,
                                               const TcxFilterValueText& textOf) {
    auto root = std::make_unique<TcxFilterGroup>(criteria.Root().JoinKind());
    ReadRows(criteria.Root(), textOf, *root);
    return root;
}

// To criteria

static QString TextOf(const TcxFilterEditValue& value) {
    return VarIsNull(value.Value) ? GetFilterResourceString(FilterBlank) : value.DisplayText;
}

static TcxFilterEditValue JoinedValue(const TcxFilterCondition& condition) {
    std::vector<TcxFilterEditValue> values = condition.Values;
    if (condition.IsBetween() && CompareVariants(values[0].Value, values[1].Value) >= 0)
        std::swap(values[0], values[1]);
    std::vector<TVariant> array;
    QStringList texts;
    for (const TcxFilterEditValue& value : values) {
        array.push_back(value.Value);
        texts += TextOf(value);
    }
    return {TVariant::Array(std::move(array)), texts.join(';')};
}

static TcxFilterEditValue WrittenValue(const TcxFilterCondition& condition) {
    if (condition.IsBetween() || condition.IsList())
        return JoinedValue(condition);
    const TcxFilterEditValue& value = condition.Values.front();
    const bool comparesEmptyText = condition.Operator == copEqual || condition.Operator == copNotEqual;
    if (!comparesEmptyText && IsNullOrEmptyTextVariant(value.Value))
        return {value.Value, GetFilterResourceString(FilterBlank)};
    return {value.Value, TextOf(value)};
}

static void WriteRows(const TcxFilterGroup& group, TcxFilterCriteriaItemList& list) {
    list.ChangeBoolOperator(group.JoinKind);
    for (const auto& row : group.Rows()) {
        if (const TcxFilterGroup* inner = row->AsGroup()) {
            WriteRows(*inner, *list.AddSubList(fjkAnd));
            continue;
        }
        const TcxFilterCondition& condition = *row->AsCondition();
        const TcxFilterEditValue value = WrittenValue(condition);
        list.AddCriterion(condition.Item, ConditionOperatorToKind(condition.Operator), value.Value,
                          value.DisplayText);
    }
}

void WriteFilterTree(const TcxFilterGroup& root, TcxFilterCriteria& criteria) {
    criteria.BeginUpdate();
    InAnyCase(
        [&] {
            criteria.ClearItems();
            WriteRows(root, criteria.Root());
        },
        [&] { criteria.EndUpdate(); });
}
