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
    void TellMissedRelease(); // a dialog of the desktop's may have got it, which opened at the press
    void Key(const QKeyEvent& event);

    // Input methods
    void Composed(const QInputMethodEvent& event);
    void AllHasCome(); // that Qt knew of
    void FinishComposing();
    void LookForTypingPlace(); // it may be another one since the last time
    QVariant Answer(Qt::InputMethodQuery query, TPoint surface) const; // invalid: it is of no matter

    void Wake(); // after anything else has been queued
    bool TakeNews() { return std::exchange(News_, false); }

    bool nativeEventFilter(const QByteArray& type, void* message, qintptr*) override;

private:
    void TellComposed(quint64 before); // by the time at which it was typed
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

    // Qt brings what has been composed at once, but keys and the mouse only after it has read all that has
    // come.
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

// Sees to it that keys reach only those for whom they were pressed. One that is held down types only there:
// it doesn't answer the question, or choose from the menu, that it has opened. And what X has sent to a menu
// or a dialog that has closed meanwhile is for the program.
class TKeyWatch : public QObject {
public:
    explicit TKeyWatch(THostInput& input) : Input_(input) {}
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    THostInput& Input_;
    QPointer<QWidget> Window_; // where a key was pressed last
};

QKeyEvent ToQKeyEvent(const TKeyInput& input); // as it came
