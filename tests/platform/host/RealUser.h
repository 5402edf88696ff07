#pragma once

#include "Canvas.h"
#include "HostDesktop.h"
#include "MessageQueue.h"
#include "WindowTree.h"

#include <functional>

// A screen of its own, and the program on it. Made anew for each test.
THostDesktop& RealDesktop();

// What the user does, by way of the X server. The program sees it when it runs.
void Click(TPoint screenPoint);
void PressButton(TPoint screenPoint);
void MoveMouse(TPoint screenPoint);
void ReleaseButton();
void Type(const QString& text);
void Key(const QString& name); // as X calls it
void Keys(const QStringList& names);
void HoldKey(const QString& name, bool down);

// What the window manager tells others.
QString AskWindowManager(const QStringList& question);

// Whether the program has been started with that, which counts from its start on. If not, the test runs in a
// program of its own that has, and is over.
bool StartedWith(const char* variable, const QString& value);

// The program runs until that holds. False when it does not within a minute.
bool RunUntil(const std::function<bool()>& holds);
void RunFor(int milliseconds);      // for what must not happen
void RunUntilShown(HWND topLevel);  // the screen shows it where and as the program thinks
void RunUntilActive(HWND topLevel); // and the keyboard leads to it

// Whether a menu or a dialog of the desktop's has opened and waits for the user.
bool MenuOrDialogWaits();

TMenuEntry MenuItem(int id, const QString& caption);

// What the X server shows. Another program sees it without what this one has still to send there.
QImage Screenshot();
QImage ScreenshotByOthers();

// A top-level window that paints itself in one colour and logs what reaches it.
class TRealWindow : public IMessageHandler {
public:
    explicit TRealWindow(const TWindowParams& params, TColor color = clYellow) : Color_(color) {
        CreateWindow(Handle, params, *this);
    }
    virtual ~TRealWindow() {
        OnMessage = {}; // what it logs to may have gone
        DestroyWindow(Handle);
    }

    HWND Handle = NoWindow;
    std::function<void(TMessage&)> OnMessage;

    void WndProc(TMessage& message) override;

private:
    TColor Color_;
};
