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
    TcxPageControl* old = DockSiteOf(client);
    if ((old && !old->UndockClient(client, this)) || guard.Fired() || !docked)
        return;
    const QPointer<TcxTabSheet> page = New<TcxTabSheet>(this);
    try {
        page->SetPageControl(this);
        if (page && docked)
            docked->SetParent(page);
        if (page && docked)
            docked->SetAlign(alClient);
        if (page && docked) {
            page->DockedClient_ = docked;
            page->FreeNotification(docked);
        }
    } catch (...) {
        Free(page);
        throw;
    }
    if (guard.Fired() || !page || !docked || docked->Parent() != page)
        return Free(page);
    if (qobject_cast<TForm*>(docked.data())) // others tell their caption only when it changes
        page->FollowDockedClient(CM_TEXTCHANGED);
    if (!guard.Fired() && page && page->DockedClient_)
        page->FollowDockedClient(CM_VISIBLECHANGED);
    if (!guard.Fired() && page && page->TabVisible())
        SetActivePage(page);
}

bool TcxPageControl::UndockClient(TControl* client, TWinControl* newSite) {
    const QPointer<TControl> undocked = client;
    bool allowed = FindDockedPage(client);
    const DestroyGuard guard(this);
    if (allowed)
        OnUnDock(this, client, newSite, allowed);
    const QPointer<TcxTabSheet> page = guard.Fired() ? nullptr : FindDockedPage(undocked);
    if (!allowed || !page)
        return false;
    page->DockedClient_ = nullptr;
    undocked->SetAlign(alNone);
    if (undocked)
        undocked->SetParent(nullptr);
    Free(page);
    return true;
}

// A tab has room for one line.
void TcxTabSheet::FollowDockedClient(int change) {
    static const QRegularExpression lineEnd("[\r\n]");
    if (change == CM_TEXTCHANGED)
        SetText(DockedClient_->Text().section(lineEnd, 0, 0));
    else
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

// Pressing a tab at the edge scrolls the tabs. The second press of a double click then still means the tab
// that was pressed first, not the one that is under the mouse now.
void TcxPageControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const bool isDouble = shift.testFlag(ssDouble);
    if (!isDouble)
        DraggedClient_ = button == mbLeft ? GetDockClientAt({x, y}) : nullptr;
    const bool open = WhileAlive(this, [&] { TcxCustomTabControl::MouseDown(button, shift, x, y); });
    if (!open || !FindDockedPage(DraggedClient_))
        return;
    if (!isDouble)
        BeginDockDrag(DraggedClient_);
    else if (qobject_cast<TForm*>(DraggedClient_.data())) // others have no window on the desktop
        UndockClient(DraggedClient_);
}

void TcxPageControl::BeginDockDrag(TControl* client) {
    DraggedClient_ = client;
    BeginDrag(/*immediate*/ false);
}

void TcxPageControl::DoStartDrag(TDragObject*& object) {
    TControl* client = std::exchange(DraggedClient_, nullptr);
    if (!client)
        return TcxCustomTabControl::DoStartDrag(object);
    object = TDockDragObject::Start(*client);
    if (!object)
        CancelDrag();
}

// Sites

// A page control doesn't take what it lies in.
bool TcxPageControl::CanDock(TControl& client, TPoint screen) {
    if (!DockSite || FindDockedPage(&client))
        return false;
    for (const TControl* control = this; control; control = control->Parent())
        if (control == &client)
            return false;
    const TPoint origin = ClientToScreen({0, 0});
    TRect area = TRect::Bounds(origin.X, origin.Y, Width(), Height());
    bool accept = true;
    const DestroyGuard guard(this);
    OnGetSiteInfo(this, &client, area, screen, accept);
    return !guard.Fired() && accept && area.Contains(screen);
}

void TcxPageControl::DragOver(QObject* source, int x, int y, TDragState state, bool& accept) {
    auto* dock = qobject_cast<TDockDragObject*>(source);
    if (!dock)
        return TcxCustomTabControl::DragOver(source, x, y, state, accept);
    accept = true;
    OnDockOver(this, dock, x, y, state, accept);
}

void TcxPageControl::DragDrop(QObject* source, int x, int y) {
    const QPointer<TDockDragObject> dock = qobject_cast<TDockDragObject*>(source);
    if (!dock)
        return TcxCustomTabControl::DragDrop(source, x, y);
    const DestroyGuard guard(this);
    if (dock->Control())
        DockClient(dock->Control());
    if (!guard.Fired() && dock && FindDockedPage(dock->Control()))
        OnDockDrop(this, dock, x, y);
}
