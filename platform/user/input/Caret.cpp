#include "Caret.h"

#include "Input.h"
#include "MessageTimers.h"
#include "Metrics.h"
#include "WindowPainting.h"

namespace {

struct TCaret {
    TCaretPicture Picture;
    bool Lit = true;
    int Timer = 0;
};

TCaret& State() {
    static TCaret caret;
    return caret;
}

void Redraw() {
    TWindow* window = FindWindow(State().Picture.Window);
    if (window)
        TouchClientArea(*window, State().Picture.Rect);
}

// Every change lights it, and its blinking starts anew.
void Light() {
    TCaret& caret = State();
    caret.Lit = true;
    Redraw();
    if (Metrics().CaretBlinkTime > 0)
        caret.Timer = SetTimer(NoWindow, caret.Timer, Metrics().CaretBlinkTime, [] {
            State().Lit = !State().Lit;
            Redraw();
        });
}

} // namespace

void CreateCaret(HWND window, TSize size) {
    DestroyCaret(State().Picture.Window);
    State().Picture = {window, {0, 0, size.Width, size.Height}};
    Light();
}

void SetCaretPos(HWND window, TPoint point) {
    TCaretPicture& picture = State().Picture;
    if (picture.Window != window || window == NoWindow)
        return;
    Redraw();
    picture.Rect = TRect::Bounds(point.X, point.Y, picture.Rect.Width(), picture.Rect.Height());
    Light();
}

void DestroyCaret(HWND window) {
    TCaret& caret = State();
    if (window == NoWindow || caret.Picture.Window != window)
        return;
    Redraw();
    KillTimer(NoWindow, caret.Timer);
    caret = {};
}

std::optional<TCaretPicture> VisibleCaret() {
    const TCaret& caret = State();
    if (caret.Picture.Window == NoWindow || !caret.Lit)
        return std::nullopt;
    return caret.Picture;
}
