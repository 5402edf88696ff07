#pragma once

#include "Objects.h"

// What code needs that calls out to handlers, which may free, change or raise.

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

// Does what must follow also when a handler raises. Unlike a scope guard, it may raise itself.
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

// The same for what concerns only an object that still lives.
template <class TAct, class TThen>
void InAnyCase(const TPersistent* object, TAct act, TThen then) {
    const DestroyGuard guard(object);
    InAnyCase(act, [&] {
        if (!guard.Fired())
            then();
    });
}

// Sets a field until the scope ends, also when the object dies or something raises meanwhile.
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
