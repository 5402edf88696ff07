#include "Captions.h"
#include "Pointer.h"
#include "Text.h"
#include "cxControlRoutines.h"
#include "cxPCPainters.h"

// What lies under the mouse

int TcxCustomTabControl::TabAtPos(TPoint point) const {
    const TTabRange shown = GetShownTabRange();
    for (int i = shown.First; i <= shown.Last; ++i)
        if (Tabs_->GetVisibleTab(i)->GetVisibleRect().Contains(point) && Painter_->IsPointInTab(i, point))
            return i;
    return -1;
}

void TcxCustomTabControl::UpdateHotTrack(TShiftState shift) {
    if (IsHeldBack() || !HandleAllocated() || InDesignMode() || IsGoDialogOpen())
        return;
    TcxPCNavigatorButton button = nbNone;
    int tab = -1;
    const bool isTracked = HotTrack_ || Painter_->IsNativePainting();
    if (isTracked && Enabled() && !HideTabs_ && !shift.testFlag(ssLeft) && ControlUnderPointer() == this) {
        const TPoint point = ScreenToClient(GetMousePosition());
        button = Painter_->GetButtonAt(point);
        if (button == PressedButton_ || !IsButtonEnabled(button))
            button = nbNone;
        tab = button == nbNone ? TabAtPos(point) : -1;
        if (tab >= 0 && !Tabs_->GetVisibleTab(tab)->Enabled())
            tab = -1;
    }
    ChangeButton(HotButton_, button);
    ChangeTabState(HotTab_, tab, TcxTabChange::Hot);
}

void TcxCustomTabControl::PointerLeft(TControl* control) {
    const DestroyGuard guard(this);
    TcxControl::PointerLeft(control);
    if (guard.Fired() || IsGoDialogOpen())
        return;
    ForgetPressOutside(ScreenToClient(GetMousePosition()));
    UpdateHotTrack({});
}

// Presses

void TcxCustomTabControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxControl::MouseDown(button, shift, x, y);
    if (guard.Fired())
        return;
    const bool closedList = GoDialog_ && std::exchange(GoDialog_->ClosedByClick, false);
    if (button != mbLeft || HideTabs_)
        return;
    UpdateHotTrack(shift);
    const TcxPCNavigatorButton pressed = Painter_->GetButtonAt({x, y});
    if (pressed == nbGoDialog && closedList)
        return;
    if (pressed != nbNone)
        return ButtonDown(pressed);
    // The first press of a double click may have brought another tab here, which isn't meant.
    const bool isSecond = shift.testFlag(ssDouble) && !shift.testFlag(ssCtrl);
    if (const int tab = TabAtPos({x, y}); tab >= 0 && (!isSecond || Tabs_->GetVisibleTab(tab)->IsMainTab()))
        TabDown(*Tabs_->GetVisibleTab(tab), shift);
}

void TcxCustomTabControl::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxControl::MouseMove(shift, x, y);
    if (guard.Fired() || HideTabs_ || IsGoDialogOpen())
        return;
    ForgetPressOutside({x, y});
    UpdateHotTrack(shift);
}

void TcxCustomTabControl::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxControl::MouseUp(button, shift, x, y);
    if (guard.Fired() || button != mbLeft || HideTabs_ || IsGoDialogOpen())
        return;
    const TcxPCNavigatorButton released = Painter_->GetButtonAt({x, y});
    const int tab = released == nbNone ? TabAtPos({x, y}) : -1;
    if (released != nbNone)
        ButtonUp(released);
    else if (tab >= 0)
        TabUp(*Tabs_->GetVisibleTab(tab), shift);
    if (!guard.Fired())
        UpdateHotTrack(shift);
}

// In the form designer, too, the mouse changes pages and scrolls the tabs.
bool TcxCustomTabControl::DesignMouseHit(TPoint point, TShiftState) const {
    if (HideTabs_)
        return false;
    const TcxPCNavigatorButton button = Painter_->GetButtonAt(point);
    if (button != nbNone)
        return button != nbGoDialog;
    const int tab = TabAtPos(point);
    return tab >= 0 && tab != CurrentVisibleIndex_;
}

