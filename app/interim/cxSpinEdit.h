#pragma once

#include "Edits.h"

class TcxSpinEditProperties : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int Increment MEMBER Increment)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    int Increment = 1;

    TNotifyEvent OnChange;
};

// A field for a whole number, with two small buttons that count it up and down. It may hold any text.
class TcxSpinEdit : public TEdit {
    Q_OBJECT
    Q_PROPERTY(TcxSpinEditProperties* Properties READ Properties)

public:
    Q_INVOKABLE TcxSpinEdit() = default;
    void Create(TComponent* owner) override;

    TcxSpinEditProperties* Properties() const { return Properties_.get(); }

protected:
    void Change() override;
    void Paint() override;
    void KeyDown(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;

private:
    TRect ButtonRect(bool up) const;
    void Count(int direction);

    Owned<TcxSpinEditProperties> Properties_ = NewOwned<TcxSpinEditProperties>();
};
