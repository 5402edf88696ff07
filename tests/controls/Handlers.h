#pragma once

#include "Application.h"

#include <functional>

// Does one thing in an event, whatever its arguments are.
template <class... Args>
void ActIn(TEvent<Args...>& event, const std::function<void()>& act) {
    event = [act](Args...) { act(); };
}

// While it lives, nobody is told what handlers raise.
class TSilentErrors {
public:
    TSilentErrors() = default;
    ~TSilentErrors() { Application().OnException = Old_; }
    TSilentErrors(const TSilentErrors&) = delete;
    TSilentErrors& operator=(const TSilentErrors&) = delete;

private:
    decltype(TApplication::OnException) Old_ =
        std::exchange(Application().OnException, [](QObject*, const Exception&) {});
};