void TcxCustomTabControl::ForgetPressOutside(TPoint point) {
    if (PressedButton_ != nbNone && Painter_->GetButtonAt(point) != PressedButton_)
        ChangeButton(PressedButton_, nbNone);
    if (PressedTab_ && TabAtPos(point) != PressedTab())
        ChangeTabState(PressedTab_, -1, TcxTabChange::Pressed);
}

// Tabs

void TcxCustomTabControl::TabDown(TcxTab& tab, TShiftState shift) {
    if (!tab.IsEffectivelyEnabled() && !InDesignMode())
        return;
    if (PainterDescription().PressesTabs && !InDesignMode())
        ChangeTabState(PressedTab_, tab.GetVisibleIndex(), TcxTabChange::Pressed);
    else
        ChooseTab(tab, shift);
}

void TcxCustomTabControl::TabUp(TcxTab& tab, TShiftState shift) {
    if (PressedTab_ != &tab)
        return;
    ChangeTabState(PressedTab_, -1, TcxTabChange::Pressed);
    if (tab.IsEffectivelyEnabled())
        ChooseTab(tab, shift);
}

void TcxCustomTabControl::ChooseTab(TcxTab& tab, TShiftState shift) {
    if (!MultiSelect_ || !PainterDescription().AllowsMultiSelect || !shift.testFlag(ssCtrl))
        SetTabIndex(tab.Index());
    else if (tab.IsMainTab())
        SetTabIndex(-1);
    else
        tab.SetSelected(!tab.Selected());
}

// Navigator buttons

bool TcxCustomTabControl::IsButtonEnabled(TcxPCNavigatorButton button) const {
    return button == nbGoDialog || IsArrowEnabled(button);
}

TcxPCNavigatorButtonState TcxCustomTabControl::NavButtonState(TcxPCNavigatorButton button) const {
    if (!Enabled() || !IsButtonEnabled(button))
        return nbsDisabled;
    if (PressedButton_ == button)
        return nbsPressed;
    return HotButton_ == button ? nbsHot : nbsNormal;
}

void TcxCustomTabControl::ChangeButton(TcxPCNavigatorButton& state, TcxPCNavigatorButton button) {
    const TcxPCNavigatorButton old = std::exchange(state, button);
    if (old == button)
        return;
    for (const TcxPCNavigatorButton changed : {old, button})
        if (changed != nbNone)
            Painter_->ButtonStateChanged(changed);
}

// Buttons that have gone or can do nothing more are let go.
void TcxCustomTabControl::SyncButtonsWithNavButtons() {
    for (TcxPCNavigatorButton* state : {&HotButton_, &PressedButton_})
        if (!Layout_.NavButtons.testFlag(*state) || !IsButtonEnabled(*state))
            ChangeButton(*state, nbNone);
}

void TcxCustomTabControl::ButtonDown(TcxPCNavigatorButton button) {
    constexpr int firstWait = 300;
    if (button == PressedButton_ || !IsButtonEnabled(button))
        return;
    ChangeButton(PressedButton_, button);
    if (button == nbGoDialog)
        return;
    const DestroyGuard guard(this);
    ScrollTabs(button);
    if (guard.Fired() || PressedButton_ != button)
        return;
    RepeatTimer_ = NewOwned<TTimer>(nullptr);
    RepeatTimer_->SetInterval(firstWait);
    RepeatTimer_->OnTimer = [this](QObject*) { RepeatScroll(); };
}

void TcxCustomTabControl::RepeatScroll() {
    constexpr int nextWait = 150;
    const bool isArrow = PressedButton_ == nbBack || PressedButton_ == nbForward;
    RepeatTimer_->SetInterval(nextWait);
    RepeatTimer_->SetEnabled(isArrow);
    if (isArrow)
        ScrollTabs(PressedButton_);
}

void TcxCustomTabControl::ButtonUp(TcxPCNavigatorButton button) {
    if (button != PressedButton_)
        return;
    if (button == nbGoDialog && !InDesignMode())
        ShowGoDialog();
    else
        ChangeButton(PressedButton_, nbNone);
}

// Scrolling

