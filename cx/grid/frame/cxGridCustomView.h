#pragma once

#include "cxControls.h"
#include "cxCustomDataController.h"
#include "cxGridController.h"
#include "cxGridDetails.h"
#include "cxGridLayout.h"
#include "cxGridLevel.h"
#include "cxGridOptions.h"
#include "cxGridSite.h"
#include "cxGridStyles.h"

class TcxCustomGrid;

// Shows the records of its own data controller in one of a grid's levels. It holds settings and data. What is
// seen of them is a TcxGridLayout, which is made anew after changes; painting and input read only that.
//
// The view of a level below another one is a pattern: it is never seen. Each expanded master record gets a
// clone of it.
//
//   cxGridCustomView.cpp         life, parts, masters and details
//   cxGridCustomViewLayout.cpp   changes and layout
class TcxCustomGridView : public TcxControlChildComponent {
    Q_OBJECT
    Q_PROPERTY(TNotifyEvent DataControllerEvents MEMBER DataControllerEvents)
    Q_PROPERTY(ControlTypes::TDragMode DragMode READ DragMode WRITE SetDragMode)
    Q_PROPERTY(TcxCustomGridViewStyles* Styles READ Styles WRITE SetStyles)
    Q_PROPERTY(TNotifyEvent StylesEvents MEMBER StylesEvents)
    Q_PROPERTY(TNotifyEvent OnDblClick MEMBER OnDblClick)
    Q_PROPERTY(TDragDropEvent OnDragDrop MEMBER OnDragDrop)
    Q_PROPERTY(TDragOverEvent OnDragOver MEMBER OnDragOver)
    Q_PROPERTY(TEndDragEvent OnEndDrag MEMBER OnEndDrag)
    Q_PROPERTY(TKeyEvent OnKeyDown MEMBER OnKeyDown)
    Q_PROPERTY(TKeyPressEvent OnKeyPress MEMBER OnKeyPress)
    Q_PROPERTY(TKeyEvent OnKeyUp MEMBER OnKeyUp)
    Q_PROPERTY(TMouseEvent OnMouseDown MEMBER OnMouseDown)
    Q_PROPERTY(TMouseMoveEvent OnMouseMove MEMBER OnMouseMove)
    Q_PROPERTY(TMouseEvent OnMouseUp MEMBER OnMouseUp)
    Q_PROPERTY(TMouseWheelEvent OnMouseWheel MEMBER OnMouseWheel)
    Q_PROPERTY(TMouseWheelUpDownEvent OnMouseWheelDown MEMBER OnMouseWheelDown)
    Q_PROPERTY(TMouseWheelUpDownEvent OnMouseWheelUp MEMBER OnMouseWheelUp)
    Q_PROPERTY(TStartDragEvent OnStartDrag MEMBER OnStartDrag)

public:
    void Create(TComponent* owner) override; // makes the options, so descendants call it first
    void Loaded() override;
    void Assign(const TPersistent* source) override;

    bool IsGoing() const override;
    const TPersistent* Whole() const override;
    bool GoesAfterHandlers() const override { return true; }

    // Its parts. Each kind of view publishes its own ones.
    TcxCustomGridBackgroundBitmaps* BackgroundBitmaps() const { return BackgroundBitmaps_.get(); }
    TcxCustomGridOptionsSelection* OptionsSelection() const { return OptionsSelection_.get(); }
    TcxCustomGridOptionsView* OptionsView() const { return OptionsView_.get(); }
    TcxCustomGridViewStyles* Styles() const { return Styles_.get(); }
    void SetStyles(const TcxCustomGridViewStyles* styles) { Styles_->Assign(styles); }
    virtual TcxCustomDataController* DataController() const = 0;
    virtual TcxCustomGridController& Controller() const = 0;
    TDragMode DragMode() const { return DragMode_; }
    void SetDragMode(TDragMode mode);

    // The name under which a layout of settings is stored
    QString StoredObjectName() const { return StorageName.isEmpty() ? Name() : StorageName; }
    QString StorageName;

