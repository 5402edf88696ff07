#include "cxTabs.h"

#include "Exceptions.h"
#include "cxControlRoutines.h"
#include "cxPCPainters.h"
#include "cxPCTexts.h"

#include <algorithm>

// One tab

void TcxTab::Create(TcxTabs* owner, int index, const QString& caption) {
    Tabs_ = owner;
    Index_ = index;
    ImageIndex_ = index;
    Caption_ = caption;
}

TPersistent* TcxTab::GetOwner() const {
    return Tabs_;
}

bool TcxTab::StoresProperty(const QByteArray& name) const {
    return (name != "ImageIndex" || ImageIndex_ != Index_) && TPersistent::StoresProperty(name);
}

TcxCustomTabControl& TcxTab::Control() const {
    return Tabs_->Control();
}

int TcxTab::GetVisibleIndex() const {
    return Tabs_->VisibleTabs().IndexOf(Index_);
}

void TcxTab::Changed(TcxTabChange change) {
    Tabs_->NotifyChanged(GetVisibleIndex(), change);
}

template <class T>
void TcxTab::Change(T& setting, T value, TcxTabChange change) {
    if (std::exchange(setting, value) != value && IsShown())
        Changed(change);
}

void TcxTab::SetCaption(const QString& caption) {
    if (caption == Caption_)
        return;
    Caption_ = caption;
    if (!Visible_ || Control().IsHeldBack())
        return;
    if (Control().UpdateTabWidth(*this))
        Changed(TcxTabChange::Layout);
    else if (IsShown())
        Changed(TcxTabChange::Content);
}

QString TcxTab::DisplayCaption() const {
    return StripAccelChar(Caption_);
}

void TcxTab::SetEnabled(bool enabled) {
    Change(Enabled_, enabled, TcxTabChange::Enabled);
    Control().UpdateHotTrack(CurrentShiftState()); // the mouse may be on it
}

void TcxTab::SetHighlighted(bool highlighted) {
    Change(Highlighted_, highlighted, TcxTabChange::Highlighted);
}

void TcxTab::SetImageIndex(int index) {
    Change(ImageIndex_, std::max(index, -1), TcxTabChange::Content);
}

// Only some painters show several selected tabs. With the others only the current tab can be selected.
void TcxTab::SetSelected(bool selected) {
    TcxCustomTabControl& control = Control();
    if (selected == Selected_)
        return;
    if (selected && !control.IsLoading()) {
        if (!control.PainterDescription().AllowsMultiSelect) {
            if (control.TabIndex() != Index_)
                return;
        } else if (std::ranges::any_of(Tabs_->Tabs_, [](const auto& tab) { return tab->Selected_; })) {
            control.SetMultiSelect(true);
        }
    }
    Change(Selected_, selected, TcxTabChange::Selected);
}

void TcxTab::SetVisible(bool visible) {
    if (visible == Visible_)
        return;
    Visible_ = visible;
    if (!visible)
        return Hide();
    Tabs_->VisibleTabs_.Add(Index_);
    Changed(TcxTabChange::Layout);
}

// When the current tab is hidden, the next visible one becomes the current one, or else the last.
void TcxTab::Hide() {
    TcxTabs& tabs = *Tabs_; // the tab may go meanwhile
    TcxCustomTabControl& control = Control();
    const DestroyGuard guard(&control);
    tabs.VisibleTabs_.Remove(Index_);
    tabs.NotifyChanged(-1, TcxTabChange::Layout);
    if (guard.Fired() || control.IsHeldBack() || !control.HiddenTabIsNeverCurrent())
        return;
    if (control.TabIndex() < 0 || tabs.GetTab(control.TabIndex())->Visible())
        return;
    control.UpdateCurrentVisibleIndex();
    if (control.CurrentVisibleIndex() >= 0)
        control.SetTabIndex(tabs.VisibleTabs().GetTab(control.CurrentVisibleIndex()));
}

// State

bool TcxTab::IsHot() const {
    return Control().HotTab_ == this;
}

bool TcxTab::IsPressed() const {
    return Control().PressedTab_ == this;
}

