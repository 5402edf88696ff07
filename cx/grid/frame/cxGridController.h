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
    virtual void HandleMouseDown(TMouseButton, TShiftState, const TcxGridHitTest&) {}
    virtual void HandleMouseMove(TShiftState, const TcxGridHitTest&) {}
    virtual void HandleMouseUp(TMouseButton, TShiftState, const TcxGridHitTest&) {}
    virtual void MouseLeftSite() {} // also called when a mouse action is aborted
    virtual void HandleKeyDown(int&, TShiftState) {}
    virtual void HandleKeyPress(QChar&) {}
    virtual void HandleKeyUp(int&, TShiftState) {}
    virtual bool TakesText() const { return false; } // also from an input method
    virtual void ComposingBegins() {} // by an input method: the editor that opens gets the text
    // Whether the view handles this dialog key (Tab, Enter or Esc) itself now.
    virtual bool TakesDialogKey(int, TShiftState) const { return false; }

    virtual TCursor CursorAt(const TcxGridHitTest&) const { return crDefault; } // crDefault: the site's own
    virtual std::optional<TcxGridCellHint> HintAt(const TcxGridHitTest&) const { return {}; }

    // Focus: of the window, and of the view in its grid. The view keeps the latter while the user is in
    // another control.
    virtual bool SiteAcceptsFocus() const { return true; }
    virtual bool HoldsFocusInEditor() const { return false; }
    virtual bool IsTyping() const { return false; } // the user has begun a text here, and may go on
    virtual void RefuseTyping() {} // the rest of his text is for a view that has gone: don't take it
    virtual void SiteGotFocus() {}
    virtual void SiteLostFocus() {}
    virtual void SiteSeen() {}                            // it was painted
    virtual void SiteGoes() {}                            // the site is being freed, with all windows in it
    virtual void ViewGotFocus() {}                        // it is the grid's focused view now
    virtual void ViewLostFocus() {}                       // the grid has another focused view now
    virtual void CloseEditing() {}                        // saves what is edited, or raises
    virtual void DetailViewFocused(TcxCustomGridView&) {} // a detail gets it next: focuses its master record

    // Drags inside the grid: of a header, of an edge.
    virtual std::unique_ptr<TcxDragAndDropObject> MakeDragObject(const TcxGridHitTest&) { return nullptr; }
    virtual bool HitTestStartsDrag(const TcxGridHitTest&) const { return false; }
    virtual void GridDragStarting() {}
    virtual void GridDragEnded(bool) {}

    // Drags of records, to other controls and from them
    virtual bool AllowsDragAt(const TcxGridHitTest&) const { return true; }
    virtual void DragStarting() {}
    virtual void ChooseDragCursor(TDragObject&) {}
    virtual void DragOver(QObject*, const TcxGridHitTest&, TDragState, bool&) {}
    virtual void DragDropped(QObject*, const TcxGridHitTest&) {}
    virtual void DragEnded(QObject*) {}

private:
    TcxCustomGridView& GridView_;
};
