#pragma once

#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"

// The answers that any data controller of a table view gives. Instantiate them once for each kind.

template <class TData>
void TcxGridDataOf<TData>::Create(TcxCustomGridTableView* view) {
    View_ = view;
    TData::Create(static_cast<TComponent*>(view));
}

template <class TData>
bool TcxGridDataOf<TData>::IsAtBOF() const {
    return this->RowTotal() == 0 || this->CurrentRowIndex() == 0;
}

template <class TData>
bool TcxGridDataOf<TData>::IsAtEOF() const {
    return this->RowTotal() == 0 || this->CurrentRowIndex() == this->RowTotal() - 1;
}

// Items

template <class TData>
QObject* TcxGridDataOf<TData>::ItemObject(int index) const {
    return ListItem(View_->Items(), index);
}

template <class TData>
int TcxGridDataOf<TData>::ItemIDOf(const QObject* item) const {
    const auto* tableItem = qobject_cast<const TcxCustomGridTableItem*>(item);
    return tableItem ? tableItem->ID() : -1;
}

template <class TData>
void TcxGridDataOf<TData>::ItemValueTypeChanged(int itemIndex) {
    const DestroyGuard guard(this);
    TData::ItemValueTypeChanged(itemIndex);
    if (!guard.Fired())
        ListItem(View_->Items(), itemIndex)->RefreshProperties();
}

template <class TData>
QString TcxGridDataOf<TData>::ItemFilterCaption(const QObject* item) const {
    return qobject_cast<const TcxCustomGridTableItem*>(item)->Caption();
}

template <class TData>
bool TcxGridDataOf<TData>::ItemSortsByDisplayText(int itemIndex, bool) const {
    const TcxCustomGridTableItem* item = ListItem(View_->Items(), itemIndex);
    return item->OnGetDisplayText ||
           (item->EffectiveProperties()->SupportedFeatures() & efSortsByDisplayText);
}

// Values that aren't shown as they are get the text that their editor makes of them, if only an empty one.
// Where there is no value, the data may have a text in its place.
template <class TData>
QString TcxGridDataOf<TData>::DisplayTextAt(int record, int itemIndex) const {
    const TcxCustomEditProperties* properties = ListItem(View_->Items(), itemIndex)->EffectiveProperties();
    if (properties->UsesTextForState(false))
        return TData::DisplayTextAt(record, itemIndex);
    const TVariant value = this->ValueAt(record, itemIndex);
    const QString text = properties->DisplayTextOf(value);
    return text.isEmpty() && VarIsNull(value) ? TData::DisplayTextAt(record, itemIndex) : text;
}

// Selecting and editing

template <class TData>
bool TcxGridDataOf<TData>::CanSelectRow(int rowIndex) const {
    bool allow = TData::CanSelectRow(rowIndex);
    if (allow)
        View_->OnCanSelectRecord(View_, View_->ViewData().RecordAt(rowIndex), allow);
    return allow;
}

template <class TData>
TcxEditedForm TcxGridDataOf<TData>::ItemEditedForm(int itemIndex) const {
    const TcxCustomGridTableItem* item = ListItem(View_->Items(), itemIndex);
    const TcxCustomEdit* edit = item->IsBeingEdited() ? View_->Controller().Editing().Edit() : nullptr;
    return (edit ? edit->CurrentProperties() : item->EffectiveProperties())->EditedForm();
}

template <class TData>
bool TcxGridDataOf<TData>::FocusItemEditor(int itemIndex) {
    TcxCustomGridTableItem* item = ListItem(View_->Items(), itemIndex);
    const DestroyGuard guard(this);
    item->ChangeFocusedState(true);
    return !guard.Fired() && View_->Controller().FocusedItem() == item;
}

template <class TData>
void TcxGridDataOf<TData>::UpdateEditData() {
    const DestroyGuard guard(this);
    TData::UpdateEditData();
    if (!guard.Fired())
        View_->Controller().Editing().PostValue();
}

template <class TData>
bool TcxGridDataOf<TData>::IsBeingTyped() const {
    return View_->Controller().Editing().IsBeingTyped();
}

template <class TData>
void TcxGridDataOf<TData>::RecordRenumbered(qint64 old, qint64 now) {
    View_->RecordRenumbered(old, now);
}

// Details

template <class TData>
int TcxGridDataOf<TData>::DefaultDetailRelationIndex() const {
    return View_->DetailLevelIndex();
}

template <class TData>
std::unique_ptr<TcxDetailLinkObject> TcxGridDataOf<TData>::MakeDetailObject(TcxCustomDataRelation& relation,
                                                                            int record) {
    auto* level = qobject_cast<TcxGridLevel*>(relation.Item());
    return level ? level->ViewForMasterRecord(relation, record) : nullptr;
}

template <class TData>
TcxCustomDataController* TcxGridDataOf<TData>::ControllerOfDetailObject(TcxDetailLinkObject* object) const {
    TcxCustomGridView* view = object ? static_cast<TcxGridDetailLink*>(object)->View() : nullptr;
    return view ? view->DataController() : nullptr;
}

template <class TData>
ClassOf<TcxDataSummaryItem> TcxGridDataOf<TData>::SummaryItemClass() const {
    const auto itemClass = View_->SummaryItemClassRef();
    return itemClass ? itemClass : TData::SummaryItemClass();
}

template <class TData>
ClassOf<TcxDataSummaryGroupItemLink> TcxGridDataOf<TData>::SummaryGroupItemLinkClass() const {
    const auto linkClass = View_->SummaryGroupLinkClassRef();
    return linkClass ? linkClass : TData::SummaryGroupItemLinkClass();
}
