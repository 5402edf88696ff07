#include "cxGridRecordDragging.h"

#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"

namespace {

constexpr int ScrollInterval = 20;

} // namespace

TcxGridRecordDragging::TcxGridRecordDragging(TcxCustomGridTableController& controller)
    : Controller_(controller), Scrolling_(ScrollInterval, [&controller](TcxScrollDirection direction) {
          controller.ScrollStep(direction);
      }) {}

void TcxGridRecordDragging::Over(const TcxGridHitTest& hit, TDragState state) {
    if (state == dsDragLeave)
        return End();
    const TcxCustomGridTableOptionsBehavior& behavior = *Controller_.View().OptionsBehavior();
    if (behavior.DragScrolling)
        Scrolling_.Go(Controller_.DragScrollDirectionAt(hit));
    if (behavior.DragOpening)
        OpenLater(hit);
    if (behavior.DragHighlighting)
        Highlight(hit.Record);
    if (behavior.DragFocusing == dfDragOver)
        Focus(hit);
}

void TcxGridRecordDragging::Dropped(const TcxGridHitTest& hit) {
    if (Controller_.View().OptionsBehavior()->DragFocusing == dfDragDrop)
        Focus(hit);
}

void TcxGridRecordDragging::End() {
    Scrolling_.Go(TcxScrollDirection::None);
    Opening_.Stop();
    Highlight({});
}

void TcxGridRecordDragging::Highlight(const TcxCustomGridRecord& record) {
    if (Highlighted_ == record)
        return;
    Highlighted_ = record;
    Controller_.View().PostViewRepaint();
}

void TcxGridRecordDragging::Focus(const TcxGridHitTest& hit) {
    if (hit.Record)
        Controller_.FocusRecord(hit.Record);
    else
        Controller_.View().ChangeGridFocus(true);
}

void TcxGridRecordDragging::OpenLater(const TcxGridHitTest& hit) {
    const bool canOpen =
        hit.HitCode == ghtLevelTab || (hit.HitCode == ghtExpandButton && !hit.Record.IsUnfolded());
    if (!canOpen)
        return Opening_.Stop();
    Opening_.RestOver(hit, Controller_.View().Grid()->DragOpeningWaitTime(), [hit] {
        if (hit.HitCode == ghtExpandButton)
            TcxCustomGridRecord(hit.Record).Unfold();
        else if (hit.Record && hit.Level)
            TcxGridDetailsArea(hit.Record).ActivateLevel(hit.Level);
    });
}