// Where tabs run backwards, so do the arrows.
static bool IsBackward(const TcxPCArrangement& arrangement, TcxPCNavigatorButton arrow) {
    return (arrow == nbBack) != arrangement.IsReverseLayout();
}

bool TcxCustomTabControl::IsArrowEnabled(TcxPCNavigatorButton arrow) const {
    if (IsBackward(Arrangement_, arrow))
        return Layout_.FirstShownTab > 0;
    const bool isOnlyTab = Layout_.FirstShownTab == Layout_.LastShownTab;
    return Layout_.LastShownTab < Tabs_->VisibleTabCount() - 1 || !(Layout_.LastTabFullyShown || isOnlyTab);
}

void TcxCustomTabControl::ScrollTabs(TcxPCNavigatorButton arrow) {
    if (IsArrowEnabled(arrow))
        ScrollTo(Layout_.FirstShownTab + (IsBackward(Arrangement_, arrow) ? -1 : 1));
}

void TcxCustomTabControl::ScrollTabsBy(int count) {
    const DestroyGuard guard(this);
    for (int i = 0; i < std::abs(count) && !guard.Fired() && !MultiLine(); ++i)
        ScrollTabs(count > 0 ? nbForward : nbBack);
}

bool TcxCustomTabControl::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    if (TcxControl::DoMouseWheel(shift, delta, screenPoint) || guard.Fired())
        return true;
    if (MultiLine() || HideTabs_ || Layout_.FirstShownTab < 0)
        return false;
    const TcxPCAxis across = TcxPCAxis::Across(TabPosition());
    const TRect row = Tabs_->GetVisibleTab(Layout_.FirstShownTab)->GetFullRect();
    const int place = across.Of(ScreenToClient(screenPoint));
    if (place < across.Start(row) || place >= across.End(row))
        return false;
    ScrollTabsBy(delta < 0 ? 1 : -1);
    return true;
}

// The go dialog

bool TcxCustomTabControl::IsGoDialogOpen() const {
    return GoDialog_ && GoDialog_->IsPoppedUp();
}

TcxPCGoDialog& TcxCustomTabControl::PlacedGoDialog() {
    if (!GoDialog_) {
        GoDialog_ = NewOwned<TcxPCGoDialog>(this);
        GoDialog_->OnClosed = [this](QObject*) { ChangeButton(PressedButton_, nbNone); };
    }
    const TcxPCGoDialogWay way = GoDialogWay(TabPosition(), NavigatorPosition_);
    GoDialog_->Placement.HorzAlign = way.ToLeft ? palEnd : palStart;
    GoDialog_->Placement.VertAlign = way.Upwards ? palStart : palEnd;
    GoDialog_->OwnerBounds = Painter_->GetGoDialogButtonBounds();
    return *GoDialog_;
}

void TcxCustomTabControl::ShowGoDialog() {
    std::vector<QPointer<TcxTab>> tabs;
    for (int i = 0; i < Tabs_->VisibleTabCount(); ++i)
        if (Tabs_->GetVisibleTab(i)->IsEffectivelyEnabled())
            tabs.emplace_back(Tabs_->GetVisibleTab(i));
    if (tabs.empty())
        return ChangeButton(PressedButton_, nbNone);
    if (Options_.testFlag(pcoSort))
        std::ranges::stable_sort(tabs, [](const auto& a, const auto& b) {
            return AnsiCompareText(a->DisplayCaption(), b->DisplayCaption()) < 0;
        });
    QStringList captions;
    int current = -1;
    for (const auto& tab : tabs) {
        if (tab->IsMainTab())
            current = int(captions.size());
        captions << tab->DisplayCaption();
    }
    const DestroyGuard guard(this);
    const int chosen = PlacedGoDialog().Choose(captions, current);
    if (guard.Fired() || chosen < 0)
        return;
    const TcxTab* tab = tabs[size_t(chosen)];
    if (tab && tab->IsEffectivelyEnabled())
        SetTabIndex(tab->Index());
}

// Keys

void TcxCustomTabControl::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxControl::KeyDown(key, shift);
    if (!guard.Fired() && HandleTabKey(key, shift))
        key = 0;
}

