#pragma once

#include "Components.h"

class TTimer : public TComponent {
    Q_OBJECT
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(int Interval READ Interval WRITE SetInterval)
    Q_PROPERTY(TNotifyEvent OnTimer MEMBER OnTimer)

public:
    Q_INVOKABLE TTimer() = default;

    bool Enabled() const { return Enabled_; }
    void SetEnabled(bool enabled);
    int Interval() const { return Interval_; }
    void SetInterval(int interval); // the wait starts anew

    TNotifyEvent OnTimer;

protected:
    void Destroy() override;
    void Loaded() override;

private:
    void Restart();

    bool Enabled_ = true;
    int Interval_ = 1000;
    int Timer_ = 0;
};
