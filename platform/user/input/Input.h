#pragma once

#include "Messages.h"

#include <vector>

// The keyboard, the mouse, the focus and the caret. Each heading names the file that defines what follows.

enum TVirtualKey : int {
    VK_BACK = 8,
    VK_TAB = 9,
    VK_RETURN = 13,
    VK_SHIFT = 16,
    VK_CONTROL = 17,
    VK_MENU = 18, // Alt
    VK_PAUSE = 19,
    VK_CAPITAL = 20,
    VK_ESCAPE = 27,
    VK_SPACE = 32,
    VK_PRIOR = 33,
    VK_NEXT = 34,
    VK_END = 35,
    VK_HOME = 36,
    VK_LEFT = 37,
    VK_UP = 38,
    VK_RIGHT = 39,
    VK_DOWN = 40,
    VK_INSERT = 45,
    VK_DELETE = 46,
    VK_APPS = 93, // the menu key
    VK_MULTIPLY = 106,
    VK_ADD = 107,
    VK_SUBTRACT = 109,
    VK_DECIMAL = 110,
    VK_DIVIDE = 111,
    VK_F1 = 112, // up to F12; letters and digits are their own capital characters
    VK_F2 = 113,
    VK_F4 = 115,
    VK_F10 = 121,
    VK_F12 = 123,
    VK_LBUTTON = 1,
    VK_RBUTTON = 2,
    VK_MBUTTON = 4,
};

// The character of a key such as VK_BACK or VK_RETURN.
constexpr QChar CharOf(TVirtualKey key) {
    return QChar(char16_t(key));
}

// Focus: which window gets the keys, and which one is active. SetFocus sends WM_KILLFOCUS and WM_SETFOCUS; a
// window in another top-level window activates that first.
void SetFocus(HWND window, TFocusReason reason = TFocusReason::Program);
HWND GetFocus();
void SetActiveWindow(HWND topLevel);
HWND GetActiveWindow();  // none while another program is active
HWND LastActiveWindow(); // or, while another program is active, the one that the user will come back to
bool ApplicationActive();

// Mouse. The capture window gets all mouse messages, in its own coordinates.
void SetCapture(HWND window);
HWND GetCapture();
void ReleaseCapture();
void CancelCapture(); // when something interrupts it: sends WM_CANCELMODE first

// The pointer's place at the event that is being handled. Outside of our windows: its place now.
TPoint GetCursorPos();

// Whether the last press was the second of two quick ones at one place. It is no double click for a window
// that got only this one, as when the first press has made it appear.
bool IsSecondPress();

// Keyboard, as of the same event.
bool GetKeyState(int key); // whether it is pressed
TShiftState CurrentShiftState();

// Caret: the text cursor, a blinking bar that is shown over what the window has painted.
void CreateCaret(HWND window, TSize size);
void SetCaretPos(HWND window, TPoint point);
void DestroyCaret(HWND window);
TRect CaretRect(); // on the screen; empty: there is none

// Composing: an input method makes text of several keys. What it has not finished yet stands in the window
// with the focus (WM_IME_COMPOSITION). It counts as typed there as soon as anything else comes: a press, a
// key, or another focus.
struct TComposedText {
    QString Typed = {}; // finished text
    int Start = 0;      // where the characters begin that Typed replaces, counted from the caret
    int Replaced = 0;   // how many these are
    QString Text = {};  // what is still being composed, behind Typed
    int Caret = 0;      // in Text
    int Marked = 0;     // length of the part that is being converted, from Caret on; below 0: before it
};
void QueueComposedText(const TComposedText& news);
bool FinishComposing(); // before the focus moves; false: nothing was composed

// InputQueue: what the desktop reports. Each call queues messages and returns.
struct TMouseInput {
    enum class TKind { Move, Press, Release, Wheel, Leave } Kind = TKind::Move;
    HWND TopLevel = NoWindow; // the window that the desktop found under the pointer
    TPoint Screen;
    TMouseButton Button = mbLeft;
    int Delta = 0;
    TShiftState Modifiers; // ssShift, ssAlt, ssCtrl
    qint64 Time = 0;       // by the desktop's clock, in milliseconds; 0: now
};
struct TKeyInput {
    bool Pressed = true;
    int Key = 0;
    QString Text = {}; // what it types
    TShiftState Modifiers = {};
    bool Repeated = false; // the key is held down
};
void QueueMouseInput(const TMouseInput& input);
void QueueKeyInput(const TKeyInput& input);
void QueueActivation(HWND topLevel);                                              // none: another program
void QueueMovedWindow(HWND topLevel, const TRect& surfaceRect, TSizeState state); // see SurfaceRect
void QueueFrameDrag(HWND topLevel); // the user starts to move or size it
void QueueClose(HWND topLevel);
void QueueMenuChoice(HWND topLevel, int item);

// Called just before a menu or a dialog of the desktop's opens. Ends the capture, and discards the user's
// input that still waits: he didn't know yet what he would be asked. Answers the keys in it, for a menu that
// he has opened himself.
std::vector<TKeyInput> InterruptInput();
void ResetInput(); // a new program begins: nothing is pressed, nothing waits
