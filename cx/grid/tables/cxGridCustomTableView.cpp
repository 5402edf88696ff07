#include "cxGridCustomTableView.h"

#include "Guards.h"
#include "MessageQueue.h"
#include "cxGrid.h"
#include "cxGridRecordDetails.h"
#include "cxGridSite.h"

// Life

void TcxCustomGridTableView::Create(TComponent* owner) {
    TcxCustomGridView::Create(owner);
    Filtering_ = MakeFiltering();
    OptionsBehavior_ = MakeOptionsBehavior();
    OptionsCustomize_ = MakeOptionsCustomize();
    OptionsData_ = MakeOptionsData();
    Navigator_ = std::make_unique<TcxGridNavigator>(*this);
    Controller_ = MakeController();
    DataController_ = MakeDataController();
    DataHooks_ = dynamic_cast<IcxGridDataControllerHooks*>(DataController_.get());
    DataController_->OnUpdateControl = [this](const TcxUpdateControlInfo& info) { DataNotice(info); };
}

Owned<TcxCustomDataController> TcxCustomGridTableView::MakeDataController() {
    return NewOwned<TcxGridDataController>(this);
}

std::unique_ptr<TcxCustomGridTableController> TcxCustomGridTableView::MakeController() {
    return std::make_unique<TcxCustomGridTableController>(*this);
}

Owned<TcxCustomGridBackgroundBitmaps> TcxCustomGridTableView::MakeBackgroundBitmaps() {
    return NewOwned<TcxCustomGridTableBackgroundBitmaps>(this);
}

Owned<TcxCustomGridOptionsSelection> TcxCustomGridTableView::MakeOptionsSelection() {
    return NewOwned<TcxCustomGridTableOptionsSelection>(this);
}

Owned<TcxCustomGridOptionsView> TcxCustomGridTableView::MakeOptionsView() {
    return NewOwned<TcxCustomGridTableOptionsView>(this);
}

Owned<TcxCustomGridTableFiltering> TcxCustomGridTableView::MakeFiltering() {
    return NewOwned<TcxCustomGridTableFiltering>(this);
}

Owned<TcxCustomGridTableOptionsBehavior> TcxCustomGridTableView::MakeOptionsBehavior() {
    return NewOwned<TcxCustomGridTableOptionsBehavior>(this);
}

Owned<TcxCustomGridTableOptionsCustomize> TcxCustomGridTableView::MakeOptionsCustomize() {
    return NewOwned<TcxCustomGridTableOptionsCustomize>(this);
}

Owned<TcxCustomGridTableOptionsData> TcxCustomGridTableView::MakeOptionsData() {
    return NewOwned<TcxCustomGridTableOptionsData>(this);
}

Owned<TcxCustomGridViewStyles> TcxCustomGridTableView::MakeStyles() {
    return NewOwned<TcxCustomGridTableViewStyles>(this);
}

void TcxCustomGridTableView::Destroy() {
    Controller_->ViewGoes();
    DataController_->BeginUpdate(); // its rows aren't sorted and grouped anew for each item that goes
    FreeItems();
    DataController_.reset();
    TcxCustomGridView::Destroy();
}

void TcxCustomGridTableView::SetName(const QString& name) {
    const QString old = Name();
    TcxCustomGridView::SetName(name);
    RenameSubComponents(*this, old, {Items_.begin(), Items_.end()});
}

// The items come first: the options name some of them.
void TcxCustomGridTableView::CopyFromView(const TcxCustomGridView& source) {
    const auto* view = qobject_cast<const TcxCustomGridTableView*>(&source);
    if (!view)
        return TcxCustomGridView::CopyFromView(source);
    FreeItems();
    const std::vector<QPointer<TcxCustomGridTableItem>> items(view->Items().begin(), view->Items().end());
    for (const auto& item : items) {
        if (!item) // a handler has freed it
            continue;
        NextID_ = item->ID();
        TcxCustomGridTableItem* copy = CreateItem();
        if (item && std::ranges::find(Items_, copy) != Items_.end())
            copy->Assign(item);
    }
    NextID_ = view->NextID_;
    CopyOrders(*view);
    Filtering_->Assign(view->Filtering());
    SetNavigatorButtons(view->NavigatorButtons());
    OptionsBehavior_->Assign(view->OptionsBehavior());
    OptionsCustomize_->Assign(view->OptionsCustomize());
    OptionsData_->Assign(view->OptionsData());
    OnCanSelectRecord = view->OnCanSelectRecord;
    OnCellClick = view->OnCellClick;
    OnCustomDrawCell = view->OnCustomDrawCell;
    OnEditing = view->OnEditing;
    OnEditChanged = view->OnEditChanged;
    OnEditValueChanged = view->OnEditValueChanged;
    OnFocusedItemChanged = view->OnFocusedItemChanged;
    OnFocusedRecordChanged = view->OnFocusedRecordChanged;
    OnInitEdit = view->OnInitEdit;
    OnSelectionChanged = view->OnSelectionChanged;
    OnTopRecordIndexChanged = view->OnTopRecordIndexChanged;
    TcxCustomGridView::CopyFromView(source);
}

