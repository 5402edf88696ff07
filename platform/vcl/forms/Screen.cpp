#include "Screen.h"

#include "Input.h"
#include "Metrics.h"
#include "Pointer.h"

#include <algorithm>

void TScreen::AddForm(TForm* form) {
    Forms_.push_back(form);
}

void TScreen::RemoveForm(TForm* form) {
    std::erase(Forms_, form);
    if (ActiveForm_ == form)
        ActiveForm_ = nullptr;
}

void TScreen::FormActivated(TForm* form) {
    const auto place = std::find(Forms_.begin(), Forms_.end(), form);
    if (place != Forms_.end())
        std::rotate(Forms_.begin(), place, place + 1);
    if (std::exchange(ActiveForm_, form) != form)
        OnActiveFormChange(this);
}

TWinControl* TScreen::ActiveControl() const {
    return ActiveForm_ ? ActiveForm_->ActiveControl() : nullptr;
}

int TScreen::Height() const {
    return Metrics().Monitors.front().Bounds.Height();
}

TRect TScreen::WorkAreaRect() const {
    return Metrics().Monitors.front().WorkArea;
}

void TScreen::SetCursor(TCursor cursor) {
    if (std::exchange(Cursor_, cursor) == cursor)
        return;
    if (cursor == crDefault)
        UpdatePointerShape();
    else
        ShowCursorShape(cursor);
}
