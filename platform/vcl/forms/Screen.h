#pragma once

#include "Forms.h"

// All forms of the program, and the size of the desktop.
class TScreen : public TComponent {
    Q_OBJECT

public:
    const std::vector<TForm*>& Forms() const { return Forms_; } // the last activated one first
    TForm* ActiveForm() const { return ActiveForm_; }
    TWinControl* ActiveControl() const;
    int Height() const;
    TRect WorkAreaRect() const;

    // Overrides the cursors of all controls while it is not the default.
    TCursor Cursor() const { return Cursor_; }
    void SetCursor(TCursor cursor);

    TNotifyEvent OnActiveControlChange;
    TNotifyEvent OnActiveFormChange;

private:
    friend class TForm;

    void AddForm(TForm* form);
    void RemoveForm(TForm* form);
    void FormActivated(TForm* form);

    std::vector<TForm*> Forms_;
    TForm* ActiveForm_ = nullptr;
    TCursor Cursor_ = crDefault;
};

TScreen& Screen();
