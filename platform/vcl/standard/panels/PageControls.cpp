#include "PageControls.h"

#include "Captions.h"
#include "Edges.h"
#include "Forms.h"
#include "Guards.h"
#include "Input.h"

// Sheets

TTabSheet::TTabSheet() {
    SetControlStyle(ControlStyle() | csAcceptsControls);
}

void TTabSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetAlign(alClient);
}

TPageControl* TTabSheet::PageControl() const {
    return qobject_cast<TPageControl*>(Parent());
}

void TTabSheet::SetPageControl(TPageControl* pageControl) {
    SetParent(pageControl);
}

void TTabSheet::SetParent(TWinControl* parent) {
    if (parent == Parent())
        return;
    const QPointer<TTabSheet> self = this;
    const QPointer<TWinControl> target = parent;
    InAnyCase(
        [&] {
            if (TPageControl* old = PageControl())
                old->RemovePage(this);
        },
        [&] {
            if (self && qobject_cast<TPageControl*>(target))
                SetVisible(false); // until it is the active page
            if (self)
                TCustomControl::SetParent(target);
            if (TPageControl* pageControl = self ? PageControl() : nullptr)
                pageControl->InsertPage(this);
        });
}

int TTabSheet::PageIndex() const {
    for (int i = 0; PageControl() && i < PageControl()->PageCount(); ++i)
        if (PageControl()->Pages(i) == this)
            return i;
    return -1;
}

void TTabSheet::SetPageIndex(int index) {
    if (PageControl())
        PageControl()->MovePage(this, index);
}

void TTabSheet::SetTabVisible(bool visible) {
    if (visible == TabVisible_)
        return;
    TabVisible_ = visible;
    TPageControl* pageControl = PageControl();
    if (!pageControl || IsLoading())
        return;
    pageControl->Invalidate();
    if (!visible && pageControl->ActivePage() == this)
        pageControl->SetActivePage(pageControl->NextPage(this, true));
    else if (visible && !pageControl->ActivePage())
        pageControl->SetActivePage(this);
}

bool TTabSheet::StoresProperty(const QByteArray& name) const {
    return name != "Visible" && TCustomControl::StoresProperty(name);
}

void TTabSheet::CMShowingChanged(TMessage& message) {
    const DestroyGuard guard(this);
    TCustomControl::CMShowingChanged(message);
    if (!guard.Fired())
        (Visible() ? OnShow : OnHide)(this);
}

void TTabSheet::CMTextChanged(TMessage& message) {
    TCustomControl::CMTextChanged(message);
    if (PageControl())
        PageControl()->Invalidate();
}

// Pages

TPageControl::TPageControl() {
    SetControlStyle(csCaptureMouse | csDoubleClicks | csOpaque);
}

void TPageControl::Create(TComponent* owner) {
    TInputControl::Create(owner);
    SetBounds(0, 0, 289, 193);
    SetColor(clBtnFace);
    SetTabStop(true);
}

void TPageControl::Destroy() {
    Pages_.clear();
    ActivePage_ = nullptr;
    TInputControl::Destroy();
}

void TPageControl::Loaded() {
    TInputControl::Loaded();
    if (!ActivePage_)
        SetActivePage(NextPage(nullptr, true));
}

void TPageControl::InsertPage(TTabSheet* page) {
    Pages_.push_back(page);
    Invalidate();
    if (!ActivePage_ && page->TabVisible() && !IsLoading())
        SetActivePage(page);
}

static bool HasFocusInside(const TWinControl* page) {
    const TForm* form = GetParentForm(page);
    return form && page->ContainsControl(form->ActiveControl());
}

void TPageControl::RemovePage(TTabSheet* page) {
    const QPointer<TPageControl> self = this;
    const auto turn = [&] {
        const QPointer<TTabSheet> next = NextPage(page, true);
        const bool hadFocus = HasFocusInside(page);
        const DestroyGuard guard(this);
        page->SetVisible(false); // a focused control there gets its exit, but can't refuse
        if (guard.Fired())
            return;
        SetActivePage(next == page ? nullptr : next.data());
        if (hadFocus && !guard.Fired() && ActivePage_ && ActivePage_ != page)
            ActivePage_->SelectFirst();
    };
    InAnyCase(
        [&] {
            if (page == ActivePage_ && !IsDestroying())
                turn();
        },
        [&] {
            if (!self)
                return;
            if (page == ActivePage_)
                ActivePage_ = nullptr;
            std::erase(Pages_, page);
            Invalidate();
        });
}

