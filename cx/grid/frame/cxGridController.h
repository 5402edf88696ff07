#pragma once

#include "cxDragAndDrop.h"
#include "cxGridHitTest.h"

#include <memory>

class TcxCustomGridView;

// What a cell shows that has no room for its text.
struct TcxGridCellHint {
    QString Text;
    TRect TextBounds; // where the cell draws it, in the site
    TRect Area;       // the hint goes when the mouse leaves it
    bool Multiline = false;
    const TFont* Font = nullptr;
};

// What the user does in the site of a view. The site tells and asks it. Each call may end with the view gone.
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
    virtual void MouseLeftSite() {} // or what it did was broken off
    virtual void HandleKeyDown(int&, TShiftState) {}
    virtual void HandleKeyPress(QChar&) {}
    virtual void HandleKeyUp(int&, TShiftState) {}
    virtual bool TakesText() const { return false; } // also from an input method
    virtual void ComposingBegins() {}                // it goes on in an editor that opens
    // Whether a key of the dialog's is the view's now: Tab, Enter or Esc.
    virtual bool TakesDialogKey(int, TShiftState) const { return false; }

    virtual TCursor CursorAt(const TcxGridHitTest&) const { return crDefault; } // crDefault: the site's own
    virtual std::optional<TcxGridCellHint> HintAt(const TcxGridHitTest&) const { return {}; }

    // Focus: of the window, and of the view in its grid, which it keeps while the user is elsewhere
    virtual bool SiteAcceptsFocus() const { return true; }
    virtual bool HoldsFocusInEditor() const { return false; }
    virtual bool IsInWord() const { return false; } // the user may be about to type on
    virtual void RefuseRestOfWord() {}              // that was begun in a view which has gone
    virtual void SiteGotFocus() {}
    virtual void SiteLostFocus() {}
    virtual void SiteSeen() {}                            // by the user, as it is now
    virtual void SiteGoes() {}                            // with all that lies in it
    virtual void ViewLostFocus() {}                       // it posts what was edited, or raises
    virtual void CloseEditing() {}                        // takes the value
    virtual void DetailViewFocused(TcxCustomGridView&) {} // one of this view's details: its record gets it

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
