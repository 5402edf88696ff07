#include "Guards.h"
#include "cxGridTableLayoutHeaders.h"
#include "cxGridTableSummary.h"
#include "cxGridTableView.h"

// The settings of a table and its columns.

void TcxGridTableView::Create(TComponent* owner) {
    TcxCustomGridTableView::Create(owner);
    Preview_ = NewOwned<TcxGridPreview>(this);
}

std::unique_ptr<TcxCustomGridTableController> TcxGridTableView::MakeController() {
    return std::make_unique<TcxGridTableController>(*this);
}

Owned<TcxCustomGridBackgroundBitmaps> TcxGridTableView::MakeBackgroundBitmaps() {
    return NewOwned<TcxGridTableBackgroundBitmaps>(this);
}

Owned<TcxCustomGridOptionsSelection> TcxGridTableView::MakeOptionsSelection() {
    return NewOwned<TcxGridTableOptionsSelection>(this);
}

Owned<TcxCustomGridOptionsView> TcxGridTableView::MakeOptionsView() {
    return NewOwned<TcxGridTableOptionsView>(this);
}

Owned<TcxCustomGridTableFiltering> TcxGridTableView::MakeFiltering() {
    return NewOwned<TcxGridTableFiltering>(this);
}

Owned<TcxCustomGridTableOptionsBehavior> TcxGridTableView::MakeOptionsBehavior() {
    return NewOwned<TcxGridTableOptionsBehavior>(this);
}

Owned<TcxCustomGridTableOptionsCustomize> TcxGridTableView::MakeOptionsCustomize() {
    return NewOwned<TcxGridTableOptionsCustomize>(this);
}

Owned<TcxCustomGridTableOptionsData> TcxGridTableView::MakeOptionsData() {
    return NewOwned<TcxGridTableOptionsData>(this);
}

Owned<TcxCustomGridViewStyles> TcxGridTableView::MakeStyles() {
    return NewOwned<TcxGridTableViewStyles>(this);
}

void TcxGridTableView::CopyFromView(const TcxCustomGridView& source) {
    const auto* view = qobject_cast<const TcxGridTableView*>(&source);
    if (!view)
        return TcxCustomGridTableView::CopyFromView(source);
    OnColumnHeaderClick = view->OnColumnHeaderClick;
    OnColumnPosChanged = view->OnColumnPosChanged;
    OnColumnSizeChanged = view->OnColumnSizeChanged;
    OnCustomDrawColumnHeader = view->OnCustomDrawColumnHeader;
    OnCustomDrawFooterCell = view->OnCustomDrawFooterCell;
    OnCustomDrawGroupCell = view->OnCustomDrawGroupCell;
    OnCustomDrawIndicatorCell = view->OnCustomDrawIndicatorCell;
    OnCustomDrawPartBackground = view->OnCustomDrawPartBackground;
    OnCustomization = view->OnCustomization;
    OnFilterControlDialogShow = view->OnFilterControlDialogShow;
    OnLeftPosChanged = view->OnLeftPosChanged;
    WhileAlive(
        this, [&] { TcxCustomGridTableView::CopyFromView(source); }, [&] { SetPreview(view->Preview()); },
        [&] { Preview_->SetColumn(static_cast<TcxGridColumn*>(ItemLike(view->Preview()->Column()))); });
}

bool TcxGridTableView::IsViewFocused() const {
    return TcxCustomGridTableView::IsViewFocused() || Controller().IsFilterDroppedDown();
}

bool TcxGridTableView::ShowsExpandButtonsForEmptyDetails() const {
    return OptionsView()->ExpandButtonsForEmptyDetails();
}

bool TcxGridTableView::ExpandsMasterRowOnDoubleClick() const {
    return OptionsBehavior()->ExpandMasterRowOnDblClick;
}

ClassOf<TcxDataSummaryItem> TcxGridTableView::SummaryItemClassRef() const {
    return ClassOf<TcxDataSummaryItem>::Of<TcxGridTableSummaryItem>();
}

ClassOf<TcxDataSummaryGroupItemLink> TcxGridTableView::SummaryGroupLinkClassRef() const {
    return ClassOf<TcxDataSummaryGroupItemLink>::Of<TcxGridTableSummaryGroupItemLink>();
}

