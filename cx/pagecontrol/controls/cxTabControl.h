#pragma once

#include "Timers.h"
#include "cxControls.h"
#include "cxPCGoDialog.h"
#include "cxPCImages.h"
#include "cxTabs.h"

class TcxPCCustomPainter;
struct TcxPCPainterClass;

using TcxDrawTabEvent = TEvent<TcxCustomTabControl*, TcxTab*, bool&>; // the last: DefaultDraw
using TcxDrawTabExEvent = TEvent<TcxCustomTabControl*, TcxTab*, TFont*>;
using TcxGetTabImageEvent = TEvent<QObject*, int, int&>;
using TcxTabChangingEvent = TEvent<QObject*, bool&>;

// A strip of tabs, drawn by one of several painters, beside the room that it leaves for pages. Settings and
// events name tabs by their index in Tabs; everything else uses their visible index.
//
//   cxTabControl.cpp         settings, the painter, the current tab
//   cxTabControlLayout.cpp   layout and scrolling
//   cxTabControlInput.cpp    mouse, keys, navigator buttons, the go dialog
class TcxCustomTabControl : public TcxControl {
    Q_OBJECT
    Q_PROPERTY(bool HideTabs READ HideTabs WRITE SetHideTabs)
    Q_PROPERTY(bool HotTrack READ HotTrack WRITE SetHotTrack)
    Q_PROPERTY(int ImageBorder READ ImageBorder WRITE SetImageBorder)
    Q_PROPERTY(TImageList* Images READ Images WRITE SetImages)
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(int MaxRotatedTabWidth READ MaxRotatedTabWidth WRITE SetMaxRotatedTabWidth)
    Q_PROPERTY(bool MultiLine READ MultiLine WRITE SetMultiLine)
    Q_PROPERTY(
        cxPC::TcxPCNavigatorPosition NavigatorPosition READ NavigatorPosition WRITE SetNavigatorPosition)
    Q_PROPERTY(cxPC::TcxPCOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(bool OwnerDraw READ OwnerDraw WRITE SetOwnerDraw)
    Q_PROPERTY(bool RaggedRight READ RaggedRight WRITE SetRaggedRight)
    Q_PROPERTY(bool Rotate READ Rotate WRITE SetRotate)
    Q_PROPERTY(bool ScrollOpposite READ ScrollOpposite WRITE SetScrollOpposite)
    Q_PROPERTY(bool ShowFrame READ ShowFrame WRITE SetShowFrame)
    Q_PROPERTY(int Style READ Style WRITE SetStyle)
    Q_PROPERTY(int TabHeight READ TabHeight WRITE SetTabHeight)
    Q_PROPERTY(cxPC::TcxTabPosition TabPosition READ TabPosition WRITE SetTabPosition)
    Q_PROPERTY(int TabWidth READ TabWidth WRITE SetTabWidth)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)
    Q_PROPERTY(TcxDrawTabEvent OnDrawTab MEMBER OnDrawTab)
    Q_PROPERTY(TcxDrawTabExEvent OnDrawTabEx MEMBER OnDrawTabEx)
    Q_PROPERTY(TcxGetTabImageEvent OnGetImageIndex MEMBER OnGetImageIndex)

public:
    TcxCustomTabControl();
    ~TcxCustomTabControl() override;
    void Create(TComponent* owner) override;

    // Settings
    bool HideTabs() const { return HideTabs_; }
    void SetHideTabs(bool hideTabs);
    bool HotTrack() const { return HotTrack_; }
    void SetHotTrack(bool hotTrack);
    int ImageBorder() const { return ImageBorder_; }
    void SetImageBorder(int border); // not below 0
    TImageList* Images() const { return TabImages_.BaseImages(); }
    void SetImages(TImageList* images);
    int MaxRotatedTabWidth() const; // 0: as long as the longest
    void SetMaxRotatedTabWidth(int width);
    bool MultiLine() const { return Arrangement_.MultiLine; }
    void SetMultiLine(bool multiLine);
    TcxPCNavigatorPosition NavigatorPosition() const { return NavigatorPosition_; }
    void SetNavigatorPosition(TcxPCNavigatorPosition position);
    TcxPCOptions Options() const { return Options_; }
    void SetOptions(TcxPCOptions options);
    bool OwnerDraw() const { return OwnerDraw_; }
    void SetOwnerDraw(bool ownerDraw);
    bool RaggedRight() const { return Arrangement_.RaggedRight; }
    void SetRaggedRight(bool raggedRight);
    bool Rotate() const { return Arrangement_.Rotate; }
    void SetRotate(bool rotate);
    bool ScrollOpposite() const { return Arrangement_.ScrollOpposite; }
    void SetScrollOpposite(bool scrollOpposite);
    bool ShowFrame() const { return ShowFrame_; }
    void SetShowFrame(bool showFrame);
    int Style() const { return Style_; }
    void SetStyle(int style); // 0: as the look-and-feel wants it. Unknown ones are ignored
    int TabHeight() const { return TabHeight_; }
    void SetTabHeight(int height);
    TcxTabPosition TabPosition() const { return Arrangement_.TabPosition; }
    void SetTabPosition(TcxTabPosition position);
    int TabWidth() const { return TabWidth_; }
    void SetTabWidth(int width);
    const TcxPCArrangement& Arrangement() const { return Arrangement_; }

