#pragma once

#include "Objects.h"

// While an object asks a handler in the midst of its work, it can't go, nor can parts of it that go after
// handlers: Free() then hides and detaches them at once and leaves the rest for the end of the message, as
// ReleaseLater() does. Guards know of it at once. Null: nothing is kept.
class TAsking {
public:
    explicit TAsking(const TPersistent* object);
    ~TAsking();
    TAsking(const TAsking&) = delete;
    TAsking& operator=(const TAsking&) = delete;
};
