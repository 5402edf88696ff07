#pragma once

#include "Events.h"

#include <functional>

// Does one thing in an event, whatever its arguments are.
template <class... Args>
void ActIn(TEvent<Args...>& event, const std::function<void()>& act) {
    event = [act](Args...) { act(); };
}
