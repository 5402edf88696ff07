#include "cxGridItemOptions.h"

#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"

void TcxCustomGridTableItemOptions::Create(TcxCustomGridTableItem* item) {
    Item_ = item;
    TPersistent::Create();
}

TPersistent* TcxCustomGridTableItemOptions::GetOwner() const {
    return Item_;
}

void TcxCustomGridTableItemOptions::Assign(const TPersistent* source) {
    const auto* options = qobject_cast<const TcxCustomGridTableItemOptions*>(source);
    if (!options)
        return TPersistent::Assign(source);
    SetEditing(options->Editing());
    SetFiltering(options->Filtering());
    SetFocusing(options->Focusing());
    Grouping = options->Grouping;
    SetIncSearch(options->IncSearch());
    Moving = options->Moving;
    SetShowEditButtons(options->ShowEditButtons());
    Sorting = options->Sorting;
}

void TcxCustomGridTableItemOptions::NoteChange() {
    if (TcxCustomGridTableView* view = Item_->GridView())
        view->PostLayoutChange();
}

void TcxCustomGridTableItemOptions::SetEditing(bool allowed) {
    if (std::exchange(Editing_, allowed) && !allowed)
        Item_->ChangeEditingState(false);
}

void TcxCustomGridTableItemOptions::SetFiltering(bool allowed) {
    if (std::exchange(Filtering_, allowed) != allowed)
        NoteChange();
}

void TcxCustomGridTableItemOptions::SetFocusing(bool allowed) {
    if (std::exchange(Focusing_, allowed) && !allowed)
        Item_->ChangeFocusedState(false);
}

void TcxCustomGridTableItemOptions::SetIncSearch(bool allowed) {
    if (std::exchange(IncSearch_, allowed) && !allowed)
        Item_->EndIncSearch();
}

void TcxCustomGridTableItemOptions::SetShowEditButtons(TcxGridItemShowEditButtons buttons) {
    if (std::exchange(ShowEditButtons_, buttons) != buttons)
        NoteChange();
}
