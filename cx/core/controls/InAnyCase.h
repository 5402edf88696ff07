#pragma once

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
