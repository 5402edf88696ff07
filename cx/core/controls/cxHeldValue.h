#pragma once

#include "Objects.h"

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
