#pragma once

#include "Objects.h"

// While an object asks a handler in the midst of its work, it can't go: Free() then hides and detaches it at
// once and leaves the rest for the end of the message, as ReleaseLater() does.
class TAsking {
public:
    explicit TAsking(const TPersistent* object);
    ~TAsking();
    TAsking(const TAsking&) = delete;
    TAsking& operator=(const TAsking&) = delete;
};
