#include "cxGridData.h"

#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"

void TcxGridDataController::Create(TcxCustomGridTableView* view) {
    View_ = view;
    Create(static_cast<TComponent*>(view));
}

bool TcxGridDataController::IsAtBOF() const {
    return RowTotal() == 0 || CurrentRowIndex() == 0;
}

bool TcxGridDataController::IsAtEOF() const {
    return RowTotal() == 0 || CurrentRowIndex() == RowTotal() - 1;
}

Owned<TcxGridItemDataBinding> TcxGridDataController::MakeItemDataBinding(TcxCustomGridTableItem* item) {
    return NewOwned<TcxGridItemDataBinding>(item);
}

// Items

QObject* TcxGridDataController::ItemObject(int index) const {
    return ListItem(View_->Items(), index);
}

int TcxGridDataController::ItemIDOf(const QObject* item) const {
    const auto* tableItem = qobject_cast<const TcxCustomGridTableItem*>(item);
    return tableItem ? tableItem->ID() : -1;
}

void TcxGridDataController::ItemValueTypeChanged(int itemIndex) {
    const DestroyGuard guard(this);
    TcxDataController::ItemValueTypeChanged(itemIndex);
    if (!guard.Fired())
        ListItem(View_->Items(), itemIndex)->RefreshProperties();
}

QString TcxGridDataController::ItemFilterCaption(const QObject* item) const {
    return qobject_cast<const TcxCustomGridTableItem*>(item)->Caption();
}

bool TcxGridDataController::ItemSortsByDisplayText(int itemIndex, bool) const {
    const TcxCustomGridTableItem* item = ListItem(View_->Items(), itemIndex);
    return item->OnGetDisplayText ||
           (item->EffectiveProperties()->SupportedFeatures() & efSortsByDisplayText);
}

// Values that aren't shown as they are get the text that their editor makes of them.
QString TcxGridDataController::DisplayTextAt(int record, int itemIndex) const {
    const TcxCustomEditProperties* properties = ListItem(View_->Items(), itemIndex)->EffectiveProperties();
    return properties->UsesTextForState(false) ? TcxDataController::DisplayTextAt(record, itemIndex)
                                               : properties->DisplayTextOf(ValueAt(record, itemIndex));
}

// Selecting and editing

bool TcxGridDataController::CanSelectRow(int rowIndex) const {
    bool allow = TcxDataController::CanSelectRow(rowIndex);
    if (allow)
        View_->OnCanSelectRecord(View_, View_->ViewData().RecordAt(rowIndex), allow);
    return allow;
}

TcxEditedForm TcxGridDataController::ItemEditedForm(int itemIndex) const {
    return ListItem(View_->Items(), itemIndex)->EffectiveProperties()->UsesTextForState(true)
               ? TcxEditedForm::Text
               : TcxEditedForm::Value;
}

bool TcxGridDataController::FocusItemEditor(int itemIndex) {
    TcxCustomGridTableItem* item = ListItem(View_->Items(), itemIndex);
    const DestroyGuard guard(this);
    item->ChangeFocusedState(true);
    return !guard.Fired() && View_->Controller().FocusedItem() == item;
}

void TcxGridDataController::UpdateEditData() {
    const DestroyGuard guard(this);
    TcxDataController::UpdateEditData();
    if (!guard.Fired())
        View_->Controller().Editing().PostValue();
}

// Details

int TcxGridDataController::DefaultDetailRelationIndex() const {
    return View_->DetailLevelIndex();
}

std::unique_ptr<TcxDetailLinkObject> TcxGridDataController::MakeDetailObject(TcxCustomDataRelation& relation,
                                                                             int record) {
    auto* level = qobject_cast<TcxGridLevel*>(relation.Item());
    return level ? level->ViewForMasterRecord(relation, record) : nullptr;
}

TcxCustomDataController* TcxGridDataController::ControllerOfDetailObject(TcxDetailLinkObject* object) const {
    TcxCustomGridView* view = object ? static_cast<TcxGridDetailLink*>(object)->View() : nullptr;
    return view ? view->DataController() : nullptr;
}

ClassOf<TcxDataSummaryItem> TcxGridDataController::SummaryItemClass() const {
    const auto itemClass = View_->SummaryItemClassRef();
    return itemClass ? itemClass : TcxDataController::SummaryItemClass();
}

ClassOf<TcxDataSummaryGroupItemLink> TcxGridDataController::SummaryGroupItemLinkClass() const {
    const auto linkClass = View_->SummaryGroupLinkClassRef();
    return linkClass ? linkClass : TcxDataController::SummaryGroupItemLinkClass();
}
