#pragma once

#include "Dates.h"

#include <QtGlobal>

// Time as the program sees it. Timers run on it too, so a test that brings its own clock decides about all
// waits.
class TClock {
public:
    virtual ~TClock() = default;

    virtual qint64 Milliseconds() const; // since the machine started
    virtual TDateTime Now() const;       // local time
    virtual void Sleep(int milliseconds);
};

TClock& Clock();
void SetClock(TClock* clock); // null: the real one

inline TDateTime Now() {
    return Clock().Now();
}
TDateTime Date();       // today, at midnight
quint32 GetTickCount(); // wraps after 49 days
