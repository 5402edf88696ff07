#pragma once

#include "ListItems.h"
#include "cxTabControl.h"

class TcxPageControl;
class TcxTabSheet;

using TGetSiteInfoEvent = TEvent<QObject*, TControl*, TRect&, TPoint, bool&>; // area, mouse, accept
using TDockOverEvent = TEvent<QObject*, TDockDragObject*, int, int, ControlTypes::TDragState, bool&>;
using TDockDropEvent = TEvent<QObject*, TDockDragObject*, int, int>;
using TUnDockEvent = TEvent<QObject*, TControl*, TWinControl*, bool&>; // new site or null, allow
using TcxPageChangingEvent = TEvent<QObject*, TcxTabSheet*, bool&>;    // new page, allow

// One page with its tab. It lies in the room that the tabs leave, and shows while it is the active page.
class TcxTabSheet : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(int BorderWidth READ BorderWidth WRITE SetBorderWidth)
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(bool Highlighted READ Highlighted WRITE SetHighlighted)
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(int PageIndex READ PageIndex WRITE SetPageIndex STORED false)
    Q_PROPERTY(bool TabVisible READ TabVisible WRITE SetTabVisible)
    Q_PROPERTY(TNotifyEvent OnHide MEMBER OnHide)
    Q_PROPERTY(TNotifyEvent OnShow MEMBER OnShow)

public:
    Q_INVOKABLE TcxTabSheet();
    void Create(TComponent* owner) override;
    void BeforeDestruction() override;

    TcxPageControl* PageControl() const;
    void SetPageControl(TcxPageControl* pageControl);
    void SetParent(TWinControl* parent) override;
    void WndProc(TMessage& message) override;

    int BorderWidth() const { return BorderWidth_; }
    void SetBorderWidth(int width);
    bool Highlighted() const { return Highlighted_; }
    void SetHighlighted(bool highlighted);
    int ImageIndex() const { return ImageIndex_; }
    void SetImageIndex(int index);
    int PageIndex() const; // -1 without a page control
    void SetPageIndex(int index);
    bool TabVisible() const { return TabVisible_; }
    void SetTabVisible(bool visible);

    TNotifyEvent OnHide;
    TNotifyEvent OnShow;

    bool StoresProperty(const QByteArray& name) const override;

protected:
    void Notification(TComponent* component, TOperation operation) override;

    virtual void DoHide() { OnHide(this); }
    virtual void DoShow() { OnShow(this); }
    virtual void EnabledChanged() { UpdateTab(); }
    virtual void ShowingChanged();
    virtual void TextChanged() { UpdateTab(); }

    void CMEnabledChanged(TMessage& message) override;
    void CMShowingChanged(TMessage& message) override;
    void CMTextChanged(TMessage& message) override;
    void WMEraseBkgnd(TMessage& message) override;
    void WMNCCalcSize(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;
    void WMWindowPosChanged(TMessage& message) override;

private:
    friend class TcxPageControl;

    void UpdateTab();
    bool DrawPane(TDeviceContext& context, int inset) const;
    void FollowDockedClient(int change);

    QPointer<TControl> DockedClient_;
    int BorderWidth_ = 0;
    int ImageIndex_ = -1;
    bool Highlighted_ = false;
    bool TabVisible_ = true;
};

// Pages of which one shows. Their order is that of the tabs.
//
//   cxPageControl.cpp          pages and which of them is active
//   cxPageControlDocking.cpp   forms that are docked as pages
class TcxPageControl : public TcxCustomTabControl, public IDockSite {
    Q_OBJECT
    Q_PROPERTY(TcxTabSheet* ActivePage READ ActivePage WRITE SetActivePage)
    Q_PROPERTY(bool DockSite MEMBER DockSite)
    Q_PROPERTY(bool Focusable READ Focusable WRITE SetFocusable)
    Q_PROPERTY(TDockDropEvent OnDockDrop MEMBER OnDockDrop)
    Q_PROPERTY(TDockOverEvent OnDockOver MEMBER OnDockOver)
    Q_PROPERTY(TGetSiteInfoEvent OnGetSiteInfo MEMBER OnGetSiteInfo)
    Q_PROPERTY(TcxPageChangingEvent OnPageChanging MEMBER OnPageChanging)
    Q_PROPERTY(TUnDockEvent OnUnDock MEMBER OnUnDock)

public:
    Q_INVOKABLE TcxPageControl() = default;
    void Create(TComponent* owner) override;

