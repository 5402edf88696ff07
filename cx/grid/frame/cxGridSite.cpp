#include "cxGridSite.h"

#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"

void TcxGridSite::Create(TcxCustomGridView* view) {
    View_ = view;
    TcxControl::Create(nullptr);
    SetWantedKeys(wkArrows | wkChars);
    SetTabStop(true);
}

bool TcxGridSite::IsFocusedNow() const {
    return TcxControl::IsFocusedNow() || View_->HoldsFocusInEditor();
}

void TcxGridSite::FocusSwitched() {
    const DestroyGuard guard(this);
    TcxControl::FocusSwitched();
    if (!guard.Fired())
        View_->PostViewRepaint();
}

void TcxGridSite::FillScrollBarData() {
    View_->DescribeScrollBar(sbHorizontal);
    View_->DescribeScrollBar(sbVertical);
}

void TcxGridSite::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    View_->HandleScroll(kind, code, position);
}

void TcxGridSite::Paint() {
    View_->EnsureLayout();
    TcxControl::Paint();
    View_->PaintOn(DrawingCanvas());
}

void TcxGridSite::PrepareMouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::PrepareMouseDown(button, shift, x, y); },
        [&] {
            View_->HandleMouseDown(button, shift, {x, y});
        });
}

void TcxGridSite::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this,
        [&] {
            View_->HandleMouseUp(button, shift, {x, y});
        },
        [&] { TcxControl::MouseUp(button, shift, x, y); });
}

void TcxGridSite::KeyDown(int& key, TShiftState shift) {
    WhileAlive(
        this, [&] { TcxControl::KeyDown(key, shift); }, [&] { View_->HandleKeyDown(key, shift); });
}

void TcxGridSite::KeyPress(QChar& key) {
    WhileAlive(
        this, [&] { TcxControl::KeyPress(key); }, [&] { View_->HandleKeyPress(key); });
}
