#pragma once

#include "Messages.h"

#include <QImage>
#include <QRegion>

#include <optional>
#include <vector>

// A menu as the desktop shows it.
struct TMenuEntry {
    int Id = 0;
    QString Caption; // with "&"; "-" is a separator
    QString Shortcut;
    bool Enabled = true;
    bool Visible = true;
    bool Checked = false;
    QImage Image;
    std::vector<TMenuEntry> Items;
};

struct TFileDialogRequest {
    enum class TKind { Open, Save, OpenPicture, SavePicture } Kind = TKind::Open;
    QString Title;
    QString FileName;
    QString InitialDir;
    QString DefaultExt;
    QString Filter; // "text|*.ext;*.two|..."
    int FilterIndex = 1;
    bool OverwritePrompt = false;
    bool PathMustExist = false;
    bool FileMustExist = false;
    bool AllowMultiSelect = false;
};
struct TFileDialogAnswer {
    QStringList Files;   // none: cancelled
    int FilterIndex = 1; // the type that was chosen
};

enum TMessageBoxFlag : quint32 {
    MB_OK = 0,
    MB_OKCANCEL = 1,
    MB_ABORTRETRYIGNORE = 2,
    MB_YESNOCANCEL = 3,
    MB_YESNO = 4,
    MB_RETRYCANCEL = 5,
    MB_ICONERROR = 0x10,
    MB_ICONQUESTION = 0x20,
    MB_ICONWARNING = 0x30,
    MB_ICONINFORMATION = 0x40,
    MB_DEFBUTTON2 = 0x100,
    MB_DEFBUTTON3 = 0x200,
};
enum TModalAnswer { IDOK = 1, IDCANCEL, IDABORT, IDRETRY, IDIGNORE, IDYES, IDNO };

struct TClipboardContent {
    QString Text;
    QImage Image;
    QByteArray Picture; // our own format: a graphic with the name of its class
};

// The desktop that the program runs on. The host shows real windows; tests bring one that a script drives.
// What the user does comes back through the Queue... functions of Input.h. Before it shows a menu or a dialog
// it calls InterruptInput, and DispatchWaitingMessages while it does.
class TDesktop {
public:
    virtual ~TDesktop() = default;

    // Top-level windows. The place on the screen is SurfaceRect, the picture to show there ComposedPicture.
    virtual void WindowCreated(HWND window) = 0;
    virtual void WindowDestroyed(HWND window) = 0;
    virtual void WindowPlaced(HWND window) = 0;  // the program has changed its place, size or state
    virtual void WindowChanged(HWND window) = 0; // any other of its params, or its region
    virtual void Present(HWND window, const QRegion& changed) = 0; // on the screen when it returns
    virtual void ActivateWindow(HWND window) = 0;
    virtual void SetMenuBar(HWND window, const std::vector<TMenuEntry>& items) = 0;
    virtual void OpenMenu(HWND window, int item) = 0; // drops down an item of the menu bar and returns

    // Waits until input may have come or the time is over; negative: without end. 0 only looks.
    virtual void WaitForInput(int milliseconds) = 0;

    // The input method tells what it has composed so far by QueueComposedText, and forgets it. Some tell it
    // only later, or never.
    virtual void FinishComposing() = 0;

    // These return when the user has answered. Painting and timers go on meanwhile.
    virtual int PopupMenu(HWND window, TPoint screenPoint,
                          const std::vector<TMenuEntry>& items) = 0; // 0: none
    virtual int MessageBox(const QString& text, const QString& caption, quint32 flags) = 0;
    virtual TFileDialogAnswer FileDialog(const TFileDialogRequest& request) = 0;
    virtual std::optional<quint32> ColorDialog(quint32 color) = 0; // 0x00BBGGRR

    virtual TClipboardContent Clipboard() = 0;
    virtual QString ClipboardText() { return Clipboard().Text; } // asks its owner for no picture
    virtual void SetClipboard(const TClipboardContent& content) = 0;

    virtual void PlayWave(const QByteArray& wave) = 0; // from memory, cutting off the one still playing
    virtual void Beep() = 0;
    virtual void OpenLink(const QString& link) = 0; // a web or mail address or a file, no command

    virtual void SetPointer(int cursor, const QImage& image,
                            TPoint hotSpot) = 0; // image: for the program's own cursors
    virtual TPoint PointerPlace() = 0;           // on the screen, also outside of our windows
};

TDesktop& Desktop();
void SetDesktop(TDesktop* desktop);
