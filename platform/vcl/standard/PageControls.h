#pragma once

#include "WinControls.h"

class TPageControl;

// One page with its tab.
class TTabSheet : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(int PageIndex READ PageIndex WRITE SetPageIndex STORED false)
    Q_PROPERTY(bool TabVisible READ TabVisible WRITE SetTabVisible)
    Q_PROPERTY(TNotifyEvent OnHide MEMBER OnHide)
    Q_PROPERTY(TNotifyEvent OnShow MEMBER OnShow)

public:
    Q_INVOKABLE TTabSheet();

    TPageControl* PageControl() const;
    void SetPageControl(TPageControl* pageControl);
    int PageIndex() const;
    void SetPageIndex(int index);
    bool TabVisible() const { return TabVisible_; }
    void SetTabVisible(bool visible);

    TNotifyEvent OnHide;
    TNotifyEvent OnShow;

private:
    bool TabVisible_ = true;
};

// Pages of which one shows, chosen by tabs above them.
class TPageControl : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(TTabSheet* ActivePage READ ActivePage WRITE SetActivePage)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    Q_INVOKABLE TPageControl();

    int PageCount() const;
    TTabSheet* Pages(int index) const;
    TTabSheet* ActivePage() const { return ActivePage_; }
    void SetActivePage(TTabSheet* page);
    int ActivePageIndex() const;
    void SetActivePageIndex(int index);
    void SelectNextPage(bool forward); // of those whose tab shows
    TRect TabRect(int pageIndex) const;

    TNotifyEvent OnChange;

protected:
    void AdjustClientRect(TRect& rect) override;
    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void CMDialogKey(TMessage& message) override; // Ctrl+Tab
    void CMDialogChar(TMessage& message) override;

private:
    friend class TTabSheet;

    TTabSheet* ActivePage_ = nullptr;
};
