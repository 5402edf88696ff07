#include "cxSpinEdit.h"

#include "Edges.h"
#include "Input.h"
#include "Numbers.h"

#include <algorithm>
#include <limits>

namespace {
constexpr int ButtonWidth = 15;
}

void TcxSpinEdit::Create(TComponent* owner) {
    TEdit::Create(owner);
    SetMargins(2, ButtonWidth + 1);
}

void TcxSpinEdit::Change() {
    const DestroyGuard guard(this);
    TEdit::Change();
    if (!guard.Fired())
        Properties_->OnChange(this);
}

// What is no number counts as 0.
void TcxSpinEdit::Count(int direction) {
    const qint64 value = StrToIntDef(Text(), 0) + qint64(direction) * Properties_->Increment;
    SetText(QString::number(std::clamp<qint64>(value, 0, std::numeric_limits<int>::max())));
}

void TcxSpinEdit::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TEdit::KeyDown(key, shift);
    if (guard.Fired() || (key != VK_UP && key != VK_DOWN))
        return;
    Count(key == VK_UP ? 1 : -1);
    key = 0;
}

TRect TcxSpinEdit::ButtonRect(bool up) const {
    const TRect client = ClientRect();
    const int middle = client.Height() / 2;
    return {client.Right - ButtonWidth, up ? 0 : middle, client.Right, up ? middle : client.Bottom};
}

void TcxSpinEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    for (const bool up : {true, false})
        if (button == mbLeft && ButtonRect(up).Contains({x, y})) {
            if (CanFocus())
                SetFocus();
            return Count(up ? 1 : -1);
        }
    TEdit::MouseDown(button, shift, x, y);
}

void TcxSpinEdit::MouseMove(TShiftState shift, int x, int y) {
    SetCursor(x < ButtonRect(true).Left ? crIBeam : crDefault);
    TEdit::MouseMove(shift, x, y);
}

void TcxSpinEdit::Paint() {
    TEdit::Paint();
    const TFrameState state{.Inactive = !Enabled()};
    DrawFrameControl(Canvas(), ButtonRect(true), TFrameControl::ScrollUp, state);
    DrawFrameControl(Canvas(), ButtonRect(false), TFrameControl::ScrollDown, state);
}
