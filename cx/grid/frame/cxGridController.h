#pragma once

#include "cxDragAndDrop.h"
#include "cxGridHitTest.h"

#include <memory>

class TcxCustomGridView;

// The hint for a cell that has no room for its whole text.
struct TcxGridCellHint {
    QString Text;
    TRect TextBounds; // where the cell draws it, in the site
    TRect Area;       // the hint goes when the mouse leaves it
    bool Multiline = false;
    const TFont* Font = nullptr;
};

// Handles what the user does in the site of a view. The site calls it; after each call the view may have
// gone.
class TcxCustomGridController {
public:
    explicit TcxCustomGridController(TcxCustomGridView& view) : GridView_(view) {}
    virtual ~TcxCustomGridController() = default;
    TcxCustomGridController(const TcxCustomGridController&) = delete;
    TcxCustomGridController& operator=(const TcxCustomGridController&) = delete;

    TcxCustomGridView& GridView() const { return GridView_; }

    // Mouse and keys. A key that is set to 0 isn't handled further.
    virtual void HandleMouseDown(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) = 0;
    virtual void HandleMouseMove(TShiftState shift, const TcxGridHitTest& hit) = 0;
    virtual void HandleMouseUp(TMouseButton button, TShiftState shift, const TcxGridHitTest& hit) = 0;
    virtual void MouseLeftSite() = 0; // also called when a mouse action is aborted
    virtual void HandleKeyDown(int& key, TShiftState shift) = 0;
    virtual void HandleKeyPress(QChar& key) = 0;
    virtual bool TakesText() const = 0; // also from an input method
    virtual void ComposingBegins() = 0; // by an input method: the editor that opens gets the text
    // Whether the view handles this dialog key (Tab, Enter or Esc) itself now.
    virtual bool TakesDialogKey(int key, TShiftState shift) const = 0;

    virtual TCursor CursorAt(const TcxGridHitTest&) const { return crDefault; } // crDefault: the site's own
    virtual std::optional<TcxGridCellHint> HintAt(const TcxGridHitTest& hit) const = 0;

    // Focus: of the window, and of the view in its grid. The view keeps the latter while the user is in
    // another control.
    virtual bool HoldsFocusInEditor() const = 0;
    virtual bool GivesUpEditAt(const TcxGridHitTest&) const { return false; } // a press there moves no focus
    virtual bool IsTyping() const = 0; // the user has begun a text here, and may go on
    virtual void RefuseTyping() = 0;   // the rest of his text is for a view that has gone: don't take it
    virtual void SiteGotFocus() = 0;
    virtual void SiteLostFocus() = 0;
    virtual void SiteSeen() = 0;      // it was painted
    virtual void SiteGoes() = 0;      // it is being freed, with all windows in it
    virtual void ViewGotFocus() = 0;  // it is the grid's focused view now
    virtual void ViewLostFocus() = 0; // the grid has another focused view now
    virtual void CloseEditing() = 0;  // saves what is edited, or raises
    virtual void DetailViewFocused(TcxCustomGridView& detail) = 0; // it is next: focuses its master record

    // Drags inside the grid: of a header, of an edge.
    virtual std::unique_ptr<TcxDragAndDropObject> MakeDragObject(const TcxGridHitTest&) { return nullptr; }
    virtual bool HitTestStartsDrag(const TcxGridHitTest&) const { return false; }
    virtual void GridDragStarting() = 0;
    virtual void GridDragEnded(bool accepted) = 0;

    // Drags of records, to other controls and from them
    virtual bool AllowsDragAt(const TcxGridHitTest& hit) const = 0;
    virtual void DragStarting() = 0;
    virtual void ChooseDragCursor(TDragObject& object) = 0;
    virtual void DragOver(QObject* source, const TcxGridHitTest& hit, TDragState state, bool& accept) = 0;
    virtual void DragDropped(QObject* source, const TcxGridHitTest& hit) = 0;
    virtual void DragEnded(QObject* target) = 0;

private:
    TcxCustomGridView& GridView_;
};