bool TcxTab::IsFocused() const {
    return Control().FocusedTab_ == this;
}

bool TcxTab::IsMainTab() const {
    return Visible_ && Control().CurrentVisibleIndex() == GetVisibleIndex();
}

bool TcxTab::IsEffectivelyEnabled() const {
    return Control().Enabled() && Enabled_;
}

int TcxTab::GetImageIndex() const {
    return Control().GetTabImageIndex(Index_);
}

// Place

const TcxPCTabPlace& TcxTab::Place() const {
    static constexpr TcxPCTabPlace none;
    const std::vector<TcxPCTabPlace>& places = Control().Layout().Tabs;
    const size_t index = size_t(GetVisibleIndex());
    return index < places.size() ? places[index] : none;
}

TcxTabPosition TcxTab::GetSide() const {
    const bool isNear = Row() < Control().Layout().NearSideRowCount;
    if (TcxPCAxis::Along(Control().TabPosition()).IsVertical())
        return isNear ? tpLeft : tpRight;
    return isNear ? tpTop : tpBottom;
}

bool TcxTab::TextHeadsToPage() const {
    switch (Control().Arrangement().TextRotation()) {
    case TcxPCRotation::CounterClockwise:
        return GetSide() == tpRight;
    case TcxPCRotation::Clockwise:
        return GetSide() == tpLeft;
    case TcxPCRotation::None:
    case TcxPCRotation::Half:
        break;
    }
    return GetSide() == tpBottom;
}

TRect TcxTab::GetNormalRect() const {
    const TcxCustomTabControl& control = Control();
    const int length = control.Rotate() ? control.Layout().RowDepth : Width();
    const int height = control.LayoutInput_.TabHeight;
    const TSize size = control.Arrangement().IsVerticalTab() ? TSize{height, length} : TSize{length, height};
    return TRect::Bounds(Origin().X, Origin().Y, size.Width, size.Height);
}

TRect TcxTab::GetFullRect() const {
    return OffsetRectByCorrection(GetNormalRect(),
                                  Control().Painter()->GetTabRectCorrection(GetVisibleIndex()));
}

TRect TcxTab::GetVisibleRect() const {
    const int visibleIndex = GetVisibleIndex();
    const TcxCustomTabControl::TTabRange shown = Control().GetShownTabRange();
    if (visibleIndex < 0 || visibleIndex < shown.First || visibleIndex > shown.Last)
        return {};
    return GetFullRect().Intersected(Control().GetTabsAreaOfTab(visibleIndex));
}

// The visible tabs

int TcxVisibleTabList::GetTab(int visibleIndex) const {
    if (visibleIndex >= 0 && visibleIndex < Count())
        return Tabs_[size_t(visibleIndex)];
    const QString method = QStringLiteral("TcxVisibleTabList.GetTab: ");
    if (Tabs_.empty())
        throw Exception(method + ResolveResourceString(NoVisibleTabsText));
    throw Exception(method + ResolveResourceString(TabVisibleIndexText).arg(visibleIndex).arg(Count() - 1));
}

bool TcxVisibleTabList::Find(int tabIndex, int& position) const {
    const auto found = std::ranges::lower_bound(Tabs_, tabIndex);
    position = int(found - Tabs_.begin());
    return found != Tabs_.end() && *found == tabIndex;
}

int TcxVisibleTabList::IndexOf(int tabIndex) const {
    int position;
    return Find(tabIndex, position) ? position : -1;
}

void TcxVisibleTabList::Add(int tabIndex) {
    int position;
    if (!Find(tabIndex, position))
        Tabs_.insert(Tabs_.begin() + position, tabIndex);
}

void TcxVisibleTabList::Remove(int tabIndex) {
    std::erase(Tabs_, tabIndex);
}

void TcxVisibleTabList::Rebuild(const TcxTabs& tabs) {
    Tabs_.clear();
    for (int i = 0; i < tabs.Count(); ++i)
        if (tabs.GetTab(i)->Visible())
            Tabs_.push_back(i);
}

// All tabs

void TcxTabs::Create(TcxCustomTabControl* control) {
    Control_ = control;
}

