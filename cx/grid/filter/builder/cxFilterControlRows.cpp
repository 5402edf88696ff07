#include "cxCustomFilterControl.h"

#include "FileNames.h"
#include "Guards.h"
#include "Streams.h"

// The rows of a filter builder, and how they come from criteria and go there.

// What there is to filter by

int TcxCustomFilterControl::LinkItemCount() const {
    const IcxFilterControl* link = GetLinkInterface();
    return link ? link->GetItemCount() : 0;
}

int TcxCustomFilterControl::FindItemIndex(const TcxFilterItemLink& item) const {
    const int count = LinkItemCount();
    for (int i = 0; i < count; ++i)
        if (GetLinkInterface()->GetItemLink(i) == item)
            return i;
    return -1;
}

QString TcxCustomFilterControl::ItemCaption(const TcxFilterItemLink& item) const {
    const int index = FindItemIndex(item);
    return index < 0 ? QString() : GetLinkInterface()->GetItemCaption(index);
}

const TcxCustomEditProperties& TcxCustomFilterControl::ItemProperties(const TcxFilterItemLink& item) const {
    const int index = FindItemIndex(item);
    const TcxCustomEditProperties* properties =
        index < 0 ? nullptr : GetLinkInterface()->GetItemProperties(index);
    return properties ? *properties : DefaultEditProperties();
}

void TcxCustomFilterControl::AdjustSupportedOperators(TcxConditionOperatorSet& operators) const {
    if (!Criteria_->SupportedLike)
        operators.reset(copLike).reset(copNotLike);
}

bool TcxCustomFilterControl::EditingFitsItem(const TcxFilterCondition& condition) const {
    const int index = FindItemIndex(condition.Item);
    return index >= 0 && ItemProperties(condition.Item).metaObject() == condition.Editing->SourceClass &&
           GetLinkInterface()->GetItemValueTypeClass(index) == condition.Editing->ValueType;
}

void TcxCustomFilterControl::FitEditing(TcxFilterCondition& condition) const {
    if (!EditingFitsItem(condition))
        PrepareEditing(condition);
}

void TcxCustomFilterControl::PrepareEditing(TcxFilterCondition& condition) const {
    const int index = FindItemIndex(condition.Item);
    if (index < 0)
        RaiseCannotBuildFilter();
    condition.Editing = MakeConditionEditing(ItemProperties(condition.Item),
                                             GetLinkInterface()->GetItemValueTypeClass(index));
    AdjustSupportedOperators(condition.Editing->Operators);
}

void TcxCustomFilterControl::SetItem(TcxFilterCondition& condition, int index) const {
    condition.Item = GetLinkInterface()->GetItemLink(index);
    PrepareEditing(condition);
    condition.Operator = condition.Editing->DefaultOperator();
    condition.ResetValues();
}

// The tree as a whole

void TcxCustomFilterControl::ListRows() {
    Rows_ = AllFilterRows(*Root_);
    Hot_ = {};
}

// Called before the row is removed that is being edited. False: the control has gone.
bool TcxCustomFilterControl::CloseWhatIsOpen() {
    return WhileAlive(
        this, [this] { Editing_->Close(/*accept*/ false); }, [this] { Choice_->Close(); });
}

void TcxCustomFilterControl::ReplaceTree(std::unique_ptr<TcxFilterGroup> root) {
    if (!CloseWhatIsOpen())
        return;
    Root_ = std::move(root);
    ListRows();
    Focused_ = MainPartOf(Root_.get());
    TopRow_ = LeftPos_ = 0;
    LayoutChanged();
}

void TcxCustomFilterControl::Clear() {
    ReplaceTree(std::make_unique<TcxFilterGroup>());
}

// Files may hold values that the item's editor can't show.
static void CheckValues(const TcxFilterCondition& condition) {
    try {
        for (const TcxFilterEditValue& value : condition.Values)
            condition.Editing->Properties->DisplayTextOf(value.Value);
    } catch (const EVariantError&) {
        RaiseCannotBuildFilter();
    }
}

std::unique_ptr<TcxFilterGroup> TcxCustomFilterControl::TreeOfCriteria() const {
    auto root = ReadFilterTree(*Criteria_, [this](const TcxFilterItemLink& item, const TVariant& value) {
        return ItemProperties(item).DisplayTextOf(value);
    });
    for (TcxFilterRow* row : AllFilterRows(*root))
        if (TcxFilterCondition* condition = row->AsCondition()) {
            PrepareEditing(*condition);
            CheckValues(*condition);
        }
    return root;
}

void TcxCustomFilterControl::RowsToCriteria() {
    const DestroyGuard gone(this);
    Editing_->Close(/*accept*/ true);
    if (gone.Fired())
        throw EAbort();
    for (TcxFilterRow* row : Rows_)
        if (const TcxFilterCondition* condition = row->AsCondition();
            condition && (condition->Operator == copNone || FindItemIndex(condition->Item) < 0))
            RaiseCannotBuildFilter();
    WriteFilterTree(*Root_, *Criteria_);
}

// The link

void TcxCustomFilterControl::RefreshFromLink() {
    IcxFilterControl* link = GetLinkInterface();
    if (!link || !link->GetCriteria())
        return Clear();
    Criteria_->Assign(link->GetCriteria());
    ReplaceTree(TreeOfCriteria());
}

