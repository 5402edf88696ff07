#pragma once

#include "Hints.h"
#include "cxControls.h"
#include "cxNavigatorButtons.h"

#include <bitset>

// A row of buttons in a control, which gives it a place, paints it and hands it the mouse. A button is known
// by its number, so a press goes on when the row is laid out anew.
class TcxNavigator : public IcxCaptureHolder {
public:
    explicit TcxNavigator(const TcxNavigatorControlButtons& buttons) : Buttons_(buttons) {}
    ~TcxNavigator();
    TcxNavigator(const TcxNavigator&) = delete;
    TcxNavigator& operator=(const TcxNavigator&) = delete;

    int NaturalWidth(TcxPainter painter) const;
    void PlaceIn(TcxControl* host, const TRect& bounds);     // in which the buttons grow
    TRect ButtonBounds(TcxNavigatorButtonIndex index) const; // empty: it isn't shown
    void Paint(TcxCanvas& canvas);
    void UpdateEnabledStates(); // repaints the buttons that look different now

    bool ShowHint = false;

    // What happens in the host. A release may run handlers that free it, with the navigator.
    void MouseDown(TPoint point);
    void MouseMove(TPoint point);
    void MouseUp(TPoint point);
    void MouseLeave() { SetHotButton(None); }
    void CaptureLost() override;

private:
    static constexpr int None = -1;

    struct TCell {
        const TcxNavigatorButton* Button;
        TInsets Borders;
        TRect Bounds;
    };
    std::vector<TCell> Cells(TcxPainter painter, TPoint topLeft, TSize size) const;
    std::vector<TCell> Cells() const;

    int ButtonAt(TPoint point) const; // None: there is none
    bool IsEnabled(int index) const;
    TcxButtonState StateOf(int index) const;
    void PaintCell(TcxCanvas& canvas, const TCell& cell, int cellCount, int cellIndex);
    void Invalidate(int index) const;
    bool IsSelected() const;

    void SetHotButton(int index);
    QString HintText() const;
    void ShowHintSoon();
    void StartRepeatTimer(int delay);
    void StopRepeatTimer();
    void Repeat();
    void Click(int index);

    const TcxNavigatorControlButtons& Buttons_;
    QPointer<TcxControl> Host_;
    TRect Bounds_;
    std::bitset<NavigatorButtonCount> PaintedEnabled_;
    int HotButton_ = None;
    int PressedButton_ = None;
    int RepeatTimer_ = 0;
    TPointerHint Hint_;
};
