#include "cxGridRecord.h"

#include "cxGridCustomTableView.h"
#include "cxGridRecordDetails.h"
#include "cxRecordMark.h"

TcxCustomGridRecord::TcxCustomGridRecord(TcxCustomGridTableView* view, int rowIndex)
    : View_(view), RowIndex_(rowIndex) {}

TcxCustomGridRecord::operator bool() const {
    if (!View_ || RowIndex_ == None)
        return false;
    return BelongsToNewItemRow() ? View_->DataController()->Editing().NewRowEnabled()
                                 : RowIndex_ < View_->DataController()->RowTotal();
}

bool TcxCustomGridRecord::operator==(const TcxCustomGridRecord& other) const {
    return View_ == other.View_ && RowIndex_ == other.RowIndex_;
}

TcxCustomGridTableView* TcxCustomGridRecord::GridView() const {
    return View_;
}

TcxRowInfo TcxCustomGridRecord::RowInfo() const {
    if (!*this)
        return {};
    if (BelongsToNewItemRow())
        return {.RecordIndex = View_->DataController()->Editing().NewRowRecordIndex()};
    return View_->DataController()->FillRowInfo(RowIndex_);
}

bool TcxCustomGridRecord::HasValidDataRecord() const {
    const int record = DataRecordIndex();
    return record >= 0 && record < View_->DataController()->StoredRecordCount();
}

// What it is

bool TcxCustomGridRecord::IsGroupingRow() const {
    return *this && !BelongsToNewItemRow() &&
           RowLevel() < View_->DataController()->Info().Groups().LevelCount();
}

bool TcxCustomGridRecord::IsMasterRow() const {
    return HasDataCells() && !BelongsToNewItemRow() && View_->RecordsShowDetails();
}

bool TcxCustomGridRecord::IsFocusedRecord() const {
    return *this && View_->Controller().FocusedRecord() == *this;
}

bool TcxCustomGridRecord::IsEditedRecord() const {
    return *this && View_->ViewData().EditedRecord() == *this;
}

// Among the others

bool TcxCustomGridRecord::IsLastRow() const {
    return *this && RowIndex_ + 1 == View_->DataController()->RowTotal();
}

bool TcxCustomGridRecord::IsLastInGroup(int levelsUp) const {
    return IsLastRow() || TcxCustomGridRecord(View_, RowIndex_ + 1).RowLevel() < RowLevel() - levelsUp;
}

TcxCustomGridRecord TcxCustomGridRecord::OwningRecord() const {
    if (!*this)
        return {};
    const int level = RowLevel();
    if (level == 0) {
        auto* master = qobject_cast<TcxCustomGridTableView*>(View_->OwningMasterView());
        const int row = View_->MasterRowIndex(); // -1: a group or a filter hides the master
        return master && row >= 0 ? TcxCustomGridRecord(master, row) : TcxCustomGridRecord();
    }
    int row = RowIndex_ - 1;
    while (row > 0 && View_->DataController()->FillRowInfo(row).Level >= level)
        --row;
    return {View_, row};
}

// Selection

bool TcxCustomGridRecord::IsSelected() const {
    if (!*this)
        return false;
    return BelongsToNewItemRow() ? View_->DataController()->Editing().NewRowIsFocused()
                                 : View_->DataController()->Selection().IsRowSelected(RowIndex_);
}

void TcxCustomGridRecord::PutSelection(bool selected) {
    if (!*this)
        return;
    if (!BelongsToNewItemRow()) {
        if (View_->OptionsSelection()->MultiSelect())
            View_->DataController()->Selection().ChangeRowSelection(RowIndex_, selected);
    } else if (selected != IsSelected()) {
        View_->DataController()->Editing().SetNewRowFocused(selected);
    }
}

bool TcxCustomGridRecord::ShowsFocused() const {
    return IsFocusedRecord() && View_->IsGridFocusedView();
}

