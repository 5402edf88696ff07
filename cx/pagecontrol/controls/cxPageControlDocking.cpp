#include "cxDockDragObject.h"
#include "cxPageControl.h"

#include "Forms.h"
#include "Input.h"
#include "cxControlRoutines.h"

#include <QRegularExpression>

TcxTabSheet* TcxPageControl::FindDockedPage(const TControl* client) const {
    const auto found = std::ranges::find_if(
        Pages_, [&](const TcxTabSheet* page) { return client && page->DockedClient_ == client; });
    return found == Pages_.end() ? nullptr : *found;
}

TControl* TcxPageControl::GetDockClientAt(TPoint point) const {
    const int tab = HideTabs() ? -1 : TabAtPos(point);
    return tab < 0 ? nullptr : Pages(Tabs()->GetVisibleTab(tab)->Index())->DockedClient_.data();
}

TcxPageControl* TcxPageControl::DockSiteOf(const TControl* client) {
    auto* page = qobject_cast<TcxTabSheet*>(client->Parent());
    return page && page->DockedClient_ == client ? page->PageControl() : nullptr;
}

void TcxPageControl::DockClient(TControl* client) {
    if (FindDockedPage(client))
        return;
    const DestroyGuard guard(this);
    const QPointer<TControl> docked = client;
    if (TcxPageControl* old = DockSiteOf(client))
        old->UndockClient(client);
    if (guard.Fired() || !docked)
        return;
    const QPointer<TcxTabSheet> page = New<TcxTabSheet>(this);
    try {
        page->SetPageControl(this);
        if (page && docked)
            docked->SetParent(page);
        if (page && docked) {
            docked->SetAlign(alClient);
            page->DockedClient_ = docked;
            page->FreeNotification(docked);
        }
    } catch (...) {
        Free(page);
        throw;
    }
    if (guard.Fired() || !page || !docked || docked->Parent() != page)
        return Free(page);
    page->FollowDockedClient();
    if (!guard.Fired() && page && page->TabVisible())
        SetActivePage(page);
}

void TcxPageControl::UndockClient(TControl* client) {
    const QPointer<TcxTabSheet> page = FindDockedPage(client);
    if (!page)
        return;
    const QPointer<TControl> undocked = client;
    page->DockedClient_ = nullptr;
    undocked->SetAlign(alNone);
    if (undocked)
        undocked->SetParent(nullptr);
    Free(page);
}

// A tab has room for one line.
void TcxTabSheet::FollowDockedClient() {
    static const QRegularExpression lineEnd("[\r\n]");
    const DestroyGuard guard(this);
    if (qobject_cast<TForm*>(DockedClient_.data()))
        SetText(DockedClient_->Text().section(lineEnd, 0, 0));
    if (!guard.Fired() && DockedClient_)
        SetTabVisible(DockedClient_->Visible());
}

void TcxTabSheet::Notification(TComponent* component, TOperation operation) {
    TCustomControl::Notification(component, operation);
    if (operation == TOperation::Remove && component == DockedClient_ && !IsDestroying()) {
        DockedClient_ = nullptr;
        ReleaseLater(this);
    }
}

// The user

void TcxPageControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomTabControl::MouseDown(button, shift, x, y);
    TControl* client = guard.Fired() || button != mbLeft ? nullptr : GetDockClientAt({x, y});
    if (!client)
        return;
    if (shift.testFlag(ssDouble))
        UndockClient(client);
    else
        BeginDockDrag(client);
}

void TcxPageControl::BeginDockDrag(TControl* client) {
    DraggedClient_ = client;
    BeginDrag(/*immediate*/ false);
}

void TcxPageControl::DoStartDrag(TDragObject*& object) {
    if (TControl* client = std::exchange(DraggedClient_, nullptr))
        object = New<TcxDockDragObject>(client);
    else
        TcxCustomTabControl::DoStartDrag(object);
}

TcxPageControl* TcxDockDragObject::SiteAt(TPoint screenPoint) const {
    for (TControl* control = FindDragTarget(screenPoint, /*allowDisabled*/ false); control;
         control = control->Parent())
        if (auto* site = qobject_cast<TcxPageControl*>(control); site && site->DockSite)
            return site;
    return nullptr;
}

TCursor TcxDockDragObject::GetDragCursor(bool, int, int) {
    return crDrag; // it may be left anywhere
}

void TcxDockDragObject::Finished(QObject*, int, int, bool) {
    const bool cancelled = CurrentShiftState().testFlag(ssLeft); // before the button was released
    if (cancelled || !Client_)
        return;
    const QPointer<TcxPageControl> site = SiteAt(GetMousePosition());
    TcxPageControl* old = TcxPageControl::DockSiteOf(Client_);
    if (site && (site == old || Client_ == site || GetParentForm(site) == Client_))
        return;
    if (site)
        return site->DockClient(Client_);
    if (old)
        old->UndockClient(Client_);
    if (Client_)
        Client_->SetBounds(GetMousePosition().X, GetMousePosition().Y, Client_->Width(), Client_->Height());
}
