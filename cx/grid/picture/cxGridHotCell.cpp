#include "cxGridHotCell.h"

#include "cxGridCustomTableView.h"
#include "cxGridSite.h"

bool TcxGridHotCell::ReactsToMouse(const TcxGridHitTest& hit) const {
    if (hit.HitCode != ghtCell || !hit.Item || !hit.Record)
        return false;
    const bool isInFocused = hit.Record.ShowsFocused();
    if (hit.Item->ShowsEditButtons(isInFocused))
        return true;
    if (!View_.OptionsBehavior()->ImmediateEditor && !(isInFocused && hit.Item->Focused()))
        return false;
    const TcxCustomEditProperties* properties = hit.Item->PropertiesForRecord(hit.Record);
    return properties && (properties->SupportedFeatures() & efMouseActivation);
}

void TcxGridHotCell::Track(const TcxGridHitTest& hit) {
    const DestroyGuard gone(&View_);
    const bool isHot = ReactsToMouse(hit);
    if (gone.Fired())
        return;
    const bool stays = isHot && Cell_ && Hit_.IsSameAs(hit);
    if (!stays && Cell_) {
        View_.PostRectInvalidation(Cell_->Cell.Bounds);
        Cell_.reset();
    }
    Hit_ = isHot ? hit : TcxGridHitTest();
    if (isHot)
        Compute(hit);
}

void TcxGridHotCell::Compute(const TcxGridHitTest& hit) {
    const auto layout = View_.Layout();
    const TcxGridRowPlace* row = layout->PlaceOfRow(hit.Record.RowIndex());
    const TcxGridItemPlace* item = layout->PlaceOf(hit.Item);
    if (!row || !item)
        return;
    auto cell = std::make_unique<TcxGridDataCells>(View_, View_.Site()->DrawingCanvas());
    if (!cell->Make(hit.Record, hit.Item, RoomOfCell(View_, *layout, *row, *item),
                    MouseIn(hit.Record, hit.Item)))
        return;
    const TcxCustomEditViewInfo& seen = *cell->Cell.EditViewInfo;
    const TcxCustomEditViewInfo* before = Cell_ ? Cell_->Cell.EditViewInfo : nullptr;
    const bool isSameKind = before && typeid(*before) == typeid(seen);
    const QRegion changed = isSameKind ? seen.ChangedArea(*before) : QRegion(cell->Cell.Bounds);
    Cell_ = std::move(cell);
    for (const QRect& rect : changed)
        View_.PostRectInvalidation(TRect::From(rect));
}

TcxEditMouse TcxGridHotCell::MouseIn(const TcxCustomGridRecord& record,
                                     const TcxCustomGridTableItem* item) const {
    TcxEditMouse mouse;
    if (Hit_.HitCode == ghtCell && Hit_.Item == item && Hit_.Record == record)
        mouse.Point = Hit_.Pos;
    return mouse;
}