TPersistent* TcxTabs::GetOwner() const {
    return Control_;
}

void TcxTabs::Destroy() {
    Tabs_.clear();
    TStrings::Destroy();
}

void TcxTabs::Error(const char* method, int index) const {
    throw Exception(QStringLiteral("TcxTabs.%1: ").arg(method) +
                    ResolveResourceString(TabIndexText).arg(index));
}

QString TcxTabs::Get(int index) const {
    if (index < 0 || index >= Count())
        Error("Get", index);
    return GetTab(index)->Caption();
}

void TcxTabs::Put(int index, const QString& text) {
    GetTab(index)->SetCaption(text);
}

QObject* TcxTabs::GetObject(int index) const {
    return GetTab(index)->Object_;
}

void TcxTabs::PutObject(int index, QObject* object) {
    GetTab(index)->Object_ = object;
}

TcxTab* TcxTabs::GetTab(int index) const {
    if (index < 0 || index >= Count())
        Error("GetTab", index);
    return Tabs_[size_t(index)].get();
}

TcxTab* TcxTabs::GetVisibleTab(int visibleIndex) const {
    if (visibleIndex < 0 || visibleIndex >= VisibleTabCount())
        throw Exception(
            QStringLiteral("TcxTabs.GetVisibleTab: ") +
            ResolveResourceString(TabVisibleIndexText).arg(visibleIndex).arg(VisibleTabCount() - 1));
    return GetTab(VisibleTabs_.GetTab(visibleIndex));
}

// The current tab stays current where it moves.
void TcxTabs::Insert(int index, const QString& text, QObject* object) {
    if (index < 0 || index > Count())
        Error("Insert", index);
    Tabs_.insert(Tabs_.begin() + index, NewOwned<TcxTab>(this, index, text));
    Tabs_[size_t(index)]->Object_ = object;
    int& current = Control_->TabIndex_;
    if (!Control_->IsLoading()) {
        if (current >= index)
            ++current;
        else if (current < 0 && Count() == 1)
            current = 0;
    }
    TabsChanged(index);
}

void TcxTabs::Delete(int index) {
    if (index < 0 || index >= Count())
        Error("Delete", index);
    const Owned<TcxTab> tab = std::move(Tabs_[size_t(index)]); // freed when the others are in order
    Tabs_.erase(Tabs_.begin() + index);
    int& current = Control_->TabIndex_;
    if (!Control_->IsLoading() && (current > index || current >= Count()))
        --current;
    TabsChanged(index);
}

void TcxTabs::Clear() {
    const std::vector<Owned<TcxTab>> tabs = std::move(Tabs_);
    Tabs_.clear();
    if (!Control_->IsLoading())
        Control_->TabIndex_ = -1;
    TabsChanged(0);
}

void TcxTabs::Move(int from, int to) {
    if (from < 0 || from >= Count())
        Error("Move", from);
    if (to < 0 || to >= Count())
        Error("Move", to);
    int& current = Control_->TabIndex_;
    const TcxTab* currentTab = current >= 0 && current < Count() ? GetTab(current) : nullptr;
    const auto first = Tabs_.begin();
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    const int start = std::min(from, to);
    for (int i = start; i <= std::max(from, to); ++i)
        if (Tabs_[size_t(i)].get() == currentTab)
            current = i;
    TabsChanged(start);
}

void TcxTabs::TabsChanged(int from) {
    for (int i = from; i < Count(); ++i)
        Tabs_[size_t(i)]->Index_ = i;
    VisibleTabs_.Rebuild(*this);
    NotifyChanged(-1, TcxTabChange::Layout);
}

void TcxTabs::NotifyChanged(int visibleIndex, TcxTabChange change) {
    if (Control_->IsHeldBack() || UpdateCount() > 0)
        return;
    if (visibleIndex < 0 || change == TcxTabChange::Layout)
        Control_->SizesChanged();
    else
        Control_->Painter()->TabChanged(visibleIndex, change);
}

void TcxTabs::SetUpdateState(bool updating) {
    if (!updating)
        NotifyChanged(-1, TcxTabChange::Layout);
}
