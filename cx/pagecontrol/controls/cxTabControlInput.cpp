#include "cxPCPainters.h"

int TcxCustomTabControl::TabAtPos(TPoint point) const {
    const TTabRange shown = GetShownTabRange();
    for (int i = shown.First; i <= shown.Last; ++i)
        if (Tabs_->GetVisibleTab(i)->GetVisibleRect().Contains(point) && Painter_->IsPointInTab(i, point))
            return i;
    return -1;
}

TcxPCNavigatorButtonState TcxCustomTabControl::NavButtonState(TcxPCNavigatorButton button) const {
    if (PressedButton_ == button)
        return nbsPressed;
    return HotButton_ == button ? nbsHot : nbsNormal;
}

void TcxCustomTabControl::ScrollTabs(TcxPCNavigatorButton) {}
void TcxCustomTabControl::ScrollTabsBy(int) {}
bool TcxCustomTabControl::IsArrowEnabled(TcxPCNavigatorButton) const {
    return true;
}
bool TcxCustomTabControl::HandleTabKey(int, TShiftState) {
    return false;
}
void TcxCustomTabControl::UpdateHotTrack(TShiftState) {}
void TcxCustomTabControl::SyncButtonsWithNavButtons() {}

void TcxCustomTabControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxControl::MouseDown(button, shift, x, y);
    const int tab = guard.Fired() || button != mbLeft ? -1 : TabAtPos({x, y});
    if (tab >= 0)
        SetTabIndex(Tabs_->GetVisibleTab(tab)->Index());
}
void TcxCustomTabControl::MouseMove(TShiftState shift, int x, int y) {
    TcxControl::MouseMove(shift, x, y);
}
void TcxCustomTabControl::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    TcxControl::MouseUp(button, shift, x, y);
}
bool TcxCustomTabControl::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    return TcxControl::DoMouseWheel(shift, delta, screenPoint);
}
void TcxCustomTabControl::KeyDown(int& key, TShiftState shift) {
    TcxControl::KeyDown(key, shift);
}
void TcxCustomTabControl::PointerLeft(TControl* control) {
    TcxControl::PointerLeft(control);
}
void TcxCustomTabControl::WMGetDlgCode(TMessage& message) {
    TcxControl::WMGetDlgCode(message);
    message.Result |= DLGC_WANTARROWS;
}
void TcxCustomTabControl::CMDialogKey(TMessage& message) {
    TcxControl::CMDialogKey(message);
}
void TcxCustomTabControl::CMDialogChar(TMessage& message) {
    TcxControl::CMDialogChar(message);
}
