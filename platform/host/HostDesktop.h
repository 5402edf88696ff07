#pragma once

#include "HostSound.h"
#include "HostWindow.h"

#include <QApplication>

#include <map>

// The real desktop, by way of Qt. It holds Qt's application object, so it is made first and destroyed last.
class THostDesktop final : public TDesktop {
public:
    THostDesktop(int& argc, char** argv);
    ~THostDesktop() override;

    void WindowCreated(HWND window) override;
    void WindowDestroyed(HWND window) override;
    void WindowPlaced(HWND window) override;
    void WindowChanged(HWND window) override;
    void Present(HWND window, const QRegion& changed) override;
    void ActivateWindow(HWND window) override;
    void SetMenuBar(HWND window, const std::vector<TMenuEntry>& items) override;
    void OpenMenu(HWND window, int item) override;
    void WaitForInput(int milliseconds) override;
    void FinishComposing() override { Input_.FinishComposing(); }
    int PopupMenu(HWND window, TPoint screenPoint, const std::vector<TMenuEntry>& items) override;
    int MessageBox(const QString& text, const QString& caption, quint32 flags) override;
    TFileDialogAnswer FileDialog(const TFileDialogRequest& request) override;
    std::optional<quint32> ColorDialog(quint32 color) override;
    TClipboardContent Clipboard() override;
    QString ClipboardText() override;
    void SetClipboard(const TClipboardContent& content) override;
    void PlayWave(const QByteArray& wave) override { Sound_.Play(wave); }
    void Beep() override { QApplication::beep(); }
    void OpenLink(const QString& link) override;
    void SetPointer(int cursor, const QImage& image, TPoint hotSpot) override;
    TPoint PointerPlace() override;

private:
    THostWindow* Find(HWND window) const;
    void TellActivation();
    void FollowPress(HWND window);
    void CoverDropDowns();
    void LetPopupHoldMouse();
    void ReadScreens();

    struct TPlatform { // chosen before the application object is made
        TPlatform();
    };

    TPlatform Platform_;
    QApplication Application_;
    THostInput Input_;
    TKeyWatch KeyWatch_{Input_};
    THostSound Sound_;
    std::map<HWND, std::unique_ptr<THostWindow>> Windows_;
    std::vector<std::unique_ptr<THostWindow>> Gone_;
    QCursor Pointer_;
    TDesktopNews ActivationNews_;
    HWND MouseHolder_ = NoWindow;
    HWND Pressed_ = NoWindow; // the window that was pressed last
    bool ScreensChanged_ = false;
    QObject Listener_; // to Qt's signals; destroyed before the members that they change
};

// What a link may open: a web or mail address, or a file that exists; none for anything else.
std::optional<QUrl> CheckedLink(const QString& link);
