#pragma once

#include "cxControls.h"
#include "cxGridDetails.h"
#include "cxGridDragOpening.h"
#include "cxGridFrame.h"
#include "cxGridLevel.h"
#include "cxPageControl.h"

#include "UsableSize.h"

class TcxCustomGrid;
class TcxCustomGridView;

// Sizes and cursors of all parts of grids
inline constexpr int GridCellTextOffset = 2; // between a cell's border and its text
inline constexpr TCursor GridHorzSizeCursor = crcxHorzSize;
inline constexpr TCursor GridVertSizeCursor = crcxVertSize;
inline constexpr TCursor GridRemoveCursor = crcxRemove;
inline constexpr TCursor GridNoDropCursor = crcxNoDrop;
inline constexpr TCursor GridDragCursor = crcxDrag;
inline constexpr TCursor GridMultiDragCursor = crcxMultiDrag;

using TcxGridActiveTabChangedEvent = TEvent<TcxCustomGrid*, TcxGridLevel*>;
using TcxGridFocusedViewChangedEvent =
    TEvent<TcxCustomGrid*, TcxCustomGridView* /*previous*/, TcxCustomGridView* /*focused*/>;
using TcxGridLayoutChangedEvent = TEvent<TcxCustomGrid*, TcxCustomGridView*>; // null: the whole grid

