#pragma once

#include "Objects.h"

// Keeps an object from being deleted while a handler that it called still runs, and with it all its parts
// that have GoesAfterHandlers(). Free() then only hides and detaches them, and deletes them when the message
// ends, as ReleaseLater() does; their DestroyGuards fire at once. Null keeps nothing.
class TAsking {
public:
    explicit TAsking(const TPersistent* object);
    ~TAsking();
    TAsking(const TAsking&) = delete;
    TAsking& operator=(const TAsking&) = delete;
};