// In ascending order: each item is moved to its place among those that are there already.
void TcxCustomGridTableView::CopyOrders(const TcxCustomGridTableView& source) {
    const TcxCustomDataControllerInfo& info = source.DataController()->Info();
    const auto copy = [&](const TcxSortingFieldList& fields, void (TcxCustomGridTableItem::*moveTo)(int)) {
        for (int i = 0; i < fields.Count(); ++i)
            if (const int index = fields.EntryAt(i).Field->FieldIndex(); index < int(Items_.size()))
                (Items_[index]->*moveTo)(i);
    };
    copy(info.SortingFields(), &TcxCustomGridTableItem::SetSortIndex);
    copy(info.GroupingFields(), &TcxCustomGridTableItem::SetGroupIndex);
}

void TcxCustomGridTableView::LayoutReplaced() {
    WhileAlive(
        this, [&] { Navigator_->Place(); }, [&] { Controller_->Editing().Place(); },
        [&] { Controller_->LayoutReplaced(); });
}

void TcxCustomGridTableView::SeenFirst() {
    Controller_->SeenFirst();
}

void TcxCustomGridTableView::AfterSettingsApplied() {
    TcxCustomGridView::AfterSettingsApplied();
    FocusAnyItem();
}

// Items

std::vector<TcxCustomGridTableItem*> TcxCustomGridTableView::VisibleItems() const {
    std::vector<TcxCustomGridTableItem*> visible;
    std::ranges::copy_if(Items_, std::back_inserter(visible), &TcxCustomGridTableItem::IsVisibleForLayout);
    return visible;
}

std::vector<TcxCustomGridTableItem*> TcxCustomGridTableView::FilterableItems() const {
    std::vector<TcxCustomGridTableItem*> filterable;
    std::ranges::copy_if(Items_, std::back_inserter(filterable),
                         &TcxCustomGridTableItem::FilterButtonAllowed);
    return filterable;
}

