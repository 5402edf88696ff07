#pragma once

#include "Clock.h"
#include "Desktop.h"
#include "Input.h"

#include <QHash>

#include <deque>
#include <functional>
#include <map>
#include <ostream>

// Time that stands still while code runs and jumps when the program waits.
class TScriptClock : public TClock {
public:
    qint64 Milliseconds() const override { return Milliseconds_; }
    TDateTime Now() const override; // starts on 5 May 2024, at noon
    void Sleep(int milliseconds) override { Advance(milliseconds); }

    void Advance(qint64 milliseconds) { Milliseconds_ += milliseconds; }

private:
    qint64 Milliseconds_ = 0;
};

// A desktop without a screen, with a user who follows a script.
//
// What the user does here is handled by the program before the call returns: desktop.Click(window, {5, 5}).
// When that makes the program wait, as for a dialog, the steps given before with Then go on: each runs when
// nothing is left to do, and its input is handled after the step. Without a step the clock jumps to the next
// timer or the end of the wait; when there is none of these either, the test fails and ends.
class TScriptDesktop final : public TDesktop {
public:
    TScriptClock Clock;

    // The script
    void Then(std::function<void()> step);
    void ThenWait(int milliseconds); // before the step that follows
    void Wait(int milliseconds);     // the program runs, and so does its time
    void Process();                  // the program handles what waits

    // The mouse. Points count in the window, or on the screen for NoWindow.
    void MoveTo(HWND window, TPoint point, TShiftState modifiers = {});
    void Press(HWND window, TPoint point, TMouseButton button = mbLeft, TShiftState modifiers = {});
    void Release(HWND window, TPoint point, TMouseButton button = mbLeft, TShiftState modifiers = {});
    void Click(HWND window, TPoint point, TMouseButton button = mbLeft, TShiftState modifiers = {});
    void DoubleClick(HWND window, TPoint point);
    void Drag(HWND window, TPoint from, TPoint to);
    void Wheel(HWND window, TPoint point, int delta);
    void LeaveWithMouse(TPoint to = {-1000, -1000}); // on the screen

    // The keyboard
    void Type(const QString& text);
    void Key(int key, TShiftState modifiers = {});
    void KeyDown(int key, TShiftState modifiers = {});
    void KeyUp(int key, TShiftState modifiers = {});
    void Compose(const QString& text); // by an input method, in the place of what it has composed so far
    void Compose(const TComposedText& news);
    bool InputMethodAnswers = true; // when it is to finish at once

    // Windows and menus
    void Activate(HWND topLevel); // NoWindow: another program
    void MoveWindow(HWND topLevel, const TRect& surfaceRect, TSizeState state = SIZE_RESTORED);
    void StartFrameDrag(HWND topLevel);
    void CloseWindow(HWND topLevel);
    void ChooseMenu(HWND topLevel, const QStringList& captions); // "&" does not count
    const std::vector<TMenuEntry>& MenuBar(HWND topLevel) { return MenuBars_[topLevel]; }

    // Answers for dialogs to come. What happens `meanwhile` comes before the answer.
    void Answer(int button, std::function<void()> meanwhile = {});
    void AnswerFile(const QStringList& fileNames, int filterIndex = 1);
    void AnswerColor(std::optional<quint32> color);
    void AnswerPopup(const QStringList& captions);

    // What is on the screen
    QImage Picture(HWND topLevel) const;
    QColor Pixel(HWND window, TPoint point) const;
    void Save(HWND topLevel, const QString& fileName) const; // as PNG

    // What the program did
    struct TMessageBox {
        QString Text;
        QString Caption;
        quint32 Flags = 0;
    };
    std::vector<TMessageBox> MessageBoxes;
    std::vector<TFileDialogRequest> FileDialogs;
    int ColorDialogs = 0;
    std::vector<std::vector<TMenuEntry>> Popups;
    std::vector<QByteArray> Sounds;
    QStringList Links;
    int Beeps = 0;
    int Pointer = 0;
    TClipboardContent ClipboardContent;
    std::vector<HWND> Windows; // that the desktop shows now or has been told of

    void Reset(); // for a new test; steps and answers that are left fail the old one

    // TDesktop
    void WindowCreated(HWND window) override;
    void WindowDestroyed(HWND window) override;
    void WindowPlaced(HWND) override {}
    void WindowChanged(HWND window) override;
    void Present(HWND window, const QRegion& changed) override;
    void ActivateWindow(HWND window) override;
    void SetMenuBar(HWND window, const std::vector<TMenuEntry>& items) override;
    void OpenMenu(HWND window, int item) override;
    void FinishComposing() override;
    void WaitForInput(int milliseconds) override;
    int PopupMenu(HWND window, TPoint screenPoint, const std::vector<TMenuEntry>& items) override;
    int MessageBox(const QString& text, const QString& caption, quint32 flags) override;
    TFileDialogAnswer FileDialog(const TFileDialogRequest& request) override;
    std::optional<quint32> ColorDialog(quint32 color) override;
    TClipboardContent Clipboard() override { return ClipboardContent; }
    void SetClipboard(const TClipboardContent& content) override { ClipboardContent = content; }
    void PlayWave(const QByteArray& wave) override { Sounds.push_back(wave); }
    void Beep() override { ++Beeps; }
    void OpenLink(const QString& link) override { Links << link; }
    void SetPointer(int cursor, const QImage& image, TPoint hotSpot) override;
    TPoint PointerPlace() override { return PointerPlace_; }

private:
    struct TStep {
        std::function<void()> Run;
        int Pause = 0; // instead
    };
    struct TBoxAnswer {
        int Button;
        std::function<void()> Meanwhile;
    };

    void Mouse(TMouseInput::TKind kind, HWND window, TPoint point, TMouseButton button, TShiftState modifiers,
               int delta = 0);
    void TakeTimeAfterClick();
    void ActivateForPress(HWND topLevel);
    void Keyboard(bool pressed, int key, const QString& text, TShiftState modifiers);
    void Handle();
    void Interrupt();

    std::deque<TStep> Steps_;
    std::deque<TBoxAnswer> BoxAnswers_;
    std::deque<TFileDialogAnswer> FileAnswers_;
    std::deque<std::optional<quint32>> ColorAnswers_;
    std::deque<QStringList> PopupAnswers_;
    QHash<quint32, QImage> Shown_;
    std::map<HWND, std::vector<TMenuEntry>> MenuBars_;
    HWND Active_ = NoWindow; // as the desktop sees it
    bool InStep_ = false;
    QString Composed_;
    int HeldKey_ = 0; // the last one that was pressed
    TPoint PointerPlace_;
    qint64 LastPress_ = -1000000;
    qint64 Idle_ = 0; // how long only the clock has moved
};

// The desktop of all tests.
inline TScriptDesktop desktop;

// Lets a failed comparison show texts.
inline void PrintTo(const QString& text, std::ostream* out) {
    *out << '"' << text.toStdString() << '"';
}

// Ends a test that could only hang. It is no std::exception, so the program's own handlers let it pass.
struct TScriptFailure {};
