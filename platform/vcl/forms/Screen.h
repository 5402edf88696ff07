#pragma once

#include "Forms.h"

// The forms that there are, and what the desktop looks like.
class TScreen : public TComponent {
    Q_OBJECT

public:
    const std::vector<TForm*>& Forms() const { return Forms_; } // the one last active first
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
