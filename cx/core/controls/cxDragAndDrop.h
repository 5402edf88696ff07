#pragma once

#include "Dragging.h"
#include "cxGraphics.h"

class TcxControl;

// The cursors of the library.
inline constexpr TCursor crcxDragCopy = TCursor(2100);
inline constexpr TCursor crcxFullScroll = TCursor(2101);
inline constexpr TCursor crcxHorScroll = TCursor(2102);
inline constexpr TCursor crcxVerScroll = TCursor(2103);
inline constexpr TCursor crcxUpScroll = TCursor(2104);
inline constexpr TCursor crcxRightScroll = TCursor(2105);
inline constexpr TCursor crcxDownScroll = TCursor(2106);
inline constexpr TCursor crcxLeftScroll = TCursor(2107);
inline constexpr TCursor crcxRemove = TCursor(2108);
inline constexpr TCursor crcxVertSize = TCursor(2109);
inline constexpr TCursor crcxHorzSize = TCursor(2110);
inline constexpr TCursor crcxMultiDrag = TCursor(2111);
inline constexpr TCursor crcxNoDrop = TCursor(2112);
inline constexpr TCursor crcxDrag = TCursor(2113);

// Moves or sizes something inside one control while the mouse is held: draws what would come of it, and does
// it at the end.
class TcxDragAndDropObject {
public:
    explicit TcxDragAndDropObject(TcxControl& control);
    virtual ~TcxDragAndDropObject() = default;

    virtual bool StartsAtOnce() const { return false; } // on the press, not when the mouse moves away

    void InitPositions();
    void MoveTo(TPoint point, bool& accepted);
    void Finish(bool accepted);

protected:
    virtual void RedrawFeedback() {} // draws or erases it, as FeedbackHidden says
    virtual TCursor CursorForAcceptance(bool accepted) const { return accepted ? crDrag : crNoDrop; }
    virtual void StartDragging() { RedrawFeedback(); }
    virtual void TrackDrag(TPoint point, bool& accepted);
    virtual void StopDragging(bool accepted);
    virtual void ApplyDrop(bool accepted) { Q_UNUSED(accepted) }

    void SetFeedbackHidden(bool hidden);
    bool FeedbackHidden() const { return FeedbackHidden_; }
    TcxControl& Control() const { return Control_; }
    TcxCanvas& Canvas() const;
    TPoint CurrentPos() const { return CurrentPos_; } // in the control
    TPoint PreviousPos() const { return PreviousPos_; }

private:
    TcxControl& Control_;
    bool FeedbackHidden_ = false;
    TPoint CurrentPos_{-1, -1};
    TPoint PreviousPos_{-1, -1};
};

// Drags a whole control to another one.
class TcxDragControlObject : public TDragControlObject {
    Q_OBJECT

public:
    TCursor GetDragCursor(bool accepted, int x, int y) override; // says when Ctrl would copy
};

// Waits until the mouse has moved away from where it was pressed.
enum class TcxDragStart { Released, Dragged, Cancelled };
TcxDragStart WaitForDragStart(HWND window);

// Scrolls a control while the mouse is away from where its middle button was pressed.
void RunAutoScroll(TcxControl& control);