void TPageControl::MovePage(TTabSheet* page, int index) {
    std::erase(Pages_, page);
    Pages_.insert(Pages_.begin() + std::clamp(index, 0, PageCount()), page);
    Invalidate();
}

int TPageControl::ActivePageIndex() const {
    return ActivePage_ ? ActivePage_->PageIndex() : -1;
}

void TPageControl::SetActivePageIndex(int index) {
    SetActivePage(index >= 0 && index < PageCount() ? Pages(index) : nullptr);
}

void TPageControl::SetActivePage(TTabSheet* page) {
    if (page == ActivePage_ || (page && page->PageControl() != this))
        return;
    const bool hadFocus = ActivePage_ && HasFocusInside(ActivePage_);
    const DestroyGuard guard(this);
    const QPointer<TTabSheet> wanted = page;
    const bool asks = hadFocus && CanFocus();
    if (asks) // also while the form is hidden
        GetParentForm(this)->SetActiveControl(this);
    if (guard.Fired() || (page && !(wanted && wanted->PageControl() == this)))
        return;
    if (asks && ActivePage_ && HasFocusInside(ActivePage_)) // the control there keeps the focus
        return;
    const QPointer<TTabSheet> old = std::exchange(ActivePage_, page);
    Invalidate();
    InAnyCase(
        [&] {
            if (page)
                page->SetVisible(true);
        },
        [&] {
            if (old && !guard.Fired() && old != ActivePage_) // else a handler has turned back to it
                old->SetVisible(false);
        });
    if (hadFocus && !guard.Fired() && ActivePage_)
        ActivePage_->SelectFirst();
}

void TPageControl::ShowControl(TControl* child) {
    const auto turn = [&] {
        if (auto* page = qobject_cast<TTabSheet*>(child))
            SetActivePage(page);
    };
    WhileAlive(this, turn, [&] { TInputControl::ShowControl(child); });
}

TTabSheet* TPageControl::NextPage(TTabSheet* page, bool forward) const {
    const int count = PageCount();
    const int start = page ? page->PageIndex() : (forward ? -1 : count);
    for (int step = 1; step <= count; ++step) {
        TTabSheet* next = Pages((start + (forward ? step : count - step) + count) % count);
        if (next->TabVisible())
            return next;
    }
    return nullptr;
}

void TPageControl::SelectNextPage(bool forward) {
    ChoosePage(NextPage(ActivePage_, forward));
}

void TPageControl::ChoosePage(TTabSheet* page) {
    if (!page || page == ActivePage_)
        return;
    const DestroyGuard guard(this);
    const TTabSheet* old = ActivePage_;
    SetActivePage(page);
    if (!guard.Fired() && ActivePage_ != old)
        OnChange(this);
}

// Keys and mouse

void TPageControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TInputControl::MouseDown(button, shift, x, y);
    for (int i = 0; !guard.Fired() && button == mbLeft && i < PageCount(); ++i)
        if (TabRect(i).Contains({x, y}))
            return ChoosePage(Pages(i));
}

void TPageControl::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS;
}

void TPageControl::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TInputControl::KeyDown(key, shift);
    if (!guard.Fired() && (key == VK_LEFT || key == VK_RIGHT))
        SelectNextPage(key == VK_RIGHT);
}

void TPageControl::CMDialogKey(TMessage& message) {
    const DestroyGuard guard(this);
    TInputControl::CMDialogKey(message); // page controls in the pages come first
    const bool isMeant =
        message.Key == VK_TAB && message.Shift.testFlag(ssCtrl) && !message.Shift.testFlag(ssAlt);
    if (guard.Fired() || message.Result != 0 || !isMeant)
        return;
    const TForm* form = GetParentForm(this);
    if (!form || !ContainsControl(form->ActiveControl()))
        return;
    message.Result = 1;
    SelectNextPage(!message.Shift.testFlag(ssShift));
}