    // In its grid
    TcxCustomGrid* Grid() const; // null: in none
    TcxGridLevel* Level() const { return Level_; }
    void AttachToLevel(TcxGridLevel* level);
    void AttachToControl(TcxControl* control) override;
    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;
    void ReturnToParentControl();               // to where a form put it
    TcxGridSite* Site() const { return Site_; } // null until it is shown the first time
    void ShowSite(TWinControl* parent);         // null: hides it
    TcxPainter ViewLookAndFeelPainter() const;
    virtual bool AllowsTabStop() const; // of the site, while the view has the grid's focus
    void ApplyTabStop();                // after that changed
    TSize ShownScrollBars() const;      // 0: one that never shows

    // Whether the user can get to the view; whether it is seen now
    bool MayTakeFocus() const;
    bool CountsAsVisible() const;
    bool AllowsDetailVisible(const TcxCustomGridView& detail) const; // its master record shows it

    // Focus. Of all views of a grid one has the grid's focus.
    bool IsGridFocusedView() const;
    void ChangeGridFocus(bool focused);
    void TakeFocusOfHiddenDetails();    // after records were collapsed
    void TakeFocusOfOtherDetails();     // after the program has gone to another record
    virtual bool IsViewFocused() const; // the grid has the keyboard focus
    virtual void FocusStateChanged(bool focused);

    // Masters and details
    TcxCustomGridView* PatternView() const { return PatternView_; } // null: this is no clone
    const std::vector<TcxCustomGridView*>& Clones() const { return Clones_; }
    void AddClone(TcxCustomGridView* clone);
    bool AssigningFromPattern() const { return AssigningFromPattern_; }
    void AssignPattern(const TcxCustomGridView& pattern);
    bool ServesAsPattern() const { return DataController()->IsDetailLevelController(); }
    bool HasMasterRelation() const { return DataController()->IsDetail(); }
    bool HasDetailLevels() const; // its records show details
    TcxCustomGridView* OwningMasterView() const;
    int MasterRecordIndex() const { return DataController()->OwningMasterRecord(); }
    int MasterRowIndex() const;                           // -1: its record isn't among the rows
    bool IsDetailOf(const TcxCustomGridView& view) const; // at any depth
    virtual void DetailLevelsChanged() = 0;

    // Changes. They are noted, and handled together in the grid's next pass.
    void NoteChange(TcxGridChanges changes);
    void PostLayoutChange() { NoteChange(gcLayout); }
    void PostSizeChange() { NoteChange(gcSize); }
    void PostViewRepaint() { NoteChange(gcRepaint); }
    void PostRectInvalidation(const TRect& rect); // in the site
    bool HasChanges() const { return bool(Changes_); }
    void EnsureLayout(); // lays out at once, for callers that need places now

    // Holds back what data and grid tell of changes. See also TcxGridViewUpdate.
    void LockViewUpdates();
    void UnlockViewUpdates();
    void UnlockViewUpdatesSilently(); // forgets the changes noted since the lock

    // The current picture. Hold the pointer while calling handlers: they may have another one made.
    std::shared_ptr<const TcxGridLayout> Layout() const { return Layout_; }
    virtual TcxGridHitTest HitTestAt(TPoint point);
    virtual TcxGridDetailsSize MeasureIn(TSize room); // the size that it needs, within `room`
    // The same for the details of one of its records, with tabs and frame.
    TcxGridDetailsSize MeasureDetails(const TcxCustomGridRecord& master, TSize room) const;
    const TcxGridDetailsArea* DetailsAreaAt(TPoint point) const; // null: no details are seen there
    void TrackDetailTabs(std::optional<TPoint> point);           // under the mouse; none: it has left

    // Called by the site
    void PaintSite(TcxCanvas& canvas);
    virtual void DescribeScrollBar(TScrollBarKind kind) = 0;
    virtual void HandleScroll(TScrollBarKind kind, TScrollCode code, int& position) = 0;

    TNotifyEvent DataControllerEvents, StylesEvents;

