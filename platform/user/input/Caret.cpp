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

TCaret& CaretState() {
    static TCaret caret;
    return caret;
}

void Redraw() {
    TWindow* window = FindWindow(CaretState().Picture.Window);
    if (window)
        TouchClientArea(*window, CaretState().Picture.Rect);
}

// Shows the caret and starts its blinking anew, as after every change.
void Light() {
    TCaret& caret = CaretState();
    caret.Lit = true;
    Redraw();
    if (Metrics().CaretBlinkTime > 0)
        caret.Timer = SetTimer(NoWindow, caret.Timer, Metrics().CaretBlinkTime, [] {
            CaretState().Lit = !CaretState().Lit;
            Redraw();
        });
}

} // namespace

void CreateCaret(HWND window, TSize size) {
    DestroyCaret(CaretState().Picture.Window);
    CaretState().Picture = {window, {0, 0, size.Width, size.Height}};
    Light();
}

void SetCaretPos(HWND window, TPoint point) {
    TCaretPicture& picture = CaretState().Picture;
    if (picture.Window != window || window == NoWindow)
        return;
    Redraw();
    picture.Rect = TRect::Bounds(point.X, point.Y, picture.Rect.Width(), picture.Rect.Height());
    Light();
}

void DestroyCaret(HWND window) {
    TCaret& caret = CaretState();
    if (window == NoWindow || caret.Picture.Window != window)
        return;
    Redraw();
    KillTimer(NoWindow, caret.Timer);
    caret = {};
}

TRect CaretRect() {
    const TCaretPicture& picture = CaretState().Picture;
    if (picture.Window == NoWindow)
        return {};
    const TPoint corner = ClientToScreen(picture.Window, picture.Rect.TopLeft());
    return TRect::Bounds(corner.X, corner.Y, picture.Rect.Width(), picture.Rect.Height());
}

std::optional<TCaretPicture> VisibleCaret() {
    const TCaret& caret = CaretState();
    if (caret.Picture.Window == NoWindow || !caret.Lit)
        return std::nullopt;
    return caret.Picture;
}
