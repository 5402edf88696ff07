#include "cxGridTableView.h"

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
    return OptionsView()->CellAutoHeight() && OptionsView()->DataRowHeight() == 0;
}

void TcxGridTableView::PaintOn(TcxCanvas& canvas) {
    if (const auto layout = Layout())
        TcxGridTablePainting(*this, *layout, canvas).Run();
}

// Scrolling

bool TcxGridTableView::ScrollPixels(const TcxGridLayout& old) {
    const auto move = Layout()->MoveSince(old);
    if (!move || HasDetailLevels())
        return false;
    for (int bitmap = 0; bitmap <= TcxGridTableBackgroundBitmaps::PreviewIndex; ++bitmap)
        if (BackgroundBitmaps()->EffectiveBitmap(bitmap)) // stands still
            return false;
    // Its text stays in the middle.
    if (move->DX != 0 && OptionsView()->NewItemRow() && !OptionsView()->NewItemRowInfoText().isEmpty())
        return false;
    ScrollWindowEx(Site()->Handle(), move->DX, move->DY, &move->Area, &move->Area);
    return true;
}

void TcxGridTableView::DescribeScrollBar(TScrollBarKind kind) {
    const auto layout = Layout();
    if (!layout)
        return;
    if (kind == sbHorizontal)
        Site()->LoadRange(kind, {.Max = layout->DataWidth - 1,
                                 .Step = 10,
                                 .Page = layout->RowsArea.Width(),
                                 .Position = layout->LeftPos,
                                 .AllowHide = layout->Navigator.Empty()});
    else
        Site()->LoadRange(
            kind, {.Max = layout->RowCount - 1, .Page = layout->VisibleRowCount, .Position = layout->TopRow});
}

void TcxGridTableView::HandleScroll(TScrollBarKind kind, TScrollCode code, int& position) {
    const auto layout = Layout();
    const bool across = kind == sbHorizontal;
    const int old = across ? Controller().LeftPos() : Controller().TopRecordIndex();
    const int step = across ? 10 : 1;
    const int page = across ? layout->RowsArea.Width() : std::max(layout->VisibleRowCount - 1, 1);
    int target = position;
    switch (code) {
    case scLineUp:
        target = old - step;
        break;
    case scLineDown:
        target = old + step;
        break;
    case scPageUp:
        target = old - page;
        break;
    case scPageDown:
        target = old + page;
        break;
    case scPosition:
    case scTrack:
    case scTop:
    case scBottom:
        break;
    case scEndScroll:
        return;
    }
    if (across)
        Controller().SetLeftPos(target);
    else
        Controller().StoreTopRecordIndex(target);
    position = across ? Controller().LeftPos() : Controller().TopRecordIndex();
}
