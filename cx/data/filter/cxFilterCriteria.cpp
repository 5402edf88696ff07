#include "cxFilterCriteria.h"

#include "cxDataStorage.h"
#include "cxFilterValueList.h"
#include "cxVariants.h"

#include "Exceptions.h"
#include "Streams.h"
#include "Text.h"

// Criteria

bool TcxFilterCriteriaItem::IsNullValue(const TVariant& value) const {
    return OwnerCriteria().ValueIsNull(value);
}

std::unique_ptr<TcxFilterOperator> TcxFilterCriteriaItem::MakeOperator() {
    if (IsNullValue(Value_)) {
        if (Code_ == focEqual || Code_ == focLike)
            return std::make_unique<TcxFilterNullOperator>(*this);
        if (Code_ == focNotEqual || Code_ == focNotLike)
            return std::make_unique<TcxFilterNotNullOperator>(*this);
    }
    return MakeFilterOperator(Code_, *this);
}

void TcxFilterCriteriaItem::Prepare() {
    NormalizedValue_ = OwnerCriteria().NormalizeValue(Value_);
    ColumnValues_ = {};
    Operator_->PrepareRange();
}

bool TcxFilterCriteriaItem::IsSatisfiedByRecord(int record) const {
    if (const auto [storage, def] = Column(); def) {
        if (const TcxValueType* type = def->ValueType(); type != ColumnValues_.Type())
            ComparesColumn_ =
                ColumnValues_.Convert(type, NormalizedValue_) && Operator_->ComparesColumn(ColumnValues_);
        if (ComparesColumn_)
            return Operator_->IsSatisfiedByData(storage->DataOf(record, def), ColumnValues_);
    }
    const TcxFilterCriteria& criteria = OwnerCriteria();
    try {
        return Operator_->IsSatisfiedBy(criteria.NormalizeValue(RecordValue(record)), NormalizedValue_);
    } catch (const EVariantError&) {
        if (criteria.Options() & fcoSoftCompare)
            return false;
        throw;
    }
}

// Lists

void TcxFilterCriteriaItemList::ChangeBoolOperator(TcxFilterJoinKind joinKind) {
    if (joinKind == JoinKind_)
        return;
    JoinKind_ = joinKind;
    Criteria_->NoteChange();
}

TcxCustomFilterCriteriaItem* TcxFilterCriteriaItemList::ItemAt(int index) const {
    return index >= 0 && index < ItemCount() ? Items_[index].get() : nullptr;
}

TcxFilterCriteriaItem* TcxFilterCriteriaItemList::AddCriterion(const TcxFilterItemLink& item,
                                                               TcxFilterOperatorCode code,
                                                               const TVariant& value,
                                                               const QString& displayValue) {
    return Criteria_->CreateItemIn(this, item, code, value, displayValue);
}

TcxFilterCriteriaItemList* TcxFilterCriteriaItemList::AddSubList(TcxFilterJoinKind joinKind) {
    auto list = std::make_unique<TcxFilterCriteriaItemList>(*Criteria_, joinKind);
    TcxFilterCriteriaItemList* added = list.get();
    Add(std::move(list));
    Criteria_->NoteChange();
    return added;
}

void TcxFilterCriteriaItemList::Add(std::unique_ptr<TcxCustomFilterCriteriaItem> item) {
    item->Parent_ = this;
    item->Criteria_ = Criteria_;
    Items_.push_back(std::move(item));
}

std::unique_ptr<TcxCustomFilterCriteriaItem>
TcxFilterCriteriaItemList::TakeOut(TcxCustomFilterCriteriaItem* item) {
    const auto place = std::find_if(Items_.begin(), Items_.end(),
                                    [item](const auto& candidate) { return candidate.get() == item; });
    if (place == Items_.end())
        return nullptr;
    auto taken = std::move(*place);
    Items_.erase(place);
    return taken;
}

void TcxFilterCriteriaItemList::RemoveItem(TcxCustomFilterCriteriaItem* item) {
    if (TakeOut(item))
        Criteria_->NoteChange();
}

void TcxFilterCriteriaItemList::Clear() {
    if (Items_.empty())
        return;
    Items_.clear();
    Criteria_->NoteChange();
}

