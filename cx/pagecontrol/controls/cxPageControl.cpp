#include "cxPageControl.h"

#include "Exceptions.h"
#include "Forms.h"
#include "Guards.h"
#include "cxPCTexts.h"

void TcxPageControl::Create(TComponent* owner) {
    TcxCustomTabControl::Create(owner);
    SetControlStyle(ControlStyle() & ~csAcceptsControls);
}

void TcxPageControl::Destroy() {
    Pages_.clear();
    ActivePage_ = LeftPage_ = nullptr;
    TcxCustomTabControl::Destroy();
}

// Pages come and go

// Also false for a page that is being removed.
bool TcxPageControl::HasPage(const TcxTabSheet* page) const {
    return std::ranges::count(Pages_, page) > 0;
}

void TcxPageControl::InsertPage(TcxTabSheet* page) {
    const DestroyGuard guard(this);
    const QPointer<TcxTabSheet> inserted = page;
    Pages_.push_back(page);
    if (IsLoading() && StoredPageRect())
        page->SetBoundsRect(*StoredPageRect());
    const auto isHere = [&] { return !guard.Fired() && HasPage(inserted); };
    const auto addTab = [&] {
        Tabs()->Add(page->Caption());
        if (isHere())
            UpdateTab(page);
    };
    InAnyCase(addTab, [&] {
        if (isHere() && !IsLoading() && !HasPage(ActivePage_))
            SetActivePage(page);
    });
}

// Without OnPageChanging: the page goes in any case. It stays the active one until the next one shows.
void TcxPageControl::RemovePage(TcxTabSheet* page) {
    const int index = page->PageIndex();
    if (page == LeftPage_)
        LeftPage_ = nullptr;
    if (index < 0 || IsDestroying()) { // all go, or it is on its way already
        std::erase(Pages_, page);
        if (page == ActivePage_)
            ActivePage_ = nullptr;
        return;
    }
    const bool wasActive = page == ActivePage_;
    const QPointer<TcxTabSheet> next = FindNextPage(page, true, !IsDesigning());
    Pages_.erase(Pages_.begin() + index);
    page->SetTabOrder(0); // before the next page, where its focus will go on
    const DestroyGuard guard(this);
    InAnyCase([&] { Tabs()->Delete(index); },
              [&] {
                  if (!guard.Fired() && wasActive && !HasPage(ActivePage_))
                      WithItsTab([&] { SwitchTo(HasPage(next) ? next : nullptr, /*takesFocus*/ false); });
              });
}

void TcxPageControl::MovePage(TcxTabSheet* page, int index) {
    if (index >= PageCount())
        throw EListError(ResolveResourceString(PageIndexText).arg(index).arg(PageCount() - 1));
    if (index < 0)
        throw EListError(index);
    const int old = page->PageIndex();
    if (index == old)
        return;
    const DestroyGuard guard(this);
    const QPointer<TcxTabSheet> moved = page;
    Pages_.erase(Pages_.begin() + old);
    Pages_.insert(Pages_.begin() + index, page);
    Tabs()->Move(old, index);
    if (guard.Fired() || !moved || IsLoading())
        return;
    const auto show = [&] {
        if (moved->TabVisible())
            SetActivePage(moved);
    };
    WhileAlive(this, show, [&] { MakeTabVisible(CurrentVisibleIndex()); });
}

void TcxPageControl::FillTab(TcxTabSheet* page) {
    const QPointer<TcxTab> tab = Tabs()->GetTab(page->PageIndex());
    const bool visible = page->TabVisible();
    tab->SetCaption(page->Caption());
    if (tab)
        tab->SetEnabled(page->Enabled());
    if (tab)
        tab->SetImageIndex(page->ImageIndex());
    if (tab)
        tab->SetHighlighted(page->Highlighted());
    if (tab)
        tab->SetVisible(visible); // may show another page
}

void TcxPageControl::UpdateTab(TcxTabSheet* page) {
    if (IsHeldBack() || page->PageIndex() >= Tabs()->Count())
        return;
    const DestroyGuard guard(this);
    InAnyCase([&] { FillTab(page); },
              [&] {
                  if (guard.Fired() || page != ActivePage_)
                      return;
                  const int tab = TabIndex();
                  ShowTabOf(page);
                  if (!guard.Fired() && TabIndex() != tab)
                      PageChanged();
              });
}

void TcxPageControl::ImagesChanged() {
    for (int i = 0; i < std::min(PageCount(), Tabs()->Count()); ++i)
        Tabs()->GetTab(i)->SetImageIndex(Pages(i)->ImageIndex());
    TcxCustomTabControl::ImagesChanged();
}

void TcxPageControl::Loaded() {
    for (TcxTabSheet* page : Pages_)
        FillTab(page);
    const DestroyGuard guard(this);
    TcxCustomTabControl::Loaded();
    if (guard.Fired() || !ActivePage_ || ActivePage_->Enabled() || IsDesigning())
        return;
    const TUpdateLock lock(*this);
    SetActivePage(nullptr);
}

// The active page

bool TcxPageControl::CanChange(int newTabIndex) {
    const DestroyGuard guard(this);
    if (!TcxCustomTabControl::CanChange(newTabIndex) || guard.Fired())
        return false;
    return newTabIndex < 0 || newTabIndex >= PageCount() || CanChangeToPage(Pages(newTabIndex));
}

bool TcxPageControl::CanChangeToPage(TcxTabSheet* page) {
    bool allowed = true;
    if (!IsUpdateLocked())
        OnPageChanging(this, page, allowed);
    return allowed;
}

