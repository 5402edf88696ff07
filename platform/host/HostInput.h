#pragma once

#include "Input.h"

#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QWheelEvent>

#include <functional>
#include <optional>

// Hands the program what the user does, as entries of its queue, and wakes it.
class THostInput {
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
    void FinishComposing();
    void LookForTypingPlace(); // it may be another one since the last time
    QVariant Answer(Qt::InputMethodQuery query, TPoint surface) const; // invalid: it is of no matter

    void Wake(); // after anything else has been queued
    bool TakeNews() { return std::exchange(News_, false); }

private:
    void Queue(const TMouseInput& input);
    void Buttons(TMouseInput input, Qt::MouseButtons pressed); // those that are pressed now
    bool IsRepeated(const QKeyEvent& event);                   // as it is held down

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

    TTypingPlace TypingPlace_;
    bool Composing_ = false;
    Qt::MouseButtons Pressed_;                               // as the program knows it
    std::optional<std::pair<quint32, quint64>> LastRelease_; // the key's scan code, and when
    bool News_ = false;
};

QKeyEvent ToQKeyEvent(const TKeyInput& input); // as it came
