#pragma once

#include "WinControls.h"
#include "cxLookAndFeelPainters.h"

// Shows every part that a painter draws, in all its states.
class TPainterSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TPainterSheet() = default;
    void Create(TComponent* owner) override;

    static constexpr TSize SheetSize{980, 420};
    void PaintSheet(TcxCanvas& canvas);

    TcxPainter Painter = &TcxUltraFlatLookAndFeelPainter::Instance();

protected:
    void Paint() override {
        TcxCanvas canvas(Canvas());
        PaintSheet(canvas);
    }

private:
    void PaintStates(TcxCanvas& canvas);
    void PaintScrollBars(TcxCanvas& canvas);
    void PaintHeaders(TcxCanvas& canvas);
    void PaintFooters(TcxCanvas& canvas);
    void PaintTabs(TcxCanvas& canvas, TPoint place, bool vertical);
    void PaintBoxes(TcxCanvas& canvas);
};
