#pragma once

#include "Colors.h"

#include <optional>

// A name, "#f00", "#ff0000" or "rgb(255, 0, 0)". With `hashRequired` a number needs its "#".
std::optional<TColor> ColorFromString(const QString& text, bool hashRequired);
