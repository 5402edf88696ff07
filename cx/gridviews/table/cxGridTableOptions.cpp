#include "cxGridTableOptions.h"

#include "cxGridTableView.h"
#include "cxGridTexts.h"
#include "cxSavingEdits.h"

void TcxGridTableOptionsBehavior::Assign(const TPersistent* source) {
    if (const auto* behavior = qobject_cast<const TcxGridTableOptionsBehavior*>(source))
        ExpandMasterRowOnDblClick = behavior->ExpandMasterRowOnDblClick;
    TcxCustomGridTableOptionsBehavior::Assign(source);
}

void TcxGridTableOptionsCustomize::Assign(const TPersistent* source) {
    if (const auto* customize = qobject_cast<const TcxGridTableOptionsCustomize*>(source)) {
        SetColumnFiltering(customize->ColumnFiltering());
        ColumnHiding = customize->ColumnHiding;
        ColumnHidingOnGrouping = customize->ColumnHidingOnGrouping;
        SetColumnHorzSizing(customize->ColumnHorzSizing());
        DataRowSizing = customize->DataRowSizing;
        GroupRowSizing = customize->GroupRowSizing;
    }
    TcxCustomGridTableOptionsCustomize::Assign(source);
}

// What is shown

void TcxGridTableOptionsView::Create(TcxCustomGridView* view) {
    TcxCustomGridTableOptionsView::Create(view);
    NewItemRowInfoText_ = ResolveResourceString(cxGridTexts::NewItemRowInfo);
}

void TcxGridTableOptionsView::Assign(const TPersistent* source) {
    if (const auto* view = qobject_cast<const TcxGridTableOptionsView*>(source)) {
        SetColumnAutoWidth(view->ColumnAutoWidth());
        SetDataRowHeight(view->DataRowHeight());
        SetExpandButtonsForEmptyDetails(view->ExpandButtonsForEmptyDetails());
        SetFooter(view->Footer());
        SetGridLineColor(view->GridLineColor());
        SetGridLines(view->GridLines());
        SetGroupByBox(view->GroupByBox());
        SetGroupFooters(view->GroupFooters());
        SetGroupRowHeight(view->GroupRowHeight());
        SetHeader(view->Header());
        SetHeaderHeight(view->HeaderHeight());
        SetIndicator(view->Indicator());
        SetIndicatorWidth(view->IndicatorWidth());
        SetNewItemRow(view->NewItemRow());
        SetNewItemRowInfoText(view->NewItemRowInfoText());
        SetNewItemRowSeparatorColor(view->NewItemRowSeparatorColor());
        SetNewItemRowSeparatorWidth(view->NewItemRowSeparatorWidth());
        SetRowSeparatorColor(view->RowSeparatorColor());
        SetRowSeparatorWidth(view->RowSeparatorWidth());
    }
    TcxCustomGridTableOptionsView::Assign(source);
}

void TcxGridTableOptionsView::SetNewItemRow(bool show) {
    TcxCustomDataController& data = *static_cast<TcxGridTableView*>(GridView())->DataController();
    if (show != NewItemRow_ && SaveEdited(data) && Change(NewItemRow_, show, gcSize))
        data.Editing().EnableNewRow(show);
}

namespace {

TColor ColorOr(TColor color, const TcxCustomGridOptions& options,
               TColor (TcxCustomLookAndFeelPainter::*standard)() const) {
    return color == clDefault ? (*options.GridView()->ViewLookAndFeelPainter().*standard)() : color;
}

} // namespace

TColor TcxGridTableOptionsView::EffectiveGridLineColor() const {
    return ColorOr(GridLineColor_, *this, &TcxCustomLookAndFeelPainter::StdGridLineColor);
}

TColor TcxGridTableOptionsView::EffectiveNewItemRowSeparatorColor() const {
    return ColorOr(NewItemRowSeparatorColor_, *this, &TcxCustomLookAndFeelPainter::StdHeaderColor);
}

TColor TcxGridTableOptionsView::EffectiveRowSeparatorColor() const {
    return ColorOr(RowSeparatorColor_, *this, &TcxCustomLookAndFeelPainter::StdRowSeparatorColor);
}

int TcxGridTableBackgroundBitmaps::StyleIndexForBitmap(int index) const {
    switch (index) {
    case FilterBoxIndex:
        return 7;
    case FooterIndex:
        return 8;
    case HeaderIndex:
        return 11;
    case GroupIndex:
        return 9;
    case GroupByBoxIndex:
        return 10;
    case IndicatorIndex:
        return 13;
    case PreviewIndex:
        return 14;
    }
    return TcxCustomGridTableBackgroundBitmaps::StyleIndexForBitmap(index);
}

// The preview

TcxGridTableView& TcxGridPreview::View() const {
    return static_cast<TcxGridTableView&>(*GridView());
}

void TcxGridPreview::Assign(const TPersistent* source) {
    if (const auto* preview = qobject_cast<const TcxGridPreview*>(source)) {
        SetAutoHeight(preview->AutoHeight());
        SetColumn(preview->Column());
        SetLeftIndent(preview->LeftIndent());
        SetMaxLineCount(preview->MaxLineCount());
        SetPlace(preview->Place());
        SetRightIndent(preview->RightIndent());
        SetVisible(preview->Visible());
    }
    TcxCustomGridOptions::Assign(source);
}

// While a column is the preview, it has no cells, and the customization form doesn't offer it.
void TcxGridPreview::SetColumn(TcxGridColumn* column) {
    if (column && column->GridView() != &View())
        column = nullptr;
    if (column == Column_)
        return;
    TcxGridColumn* old = std::exchange(Column_, column);
    for (TcxGridColumn* changed : {old, column})
        if (changed)
            View().ItemVisibilityChanged(changed, changed->Visible());
    View().RefreshCustomizationForm();
}
