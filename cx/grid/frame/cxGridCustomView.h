#pragma once

#include "cxControls.h"
#include "cxCustomDataController.h"
#include "cxGridLayout.h"
#include "cxGridLevel.h"
#include "cxGridSite.h"
#include "cxGridStyles.h"

class TcxCustomGrid;

// What has to be worked out anew before a view is seen again.
enum TcxGridChange {
    gcLayout = 1, // places, within the same room
    gcSize = 2,   // perhaps also the room that the view needs of those around it
    gcRepaint = 4,
};
Q_DECLARE_FLAGS(TcxGridChanges, TcxGridChange)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxGridChanges)

// Shows the records of its own data controller in one of a grid's levels. It holds settings and data. What is
// seen of them is a TcxGridLayout, which is made anew after changes; painting and input read only that.
class TcxCustomGridView : public TcxControlChildComponent {
    Q_OBJECT
    Q_PROPERTY(TcxCustomGridViewStyles* Styles READ Styles WRITE SetStyles)

public:
    void Create(TComponent* owner) override;
    void Loaded() override;

    TcxCustomGrid* Grid() const; // null: in none
    TcxGridLevel* Level() const { return Level_; }
    void AttachToLevel(TcxGridLevel* level) { Level_ = level; }
    void AttachToControl(TcxControl* control) override;
    TcxGridSite* Site() const { return Site_.get(); } // null while it isn't shown
    void ShowSite(TWinControl* parent);               // null: hides it
    virtual TcxCustomDataController* DataController() const = 0;
    TcxPainter ViewLookAndFeelPainter() const;
    TcxCustomGridViewStyles* Styles() const { return Styles_.get(); }
    void SetStyles(const TcxCustomGridViewStyles* styles) { Styles_->Assign(styles); }

    bool IsGridFocusedView() const;
    bool IsViewFocused() const; // and so has the keys

    // Changes. They wait for the grid's next pass, whatever their number.
    void NoteChange(TcxGridChanges changes);
    void PostLayoutChange() { NoteChange(gcLayout); }
    void PostSizeChange() { NoteChange(gcSize); }
    void PostViewRepaint() { NoteChange(gcRepaint); }
    bool HasChanges() const { return bool(Changes_); }
    void EnsureLayout(); // for who asks for a place now
    void LayOut();       // called by the pass

    // The picture of the moment. Hold it while calling out.
    std::shared_ptr<const TcxGridLayout> Layout() const { return Layout_; }
    TcxGridHitTest HitTestAt(TPoint point);

    // Called by the site.
    virtual void PaintOn(TcxCanvas& canvas) = 0;
    virtual void DescribeScrollBar(TScrollBarKind kind) = 0;
    virtual void HandleScroll(TScrollBarKind kind, TScrollCode code, int& position) = 0;
    virtual bool HoldsFocusInEditor() const { return false; }
    virtual void HandleMouseDown(TMouseButton button, TShiftState shift, TPoint point) = 0;
    virtual void HandleMouseUp(TMouseButton button, TShiftState shift, TPoint point) = 0;
    virtual void HandleKeyDown(int& key, TShiftState shift) = 0;
    virtual void HandleKeyPress(QChar& key) = 0;

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    virtual Owned<TcxCustomGridViewStyles> MakeStyles() { return NewOwned<TcxCustomGridViewStyles>(this); }
    virtual std::shared_ptr<const TcxGridLayout> MakeLayout(const TRect& room) = 0;
    TRect LayoutRoom() const;        // of its site, with the scroll bars
    virtual void LayoutReplaced() {} // the new picture is in place

private:
    Owned<TcxCustomGridViewStyles> Styles_;
    QPointer<TcxGridLevel> Level_;
    Owned<TcxGridSite> Site_;
    std::shared_ptr<const TcxGridLayout> Layout_;
    TcxGridChanges Changes_ = gcLayout;
    TcxGridChanges LateChanges_; // raised while the view was laid out or painted
    bool Working_ = false;
};
