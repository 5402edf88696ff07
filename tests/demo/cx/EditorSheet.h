#pragma once

#include "cxEdit.h"

// Shows every kind of editors in every look, to be used by hand; and for pictures in all states, which it
// paints as a host paints its cells.
class TEditorSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TEditorSheet() = default;
    void Create(TComponent* owner) override;

    static constexpr TSize StatesSize{1000, 900};
    static void PaintStates(TcxCanvas& canvas, TcxLookAndFeelKind kind, bool native);

protected:
    void Paint() override;
};

QByteArray SamplePicture(); // as editors of pictures keep it
