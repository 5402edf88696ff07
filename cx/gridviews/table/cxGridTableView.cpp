#include "cxGridTableView.h"

#include "Guards.h"
#include "Screen.h"
#include "cxControlScrollBar.h"
#include "cxGridSite.h"
#include "cxGridTableLayoutSettings.h"
#include "cxGridTablePainting.h"

std::shared_ptr<const TcxGridLayout> TcxGridTableView::MakeLayout(const TRect& room) {
    return BuildTableLayout(TableLayoutSettings(*this, room));
}

int TcxGridTableView::RowsFittingUpTo(int rowIndex) {
    return Site() ? TableRowsFittingUpTo(TableLayoutSettings(*this, LayoutRoom()), rowIndex) : 1;
}

bool TcxGridTableView::HasVariableRowHeights() const {
    return OptionsView()->CellAutoHeight() && (OptionsView()->DataRowHeight() == 0 || LineCount() > 1);
}

bool TcxGridTableView::RecordsHaveEqualHeight() const {
    const bool hasBottomLine =
        OptionsView()->GridLines() == glVertical && OptionsView()->RowSeparatorWidth() == 0;
    return !HasVariableRowHeights() && !hasBottomLine && !Preview()->Visible() &&
           DataController()->Groups().LevelCount() == 0 && !HasDetailLevels();
}

int TcxGridTableView::GridModeBufferEstimate() const {
    const auto layout = Layout();
    return layout && layout->RowHeight > 0 ? Screen().Height() / layout->RowHeight + 2 : 0;
}

void TcxGridTableView::PaintOn(TcxCanvas& canvas) {
    if (const auto layout = Layout())
        TcxGridTablePainting(*this, *layout, canvas).Run();
}

// The customization form may lie over the table.
TcxGridHitTest TcxGridTableView::HitTestAt(TPoint point) {
    TcxGridTableCustomizationForm* form = Controller().CustomizationForm();
    TcxGridHitTest hit;
    if (!Site() || !form || !form->Covers(Site()->ClientToScreen(point))) {
        hit = TcxCustomGridTableView::HitTestAt(point);
        if (hit.HitCode == ghtPreview && hit.GridView == this)
            hit.Item = Preview()->Column();
        return hit;
    }
    hit.HitCode = ghtCustomizationForm;
    hit.Pos = point;
    hit.GridView = this;
    hit.Container = TcxGridContainer::CustomizationForm;
    return hit;
}

// Scrolling

bool TcxGridTableView::ScrollPixels(const TcxGridLayout& old) {
    const auto move = Layout()->MoveSince(old);
    if (!move || HasDetailLevels() || Controller().HotCell().IsHot()) // the hot cell stays under the mouse
        return false;
    for (int bitmap = 0; bitmap <= TcxGridTableBackgroundBitmaps::PreviewIndex; ++bitmap)
        if (BackgroundBitmaps()->EffectiveBitmap(bitmap)) // it doesn't scroll
            return false;
    // The text in the row for a new record stays in the middle.
    if (move->DX != 0 && OptionsView()->NewItemRow() && !OptionsView()->NewItemRowInfoText().isEmpty())
        return false;
    ScrollWindowEx(Site()->Handle(), move->DX, move->DY, &move->Area, &move->Area);
    // The dots of a scrolled focus frame wouldn't match those that are painted next to them.
    if (const TcxGridRowPlace* focused = Layout()->PlaceOfRow(Controller().FocusedRecord().RowIndex()))
        PostRectInvalidation(focused->Bounds);
    return true;
}

// A bar shows where the layout has left room for it.
void TcxGridTableView::DescribeScrollBar(TScrollBarKind kind) {
    const auto layout = Layout();
    if (!layout)
        return;
    if (kind == sbHorizontal)
        Site()->LoadRange(kind, {.Max = layout->DataWidth - 1,
                                 .Step = 10,
                                 .Page = layout->RowsArea.Width(),
                                 .Position = layout->LeftPos,
                                 .AllowShow = layout->HasHorizontalBar,
                                 .AllowHide = false});
    else
        Site()->LoadRange(kind, {.Max = Controller().ScrollRange() - 1,
                                 .Page = layout->VisibleRowCount,
                                 .Position = Controller().ScrollPosition(),
                                 .AllowShow = layout->HasVerticalBar,
                                 .AllowHide = false});
}

void TcxGridTableView::HandleScroll(TScrollBarKind kind, TScrollCode code, int& position) {
    if (kind == sbHorizontal)
        ScrollSideways(code, position);
    else
        Controller().ScrollRecords(code, position);
}

void TcxGridTableView::ScrollSideways(TScrollCode code, int& position) {
    constexpr int step = 10;
    TcxGridTableController& controller = Controller();
    const int old = controller.LeftPos();
    const int page = Layout()->Scrollable.Width();
    int target = position;
    switch (code) {
    case scLineUp:
    case scLineDown:
        target = old + (code == scLineUp ? -step : step);
        break;
    case scPageUp:
    case scPageDown:
        target = old + (code == scPageUp ? -page : page);
        break;
    case scPosition:
    case scTrack:
    case scTop:
    case scBottom:
        break;
    case scEndScroll:
        return;
    }
    if (WhileAlive(this, [&] { controller.SetLeftPos(target); }))
        position = controller.LeftPos();
}
