#include "Application.h"
#include "Guards.h"
#include "cxGridCustomTableView.h"
#include "cxGridTexts.h"

// What keys and navigator do with the records of a view.

// Ways

void TcxCustomGridTableController::MoveToFirstRecord() {
    MoveFocusToRow(0);
}

void TcxCustomGridTableController::MoveToLastRecord() {
    MoveFocusToRow(View_.DataController()->RowTotal() - 1);
}

void TcxCustomGridTableController::StepToPriorRecord() {
    MoveFocusToRow(std::max(View_.DataController()->CurrentRowIndex() - 1, 0));
}

void TcxCustomGridTableController::StepToNextRecord() {
    const TcxGridDataController* data = View_.DataController();
    MoveFocusToRow(std::min(data->CurrentRowIndex() + 1, data->RowTotal() - 1));
}

// A page leads to the last row that is seen, and from there a page on. One row stays in sight.
void TcxCustomGridTableController::PageForward() {
    const int row = View_.DataController()->CurrentRowIndex();
    const auto lastSeen = [this] { return TopRecordIndex_ + RowsSeen() - 1; };
    WhileAlive(
        &View_, [&] { ScrollRecordIntoView(row); },
        [&] {
            if (row >= lastSeen())
                StoreTopRecordIndex(TopRecordIndex_ + std::max(RowsSeen() - 1, 1));
        },
        [&] { View_.EnsureLayout(); },
        [&] { MoveFocusToRow(std::min(lastSeen(), View_.DataController()->RowTotal() - 1)); });
}

void TcxCustomGridTableController::PageBackward() {
    const int row = View_.DataController()->CurrentRowIndex();
    WhileAlive(
        &View_, [&] { ScrollRecordIntoView(row); },
        [&] {
            if (row <= TopRecordIndex_)
                StoreTopRecordIndex(TopRecordIndex_ - std::max(RowsSeen() - 1, 1));
        },
        [&] { MoveFocusToRow(TopRecordIndex_); });
}

int TcxCustomGridTableController::RowsSeen() const {
    return View_.Layout() ? View_.Layout()->VisibleRowCount : 1;
}

// What the user may do

bool TcxCustomGridTableController::AppendAllowed() const {
    const TcxGridDataController* data = View_.DataController();
    return data->Editing().EditCapabilities().testFlag(ecAppend) &&
           !data->Editing().EditStateFlags().testFlag(esInserting);
}

bool TcxCustomGridTableController::InsertAllowed() const {
    return View_.DataController()->Editing().EditCapabilities().testFlag(ecInsert) &&
           View_.OptionsData()->Inserting();
}

bool TcxCustomGridTableController::DeleteAllowed() const {
    return View_.DataController()->Editing().EditCapabilities().testFlag(ecDelete) &&
           View_.OptionsData()->Deleting();
}

bool TcxCustomGridTableController::CellEditingAllowed() const {
    return FocusedItem_ && View_.OptionsData()->Editing() &&
           View_.DataController()->Editing().EditCapabilities().testFlag(ecEdit);
}

// New and deleted records

void TcxCustomGridTableController::AddNewRecord(bool append) {
    TcxGridDataController* data = View_.DataController();
    if (append ? !AppendAllowed() : !data->Editing().EditCapabilities().testFlag(ecInsert))
        return;
    const bool wasEditing = Editing_.Edit();
    WhileAlive(
        &View_,
        [&] {
            if (append)
                data->Editing().AppendNew();
            else
                data->Editing().InsertNew();
        },
        [&] {
            if (data->Editing().EditStateFlags().testFlag(esInserting) &&
                View_.OptionsBehavior()->FocusFirstCellOnNewRecord && !View_.VisibleItems().empty())
                PutFocusedItem(View_.VisibleItems().front());
            else
                return;
        },
        [&] {
            if (wasEditing)
                Editing_.ShowEdit();
        });
}

void TcxCustomGridTableController::DeleteWithConfirmation() {
    TcxGridDataController* data = View_.DataController();
    if (!data->Editing().EditCapabilities().testFlag(ecDelete))
        return;
    const int selected = data->MultiSelect() ? data->SelectedRowCount() : 0;
    const bool several =
        selected > 1 || (selected == 1 && data->SelectedRowIndex(0) != data->CurrentRowIndex());
    const DestroyGuard guard(&View_);
    if (View_.OptionsData()->DeletingConfirmation) {
        const TcxResourceString& question =
            several ? cxGridTexts::DeletingSelectedConfirmation : cxGridTexts::DeletingFocusedConfirmation;
        if (Application().MessageBox(ResolveResourceString(question),
                                     ResolveResourceString(cxGridTexts::DeletingConfirmationCaption),
                                     MB_OKCANCEL | MB_ICONQUESTION) != IDOK ||
            guard.Fired())
            return;
    }
    if (several)
        data->Editing().DeleteSelectedRows();
    else
        data->Editing().DeleteFocusedRow();
}
