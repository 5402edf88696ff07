#pragma once

#include "Objects.h"

#include <functional>

class TEventBase;

// Handles events of every type and looks at none of their arguments.
class TAnyHandler : public QObject {
    Q_OBJECT

public:
    explicit TAnyHandler(std::function<void()> act = {}) : Act_(std::move(act)) {}

    void Hear(TEventBase& event);
    void HearAllOf(TPersistent& object); // what it and its parts publish

    Q_INVOKABLE void Handle();

private:
    const std::function<void()> Act_;
};
