#pragma once

#include "Objects.h"

// What code needs that calls out to handlers, which may free, change or raise.

// Goes on from step to step while the object lives; answers whether it still does.
template <class... TStep>
bool WhileAlive(const TPersistent* object, TStep&&... steps) {
    const DestroyGuard guard(object);
    return ((steps(), !guard.Fired()) && ...);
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
