#pragma once

#include "Forms.h"
#include "Metrics.h"

// The forms that there are, and what the desktop looks like.
class TScreen : public TComponent {
    Q_OBJECT

public:
    const std::vector<TForm*>& Forms() const { return Forms_; } // the one last active first
    TForm* ActiveForm() const { return ActiveForm_; }
    TWinControl* ActiveControl() const;
    int Width() const;
    int Height() const;
    TRect WorkAreaRect() const;
    QStringList Fonts() const;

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

// The mouse as controls see it.
class TMouse {
public:
    TPoint CursorPos() const;
    void SetCursorPos(TPoint point);
    TControl* Capture() const; // with or without a window
    int DragThreshold() const { return Metrics().DragThreshold; }
    int WheelScrollLines() const { return Metrics().WheelScrollLines; }
};

TMouse& Mouse();