bool TcxFilterCriteriaItemList::IsSatisfiedByRecord(int record) const {
    const bool isNot = JoinKind_ == fjkNotAnd || JoinKind_ == fjkNotOr;
    if (Items_.empty())
        return true;
    int satisfied = 0;
    for (const auto& item : Items_)
        satisfied += item->IsList()
                         ? static_cast<const TcxFilterCriteriaItemList&>(*item).IsSatisfiedByRecord(record)
                         : static_cast<const TcxFilterCriteriaItem&>(*item).IsSatisfiedByRecord(record);
    const bool joined =
        JoinKind_ == fjkAnd || JoinKind_ == fjkNotAnd ? satisfied == ItemCount() : satisfied > 0;
    return joined != isNot;
}

// The tree and its settings

void TcxFilterCriteria::Create() {
    TPersistent::Create();
    Root_ = std::make_unique<TcxFilterCriteriaItemList>(*this, fjkAnd);
}

void TcxFilterCriteria::Destroy() {
    if (Root_)
        Root_->Clear();
    TPersistent::Destroy();
}

void TcxFilterCriteria::EndUpdate() {
    --LockCount_;
    ApplyPendingChange();
}

void TcxFilterCriteria::NoteChange() {
    Changed_ = true;
    ApplyPendingChange();
}

void TcxFilterCriteria::ApplyPendingChange() {
    if (!Changed_ || LockCount_ > 0)
        return;
    Changed_ = false;
    CriteriaChanged();
}

void TcxFilterCriteria::CriteriaChanged() {
    PrepareOperators();
    OnChanged(this);
}

// Calls the function with each criterion, those of nested lists included, until it answers true.
template <class F>
static TcxFilterCriteriaItem* FindCriterion(const TcxFilterCriteriaItemList& list, const F& matches) {
    for (int i = 0; i < list.ItemCount(); ++i) {
        TcxCustomFilterCriteriaItem* item = list.ItemAt(i);
        if (item->IsList()) {
            if (auto* found = FindCriterion(static_cast<TcxFilterCriteriaItemList&>(*item), matches))
                return found;
        } else if (auto* criterion = static_cast<TcxFilterCriteriaItem*>(item); matches(*criterion)) {
            return criterion;
        }
    }
    return nullptr;
}

void TcxFilterCriteria::PrepareOperators() {
    FindCriterion(*Root_, [](TcxFilterCriteriaItem& item) {
        item.Prepare();
        return false;
    });
}

template <class T>
void TcxFilterCriteria::SetValue(T& current, const T& value) {
    if (value == current)
        return;
    current = value;
    PrepareOperators(); // also between BeginUpdate and EndUpdate, where records may be tested
    NoteChange();
}

void TcxFilterCriteria::SetDateTimeFormat(const QString& format) {
    SetValue(DateTimeFormat_, format);
}

void TcxFilterCriteria::SetOptions(TcxFilterCriteriaOptions options) {
    SetValue(Options_, options);
}

void TcxFilterCriteria::SetPercentWildcard(QChar wildcard) {
    SetValue(PercentWildcard_, wildcard);
}

void TcxFilterCriteria::SetUnderscoreWildcard(QChar wildcard) {
    SetValue(UnderscoreWildcard_, wildcard);
}

void TcxFilterCriteria::ResetToDefaults() {
    Update([this] {
        SetOptions({});
        SetPercentWildcard('%');
        SetUnderscoreWildcard('_');
        SupportedLike = true;
        TranslateBetween = TranslateIn = false;
    });
}

void TcxFilterCriteria::Assign(const TPersistent* source) {
    const auto* criteria = qobject_cast<const TcxFilterCriteria*>(source);
    if (!criteria) {
        TPersistent::Assign(source);
        return;
    }
    Update([&] {
        SetDateTimeFormat(criteria->DateTimeFormat_);
        MaxValueListCount = criteria->MaxValueListCount;
        SetOptions(criteria->Options_);
        SetPercentWildcard(criteria->PercentWildcard_);
        SetUnderscoreWildcard(criteria->UnderscoreWildcard_);
        SupportedLike = criteria->SupportedLike;
        TranslateBetween = criteria->TranslateBetween;
        TranslateIn = criteria->TranslateIn;
        CopyItems(*criteria);
        CopyEvents(*criteria);
    });
}

// The two filters may have different item objects: these are matched by their ids in streams.
void TcxFilterCriteria::CopyItems(const TcxFilterCriteria& source) {
    TMemoryStream stream;
    source.WriteToStream(stream);
    stream.SetPosition(0);
    ReadFromStream(stream);
}

