#pragma once

#include "Input.h"

#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QWheelEvent>

// Hands the program what the user does, as entries of its queue, and wakes it.
class THostInput {
public:
    // `surface` is where the window's picture lies on the screen as the program knows it or will soon.
    void Mouse(HWND window, TPoint surface, const QMouseEvent& event);
    void Wheel(HWND window, TPoint surface, const QWheelEvent& event);
    void Leave();
    void TellMissedRelease(); // a dialog of the desktop's may have got it, which opened at the press
    void Key(const QKeyEvent& event);
    void Text(const QString& text); // from an input method, without a key

    void Wake(); // after anything else has been queued
    bool TakeNews() { return std::exchange(News_, false); }

private:
    void Queue(const TMouseInput& input);
    void Buttons(TMouseInput input, Qt::MouseButtons pressed); // those that are pressed now

    Qt::MouseButtons Pressed_; // as the program knows it
    bool News_ = false;
};
