#pragma once

#include "Input.h"

#include <QAbstractNativeEventFilter>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>
#include <QWheelEvent>

#include <functional>
#include <vector>

// Hands the program what the user does, as entries of its queue, and wakes it.
class THostInput : public QAbstractNativeEventFilter {
public:
    std::function<void(HWND)> OnPress; // of the mouse in a window, before the program hears of it

    // `surface` is where the window's picture lies on the screen as the program knows it or will soon.
    void Mouse(HWND window, TPoint surface, const QMouseEvent& event);
    void Wheel(HWND window, TPoint surface, const QWheelEvent& event);
    void Leave();
    void TellMissedRelease(); // when a dialog that opened at the press has got the release
    void Key(const QKeyEvent& event);

    // Input methods
    void Composed(const QInputMethodEvent& event);
    void AllHasCome(); // Qt has handled all that it has read: no older key can follow
    void FinishComposing();
    void LookForTypingPlace(); // asks the window with the focus where text is typed
    QVariant Answer(Qt::InputMethodQuery query, TPoint surface) const; // invalid: Qt's own answer holds

    void Wake(); // after anything else has been queued
    bool TakeNews() { return std::exchange(News_, false); }

    bool nativeEventFilter(const QByteArray& type, void* message, qintptr*) override;

private:
    void TellComposed(quint64 before); // queues what was typed before that time
    void AddAccent(int key, QString& text);
    void Queue(const TMouseInput& input);
    void Buttons(TMouseInput input, Qt::MouseButtons pressed); // those that are pressed now

    // What the window with the focus says of the place where text is typed.
    struct TTypingPlace {
        bool Exists = false;
        bool IsSecret = false;
        QString Text; // around the caret
        int Caret = 0;
        int Anchor = 0;
        TRect CaretRect; // on the screen
        bool operator==(const TTypingPlace&) const = default;
    };

    // Qt reports composed text while it still reads events, but keys and the mouse only afterwards. So
    // composed text waits until all older input has been queued.
    struct TWaitingText {
        quint64 Time = 0; // of the key that finished it
        TComposedText Text;
    };

    TTypingPlace TypingPlace_;
    bool Composing_ = false;
    std::vector<TWaitingText> Composed_;
    quint64 PressTime_ = 0;    // of the key that Qt is reading; 0: none
    QChar Accent_;             // waits for its letter
    Qt::MouseButtons Pressed_; // as the program knows it
    bool News_ = false;
};

// Lets a key that is held down type only in the window in which it was pressed: it doesn't answer the
// question, or choose from the menu, that it has opened. Hands the program the keys that X has sent to a menu
// or a dialog which has closed meanwhile.
class TKeyWatch : public QObject {
public:
    explicit TKeyWatch(THostInput& input) : Input_(input) {}
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    THostInput& Input_;
    QPointer<QWidget> Window_; // where a key was pressed last
};

QKeyEvent ToQKeyEvent(const TKeyInput& input); // the reverse of THostInput::Key
