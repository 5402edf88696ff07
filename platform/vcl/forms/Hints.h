#pragma once

#include "WinControls.h"

// A text in a window of its own, for as long as the pointer rests on what it explains. It never becomes
// active, and the mouse goes through it.
class THintWindow : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE THintWindow();
    void Create(TComponent* owner) override;

    // The text's size with its margins: 6 pixels more at the right, 2 below.
    virtual TRect CalcHintRect(int maxWidth, const QString& hint);
    virtual void ActivateHint(const TRect& screenRect, const QString& hint); // 4 pixels taller, on the screen

protected:
    void CreateParams(TWindowParams& params) override;
    bool ShowsOnDesktop() const override { return true; }
    void WndProc(TMessage& message) override;
    void WMNCCalcSize(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;
    void Paint() override;
};

// Shows a text beside the pointer once that has rested.
class TPointerHint {
public:
    TPointerHint() = default;
    ~TPointerHint() { Cancel(); }
    TPointerHint(const TPointerHint&) = delete;
    TPointerHint& operator=(const TPointerHint&) = delete;

    void ShowSoon(std::function<QString()> text); // text is called when the hint is due
    void ShowNow(const QString& text);            // empty: none
    void Cancel();
    void Close(); // frees the window, too
    bool IsShown() const { return Window_ && Window_->Visible(); }

private:
    Owned<THintWindow> Window_;
    int Timer_ = 0;
};

// Shows the hint of the control that the pointer rests on.
class THints {
public:
    void PointerMoved(TControl* control);
    void Cancel();
    void Close() { Hint_.Close(); }

private:
    QString Text() const;

    QPointer<TControl> Control_;
    TPointerHint Hint_;
};
