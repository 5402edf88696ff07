#pragma once

#include "Objects.h"

// For code that calls handlers, which may free objects, change any state, or raise.

// Goes on from step to step while the object lives and no step answers false; answers whether it got to the
// end.
template <class... TStep>
bool WhileAlive(const TPersistent* object, TStep&&... steps) {
    const DestroyGuard guard(object);
    const auto goesOn = [&](auto& step) {
        if constexpr (std::is_same_v<decltype(step()), bool>)
            return step() && !guard.Fired();
        else
            return step(), !guard.Fired();
    };
    return (goesOn(steps) && ...);
}

// Calls `then` after `act`, also when `act` raises. Unlike the code of a scope guard, `then` may raise too.
template <class TAct, class TThen>
void InAnyCase(TAct act, TThen then) {
    try {
        act();
    } catch (...) {
        then();
        throw;
    }
    then();
}

// The same, but without `then` when the object was freed meanwhile.
template <class TAct, class TThen>
void InAnyCase(const TPersistent* object, TAct act, TThen then) {
    const DestroyGuard guard(object);
    InAnyCase(act, [&] {
        if (!guard.Fired())
            then();
    });
}

// Sets a field of an object, and sets it back when the scope ends, unless the object was freed meanwhile.
template <class T>
class TcxHeldValue {
public:
    TcxHeldValue(const TPersistent* object, T& field, T value)
        : Guard_(object), Field_(field), Old_(std::exchange(field, value)) {}
    ~TcxHeldValue() {
        if (!Guard_.Fired())
            Field_ = Old_;
    }
    TcxHeldValue(const TcxHeldValue&) = delete;
    TcxHeldValue& operator=(const TcxHeldValue&) = delete;

private:
    DestroyGuard Guard_;
    T& Field_;
    T Old_;
};
