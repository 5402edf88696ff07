#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"

namespace {

bool Supports(const TcxCustomEditProperties* properties, TcxEditFeature feature) {
    return properties && (properties->SupportedFeatures() & feature);
}

} // namespace

bool TcxCustomGridTableItem::EditingAllowed() const {
    return FocusingAllowed() && View_->OptionsData()->Editing() && Options_->Editing() &&
           View_->Controller().FocusedRecord().HasDataCells() &&
           View_->DataController()->Editing().EditCapabilities().testFlag(ecNavigate);
}

bool TcxCustomGridTableItem::FilteringAllowed(bool) const {
    return Supports(EffectiveProperties(), efFiltering) && Options_->Filtering();
}

bool TcxCustomGridTableItem::FocusingAllowed() const {
    return View_ && IsVisibleForLayout() && View_->OptionsSelection()->CellSelect() && Options_->Focusing();
}

bool TcxCustomGridTableItem::GroupingAllowed() const {
    return Supports(EffectiveProperties(), efSorting) && View_->OptionsCustomize()->ItemGrouping &&
           Options_->Grouping;
}

bool TcxCustomGridTableItem::HidingAllowed() const {
    const auto visible = View_ ? View_->VisibleItems() : std::vector<TcxCustomGridTableItem*>();
    return MovingAllowed() && !(visible.size() == 1 && visible.front() == this);
}

bool TcxCustomGridTableItem::IncSearchAllowed() const {
    return Supports(EffectiveProperties(), efIncrementalSearch) && View_->OptionsBehavior()->IncSearch() &&
           Options_->IncSearch();
}

bool TcxCustomGridTableItem::MovingAllowed() const {
    return View_ && View_->OptionsCustomize()->ItemMoving && Options_->Moving;
}

bool TcxCustomGridTableItem::SortingAllowed() const {
    return Supports(EffectiveProperties(), efSorting) && View_->OptionsCustomize()->ItemSorting &&
           Options_->Sorting;
}

bool TcxCustomGridTableItem::ShowsEditButtons(bool forFocusedRecord) const {
    switch (Options_->ShowEditButtons()) {
    case isebNever:
        return false;
    case isebAlways:
        return true;
    case isebDefault:
        break;
    }
    const TcxGridShowEditButtons shown = View_->OptionsView()->ShowEditButtons();
    return shown == gsebAlways || (shown == gsebForFocusedRecord && forFocusedRecord);
}

// What the user does

bool TcxCustomGridTableItem::Focused() const {
    return View_ && View_->Controller().FocusedItem() == this;
}

void TcxCustomGridTableItem::ChangeFocusedState(bool focused) {
    if (!View_)
        return;
    TcxCustomGridTableController& controller = View_->Controller();
    if (focused) {
        controller.PutFocusedItem(this);
        return;
    }
    if (Focused())
        controller.FocusByDefault(controller.FocusableItemBeside(this));
}

bool TcxCustomGridTableItem::IsBeingEdited() const {
    return View_ && View_->Controller().Editing().EditingItem() == this;
}

void TcxCustomGridTableItem::ChangeEditingState(bool editing) {
    if (!View_ || editing == IsBeingEdited())
        return;
    if (editing)
        View_->Controller().Editing().ShowEditOf(this);
    else
        View_->Controller().Editing().Close(/*accept*/ true);
}

void TcxCustomGridTableItem::EndIncSearch() {
    if (View_ && View_->DataController()->Search().TypedItemIndex() == Index_)
        View_->DataController()->Search().StopSearch();
}