    // Tabs
    TcxTabs* Tabs() const { return Tabs_.get(); }
    int TabIndex() const { return TabIndex_; }
    void SetTabIndex(int index); // -1: none is current
    int CurrentVisibleIndex() const { return CurrentVisibleIndex_; }
    int TabAtPos(TPoint point) const; // -1: none
    const TcxPCImageList& TabImages() const { return TabImages_; }
    virtual int GetTabImageIndex(int tabIndex) const;
    virtual bool CanSelectTab(int) const { return true; }

    TNotifyEvent OnChange;
    TcxTabChangingEvent OnChanging;
    TcxDrawTabEvent OnDrawTab;
    TcxDrawTabExEvent OnDrawTabEx;
    TcxGetTabImageEvent OnGetImageIndex;

    // Layout
    const TcxPCLayout& Layout() const { return Layout_; }
    TRect GetPageRect() const;
    void MakeTabVisible(int visibleIndex); // scrolls a single line, shown with the next layout
    void ScrollTo(int firstShownTab);
    struct TTabRange {
        int First = 0;
        int Last = -1;
    };
    TTabRange GetShownTabRange() const;
    // The first and last shown tab of each row, -1 when it is empty.
    std::vector<TTabRange> BuildLineIndexBounds() const;
    TRect GetTabsAreaOfTab(int visibleIndex) const;
    bool IsHeldBack() const { return IsLoading() || IsDestroying(); } // changes are not shown

    // Painter
    TcxPCCustomPainter* Painter() const { return Painter_.get(); }
    const TcxPCPainterClass& PainterDescription() const;

    // Input
    int HotTab() const { return VisibleIndexOf(HotTab_); } // -1: none
    int PressedTab() const { return VisibleIndexOf(PressedTab_); }
    int FocusedTab() const { return VisibleIndexOf(FocusedTab_); } // by the keyboard
    void SetFocusedTab(int visibleIndex);
    bool MultiSelect() const { return MultiSelect_; }
    void SetMultiSelect(bool multiSelect) { MultiSelect_ = multiSelect; }
    TcxPCNavigatorButtonState NavButtonState(TcxPCNavigatorButton button) const;
    void ScrollTabs(TcxPCNavigatorButton arrow);
    void ScrollTabsBy(int count);
    bool IsArrowEnabled(TcxPCNavigatorButton arrow) const;

    void Loaded() override;
    void DefineProperties(TFormFiler& filer) override;
    bool UsesOwnScrollBars() const override { return false; }
    void FocusSwitched() override;

protected:
    void Destroy() override;
    void Notification(TComponent* component, TOperation operation) override;

    // What descendants decide and are told
    virtual bool CanChange(int newTabIndex);
    virtual void Change();
    virtual void RequestLayout();
    virtual void ImagesChanged() { SizesChanged(); }
    virtual bool HiddenTabIsNeverCurrent() const { return false; }
    virtual bool HandleTabKey(int key, TShiftState shift); // true: taken

    // No events while it lives.
    class TUpdateLock {
    public:
        explicit TUpdateLock(TcxCustomTabControl& control) : Control_(&control) { ++control.LockCount_; }
        ~TUpdateLock() {
            if (Control_)
                --Control_->LockCount_;
        }
        TUpdateLock(const TUpdateLock&) = delete;
        TUpdateLock& operator=(const TUpdateLock&) = delete;

