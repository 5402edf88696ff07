#pragma once

#include "MessageQueue.h"

// Turns what the desktop reports into messages when their turn comes, and brings them to their windows.

struct TMessageFilter {
    HWND Window = NoWindow; // any
    int First = 0;          // 0, 0: all numbers
    int Last = 0;

    bool Fits(HWND window, int msg) const {
        return (Window == NoWindow || window == Window) &&
               ((First == 0 && Last == 0) || (msg >= First && msg <= Last));
    }
};

bool NextInput(const TMessageFilter& filter, bool remove, TQueuedMessage& message);
bool DeliverInput(HWND window, TMessage& message); // false: it isn't from mouse, keyboard or desktop
void ForgetMouseWindow(HWND window);

// Composed text goes to the window that has the focus when its turn comes, unless it is taken out before.
void QueueForFocus(TMessage message);
std::vector<TMessage> TakeComposed();

// Drops the activations that the desktop has reported, as the program has activated a window since.
void ForgetActivations();