TcxCustomGridTableItem* TcxCustomGridTableView::ItemByStoredName(const QString& name) const {
    const auto found = std::ranges::find_if(Items_, [&](const TcxCustomGridTableItem* item) {
        return !name.isEmpty() && item->StoredObjectName().compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == Items_.end() ? nullptr : *found;
}

TcxCustomGridTableItem* TcxCustomGridTableView::ItemLike(const TcxCustomGridTableItem* item) const {
    const auto found = std::ranges::find_if(
        Items_, [&](const TcxCustomGridTableItem* own) { return item && own->ID() == item->ID(); });
    return found == Items_.end() ? nullptr : *found;
}

void TcxCustomGridTableView::NumberItems() {
    for (size_t i = 0; i < Items_.size(); ++i)
        Items_[i]->Index_ = int(i);
}

void TcxCustomGridTableView::AdoptItem(TcxCustomGridTableItem* item) {
    if (item->GridView() && item->GridView() != this)
        item->GridView()->DiscardItem(item);
    DataController_->AddItem(item);
    Items_.push_back(item);
    NumberItems();
    item->ID_ = NextID_++;
    item->AttachToView(this);
    ItemVisibilityChanged(item, item->Visible());
}

TcxCustomGridTableItem* TcxCustomGridTableView::CreateItem() {
    TcxCustomGridTableItem* item = ItemClass().New(Owner());
    AdoptItem(item);
    return item;
}

void TcxCustomGridTableView::DiscardItem(TcxCustomGridTableItem* item) {
    if (OptionsBehavior_->IncSearchItem() == item)
        OptionsBehavior_->SetIncSearchItem(nullptr);
    const auto leave = [&] {
        WhileAlive(
            this, [&] { Controller_->ItemLeaves(item); },
            [&] { DataController_->EndEditingBeforeDrop(item); });
    };
    item->IsGoing() ? DespiteErrors(leave) : leave();
    const TcxHeldValue<bool> leaving(this, ShowsWhatLeaves_, true);
    std::erase(Items_, item);
    NumberItems();
    item->Index_ = -1;
    item->AttachToView(nullptr);
    if (item->ID_ == NextID_ - 1)
        --NextID_;
    DataController_->DropItem(item);
    PostSizeChange();
}

void TcxCustomGridTableView::FreeItems() {
    while (!Items_.empty()) {
        const QPointer<TcxCustomGridTableItem> item = Items_.back();
        DespiteErrors([&] { DiscardItem(item); });
        std::erase(Items_, item);
        Free(item);
    }
}

void TcxCustomGridTableView::RelocateItem(TcxCustomGridTableItem* item, int index) {
    index = std::clamp(index, 0, int(Items_.size()) - 1);
    const int old = item->Index();
    if (index == old)
        return;
    Items_.erase(Items_.begin() + old);
    Items_.insert(Items_.begin() + index, item);
    NumberItems();
    DataController_->ReorderFields();
    PostSizeChange();
}

void TcxCustomGridTableView::ItemVisibilityChanged(TcxCustomGridTableItem* item, bool visible) {
    PostSizeChange();
    if (visible)
        return FocusAnyItem();
    item->EndIncSearch();
    item->ChangeFocusedState(false);
}

void TcxCustomGridTableView::FocusAnyItem() {
    if (IsBeingLoaded() || IsBeingDestroyed() || Controller_->FocusedItem())
        return;
    const auto items = VisibleItems();
    const auto found = std::ranges::find_if(items, &TcxCustomGridTableItem::FocusingAllowed);
    if (found != items.end())
        Controller_->FocusByDefault(*found);
}

// A filter builder that stands before the table in a form is loaded first.
TcxFilterCriteria* TcxCustomGridTableView::GetCriteria() {
    DataController_->Filter()->ReadAheadOfOwner();
    return DataController_->Filter();
}

QString TcxCustomGridTableView::GetItemCaption(int index) const {
    return ListItem(FilterableItems(), index)->Caption();
}

TcxFilterItemLink TcxCustomGridTableView::GetItemLink(int index) const {
    return TcxFilterItemLink::ByNumber(ListItem(FilterableItems(), index)->ID());
}

TcxCustomEditProperties* TcxCustomGridTableView::GetItemProperties(int index) const {
    return ListItem(FilterableItems(), index)->EffectiveProperties();
}

const TcxValueType* TcxCustomGridTableView::GetItemValueTypeClass(int index) const {
    return ListItem(FilterableItems(), index)->DataBinding()->ValueTypeClass();
}

void TcxCustomGridTableView::GetChildren(const std::function<void(TComponent*)>& visit,
                                         TComponent* root) const {
    for (TcxCustomGridTableItem* item : std::vector(Items_))
        if (item->Owner() == root)
            visit(item);
}

void TcxCustomGridTableView::SetChildOrder(TComponent* child, int order) {
    if (auto* item = qobject_cast<TcxCustomGridTableItem*>(child))
        RelocateItem(item, order);
}

// How records and cells show that they are selected

bool TcxCustomGridTableView::ShowsRecordSelected(const TcxCustomGridRecord& record) const {
    return (record.IsSelected() && (IsGridFocusedView() || OptionsSelection()->MultiSelect())) ||
           record == Controller_->DragHighlightedRecord();
}

// The focused cell stands out from its record: it alone isn't selected, or it alone is.
bool TcxCustomGridTableView::ShowsCellSelected(const TcxCustomGridRecord& record,
                                               const TcxCustomGridTableItem* item) const {
    if (!record.ShowsSelected() || (OptionsSelection()->HideSelection() && !IsViewFocused()))
        return false;
    const bool focused = item && item->Focused() && record.ShowsFocused();
    if (OptionsSelection()->InvertSelect())
        return !focused;
    if (!item)
        return true;
    return focused ? !item->IsBeingEdited() : OptionsSelection()->MultiSelect();
}

bool TcxCustomGridTableView::UsesActiveSelectionColors(const TcxCustomGridRecord& record) const {
    return IsViewFocused() || record == Controller_->DragHighlightedRecord();
}

// Details, keys

int TcxCustomGridTableView::DetailLevelIndex() const {
    const TcxGridLevel* first = Level() ? Level()->FirstVisibleChild() : nullptr;
    return first && first->Relation() ? first->Relation()->RelationIndex() : -1;
}

void TcxCustomGridTableView::DetailLevelsChanged() {
    for (TcxCustomGridView* clone : std::vector(Clones()))
        clone->DetailLevelsChanged();
    PostSizeChange();
}

bool TcxCustomGridTableView::AllowsTabStop() const {
    return TcxCustomGridView::AllowsTabStop() && !Controller_->Editing().EditingItem();
}
