#pragma once

#include "InputControls.h"

class TPageControl;

// One page with its tab. It fills its page control and shows while it is the active page.
class TTabSheet : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(int PageIndex READ PageIndex WRITE SetPageIndex STORED false)
    Q_PROPERTY(bool TabVisible READ TabVisible WRITE SetTabVisible)
    Q_PROPERTY(TNotifyEvent OnHide MEMBER OnHide)
    Q_PROPERTY(TNotifyEvent OnShow MEMBER OnShow)

public:
    Q_INVOKABLE TTabSheet();
    void Create(TComponent* owner) override;

    TPageControl* PageControl() const;
    void SetPageControl(TPageControl* pageControl);
    void SetParent(TWinControl* parent) override;
    int PageIndex() const; // -1 without a page control
    void SetPageIndex(int index);
    bool TabVisible() const { return TabVisible_; }
    void SetTabVisible(bool visible); // hiding the active page's tab turns to another page

    TNotifyEvent OnHide;
    TNotifyEvent OnShow;

    bool StoresProperty(const QByteArray& name) const override;

protected:
    void CMShowingChanged(TMessage& message) override;
    void CMTextChanged(TMessage& message) override;

private:
    bool TabVisible_ = true;
};

// Pages of which one shows, chosen by tabs above them.
class TPageControl : public TInputControl {
    Q_OBJECT
    Q_PROPERTY(TTabSheet* ActivePage READ ActivePage WRITE SetActivePage)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    Q_INVOKABLE TPageControl();
    void Create(TComponent* owner) override;

    int PageCount() const { return int(Pages_.size()); }
    TTabSheet* Pages(int index) const { return Pages_.at(size_t(index)); }
    TTabSheet* ActivePage() const { return ActivePage_; }
    void SetActivePage(TTabSheet* page);
    int ActivePageIndex() const;
    void SetActivePageIndex(int index);
    void SelectNextPage(bool forward);  // of those with a visible tab; behind the last comes the first
    TRect TabRect(int pageIndex) const; // empty when it does not show

    TNotifyEvent OnChange; // the user has chosen another page

    void Loaded() override;

protected:
    void Destroy() override;
    void ShowControl(TControl* child) override;
    void AdjustClientRect(TRect& rect) override;
    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;
    void CMFontChanged(TMessage& message) override;
    void CMDialogKey(TMessage& message) override; // Ctrl+Tab
    void CMDialogChar(TMessage& message) override;

private:
    friend class TTabSheet;

    void InsertPage(TTabSheet* page);
    void RemovePage(TTabSheet* page);
    void MovePage(TTabSheet* page, int index);
    TTabSheet* NextPage(TTabSheet* page, bool forward) const; // null when no tab shows
    void ChoosePage(TTabSheet* page);                         // by the user
    int TabHeight() const;
    void PaintTab(TTabSheet* page);

    std::vector<TTabSheet*> Pages_;
    TTabSheet* ActivePage_ = nullptr;
};
