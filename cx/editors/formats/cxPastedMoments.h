#pragma once

#include "Dates.h"

#include <optional>

// What a text that was copied elsewhere says of a moment: "2024-05-08T14:30", "Wednesday, May 8, 2024" or
// "2:30 p.m.", besides all that the user's own settings can read. Nothing for what is neither date nor time.
struct TcxPastedMoment {
    std::optional<TDateTime> Date; // without its time
    std::optional<TDateTime> Time;
};
TcxPastedMoment ReadPastedMoment(const QString& text);
