#pragma once

#include "Geometry.h"

#include <QFlags>
#include <QObject>
#include <QPointer>

class TDeviceContext;

// A window. No number is used twice; 0 is none. Calls with a window that has gone do nothing and answer 0.
enum HWND : quint32 { NoWindow = 0 };

namespace Messages {
Q_NAMESPACE

enum TMouseButton { mbLeft, mbRight, mbMiddle };
Q_ENUM_NS(TMouseButton)

enum TShiftFlag {
    ssShift = 1,
    ssAlt = 2,
    ssCtrl = 4,
    ssLeft = 8,
    ssRight = 16,
    ssMiddle = 32,
    ssDouble = 64
};
Q_DECLARE_FLAGS(TShiftState, TShiftFlag)
Q_FLAG_NS(TShiftState)
Q_DECLARE_OPERATORS_FOR_FLAGS(TShiftState)
} // namespace Messages
using namespace Messages;

// Message numbers. The comment names the fields that count besides Msg and Result.
enum TMessageNumber : int {
    WM_NULL = 0,
    WM_CREATE = 0x01,
    WM_DESTROY = 0x02,
    WM_MOVE = 0x03,      // Point
    WM_SIZE = 0x05,      // Size, Value: TSizeState
    WM_ACTIVATE = 0x06,  // Flag: becomes active; Other: the other window
    WM_SETFOCUS = 0x07,  // Other: the window that loses it; Reason
    WM_KILLFOCUS = 0x08, // Other: the window that gets it
    WM_ENABLE = 0x0A,    // Flag
    WM_SETREDRAW = 0x0B, // Flag
    WM_PAINT = 0x0F,     // Context
    WM_CLOSE = 0x10,
    WM_ERASEBKGND = 0x14, // Context; Result not 0: erased
    WM_SYSCOLORCHANGE = 0x15,
    WM_SHOWWINDOW = 0x18,    // Flag
    WM_SETTINGCHANGE = 0x1A, // Value: 42 for metrics; Text: "intl" for the regional settings
    WM_ACTIVATEAPP = 0x1C,   // Flag
    WM_CANCELMODE = 0x1F,
    WM_SETCURSOR = 0x20,     // Point on the screen, Other: the window there; Result 0: the parent is asked
    WM_MOUSEACTIVATE = 0x21, // Point, Value: the press that follows, once its window is active
    WM_WINDOWPOSCHANGING = 0x46, // Position, may be changed
    WM_WINDOWPOSCHANGED = 0x47,  // Position
    WM_CONTEXTMENU = 0x7B,       // Point on the screen, (-1, -1) from the keyboard
    WM_NCDESTROY = 0x82,
    WM_NCCALCSIZE = 0x83,    // Insets: how much of each side is not client area, may be changed
    WM_NCPAINT = 0x85,       // Context of the whole window
    WM_NCACTIVATE = 0x86,    // Flag
    WM_GETDLGCODE = 0x87,    // Key, Shift: of the key in question, if any; Result: DLGC_...
    WM_NCMOUSEMOVE = 0xA0,   // Point on the screen, as in all WM_NC messages of the mouse
    WM_NCLBUTTONDOWN = 0xA1, // a press on a system scroll bar, or the user starts to move or size the window
    WM_KEYDOWN = 0x100,      // Key, Shift, Text: what it types; Flag: again, as it is held down
    WM_KEYUP = 0x101,
    WM_CHAR = 0x102, // Char, Key: that typed it; Flag: it isn't the first of a typed text
    WM_SYSKEYDOWN = 0x104,
    WM_SYSKEYUP = 0x105,
    WM_SYSCHAR = 0x106,
    WM_IME_COMPOSITION = 0x10F, // Text: what an input method is composing in the place of the selection,
                                // empty when it has ended; Value: the caret in it; Delta: length of the part
                                // that is being converted, from there on
    WM_COMMAND = 0x111,         // Value: the chosen menu item
    WM_TIMER = 0x113,           // Value: the timer
    WM_HSCROLL = 0x114,         // Value: TScrollCode; Delta: the position that a thumb stands for
    WM_VSCROLL = 0x115,
    WM_MOUSEMOVE = 0x200, // mouse messages: Point in the client area, Shift
    WM_LBUTTONDOWN = 0x201,
    WM_LBUTTONUP = 0x202,
    WM_LBUTTONDBLCLK = 0x203,
    WM_RBUTTONDOWN = 0x204,
    WM_RBUTTONUP = 0x205,
    WM_RBUTTONDBLCLK = 0x206,
    WM_MBUTTONDOWN = 0x207,
    WM_MBUTTONUP = 0x208,
    WM_MBUTTONDBLCLK = 0x209,
    WM_MOUSEWHEEL = 0x20A, // Point on the screen, Shift, Delta: WheelNotch each, positive away from the user;
                           // Result not 0: taken, else the parent is asked
    WM_CAPTURECHANGED = 0x215, // Other: the window that has it now
    WM_IME_REQUEST = 0x288, // Result not 0: text can be typed here. Then Text: what stands around the caret,
                            // Value: the caret in it, from which the selection goes on for Delta characters,
                            // Flag: the text is secret, such as a password
    WM_IME_SELECT = 0x290,  // Delta characters from Value on, counted from the caret: what is typed next
                            // replaces them
    WM_MOUSELEAVE = 0x2A3,  // the pointer has left all our windows that take the mouse
    WM_CUT = 0x300,
    WM_COPY = 0x301,
    WM_PASTE = 0x302,
    WM_CLEAR = 0x303,
    WM_UNDO = 0x304,
    WM_THEMECHANGED = 0x31A, // there are other visual styles now, or none
    WM_USER = 0x400,         // from here on a window's own messages