    int PageCount() const { return int(Pages_.size()); }
    TcxTabSheet* Pages(int index) const { return ListItem(Pages_, index); }
    TcxTabSheet* ActivePage() const { return LeftPage_ ? LeftPage_ : ActivePage_; }
    void SetActivePage(TcxTabSheet* page); // a handler or the focused control may refuse
    // The page after or before `current`, starting over at the end; the first or last one when `current`
    // isn't a page; null without pages.
    TcxTabSheet* FindNextPage(TcxTabSheet* current, bool forward, bool onlyTabVisible) const;
    void SelectNextPage(bool forward, bool onlyTabVisible = true);

    bool Focusable() const { return Focusable_; }
    void SetFocusable(bool focusable);
    bool CanFocus() const override { return Focusable_ && TcxCustomTabControl::CanFocus(); }
    void GetTabOrderList(std::vector<TWinControl*>& list) const override;

    TcxPageChangingEvent OnPageChanging;

    // Docking. A page of its own holds the client and follows its caption and visibility; it goes when the
    // client is taken out again, by its tab or by the program. A form is then a window of the desktop.
    bool DockSite = false; // the user may dock controls here
    void DockClient(TControl* client);
    bool UndockClient(TControl* client, TWinControl* newSite = nullptr); // false: OnUnDock keeps it here
    static TcxPageControl* DockSiteOf(const TControl* client);           // null: it isn't docked
    TcxTabSheet* FindDockedPage(const TControl* client) const;
    TControl* GetDockClientAt(TPoint point) const; // whose tab is there
    void BeginDockDrag(TControl* client);          // the user takes it to this or another page control
    bool CanDock(TControl& client, TPoint screen) override;
    bool HasDocked(const TControl& client) const override { return FindDockedPage(&client); }
    bool Undock(TControl& client) override { return UndockClient(&client); }

    TDockDropEvent OnDockDrop;
    TDockOverEvent OnDockOver;
    TGetSiteInfoEvent OnGetSiteInfo;
    TUnDockEvent OnUnDock;

    bool CanSelectTab(int tabIndex) const override { return Pages(tabIndex)->Enabled(); }
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;
    void SetChildOrder(TComponent* child, int order) override;
    void Loaded() override;

protected:
    void Destroy() override;

    virtual bool CanChangeToPage(TcxTabSheet* page);
    virtual void PageChanged() { TcxCustomTabControl::Change(); }
    virtual void ShowCurrentPage();

    bool CanChange(int newTabIndex) override;
    void Change() override;
    void ImagesChanged() override;
    bool HiddenTabIsNeverCurrent() const override { return true; }
    void ShowControl(TControl* child) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void DoStartDrag(TDragObject*& object) override;
    void DragOver(QObject* source, int x, int y, TDragState state, bool& accept) override;
    void DragDrop(QObject* source, int x, int y) override;

private:
    friend class TcxTabSheet;

    bool HasPage(const TcxTabSheet* page) const;
    void InsertPage(TcxTabSheet* page);
    void RemovePage(TcxTabSheet* page);
    void MovePage(TcxTabSheet* page, int index);
    void UpdateTab(TcxTabSheet* page);
    void FillTab(TcxTabSheet* page); // with what the page has for it
    void ShowTabOf(TcxTabSheet* page);
    template <class TChange>
    void WithItsTab(TChange change);
    void ChangeActivePage(TcxTabSheet* page);
    bool TakeFocusFrom(TcxTabSheet* page);
    bool HasActiveControl(const TWinControl* control) const;
    void SwitchTo(TcxTabSheet* page, bool takesFocus);

    std::vector<TcxTabSheet*> Pages_;
    TcxTabSheet* ActivePage_ = nullptr;
    TcxTabSheet* LeftPage_ = nullptr; // counts as the active one until it is hidden
    QPointer<TControl> DraggedClient_;
    bool Focusable_ = true;
};
