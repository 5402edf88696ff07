#pragma once

#include "Dates.h"

#include <optional>

// How a file writes its moments, as in "2024-05-08T14:30Z", "2024/5/8" or "14:30:15.250".
struct TMomentForm {
    static std::optional<TMomentForm> Of(const QString& sample); // none for "May 8, 2024"

    QString Write(TDateTime moment) const;

    bool HasDay = true, HasTime = true; // written even when that part of the moment is 0
    bool HasSeconds = true, HasFractions = false;
    QString DaySeparator = "-", Gap = " ", Zone;
};