void TcxFilterCriteria::CopyEvents(const TcxFilterCriteria& source) {
    OnChanged = source.OnChanged;
}

TcxFilterCriteriaItem* TcxFilterCriteria::CreateItemIn(TcxFilterCriteriaItemList* list,
                                                       const TcxFilterItemLink& item,
                                                       TcxFilterOperatorCode code, const TVariant& value,
                                                       const QString& displayValue) {
    std::unique_ptr<TcxFilterCriteriaItem> created = MakeItem();
    TcxFilterCriteriaItem* criterion = created.get();
    criterion->ItemLink_ = item;
    criterion->Code_ = code;
    criterion->Value_ = value;
    criterion->DisplayValue_ = displayValue;
    (list ? list : Root_.get())->Add(std::move(created));
    criterion->Operator_ = criterion->MakeOperator();
    if (displayValue.isEmpty() && dynamic_cast<TcxFilterNullOperator*>(criterion->Operator_.get()))
        criterion->DisplayValue_ = GetFilterResourceString(FilterBlank);
    criterion->Prepare();
    NoteChange();
    return criterion;
}

TcxFilterCriteriaItem* TcxFilterCriteria::FindCriterionFor(const TcxFilterItemLink& item) const {
    return FindCriterion(*Root_,
                         [&](const TcxFilterCriteriaItem& found) { return found.ItemLink() == item; });
}

void TcxFilterCriteria::RemoveCriteriaFor(const TcxFilterItemLink& item) {
    Update([&] {
        while (TcxFilterCriteriaItem* criterion = FindCriterionFor(item)) {
            TcxFilterCriteriaItemList* list = criterion->Parent();
            list->RemoveItem(criterion);
            CollapseList(list);
        }
    });
}

// Removes an empty list, which would let every record through. A list with a single condition hands it to its
// parent, unless the list negates it.
void TcxFilterCriteria::CollapseList(TcxFilterCriteriaItemList* list) {
    while (list->Parent() && list->ItemCount() == 0) {
        TcxFilterCriteriaItemList* parent = list->Parent();
        parent->RemoveItem(list);
        list = parent;
    }
    if (!list->Parent() || list->ItemCount() != 1 || list->JoinKind() == fjkNotAnd ||
        list->JoinKind() == fjkNotOr)
        return;
    list->Parent()->Add(list->TakeOut(list->ItemAt(0)));
    list->Parent()->RemoveItem(list);
}

void TcxFilterCriteria::JoinRootByAnd() {
    if (Root_->JoinKind() == fjkAnd)
        return;
    Update([this] {
        auto items = std::exchange(Root_->Items_, {});
        const TcxFilterJoinKind joinKind = Root_->JoinKind();
        Root_->ChangeBoolOperator(fjkAnd);
        TcxFilterCriteriaItemList* list = Root_->AddSubList(joinKind);
        for (auto& item : items)
            list->Add(std::move(item));
        CollapseList(list);
    });
}

void TcxFilterCriteria::ClearItems() {
    Update([this] {
        Root_->Clear();
        Root_->ChangeBoolOperator(fjkAnd);
    });
}

bool TcxFilterCriteria::HasStoredData() const {
    return Root_->JoinKind() != fjkAnd || !HasNoItems();
}

// Evaluation

bool TcxFilterCriteria::IsSatisfiedByRecord(int record) const {
    return Root_->IsSatisfiedByRecord(record);
}

TVariant TcxFilterCriteria::NormalizeValue(TVariant value) const {
    if (value.Kind() == TVarKind::Currency)
        return value.ToDouble();
    if (VarIsStr(value) && Options_ & fcoCaseInsensitive)
        return WithoutCase(value.ToText());
    if (VarIsArray(value))
        for (int i = value.LowBound(); i <= value.HighBound(); ++i)
            value[i] = NormalizeValue(std::move(value[i]));
    return value;
}

bool TcxFilterCriteria::ValueIsNull(const TVariant& value) const {
    return Options_ & fcoSoftNull ? IsNullOrEmptyTextVariant(value) : VarIsNull(value);
}

void TcxFilterCriteria::AdjustValueText(const TcxFilterCriteriaItem&, const TVariant&, QString&) const {}