// Shows views of records, each in a level.
//
// Every change of what is seen is noted with its view. The first note posts a message, which starts a pass:
// the grid lays out all views that have notes, from the top down. Posted messages are handled before input
// and painting, so the user never sees or clicks an outdated picture.
//
//   cxGrid.cpp         life, levels, painting, input
//   cxGridChanges.cpp  the pass
//   cxGridFocus.cpp    which view has the focus
class TcxCustomGrid : public TcxControl {
    Q_OBJECT
    Q_PROPERTY(cxGridFrame::TBevelEdges BevelEdges READ BevelEdges WRITE SetBevelEdges)
    Q_PROPERTY(Panels::TPanelBevel BevelInner READ BevelInner WRITE SetBevelInner)
    Q_PROPERTY(cxGridFrame::TBevelKind BevelKind READ BevelKind WRITE SetBevelKind)
    Q_PROPERTY(Panels::TPanelBevel BevelOuter READ BevelOuter WRITE SetBevelOuter)
    Q_PROPERTY(int BevelWidth READ BevelWidth WRITE SetBevelWidth)
    Q_PROPERTY(int BorderWidth READ BorderWidth WRITE SetBorderWidth)
    Q_PROPERTY(cxControls::TcxControlBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(bool DragOpening READ DragOpening WRITE SetDragOpening)
    Q_PROPERTY(int DragOpeningWaitTime READ DragOpeningWaitTime WRITE SetDragOpeningWaitTime)
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(TcxGridLevelOptions* RootLevelOptions READ RootLevelOptions)
    Q_PROPERTY(TcxGridLevelStyles* RootLevelStyles READ RootLevelStyles)
    Q_PROPERTY(bool TabStop READ TabStop WRITE SetTabStop)
    Q_PROPERTY(TNotifyEvent RootLevelStylesEvents MEMBER RootLevelStylesEvents)
    Q_PROPERTY(TNotifyEvent OnMouseEnter MEMBER OnMouseEnter)
    Q_PROPERTY(TNotifyEvent OnMouseLeave MEMBER OnMouseLeave)
    Q_PROPERTY(TcxGridActiveTabChangedEvent OnActiveTabChanged MEMBER OnActiveTabChanged)
    Q_PROPERTY(TDockDropEvent OnDockDrop MEMBER OnDockDrop)
    Q_PROPERTY(TDockOverEvent OnDockOver MEMBER OnDockOver)
    Q_PROPERTY(TGetSiteInfoEvent OnGetSiteInfo MEMBER OnGetSiteInfo)
    Q_PROPERTY(TUnDockEvent OnUnDock MEMBER OnUnDock)
    Q_PROPERTY(TcxGridFocusedViewChangedEvent OnFocusedViewChanged MEMBER OnFocusedViewChanged)
    Q_PROPERTY(TcxGridLayoutChangedEvent OnLayoutChanged MEMBER OnLayoutChanged)

public:
    void Create(TComponent* owner) override;
    void Loaded() override;
    void SetName(const QString& name) override; // also renames its views and levels

    const std::vector<TcxCustomGridView*>& Views() const { return Views_; }
    void AttachChildComponent(TcxControlChildComponent* component) override;
    void DetachChildComponent(TcxControlChildComponent* component) override;
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

    // Levels
    TcxGridLevel* RootLevel() const { return RootLevel_.get(); }
    TcxGridLevelOptions* RootLevelOptions() const { return RootLevel_->Options(); }
    TcxGridLevelStyles* RootLevelStyles() const { return RootLevel_->Styles(); }
    TcxGridLevel* ActiveLevel() const { return ActiveLevel_; }
    void SetActiveLevel(TcxGridLevel* level); // null: the first that is visible
    TcxCustomGridView* ActiveView() const;
    TcxGridHitTest HitTestAt(TPoint point);
    virtual void ActiveTabChanged(TcxGridLevel* level) { OnActiveTabChanged(this, level); }

    // A drag that rests over a tab activates it
    bool DragOpening() const { return DragOpening_; } // of its own tabs; views have such an option, too
    void SetDragOpening(bool value) { DragOpening_ = value; }
    int DragOpeningWaitTime() const { return DragOpeningWaitTime_; } // in milliseconds
    void SetDragOpeningWaitTime(int value) { DragOpeningWaitTime_ = std::max(value, 0); }

    // Focus. The grid's own window has it only until the window of the focused view can take it.
    TcxCustomGridView* FocusedView() const;
    void MoveFocusToView(TcxCustomGridView* view); // null: to the next best view
    void CheckFocusedView();                       // after levels were hidden
    void ControlFocusChanged();                    // called by the sites
    bool TabStop() const { return TabStop_; }      // of the focused view
    void SetTabStop(bool tabStop);
    bool TakesTab() const override; // only until the active view has a window

    // The frame
    cxGridFrame::TBevelEdges BevelEdges() const { return Frame_.Edges; }
    void SetBevelEdges(cxGridFrame::TBevelEdges edges) { ChangeFrame(Frame_.Edges, edges); }
    TPanelBevel BevelInner() const { return Frame_.Inner; }
    void SetBevelInner(TPanelBevel bevel) { ChangeFrame(Frame_.Inner, bevel); }
    cxGridFrame::TBevelKind BevelKind() const { return Frame_.Kind; } // bkNone: there are no bevels
    void SetBevelKind(cxGridFrame::TBevelKind kind) { ChangeFrame(Frame_.Kind, kind); }
    TPanelBevel BevelOuter() const { return Frame_.Outer; }
    void SetBevelOuter(TPanelBevel bevel) { ChangeFrame(Frame_.Outer, bevel); }
    int BevelWidth() const { return Frame_.BevelWidth; }
    void SetBevelWidth(int width) { ChangeFrame(Frame_.BevelWidth, UsableSize(width, 1)); }
    int BorderWidth() const { return Frame_.BorderWidth; }
    void SetBorderWidth(int width) { ChangeFrame(Frame_.BorderWidth, UsableSize(width)); }

    // Changes
    void LockChanges() { ++ChangeLockCount_; } // holds the pass back
    void UnlockApplyingChanges();
    void UnlockDiscardingChanges(); // forgets what was noted since the lock
    bool IsChangeLockActive() const { return ChangeLockCount_ > 0; }
    void RequestPass();
    void RunPass();
    void PostGridLayoutChange();
    void PostGridSizeChange(); // also of each view, down to the details of details

    const TPersistent* Whole() const override { return this; }
    bool AcceptsFocus() const override { return false; }
    bool IsFocusedNow() const override;
    void FocusSwitched() override;
    void GeometryChanged() override;
    void WndProc(TMessage& message) override;

    TNotifyEvent RootLevelStylesEvents;
    TDockDropEvent OnDockDrop; // forms can name these four; nothing is docked into a grid
    TDockOverEvent OnDockOver;
    TGetSiteInfoEvent OnGetSiteInfo;
    TUnDockEvent OnUnDock;
    TcxGridActiveTabChangedEvent OnActiveTabChanged;
    TcxGridFocusedViewChangedEvent OnFocusedViewChanged;
    TcxGridLayoutChangedEvent OnLayoutChanged;

protected:
    void AfterFontChange() override;
    void CreateWnd() override;
    void BeforeDestruction() override;
    void Destroy() override;
    void Paint() override;
    void WMNCCalcSize(TMessage& message) override { *message.Insets = Frame_.Insets(); }
    void WMNCPaint(TMessage& message) override;
    void PrepareMouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void PointerLeft(TControl* control) override;
    bool DesignMouseHit(TPoint point, TShiftState shift) const override;
    void DragOver(QObject* source, int x, int y, TDragState state, bool& accept) override;
    void DragDrop(QObject* source, int x, int y) override;
    void LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) override;

private:
    template <class T>
    void ChangeFrame(T& field, T value) {
        if (std::exchange(field, value) != value)
            BorderChanged(*this);
    }
    void Unlock(bool apply);
    bool HasChanges() const;
    void PlaceActiveView();
    void LayOutChangedViews(std::vector<QPointer<TcxCustomGridView>>& changed);
    void TellOfLayouts(bool whole, const std::vector<QPointer<TcxCustomGridView>>& changed);
    TcxCustomGridView* NextBestView() const;
    void GiveKeysToFocusedView();
    void KeepKeysForFocusedView();

    TcxGridFrame Frame_;
    std::vector<TcxCustomGridView*> Views_;
    Owned<TcxGridLevel> RootLevel_;
    std::optional<TcxGridDetailsArea> TopLevels_; // as they were laid out last
    QPointer<TcxGridLevel> ActiveLevel_;
    QPointer<TcxCustomGridView> FocusedView_;
    int ChangeLockCount_ = 0;
    bool LayoutChanged_ = true;
    bool HeldLayoutChange_ = false; // noted while changes were locked
    bool PassPosted_ = false;
    bool InPass_ = false;
    TcxGridDragOpening DragOpener_;
    bool DragOpening_ = true;
    int DragOpeningWaitTime_ = 500;
    bool TabStop_ = true;
    bool HadFocus_ = false;
};

class TcxGrid : public TcxCustomGrid {
    Q_OBJECT

public:
    Q_INVOKABLE TcxGrid() = default;
};