// The old filter comes back when the new one can't be applied.
static void ReplaceItems(TcxFilterCriteria& criteria, const TcxFilterCriteria& source) {
    TMemoryStream old;
    criteria.WriteToStream(old);
    const DestroyGuard gone(&criteria);
    try {
        criteria.CopyItems(source);
    } catch (...) {
        old.SetPosition(0);
        if (!gone.Fired())
            criteria.ReadFromStream(old);
        throw;
    }
}

void TcxCustomFilterControl::ApplyFilterToLink() {
    const auto criteria = [this] { return GetLinkInterface() ? GetLinkInterface()->GetCriteria() : nullptr; };
    if (!criteria())
        return;
    WhileAlive(
        this, [&] { RowsToCriteria(); },
        [&] {
            if (criteria())
                ReplaceItems(*criteria(), *Criteria_);
        },
        [&] { OnApplyFilter(this); }, [&] { RefreshFromLink(); });
}

// Texts and files

QString TcxCustomFilterControl::GetFilterCaption() {
    RowsToCriteria();
    return Criteria_->HasNoItems() ? QString() : Criteria_->BuildCaption();
}

QString TcxCustomFilterControl::GetFilterExpression() {
    RowsToCriteria();
    return Criteria_->HasNoItems() ? QString() : Criteria_->BuildFilterExpression();
}

void TcxCustomFilterControl::LoadFromFile(const QString& fileName) {
    TMemoryStream stream(ReadWholeFile(fileName));
    auto root = ReadTree(stream);
    if (stream.Position() < stream.Size()) // more follows: this is no file of a filter
        RaiseCannotBuildFilter();
    ReplaceTree(std::move(root));
}

void TcxCustomFilterControl::LoadFromStream(TStream& stream) {
    ReplaceTree(ReadTree(stream));
}

std::unique_ptr<TcxFilterGroup> TcxCustomFilterControl::ReadTree(TStream& stream) {
    if (LinkItemCount() == 0)
        RaiseCannotBuildFilter();
    Criteria_->ReadFromStream(stream);
    return TreeOfCriteria();
}

void TcxCustomFilterControl::SaveToFile(const QString& fileName) {
    TMemoryStream stream;
    SaveToStream(stream);
    WriteWholeFile(fileName, stream.Content());
}

void TcxCustomFilterControl::SaveToStream(TStream& stream) {
    RowsToCriteria();
    Criteria_->WriteToStream(stream);
}

// Changing rows

std::unique_ptr<TcxFilterCondition> TcxCustomFilterControl::NewCondition() const {
    auto condition = std::make_unique<TcxFilterCondition>();
    SetItem(*condition, 0);
    return condition;
}

void TcxCustomFilterControl::AddCondition(TcxFilterRow* row) {
    if (LinkItemCount() == 0)
        return;
    const DestroyGuard gone(this);
    Editing_->Close(/*accept*/ true);
    if (!gone.Fired())
        AddRow(row ? row : Rows_.back(), NewCondition());
}

void TcxCustomFilterControl::AddGroup() {
    if (LinkItemCount() == 0)
        return;
    const DestroyGuard gone(this);
    Editing_->Close(/*accept*/ true);
    if (gone.Fired())
        return;
    auto group = std::make_unique<TcxFilterGroup>();
    group->Add(NewCondition());
    AddRow(Focused_.Row, std::move(group));
}

// The last row that was added, a condition, gets the focus.
void TcxCustomFilterControl::AddRow(TcxFilterRow* place, std::unique_ptr<TcxFilterRow> row) {
    TcxFilterGroup* group = place->AsGroup() ? place->AsGroup() : place->Parent();
    TcxFilterRow* added = group->Add(std::move(row));
    Focused_ = MainPartOf(added->AsGroup() ? added->AsGroup()->Rows().back().get() : added);
    ListRows();
    const DestroyGuard gone(this);
    ScrollIntoView({fhpAddCondition, Rows_.back()}); // the button for the next one
    if (!gone.Fired())
        ScrollIntoView(Focused_);
}

void TcxCustomFilterControl::AddValue() {
    const DestroyGuard gone(this);
    Editing_->Close(/*accept*/ true);
    TcxFilterCondition* condition = gone.Fired() ? nullptr : Focused_.Row->AsCondition();
    if (!condition || !condition->IsList() || LinkItemCount() == 0)
        return;
    condition->Values.push_back({});
    const int last = int(condition->Values.size()) - 1;
    Focused_ = {fhpValue, condition, last};
    ScrollIntoView({fhpAddValue, condition});
    if (!gone.Fired())
        ScrollIntoView(Focused_);
}

void TcxCustomFilterControl::RemoveRow() {
    if (!Focused_.Row->Parent() || !CloseWhatIsOpen() || !Focused_.Row->Parent())
        return;
    TcxFilterRow* removed = RowRemovedWith(Focused_.Row);
    Focused_ = MainPartOf(*(std::ranges::find(Rows_, removed) - 1));
    removed->Parent()->Remove(removed);
    ListRows();
    ScrollIntoView(Focused_);
}

void TcxCustomFilterControl::RemoveValueOrRow() {
    if (!CloseWhatIsOpen())
        return;
    TcxFilterCondition* condition = Focused_.Row->AsCondition();
    if (Focused_.Part != fhpValue || !condition->IsList() || condition->Values.size() == 1)
        return RemoveRow();
    condition->Values.erase(condition->Values.begin() + Focused_.ValueIndex);
    Focused_.ValueIndex = std::max(Focused_.ValueIndex - 1, 0);
    Hot_ = {};
    ScrollIntoView(Focused_);
}