bool TcxCustomGridRecord::ShowsSelected() const {
    return *this && View_->ShowsRecordSelected(*this);
}

// Groups and masters

bool TcxCustomGridRecord::CanUnfold() const {
    if (IsGroupingRow())
        return true;
    return IsMasterRow() && (View_->ShowsExpandButtonsForEmptyDetails() || Details().Exist() || IsUnfolded());
}

bool TcxCustomGridRecord::IsUnfolded() const {
    if (IsGroupingRow())
        return RowInfo().Expanded;
    return IsMasterRow() && View_->DataController()->Details().IsDetailExpanded(DataRecordIndex());
}

void TcxCustomGridRecord::Unfold(bool recurse) {
    if (!CanUnfold())
        return;
    TcxCustomDataController* data = View_->DataController();
    if (IsGroupingRow())
        return data->Groups().ExpandRow(RowIndex_, true, recurse);
    const QPointer view = View_;
    const TcxRecordMark mark(*data, RowIndex_); // saving what is edited may move the record
    if (!data->Details().ExpandDetails(DataRecordIndex(), true) || !recurse || !view)
        return;
    const int row = mark.FindRow(*data);
    const TcxCustomGridRecord expanded = row < 0 ? TcxCustomGridRecord() : view->ViewData().RecordAt(row);
    for (int i = 0; expanded.IsUnfolded() && i < expanded.Details().Count(); ++i)
        if (auto* detail = qobject_cast<TcxCustomGridTableView*>(expanded.Details().View(i)))
            detail->ViewData().UnfoldAll(recurse);
}

void TcxCustomGridRecord::FoldUp(bool recurse) {
    if (!CanUnfold())
        return;
    if (IsGroupingRow())
        return View_->DataController()->Groups().ExpandRow(RowIndex_, false, recurse);
    const int record = DataRecordIndex();
    const TcxGridRecordDetails details = Details();
    for (int i = 0; recurse && IsUnfolded() && i < details.Count(); ++i)
        if (auto* detail = qobject_cast<TcxCustomGridTableView*>(details.View(i)))
            detail->ViewData().FoldUpAll(recurse);
    if (View_ && record < View_->DataController()->StoredRecordCount())
        View_->DataController()->Details().ExpandDetails(record, false);
}

bool TcxCustomGridRecord::ExpandsOnDoubleClick() const {
    return CanUnfold() && (IsGroupingRow() || View_->ExpandsMasterRowOnDoubleClick());
}

TcxGridRecordDetails TcxCustomGridRecord::Details() const {
    return TcxGridRecordDetails(*this);
}

// Values

int TcxCustomGridRecord::ItemIndexFor(int itemIndex) const {
    return IsGroupingRow() ? View_->DataController()->Groups().ItemIndexOfLevel(RowLevel()) : itemIndex;
}

TVariant TcxCustomGridRecord::ValueFor(int itemIndex) const {
    return *this ? View_->DataController()->RowValue(RowInfo(), itemIndex) : TVariant::Null();
}

QString TcxCustomGridRecord::DisplayTextFor(int itemIndex) const {
    if (!*this)
        return {};
    QString text = View_->DataController()->RowDisplayText(RowInfo(), itemIndex);
    TcxCustomGridTableItem* item = ListItem(View_->Items(), itemIndex);
    item->OnGetDisplayText(item, *this, text);
    return text;
}

QString TcxCustomGridRecord::GroupText() const {
    if (!IsGroupingRow())
        return {};
    const QString text = DisplayTextFor(-1);
    if (!IsGroupingRow()) // a handler has changed the grouping
        return text;
    const QString caption = ListItem(View_->Items(), ItemIndexFor(-1))->Caption();
    const QString sums = View_->DataController()->Summary()->GroupRowText(RowIndex_);
    return caption + " : " + text + (sums.isEmpty() ? QString() : ' ' + sums);
}
