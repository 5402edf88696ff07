#pragma once

#include "InputControls.h"
#include "ScrollBarBody.h"

#include <optional>

using TScrollEvent = TEvent<QObject*, ScrollBars::TScrollCode, int&>;

// What a key does with a slider that has the focus; none: nothing.
std::optional<TScrollCode> ScrollCodeOf(int key);

// A stand-alone scroll bar. The last position is the one at which the last page shows.
class TScrollBar : public TInputControl {
    Q_OBJECT
    Q_PROPERTY(ScrollBars::TScrollBarKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(int Min READ Min WRITE SetMin)
    Q_PROPERTY(int Max READ Max WRITE SetMax)
    Q_PROPERTY(int PageSize READ PageSize WRITE SetPageSize)
    Q_PROPERTY(int Position READ Position WRITE SetPosition)
    Q_PROPERTY(int SmallChange MEMBER SmallChange)
    Q_PROPERTY(int LargeChange MEMBER LargeChange)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)
    Q_PROPERTY(TScrollEvent OnScroll MEMBER OnScroll)

public:
    Q_INVOKABLE TScrollBar();
    void Create(TComponent* owner) override;

    TScrollBarKind Kind() const { return Body_.Kind; }
    void SetKind(TScrollBarKind kind); // another one swaps width and height
    int Min() const { return Body_.Range.Min; }
    void SetMin(int min);
    int Max() const { return Body_.Range.Max; }
    void SetMax(int max);
    int PageSize() const { return Body_.Range.Page; }
    void SetPageSize(int pageSize);
    int Position() const { return Body_.Position; }
    void SetPosition(int position);
    void SetParams(int position, const TScrollRange& range); // all in one step
    int SmallChange = 1;
    int LargeChange = 1;

    TNotifyEvent OnChange; // for each new position, also from code
    TScrollEvent OnScroll; // the user scrolls; the position may be changed

protected:
    virtual void Change();
    virtual void Scroll(TScrollCode code, int& position);
    // Called for all that the user does with the bar; decides on the new position.
    virtual void HandleScroll(TScrollCode code, int trackPosition);

    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void WMCaptureChanged(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void CMEnabledChanged(TMessage& message) override;

private:
    TScrollBarBody Body_{sbHorizontal};
};
