#pragma once

#include "Components.h"

// Calls OnTimer every Interval milliseconds.
class TTimer : public TComponent {
    Q_OBJECT
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(int Interval READ Interval WRITE SetInterval)
    Q_PROPERTY(TNotifyEvent OnTimer MEMBER OnTimer)

public:
    Q_INVOKABLE TTimer() = default;
    void Create(TComponent* owner) override;

    // Setting either to another value starts the wait anew.
    bool Enabled() const { return Enabled_; }
    void SetEnabled(bool enabled);
    int Interval() const { return Interval_; }
    void SetInterval(int interval); // 0: never

    TNotifyEvent OnTimer;

protected:
    void Destroy() override;

private:
    void Restart();

    bool Enabled_ = true;
    int Interval_ = 1000;
    int Timer_ = 0;
};