void TPageControl::CMDialogChar(TMessage& message) {
    for (TTabSheet* page : Pages_)
        if (page->TabVisible() && IsAccelerator(message.Char, page->Caption()) && CanFocus()) {
            message.Result = 1;
            return ChoosePage(page);
        }
    TInputControl::CMDialogChar(message);
}

void TPageControl::WMSetFocus(TMessage& message) {
    Invalidate();
    TInputControl::WMSetFocus(message);
}

void TPageControl::WMKillFocus(TMessage& message) {
    Invalidate();
    TInputControl::WMKillFocus(message);
}

// Layout and painting

namespace {
constexpr int TabPadding = 7;   // left and right of the text
constexpr int ActiveGrowth = 2; // the active tab overlaps its neighbours
constexpr int PageInset = 4;
} // namespace

void TPageControl::CMFontChanged(TMessage& message) {
    TInputControl::CMFontChanged(message);
    Realign();
}

int TPageControl::TabHeight() const {
    return const_cast<TPageControl*>(this)->Canvas().TextMetrics().Height + 8;
}

TRect TPageControl::TabRect(int pageIndex) const {
    if (!Pages(pageIndex)->TabVisible())
        return {};
    TCanvas& canvas = const_cast<TPageControl*>(this)->Canvas();
    int left = ActiveGrowth;
    for (int i = 0;; ++i) {
        const TTabSheet* page = Pages(i);
        const int width = MeasureCaption(canvas, page->Caption()).Width + 2 * TabPadding;
        if (i == pageIndex) {
            const TRect tab{left, ActiveGrowth, left + width, TabHeight()};
            return page == ActivePage_ ? tab.Inflated(ActiveGrowth, 0) : tab;
        }
        if (page->TabVisible())
            left += width;
    }
}

void TPageControl::AdjustClientRect(TRect& rect) {
    TInputControl::AdjustClientRect(rect);
    rect.Top += TabHeight();
    rect = rect.Inflated(-PageInset, -PageInset);
}

void TPageControl::Paint() {
    for (TTabSheet* page : Pages_)
        if (page != ActivePage_ && page->TabVisible())
            PaintTab(page);
    TRect body = ClientRect();
    body.Top += TabHeight();
    DrawEdge(Canvas(), body, EDGE_RAISED, BF_RECT | BF_SOFT);
    if (ActivePage_ && ActivePage_->TabVisible())
        PaintTab(ActivePage_);
}

// The active tab is higher and opens into the page.
void TPageControl::PaintTab(TTabSheet* page) {
    const bool isActive = page == ActivePage_;
    TRect tab = TabRect(page->PageIndex());
    if (isActive) {
        tab.Top -= ActiveGrowth;
        tab.Bottom += 1;
    }
    TCanvas& canvas = Canvas();
    canvas.Brush.SetColor(clBtnFace);
    canvas.FillRect({tab.Left + 1, tab.Top + 1, tab.Right - 1, tab.Bottom});
    const auto line = [&](TColor color, std::vector<TPoint> points) {
        canvas.Pen.Color = color;
        canvas.Polyline(points);
    };
    const int right = tab.Right - 1;
    line(
        clBtnHighlight,
        {{tab.Left, tab.Bottom - 1}, {tab.Left, tab.Top + 2}, {tab.Left + 2, tab.Top}, {right - 1, tab.Top}});
    line(clBtnShadow, {{right - 1, tab.Top + 2}, {right - 1, tab.Bottom}});
    line(cl3DDkShadow, {{right - 1, tab.Top + 1}, {right, tab.Top + 2}, {right, tab.Bottom}});

    const TRect text{tab.Left, tab.Top + 1, tab.Right, tab.Bottom - (isActive ? 1 : 0)};
    DrawCaption(canvas, page->Caption(), text, TextDirection().Flags(taCenter) | DT_VCENTER | DT_SINGLELINE,
                Enabled() && page->Enabled());
    if (isActive && Focused())
        canvas.DrawFocusRect({tab.Left + 3, tab.Top + 3, tab.Right - 3, tab.Bottom - 1});
}
