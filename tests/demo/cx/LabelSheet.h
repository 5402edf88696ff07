#pragma once

#include "WinControls.h"

// Shows labels with every effect, style, angle and alignment.
class TLabelSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TLabelSheet() = default;
    void Create(TComponent* owner) override;

protected:
    void Paint() override;

private:
    class TcxLabel* Add(int column, int row, const QString& caption, int fontSize = 14);

    Owned<class TBitmap> Texture_;
};