// The user has chosen a tab.
void TcxPageControl::Change() {
    const DestroyGuard guard(this);
    const int index = TabIndex();
    if (index >= 0) {
        const TUpdateLock lock(*this);
        ShowCurrentPage();
    }
    if (!guard.Fired() && TabIndex() == index)
        TcxCustomTabControl::Change();
}

void TcxPageControl::ShowCurrentPage() {
    SetActivePage(TabIndex() < 0 ? nullptr : Pages(TabIndex()));
}

void TcxPageControl::ShowTabOf(TcxTabSheet* page) {
    const TUpdateLock lock(*this);
    SetTabIndex(page && page->TabVisible() ? page->PageIndex() : -1);
}

void TcxPageControl::SetActivePage(TcxTabSheet* page) {
    if (!page || HasPage(page))
        WithItsTab([&] { ChangeActivePage(page); });
}

// Makes the change. Even if that raises, the tab of the active page is the current one afterwards.
template <class TChange>
void TcxPageControl::WithItsTab(TChange change) {
    const DestroyGuard guard(this);
    InAnyCase(change, [&] {
        if (!guard.Fired())
            ShowTabOf(ActivePage_);
    });
}

void TcxPageControl::ChangeActivePage(TcxTabSheet* page) {
    if (page == ActivePage_)
        return;
    const DestroyGuard guard(this);
    const QPointer<TcxTabSheet> wanted = page;
    const TcxTabSheet* old = ActivePage_;
    const auto isOutdated = [&] { return guard.Fired() || ActivePage_ != old || (page && !HasPage(wanted)); };
    if (!CanChangeToPage(page) || isOutdated())
        return;
    const TForm* form = GetParentForm(this);
    const bool hadFocus = old && form && old->ContainsControl(form->ActiveControl());
    if ((!hadFocus || TakeFocusFrom(ActivePage_)) && !isOutdated())
        SwitchTo(page, hadFocus);
}

// Moves the focus to the page itself until the next page shows. False: the focused control refuses to lose
// it.
bool TcxPageControl::TakeFocusFrom(TcxTabSheet* page) {
    const DestroyGuard guard(this);
    GetParentForm(this)->SetActiveControl(page);
    return !guard.Fired() && HasActiveControl(page);
}

bool TcxPageControl::HasActiveControl(const TWinControl* control) const {
    const TForm* form = GetParentForm(this);
    return control && form && form->ActiveControl() == control;
}

void TcxPageControl::SwitchTo(TcxTabSheet* page, bool takesFocus) {
    const DestroyGuard guard(this);
    const QPointer<TcxTabSheet> old = ActivePage_;
    LeftPage_ = std::exchange(ActivePage_, page);
    const auto isActive = [&] { return !guard.Fired() && ActivePage_ == page; };
    const auto show = [&] {
        if (!page)
            return;
        page->BringToFront();
        page->SetVisible(true);
        if (!isActive() || !takesFocus || !HasActiveControl(old))
            return;
        TWinControl* next = page->CanFocus() ? static_cast<TWinControl*>(page) : this;
        if (next->CanFocus())
            GetParentForm(this)->SetActiveControl(next);
    };
    const auto hide = [&] {
        if (old && old->Parent() == this && old != ActivePage_)
            old->SetVisible(false);
    };
    InAnyCase(
        this, [&] { InAnyCase(this, show, hide); }, [&] { LeftPage_ = nullptr; });
    if (isActive())
        PageChanged();
    if (isActive() && takesFocus && HasActiveControl(page))
        page->SelectFirst();
}

void TcxPageControl::ShowControl(TControl* child) {
    const DestroyGuard guard(this);
    if (auto* page = qobject_cast<TcxTabSheet*>(child))
        SetActivePage(page);
    if (!guard.Fired())
        TcxCustomTabControl::ShowControl(child);
}

TcxTabSheet* TcxPageControl::FindNextPage(TcxTabSheet* current, bool forward, bool onlyTabVisible) const {
    const int count = PageCount();
    if (count == 0)
        return nullptr;
    const auto found = std::ranges::find(Pages_, current);
    if (found == Pages_.end())
        return forward ? Pages_.front() : Pages_.back();
    int index = int(found - Pages_.begin());
    do
        index = (index + (forward ? 1 : count - 1)) % count;
    while (Pages(index) != current && onlyTabVisible && !Pages(index)->TabVisible());
    return Pages(index);
}

void TcxPageControl::SelectNextPage(bool forward, bool onlyTabVisible) {
    SetActivePage(FindNextPage(ActivePage_, forward, onlyTabVisible));
}

// Focus

void TcxPageControl::SetFocusable(bool focusable) {
    Focusable_ = focusable;
    if (!focusable && Focused())
        if (TForm* form = GetParentForm(this))
            form->SelectNext(this, /*forward*/ true, /*checkTabStop*/ true);
}

void TcxPageControl::GetTabOrderList(std::vector<TWinControl*>& list) const {
    if (!Focusable_ && !list.empty() && list.back() == this)
        list.pop_back();
    TcxCustomTabControl::GetTabOrderList(list);
}

// Forms

void TcxPageControl::GetChildren(const std::function<void(TComponent*)>& visit, TComponent*) const {
    for (TcxTabSheet* page : Pages_)
        visit(page);
}

void TcxPageControl::SetChildOrder(TComponent* child, int order) {
    if (auto* page = qobject_cast<TcxTabSheet*>(child))
        page->SetPageIndex(order);
}