    // The sender is the site.
    TNotifyEvent OnDblClick;
    TDragDropEvent OnDragDrop;
    TDragOverEvent OnDragOver;
    TEndDragEvent OnEndDrag;
    TStartDragEvent OnStartDrag;
    TKeyEvent OnKeyDown, OnKeyUp;
    TKeyPressEvent OnKeyPress;
    TMouseEvent OnMouseDown, OnMouseUp;
    TMouseMoveEvent OnMouseMove;
    TMouseWheelEvent OnMouseWheel;
    TMouseWheelUpDownEvent OnMouseWheelDown, OnMouseWheelUp;

protected:
    void BeforeDestruction() override;
    void Destroy() override;
    void Detach() override;
    void Notification(TComponent* component, TOperation operation) override;

    virtual Owned<TcxCustomGridBackgroundBitmaps> MakeBackgroundBitmaps() = 0;
    virtual Owned<TcxCustomGridOptionsSelection> MakeOptionsSelection() = 0;
    virtual Owned<TcxCustomGridOptionsView> MakeOptionsView() = 0;
    virtual Owned<TcxCustomGridViewStyles> MakeStyles() = 0;
    virtual void CopyFromView(const TcxCustomGridView& source); // all but the data
    virtual void AfterSettingsApplied() {}                      // of a form, a pattern, a stored layout

    virtual std::shared_ptr<const TcxGridLayout> MakeLayout(const TRect& room) = 0;
    void NeedSite();                   // before anything is measured
    TRect LayoutRoom() const;          // of its site, with the scroll bars
    virtual void LayoutReplaced() = 0; // the new picture is in place
    virtual void SeenFirst() = 0;      // after the first layout
    // After scrolling: moves what is still seen, and has only the rest painted. False: all must be painted.
    virtual bool ScrollPixels(const TcxGridLayout& old) {
        Q_UNUSED(old)
        return false;
    }
    virtual void PaintOn(TcxCanvas& canvas) = 0;
    bool ShowsWhatLeaves_ = false; // an item is being removed that the picture still has: don't paint it

private:
    friend class TcxCustomGrid;
    friend class TcxCustomGridOptions;

    bool PassesVisibilityCheck(bool levelVisible) const;
    bool HoldsGridFocus() const;
    bool IsDragSource() const;
    void LayOut(); // called by the grid's pass
    void PlaceDetails();
    int LeastHeight(int width);
    void EndHolding(bool apply);

    std::vector<TcxCustomGridOptions*> OptionsList_; // also those of descendants
    Owned<TcxCustomGridBackgroundBitmaps> BackgroundBitmaps_;
    Owned<TcxCustomGridOptionsSelection> OptionsSelection_;
    Owned<TcxCustomGridOptionsView> OptionsView_;
    Owned<TcxCustomGridViewStyles> Styles_;
    TDragMode DragMode_ = dmManual;

    QPointer<TcxGridLevel> Level_;
    QPointer<TcxControl> ParentControl_; // where a form put it; a level may take it to another grid
    TcxCustomGridView* PatternView_ = nullptr;
    std::vector<TcxCustomGridView*> Clones_;
    QPointer<TcxCustomGridView> FormerMaster_;  // whose record has gone
    std::vector<TcxCustomGridView*> Followers_; // the views that this is the former master of
    bool AssigningFromPattern_ = false;

    QPointer<TcxGridSite> Site_; // its own, but freed with the window that contains it
    std::shared_ptr<const TcxGridLayout> Layout_;
    std::vector<TcxGridDetailsArea> Details_; // of the rows that are seen
    TcxGridChanges Changes_ = gcLayout;
    TcxGridChanges HeldChanges_; // noted while the grid's changes were locked
    TcxGridChanges LateChanges_; // noted while the view was laid out or painted
    bool Working_ = false;
    bool LaidOut_ = false; // since the grid's last pass
};

// A bracket of changes of a view's settings and data. Call Close() at its end, which may raise.
class TcxGridViewUpdate {
public:
    explicit TcxGridViewUpdate(TcxCustomGridView& view,
                               bool isSilent = false); // forgets the changes at the end
    ~TcxGridViewUpdate();
    TcxGridViewUpdate(const TcxGridViewUpdate&) = delete;
    TcxGridViewUpdate& operator=(const TcxGridViewUpdate&) = delete;

    void Close();

private:
    TcxCustomGridView& View_;
    const QPointer<TcxCustomGrid> Grid_; // it may outlive the view
    const bool IsSilent_;
    DestroyGuard Gone_;
    bool Open_ = true;
};
