#pragma once

#include "CoreFixture.h"
#include "Forms.h"

// A form, 400 x 300 at (100, 100) on the screen, for the controls of a test.
class ControlTest : public CoreTest {
protected:
    ControlTest() { MakeForm(); }

    void MakeForm() {
        Form = NewOwned<TForm>(nullptr);
        Form->SetPosition(poDesigned);
        Form->SetBorderStyle(bsNone);
        Form->SetBounds(100, 100, 400, 300);
    }

    template <class T>
    T* Add(const TRect& bounds) {
        T* control = New<T>(Form.get());
        control->SetBoundsRect(bounds);
        control->SetParent(Form.get());
        return control;
    }

    Owned<TForm> Form;
};