    private:
        QPointer<TcxCustomTabControl> Control_;
    };
    bool IsUpdateLocked() const { return LockCount_ > 0 || IsLoading() || InDesignMode(); }

    void SizesChanged(); // of the control, its tabs or its settings
    void CalculateLayout();
    void UpdateCurrentVisibleIndex();
    const std::optional<TRect>& StoredPageRect() const { return StoredPageRect_; }

    bool ErasesBackground() const override { return false; }
    void LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) override;
    void AfterFontChange() override;
    void AdjustClientRect(TRect& rect) override;
    void CreateHandle() override;
    void Paint() override;
    void WMSize(TMessage& message) override;

    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    bool DesignMouseHit(TPoint point, TShiftState shift) const override;
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void KeyDown(int& key, TShiftState shift) override;
    void PointerLeft(TControl* control) override;
    void WMGetDlgCode(TMessage& message) override;
    void CMDialogKey(TMessage& message) override;
    void CMDialogChar(TMessage& message) override;

private:
    friend class TcxTab;
    friend class TcxTabs;

    template <class T>
    void ChangeLayout(T& setting, T value); // and lays out again if the value differs

    void ChoosePainter(); // by the look-and-feel
    void SetPainter(const TcxPCPainterClass& type);
    TcxPCLayoutInput LayoutInput() const;
    void RowsChanged();
    bool UpdateTabWidth(const TcxTab& tab); // by its caption; true: the tabs must be laid out again
    static int VisibleIndexOf(const TcxTab* tab) { return tab ? tab->GetVisibleIndex() : -1; }
    void ChangeTabState(QPointer<TcxTab>& state, int visibleIndex, TcxTabChange change);

    // Input
    void UpdateHotTrack(TShiftState shift);
    void SyncButtonsWithNavButtons(); // after each layout
    void ForgetPressOutside(TPoint point);
    void TabDown(TcxTab& tab, TShiftState shift);
    void TabUp(TcxTab& tab, TShiftState shift);
    void ChooseTab(TcxTab& tab, TShiftState shift);
    bool IsButtonEnabled(TcxPCNavigatorButton button) const;
    void ChangeButton(TcxPCNavigatorButton& state, TcxPCNavigatorButton button);
    void ButtonDown(TcxPCNavigatorButton button);
    void ButtonUp(TcxPCNavigatorButton button);
    void RepeatScroll(); // while an arrow is held
    bool IsGoDialogOpen() const;
    TcxPCGoDialog& PlacedGoDialog();
    void ShowGoDialog();
    struct TTabWalk { // over visible tabs
        int Start;
        int Step;
    };
    std::optional<TTabWalk> TabWalkOf(int key, TShiftState shift) const; // none: not a key for tabs
    int FindEnabledTab(TTabWalk walk, bool wraps) const;                 // -1: there is none

    // Settings
    TcxPCArrangement Arrangement_;
    TcxPCOptions Options_;
    TcxPCNavigatorPosition NavigatorPosition_ = npRightTop;
    bool HideTabs_ = false;
    bool HotTrack_ = false;
    bool OwnerDraw_ = false;
    bool ShowFrame_ = false;
    int ImageBorder_ = 0;
    int MaxRotatedTabWidth_ = 0;
    int Style_ = 0;
    int TabHeight_ = 0;
    int TabWidth_ = 0;

    // Tabs and their layout
    Owned<TcxTabs> Tabs_;
    TcxPCImageList TabImages_;
    std::shared_ptr<TcxPCCustomPainter> Painter_; // may be replaced while it paints
    TcxPCLayoutInput LayoutInput_;                // of the last layout
    TcxPCLayout Layout_;
    std::optional<TRect> StoredPageRect_; // read from a form
    int TabIndex_ = -1;
    int CurrentVisibleIndex_ = -1;
    int LockCount_ = 0;

    // Input
    QPointer<TcxTab> HotTab_;
    QPointer<TcxTab> PressedTab_;
    QPointer<TcxTab> FocusedTab_;
    bool MultiSelect_ = false;
    TcxPCNavigatorButton HotButton_ = nbNone;
    TcxPCNavigatorButton PressedButton_ = nbNone;
    Owned<TTimer> RepeatTimer_;
    Owned<TcxPCGoDialog> GoDialog_; // made when it is first shown
};
