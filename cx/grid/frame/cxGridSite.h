#pragma once

#include "cxControls.h"

class TcxCustomGridView;

// The window in which a view is shown.
class TcxGridSite : public TcxControl {
    Q_OBJECT

public:
    using TcxControl::Create;
    void Create(TcxCustomGridView* view);

    TcxCustomGridView* GridView() const { return View_; }
    void LoadRange(TScrollBarKind kind, const TBarRange& range) { LoadScrollBarRange(kind, range); }
    using TBarRange = TcxControl::TBarRange;

    bool IsFocusedNow() const override;
    void FocusSwitched() override;

protected:
    void FillScrollBarData() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;
    bool ScrollsByPixels(TScrollBarKind kind) const override { return kind == sbHorizontal; }
    TcxScrollDirection WheelScrollDirection() const override { return TcxScrollDirection::Down; }
    void Paint() override;
    void PrepareMouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;

private:
    TcxCustomGridView* View_ = nullptr;
};
