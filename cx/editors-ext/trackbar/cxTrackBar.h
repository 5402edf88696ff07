#pragma once

#include "cxEdit.h"
#include "cxEditOf.h"
#include "cxFlushEditStyle.h"
#include "cxTrackBarViews.h"

// A slider. Its value is the position, which code may also set beyond the ends; then the thumb stands at the
// end.
class TcxCustomTrackBar : public TcxCustomEdit {
    Q_OBJECT

public:
    using TcxCustomEdit::Create;
    void Create(TComponent* owner) override;

    int Position() const { return CurrentTrackBarProperties()->PositionOf(EditValue()); }
    void SetPosition(int position); // refused while it is read-only
    const TcxTrackBarLayout& Layout() const { return TrackBarInfo().Look.Layout; }

    void SyncDisplayWithEditValue() override { RefreshState(); }
    void KeyDown(int& key, TShiftState shift) override;
    void KeyUp(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void FocusSwitched() override;

protected:
    TcxCustomTrackBarProperties* CurrentTrackBarProperties() const {
        return static_cast<TcxCustomTrackBarProperties*>(CurrentProperties());
    }
    Owned<TcxContainerStyle> CreateStyle() override { return NewOwned<TcxFlushEditStyle>(this); }
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    bool CanAutoSize(int& width, int& height) override;
    void WMLButtonUp(TMessage& message) override;

private:
    TcxCustomTrackBarViewInfo& TrackBarInfo() const {
        return static_cast<TcxCustomTrackBarViewInfo&>(EditViewInfo());
    }
    std::optional<int> KeyTarget(int key) const;
    std::optional<int> ClickTarget(TPoint point) const;
    int DragTarget(TPoint point) const;
    void SelectTo(int position);

    bool Selecting_ = false; // while Shift is held
    int SelectionAnchor_ = 0;
    bool Dragging_ = false;
    TPoint LastPoint_; // of the mouse
};

class TcxTrackBar : public TcxEditOf<TcxCustomTrackBar, TcxTrackBarProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxTrackBarProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(int Position READ Position WRITE SetPosition)

public:
    Q_INVOKABLE TcxTrackBar() = default;
};
