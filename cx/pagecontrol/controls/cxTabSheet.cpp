#include "cxPageControl.h"

#include "Borders.h"
#include "ChildNotices.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "UsableSize.h"
#include "cxPCPainters.h"
#include "dxThemeConsts.h"
#include "dxThemeManager.h"

TcxTabSheet::TcxTabSheet() {
    SetControlStyle(ControlStyle() | csAcceptsControls);
    StartHidden();
}

void TcxTabSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetAlign(alClient);
}

// The next page shows before this one loses the focus, and so gets it.
void TcxTabSheet::BeforeDestruction() {
    if (PageControl() && !PageControl()->IsGoing())
        DespiteErrors([this] { PageControl()->RemovePage(this); });
    TCustomControl::BeforeDestruction();
}

TcxPageControl* TcxTabSheet::PageControl() const {
    return qobject_cast<TcxPageControl*>(Parent());
}

void TcxTabSheet::SetPageControl(TcxPageControl* pageControl) {
    SetParent(pageControl);
}

// Also called while the page is being destroyed.
void TcxTabSheet::SetParent(TWinControl* parent) {
    if (parent == Parent())
        return;
    const QPointer<TcxTabSheet> self = this;
    const QPointer<TWinControl> target = parent;
    if (TcxPageControl* old = PageControl()) {
        const auto leave = [&] {
            if (self && Parent() == old && PageIndex() < 0)
                TCustomControl::SetParent(nullptr);
        };
        InAnyCase([&] { old->RemovePage(this); }, leave);
        if (!self || Parent()) // a handler has put it elsewhere
            return;
    }
    if (self && qobject_cast<TcxPageControl*>(target))
        SetVisible(false); // until it is the active page
    if (self)
        TCustomControl::SetParent(target);
    if (self && PageControl() && PageIndex() < 0)
        PageControl()->InsertPage(this);
}

void TcxTabSheet::WndProc(TMessage& message) {
    if (message.Msg == CM_CHILDCHANGED && DockedClient_ && message.Object == DockedClient_)
        FollowDockedClient(int(message.Value));
    else
        TCustomControl::WndProc(message);
}

int TcxTabSheet::PageIndex() const {
    for (int i = 0; PageControl() && i < PageControl()->PageCount(); ++i)
        if (PageControl()->Pages(i) == this)
            return i;
    return -1;
}

void TcxTabSheet::SetPageIndex(int index) {
    if (PageIndex() >= 0)
        PageControl()->MovePage(this, index);
}

// What the tab shows of the page

void TcxTabSheet::UpdateTab() {
    if (PageIndex() >= 0) // else it is being removed
        PageControl()->UpdateTab(this);
}

void TcxTabSheet::SetHighlighted(bool highlighted) {
    if (std::exchange(Highlighted_, highlighted) != highlighted)
        UpdateTab();
}

void TcxTabSheet::SetImageIndex(int index) {
    if (std::exchange(ImageIndex_, index) != index)
        UpdateTab();
}

void TcxTabSheet::SetTabVisible(bool visible) {
    if (std::exchange(TabVisible_, visible) != visible)
        UpdateTab();
}

void TcxTabSheet::CMEnabledChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMEnabledChanged(message); }, [&] { EnabledChanged(); });
}

void TcxTabSheet::CMTextChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMTextChanged(message); }, [&] { TextChanged(); });
}

// Showing

void TcxTabSheet::CMShowingChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMShowingChanged(message); }, [&] { ShowingChanged(); });
}

// A page shows even if its OnShow raises. For the page that is active when a form opens, OnShow comes before
// the form's window is seen.
void TcxTabSheet::ShowingChanged() {
    if (!IsGoing())
        DespiteErrors([this] { Visible() ? DoShow() : DoHide(); });
}

void TcxTabSheet::SetBorderWidth(int width) {
    width = UsableSize(width);
    if (std::exchange(BorderWidth_, width) != width)
        BorderChanged(*this);
}

// The border is an empty margin outside of the client area.
void TcxTabSheet::WMNCCalcSize(TMessage& message) {
    *message.Insets = {BorderWidth_, BorderWidth_, BorderWidth_, BorderWidth_};
}

void TcxTabSheet::WMNCPaint(TMessage& message) {
    if (!DrawPane(*message.Context, 0))
        PaintMargin(*this, *message.Context);
}

void TcxTabSheet::WMEraseBkgnd(TMessage& message) {
    if (DrawPane(*message.Context, BorderWidth_))
        message.Result = 1;
    else
        TCustomControl::WMEraseBkgnd(message);
}

// The visual style draws one pane behind all of the page's frame; this is the part of it that lies here.
// The context begins so far inside the page. False: no visual style draws it.
bool TcxTabSheet::DrawPane(TDeviceContext& context, int inset) const {
    const TcxPageControl* pages = PageControl();
    const HTHEME theme = pages && pages->Painter()->IsNativePainting() ? AcquireThemeHandle(totTab) : NoTheme;
    if (theme == NoTheme)
        return false;
    const TRect frame = pages->Painter()->GetPageFrameRect().Inflated(2, 2);
    TCanvas target(context);
    TcxCanvas canvas(target);
    CallDrawThemeBackground({.Theme = theme, .Part = TABP_PANE}, canvas,
                            frame.Moved(-Left() - inset, -Top() - inset));
    return true;
}

void TcxTabSheet::WMWindowPosChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::WMWindowPosChanged(message); }, [&] { Invalidate(); });
}

// Whether it shows is up to its page control.
bool TcxTabSheet::StoresProperty(const QByteArray& name) const {
    return name != "Visible" && TCustomControl::StoresProperty(name);
}