void TcxCustomTabControl::WMGetDlgCode(TMessage& message) {
    TcxControl::WMGetDlgCode(message);
    message.Result |= DLGC_WANTARROWS;
}

// From inside a page only Ctrl+Tab goes to another one. Page controls in the pages come first.
void TcxCustomTabControl::CMDialogKey(TMessage& message) {
    const DestroyGuard guard(this);
    if (IsFocusedNow())
        message.Result = HandleTabKey(message.Key, message.Shift);
    if (message.Result == 0 && !guard.Fired())
        TcxControl::CMDialogKey(message);
    if (message.Result != 0 || guard.Fired() || IsFocusedNow())
        return;
    const bool isForPages = message.Key == VK_TAB && message.Shift.testFlag(ssCtrl);
    if (isForPages && ContainsControl(FindControl(GetFocus())))
        message.Result = HandleTabKey(message.Key, message.Shift);
}

void TcxCustomTabControl::CMDialogChar(TMessage& message) {
    for (int i = 0; i < Tabs_->VisibleTabCount(); ++i) {
        const TcxTab& tab = *Tabs_->GetVisibleTab(i);
        if (!IsAccelerator(message.Char, tab.Caption()) || !tab.IsEffectivelyEnabled() || !CanFocus())
            continue;
        message.Result = 1;
        const DestroyGuard guard(this);
        SetTabIndex(tab.Index());
        if (!guard.Fired() && CanFocus())
            SetFocus();
        return;
    }
    TcxControl::CMDialogChar(message);
}

// Keys walk over the tabs that can be chosen.
bool TcxCustomTabControl::HandleTabKey(int key, TShiftState shift) {
    const TShiftState modifiers = shift & (ssShift | ssAlt | ssCtrl);
    if (Tabs_->VisibleTabCount() == 0 || modifiers == ssAlt || modifiers == (ssAlt | ssShift))
        return false;
    if (key == VK_RETURN || key == VK_SPACE) {
        const int focused = FocusedTab();
        if (focused >= 0)
            SetTabIndex(Tabs_->GetVisibleTab(focused)->Index());
        return focused >= 0;
    }
    const std::optional<TTabWalk> walk = TabWalkOf(key, shift);
    const int found = walk ? FindEnabledTab(*walk, /*wraps*/ key == VK_TAB) : -1;
    if (found >= 0 && PainterDescription().PressesTabs && key != VK_TAB)
        SetFocusedTab(found);
    else if (found >= 0)
        SetTabIndex(Tabs_->GetVisibleTab(found)->Index());
    return walk.has_value();
}

std::optional<TcxCustomTabControl::TTabWalk> TcxCustomTabControl::TabWalkOf(int key,
                                                                            TShiftState shift) const {
    const int last = Tabs_->VisibleTabCount() - 1;
    const bool isReverse = Arrangement_.IsReverseLayout();
    if (key == VK_HOME || key == VK_END)
        return (key == VK_HOME) != isReverse ? TTabWalk{0, 1} : TTabWalk{last, -1};
    const bool isTab = key == VK_TAB && shift.testFlag(ssCtrl);
    const bool isBack = key == VK_LEFT || key == VK_UP || (isTab && shift.testFlag(ssShift));
    if (!isTab && !isBack && key != VK_RIGHT && key != VK_DOWN)
        return std::nullopt;
    const int step = isBack != isReverse ? -1 : 1;
    const int from = FocusedTab() >= 0 ? FocusedTab() : CurrentVisibleIndex_;
    return TTabWalk{from >= 0 ? from + step : step > 0 ? 0 : last, step};
}

int TcxCustomTabControl::FindEnabledTab(TTabWalk walk, bool wraps) const {
    const int count = Tabs_->VisibleTabCount();
    for (int i = 0, tab = walk.Start; i < count; ++i, tab += walk.Step) {
        if (!wraps && (tab < 0 || tab >= count))
            return -1;
        tab = (tab + count) % count;
        if (Tabs_->GetVisibleTab(tab)->IsEffectivelyEnabled())
            return tab;
    }
    return -1;
}