    // Notices between controls; they pass through the same WndProc.
    CM_DIALOGKEY = 0xB000, // Key, Shift; Result not 0: taken
    CM_DIALOGCHAR,         // Char; Result not 0: taken
    CM_FOCUSCHANGED,       // Object: the control that has the focus
    CM_ENTER,              // Reason
    CM_EXIT,
    CM_PARENTFONTCHANGED,
    CM_PARENTCOLORCHANGED,
    CM_PARENTSHOWHINTCHANGED,
    CM_PARENTBIDIMODECHANGED,
    CM_VISIBLECHANGED, // Flag
    CM_SHOWINGCHANGED,
    CM_ENABLEDCHANGED,
    CM_COLORCHANGED,
    CM_FONTCHANGED,
    CM_CURSORCHANGED,
    CM_CTL3DCHANGED,
    CM_PARENTCTL3DCHANGED,
    CM_TEXTCHANGED,
    CM_SHOWHINTCHANGED,
    CM_BIDIMODECHANGED,
    CM_MOUSEENTER, // Object: the child that the pointer entered, null for the control itself
    CM_MOUSELEAVE,
    CM_HITTEST, // Point; Result 0: nothing here
    CM_DESIGNHITTEST,
    CM_HINTSHOW,
    CN_KEYDOWN = 0xBD00, // before a key or character reaches its window; Result not 0: taken, it doesn't
    CN_CHAR,
    CN_SYSKEYDOWN,
    CN_SYSCHAR,
};

inline bool IsMouseMessage(int msg) {
    return msg >= WM_MOUSEMOVE && msg <= WM_MOUSEWHEEL;
}
inline bool IsMousePress(int msg) {
    return msg == WM_NCLBUTTONDOWN || msg == WM_LBUTTONDOWN || msg == WM_RBUTTONDOWN ||
           msg == WM_MBUTTONDOWN || msg == WM_LBUTTONDBLCLK || msg == WM_RBUTTONDBLCLK ||
           msg == WM_MBUTTONDBLCLK;
}
inline bool IsKeyMessage(int msg) {
    return msg >= WM_KEYDOWN && msg <= WM_SYSCHAR;
}

inline constexpr int WheelNotch = 120;

enum TSizeState { SIZE_RESTORED, SIZE_MINIMIZED, SIZE_MAXIMIZED };
enum TDialogCode { DLGC_WANTARROWS = 1, DLGC_WANTTAB = 2, DLGC_WANTALLKEYS = 4, DLGC_WANTCHARS = 0x80 };

struct TInsets {
    int Left = 0;
    int Top = 0;
    int Right = 0;
    int Bottom = 0;
    bool operator==(const TInsets&) const = default;
};

struct TWindowPosition {
    TRect Bounds;
    HWND InsertAfter = NoWindow;
    quint32 Flags = 0; // SWP_...
};

enum class TFocusReason { Program, Mouse, Key }; // why the focus comes

// All fields have a value, so that a message can be written as {.Msg = WM_ENABLE, .Flag = true}.
struct TMessage {
    int Msg = WM_NULL;
    qintptr Result = 0;

    TPoint Point = {};
    TSize Size = {};
    TShiftState Shift = {};
    int Delta = 0;
    int Key = 0;
    QChar Char = {};
    bool Flag = false;
    HWND Other = NoWindow;
    TFocusReason Reason = TFocusReason::Program;
    TDeviceContext* Context = nullptr;
    TWindowPosition* Position = nullptr;
    TInsets* Insets = nullptr;
    QString Text = {};

    // What posted messages carry. The object reads null once it has died.
    qint64 Value = 0;
    QPointer<QObject> Object = {};
};

// Handles the messages of a window.
class IMessageHandler {
public:
    virtual void WndProc(TMessage& message) = 0;

protected:
    ~IMessageHandler() = default;
};
