#include "cxGridCustomTableOptions.h"

#include "cxFilterControlDialog.h"
#include "cxFilterDialog.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"
#include "cxSavingEdits.h"

namespace {

TcxCustomGridTableView& ViewOf(const TcxCustomGridOptions& options) {
    return static_cast<TcxCustomGridTableView&>(*options.GridView());
}

} // namespace

void TcxCustomGridTableFiltering::Assign(const TPersistent* source) {
    if (const auto* filtering = qobject_cast<const TcxCustomGridTableFiltering*>(source)) {
        SetCustomizeDialog(filtering->CustomizeDialog());
        SetDropDownWidth(filtering->DropDownWidth());
        SetMaxDropDownCount(filtering->MaxDropDownCount());
        SetVisible(filtering->Visible());
    }
    TcxCustomGridOptions::Assign(source);
}

// Saves the edited record first: if it is refused, no filter can be applied, and the user couldn't correct
// the record while the dialog is open.
void TcxCustomGridTableFiltering::CustomizeFilter(TcxCustomGridTableItem& item) {
    const QPointer<TcxCustomGridTableItem> heldItem = &item;
    if (!SaveEdited(*ViewOf(*this).DataController()) || !heldItem)
        return;
    const QPointer<TcxDataFilterCriteria> filter = ViewOf(*this).DataController()->Filter();
    if (IsComplexFilter(*filter, &item))
        return CustomizeFilter();
    const TcxFilteredColumn column{&item, item.EffectiveProperties(), item.DataBinding()->ValueTypeClass(),
                                   item.Caption()};
    if (ShowCustomFilterDialog(*filter, column, GridView()->Grid()->LookAndFeel()) && filter)
        filter->SetActive(true);
}

void TcxCustomGridTableFiltering::CustomizeFilter() {
    if (!SaveEdited(*ViewOf(*this).DataController()))
        return;
    const QPointer<TcxDataFilterCriteria> filter = ViewOf(*this).DataController()->Filter();
    TcxFilterBuilderSettings settings;
    settings.Link = GridView();
    settings.LookAndFeel = GridView()->Grid()->LookAndFeel();
    settings.OnApplyFilter = [filter](QObject*) {
        if (filter)
            filter->SetActive(true);
    };
    settings.OnShow = ViewOf(*this).OnFilterControlDialogShow;
    ShowFilterBuilderDialog(settings);
}

// Behaviour

void TcxCustomGridTableOptionsBehavior::Assign(const TPersistent* source) {
    if (const auto* behavior = qobject_cast<const TcxCustomGridTableOptionsBehavior*>(source)) {
        AlwaysShowEditor = behavior->AlwaysShowEditor;
        SetBestFitMaxRecordCount(behavior->BestFitMaxRecordCount());
        CellHints = behavior->CellHints;
        DragFocusing = behavior->DragFocusing;
        DragHighlighting = behavior->DragHighlighting;
        DragOpening = behavior->DragOpening;
        DragScrolling = behavior->DragScrolling;
        FocusCellOnCycle = behavior->FocusCellOnCycle;
        FocusCellOnTab = behavior->FocusCellOnTab;
        FocusFirstCellOnNewRecord = behavior->FocusFirstCellOnNewRecord;
        GoToNextCellOnEnter = behavior->GoToNextCellOnEnter;
        ImmediateEditor = behavior->ImmediateEditor;
        SetIncSearch(behavior->IncSearch());
        SetIncSearchItem(ViewOf(*this).ItemLike(behavior->IncSearchItem()));
        NavigatorHints = behavior->NavigatorHints;
        PullFocusing = behavior->PullFocusing;
    }
    TcxCustomGridOptions::Assign(source);
}

void TcxCustomGridTableOptionsBehavior::SetIncSearch(bool search) {
    if (!search && IncSearch_)
        ViewOf(*this).DataController()->Search().StopSearch();
    IncSearch_ = search;
}

TcxCustomGridTableItem* TcxCustomGridTableOptionsBehavior::IncSearchItem() const {
    return static_cast<TcxCustomGridTableItem*>(IncSearchItem_.data());
}

void TcxCustomGridTableOptionsBehavior::SetIncSearchItem(TcxCustomGridTableItem* item) {
    IncSearchItem_ = item;
}

void TcxCustomGridTableOptionsCustomize::Assign(const TPersistent* source) {
    if (const auto* customize = qobject_cast<const TcxCustomGridTableOptionsCustomize*>(source)) {
        ItemGrouping = customize->ItemGrouping;
        ItemMoving = customize->ItemMoving;
        ItemSorting = customize->ItemSorting;
    }
    TcxCustomGridOptions::Assign(source);
}

// Data

void TcxCustomGridTableOptionsData::Assign(const TPersistent* source) {
    if (const auto* data = qobject_cast<const TcxCustomGridTableOptionsData*>(source)) {
        Appending = data->Appending;
        CancelOnExit = data->CancelOnExit;
        SetDeleting(data->Deleting());
        DeletingConfirmation = data->DeletingConfirmation;
        SetEditing(data->Editing());
        SetInserting(data->Inserting());
    }
    TcxCustomGridOptions::Assign(source);
}

void TcxCustomGridTableOptionsData::SetEditing(bool allowed) {
    if (!allowed && Editing_)
        ViewOf(*this).Controller().Editing().Close(/*accept*/ true);
    Allow(Editing_, allowed);
}

void TcxCustomGridTableOptionsData::Allow(bool& field, bool allowed) {
    if (std::exchange(field, allowed) != allowed)
        ViewOf(*this).ReevaluateNavigators();
}

// Selection

void TcxCustomGridTableOptionsSelection::Assign(const TPersistent* source) {
    if (const auto* selection = qobject_cast<const TcxCustomGridTableOptionsSelection*>(source)) {
        SetCellSelect(selection->CellSelect());
        SetHideFocusRect(selection->HideFocusRect());
        SetHideSelection(selection->HideSelection());
        SetInvertSelect(selection->InvertSelect());
        SetMultiSelect(selection->MultiSelect());
        UnselectFocusedRecordOnExit = selection->UnselectFocusedRecordOnExit;
    }
    TcxCustomGridOptionsSelection::Assign(source);
}

void TcxCustomGridTableOptionsSelection::SetCellSelect(bool select) {
    if (!Change(CellSelect_, select))
        return;
    if (select)
        ViewOf(*this).FocusAnyItem();
    else
        ViewOf(*this).Controller().PutFocusedItem(nullptr);
}

bool TcxCustomGridTableOptionsSelection::MultiSelect() const {
    return ViewOf(*this).DataController()->Selection().MultiSelect();
}

void TcxCustomGridTableOptionsSelection::SetMultiSelect(bool select) {
    ViewOf(*this).DataController()->Selection().SetMultiSelect(select);
    ViewOf(*this).PostViewRepaint();
}

void TcxCustomGridTableOptionsView::Assign(const TPersistent* source) {
    if (const auto* view = qobject_cast<const TcxCustomGridTableOptionsView*>(source)) {
        SetCellAutoHeight(view->CellAutoHeight());
        SetCellEndEllipsis(view->CellEndEllipsis());
        SetCellTextMaxLineCount(view->CellTextMaxLineCount());
        SetItemCaptionAutoHeight(view->ItemCaptionAutoHeight());
        SetItemCaptionEndEllipsis(view->ItemCaptionEndEllipsis());
        SetNavigator(view->Navigator());
        SetNavigatorOffset(view->NavigatorOffset());
        SetShowEditButtons(view->ShowEditButtons());
    }
    TcxCustomGridOptionsView::Assign(source);
}