// Columns

ClassOf<TcxCustomGridTableItem> TcxGridTableView::ItemClass() const {
    return ClassOf<TcxCustomGridTableItem>::Of<TcxGridColumn>();
}

void TcxGridTableView::ItemVisibilityChanged(TcxCustomGridTableItem* item, bool visible) {
    WhileAlive(
        this, [&] { TcxCustomGridTableView::ItemVisibilityChanged(item, visible); },
        [&] { RefreshCustomizationForm(); });
}

void TcxGridTableView::DiscardItem(TcxCustomGridTableItem* item) {
    const bool leavesPreview = !item->IsGoing() && item == Preview()->Column(); // for another view
    if (leavesPreview && !WhileAlive(this, [&] { Preview()->SetColumn(nullptr); }))
        return;
    WhileAlive(
        this, [&] { TcxCustomGridTableView::DiscardItem(item); }, [&] { RefreshCustomizationForm(); });
}

void TcxGridTableView::RefreshCustomizationForm() {
    if (TcxGridTableCustomizationForm* form = Controller().CustomizationForm())
        form->RefreshLists();
}

void TcxGridTableView::SizeColumn(TcxGridColumn* column, int width) {
    StoreAutoWidths(*column);
    const TcxHeldValue<QPointer<TcxGridColumn>> sized(this, SizedColumn_, column);
    column->SetWidth(width);
    StoreAutoWidths(*column);
}

bool TcxGridTableView::KeepsWidth(const TcxGridColumn& column) const {
    if (!column.Options()->HorzSizing() || &column == SizedColumn_)
        return true;
    // If the last column is sized, those before it give the room; else those behind the sized one do.
    return SizedColumn_ && SizedColumn_->VisibleIndex() + 1 < int(VisibleItems().size()) &&
           column.VisibleIndex() < SizedColumn_->VisibleIndex();
}

// Works the widths out anew: while changes are locked, the layout still has the old ones.
void TcxGridTableView::StoreAutoWidths(const TcxGridColumn&) {
    const auto layout = Layout();
    if (!OptionsView()->ColumnAutoWidth() || !layout)
        return;
    std::vector<TcxGridColumnSettings> columns;
    for (TcxCustomGridTableItem* item : VisibleItems())
        columns.push_back({.Item = item,
                           .Width = item->Width(),
                           .MinWidth = item->MinWidth(),
                           .KeepsWidth = KeepsWidth(static_cast<TcxGridColumn&>(*item))});
    const int indents =
        layout->Items.empty() ? 0 : layout->Items.front().CellLeft - layout->Items.front().Left;
    const std::vector<int> widths = FitColumnWidths(columns, indents, layout->Scrollable.Width());
    for (size_t i = 0; i < columns.size(); ++i)
        columns[i].Item->SetWidth(widths[i]);
}

// Its settings in a stored layout

QStringList TcxGridTableView::ListStoredProperties() const {
    return QStringList{"Footer", "GroupByBox", "GroupFooters", "NewItemRow"} +
           TcxCustomGridTableView::ListStoredProperties();
}

TVariant TcxGridTableView::ReadStoredProperty(const QString& name) const {
    if (name == "Footer")
        return OptionsView()->Footer();
    if (name == "GroupByBox")
        return OptionsView()->GroupByBox();
    if (name == "GroupFooters")
        return OptionsView()->GroupFooters() == gfVisibleWhenExpanded;
    if (name == "NewItemRow")
        return OptionsView()->NewItemRow();
    return TcxCustomGridTableView::ReadStoredProperty(name);
}

void TcxGridTableView::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "Footer")
        OptionsView()->SetFooter(value.ToBoolean());
    else if (name == "GroupByBox")
        OptionsView()->SetGroupByBox(value.ToBoolean());
    else if (name == "GroupFooters")
        OptionsView()->SetGroupFooters(value.ToBoolean() ? gfVisibleWhenExpanded : gfInvisible);
    else if (name == "NewItemRow")
        OptionsView()->SetNewItemRow(value.ToBoolean());
    else
        TcxCustomGridTableView::WriteStoredProperty(name, value);
}
