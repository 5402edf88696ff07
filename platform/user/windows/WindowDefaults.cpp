#include "Input.h"
#include "MessageQueue.h"
#include "WindowPainting.h"
#include "WindowScrollBarParts.h"

namespace {

void AskForContextMenu(HWND window, TPoint screenPoint) {
    SendMessage(window, {.Msg = WM_CONTEXTMENU, .Point = screenPoint});
}

} // namespace

void DefaultWindowProc(HWND number, TMessage& message) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    switch (message.Msg) {
    case WM_SETREDRAW:
        SetRedraw(*window, message.Flag);
        break;
    case WM_NCPAINT:
        PaintScrollBars(*window, *message.Context);
        break;
    case WM_NCLBUTTONDOWN:
        PressScrollBar(number, message.Point);
        break;
    case WM_CLOSE:
        DestroyWindow(number);
        break;
    case WM_RBUTTONUP:
        AskForContextMenu(number, ClientToScreen(number, message.Point));
        break;
    case WM_KEYUP:
        if (message.Key == VK_APPS)
            AskForContextMenu(number, {-1, -1});
        break;
    case WM_KEYDOWN:
        if (message.Key == VK_F10 && message.Shift == ssShift)
            AskForContextMenu(number, {-1, -1});
        break;
    case WM_SYSKEYDOWN:
        if (message.Key == VK_F4)
            PostMessage(TopLevelWindow(number), WM_CLOSE);
        break;
    case WM_CONTEXTMENU:
        if (message.Result == 0 && window->Parent)
            message.Result = SendMessage(window->Parent->Number, message);
        break;
    }
}
