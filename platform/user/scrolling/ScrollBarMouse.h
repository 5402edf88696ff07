#pragma once

#include "ScrollBarLayout.h"

#include <functional>
#include <memory>

// How the user wants to scroll: WM_HSCROLL and WM_VSCROLL carry it in Value.
enum TScrollCode {
    SB_LINEUP,
    SB_LINEDOWN,
    SB_PAGEUP,
    SB_PAGEDOWN,
    SB_THUMBPOSITION, // the thumb has been let go
    SB_THUMBTRACK,    // the thumb is being dragged
    SB_TOP,
    SB_BOTTOM,
    SB_ENDSCROLL,
};

// What the mouse does with a scroll bar, from a press to its release: arrows and track repeat while they are
// held, the thumb follows the pointer. The owner may go in OnScroll.
class TScrollBarMouse {
public:
    TScrollBarMouse(std::function<TScrollBarLayout()> layout,
                    std::function<void(TScrollCode, int pos)> onScroll);
    ~TScrollBarMouse();
    TScrollBarMouse(const TScrollBarMouse&) = delete;
    TScrollBarMouse& operator=(const TScrollBarMouse&) = delete;

    void Press(TPoint point);
    void Move(TPoint point);
    void Release();

    TScrollBarPart Held() const { return Held_; }
    TScrollBarPart LooksPressed() const; // the part held, while the pointer is over it
    int TrackPos() const { return TrackPos_; }

private:
    void Repeat(int milliseconds);
    void Scroll();

    std::function<TScrollBarLayout()> Layout_;
    std::function<void(TScrollCode, int)> OnScroll_;
    TScrollBarPart Held_ = TScrollBarPart::None;
    TPoint Pointer_;
    int Grip_ = 0; // from the thumb's start to the pointer
    int TrackPos_ = 0;
    int Timer_ = 0;
    std::shared_ptr<int> Life_ = std::make_shared<int>();
};
