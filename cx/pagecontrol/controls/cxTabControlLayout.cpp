#include "cxPCPainters.h"

#include "cxControlRoutines.h"

// The pages come last: their handlers may change the tabs, or raise.
void TcxCustomTabControl::RequestLayout() {
    if (IsHeldBack() || !Painter_)
        return;
    TabImages_.Rotation = Arrangement_.TextRotation();
    CalculateLayout();
    UpdateCurrentVisibleIndex();
    SyncButtonsWithNavButtons();
    Invalidate();
    UpdateHotTrack(CurrentShiftState());
    Realign();
}

// The current tab stays in sight, unless the user has scrolled it away.
void TcxCustomTabControl::SizesChanged() {
    const bool hadRoom = Layout_.RowDepth > 0;
    const bool isScrolledAway = hadRoom && (CurrentVisibleIndex_ < Layout_.FirstShownTab ||
                                            CurrentVisibleIndex_ > Layout_.LastShownTab);
    WhileAlive(
        this, [&] { RequestLayout(); },
        [&] {
            if (!isScrolledAway)
                MakeTabVisible(CurrentVisibleIndex_);
        });
}

void TcxCustomTabControl::CalculateLayout() {
    TabIndex_ = std::min(TabIndex_, Tabs_->Count() - 1);
    LayoutInput_ = LayoutInput();
    Layout_ = LayOutTabs(LayoutInput_);
}

TcxPCLayoutInput TcxCustomTabControl::LayoutInput() const {
    TcxPCLayoutInput input;
    input.Arrangement = Arrangement_;
    input.Arrangement.ReordersRows = PainterDescription().AllowsRowReordering;
    input.Navigator = Options_.testFlag(pcoGoDialog) ? TcxPCNavigatorButtons(nbGoDialog) : nbNone;
    if (!Options_.testFlags(pcoNoArrows | pcoGoDialog))
        input.Navigator |= nbBack | nbForward;
    input.WithoutNavigator = Painter_->CalculateLayoutData(nbNone);
    input.WithNavigator = Painter_->CalculateLayoutData(input.Navigator);
    input.Spacing = Painter_->GetTabsSpacing();
    input.MinVisibleExtent = Painter_->GetTabMinVisibleExtent();
    input.MinTabWidth = Painter_->GetMinRotatedTabWidth();
    input.MaxRotatedTabWidth = MaxRotatedTabWidth();
    input.FirstShownTab = Layout_.FirstShownTab;
    const int count = Tabs_->VisibleTabCount();
    if (count == 0)
        return input;
    input.TabHeight = Painter_->CalculateTabNormalHeight();
    input.Widths.reserve(size_t(count));
    for (int i = 0; i < count; ++i)
        input.Widths.push_back(Painter_->CalculateTabNormalWidth(*Tabs_->GetVisibleTab(i)));
    int current = -1;
    if (TabIndex_ >= 0)
        Tabs_->VisibleTabs().Find(TabIndex_, current);
    input.CurrentTab = std::min(current, count - 1);
    return input;
}

// With Rotate all tabs are as long as the longest, so the others may change without another layout.
bool TcxCustomTabControl::UpdateTabWidth(const TcxTab& tab) {
    const size_t index = size_t(tab.GetVisibleIndex());
    if (index >= LayoutInput_.Widths.size())
        return true;
    const int width = Painter_->CalculateTabNormalWidth(tab);
    const int old = std::exchange(LayoutInput_.Widths[index], width);
    return Rotate() ? CalculateRowDepth(LayoutInput_, Layout_) != Layout_.RowDepth : width != old;
}

void TcxCustomTabControl::RowsChanged() {
    if (IsHeldBack() || Layout_.RowCount == 0 || Layout_.Tabs.size() != size_t(Tabs_->VisibleTabCount()))
        return;
    if (LayoutInput_.Arrangement.ReordersRows) {
        LayoutInput_.CurrentTab = CurrentVisibleIndex_;
        LayoutInput_.Arrangement.ScrollOpposite = ScrollOpposite();
        ReorderRows(LayoutInput_, Layout_);
        Invalidate();
    }
    UpdateHotTrack(CurrentShiftState());
    Realign();
}

// Scrolling

void TcxCustomTabControl::ScrollTo(int firstShownTab) {
    Layout_.FirstShownTab = firstShownTab;
    RequestLayout();
}

void TcxCustomTabControl::MakeTabVisible(int visibleIndex) {
    if (MultiLine() || visibleIndex < 0)
        return;
    if (size_t(visibleIndex) >= Layout_.Tabs.size()) { // it was added in an update that is still going on
        Layout_.FirstShownTab = visibleIndex;
        return;
    }
    const int first = FirstShownTabFor(LayoutInput_, Layout_, visibleIndex);
    if (first != Layout_.FirstShownTab)
        ScrollTo(first);
}

// Places

TRect TcxCustomTabControl::GetPageRect() const {
    if (IsLoading() || !Painter_)
        return StoredPageRect_.value_or(GetControlLocalRect(this));
    return NormalizeRect(Painter_->GetPageClientRect());
}

void TcxCustomTabControl::AdjustClientRect(TRect& rect) {
    rect = GetPageRect();
}

TcxCustomTabControl::TTabRange TcxCustomTabControl::GetShownTabRange() const {
    if (Layout_.FirstShownTab < 0 || Layout_.RowCount == 0)
        return {};
    return {Layout_.FirstShownTab, std::min(Layout_.LastShownTab, Tabs_->VisibleTabCount() - 1)};
}

std::vector<TcxCustomTabControl::TTabRange> TcxCustomTabControl::BuildLineIndexBounds() const {
    std::vector<TTabRange> rows(size_t(Layout_.RowCount), {-1, -1});
    const TTabRange shown = GetShownTabRange();
    for (int i = shown.First; i <= shown.Last; ++i) {
        TTabRange& row = rows.at(size_t(Tabs_->GetVisibleTab(i)->Row()));
        if (row.First < 0)
            row.First = i;
        row.Last = i;
    }
    return rows;
}

TRect TcxCustomTabControl::GetTabsAreaOfTab(int visibleIndex) const {
    const bool isNear = Tabs_->GetVisibleTab(visibleIndex)->Row() < Layout_.NearSideRowCount;
    return isNear ? Layout_.TopLeftTabsArea : Layout_.BottomRightTabsArea;
}

// What changes the layout from outside

void TcxCustomTabControl::CreateHandle() {
    WhileAlive(
        this, [&] { TcxControl::CreateHandle(); }, [&] { RequestLayout(); });
}

// The pages get their new size at once, not that of the old layout first.
void TcxCustomTabControl::WMSize(TMessage& message) {
    WhileAlive(
        this, [&] { SizesChanged(); }, [&] { TcxControl::WMSize(message); });
}

void TcxCustomTabControl::AfterFontChange() {
    WhileAlive(
        this, [&] { TcxControl::AfterFontChange(); }, [&] { SizesChanged(); });
}
