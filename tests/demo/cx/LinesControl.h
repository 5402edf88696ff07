#pragma once

#include "cxControls.h"

// Shows as many numbered lines as it is told to, scrolled by both bars.
class TLinesControl : public TcxControl {
    Q_OBJECT

public:
    Q_INVOKABLE TLinesControl() = default;
    void Create(TComponent* owner) override;

    int LineCount = 100000;
    int LineWidth = 1200;
    int TopLine() const { return TopLine_; }
    int LeftPixel() const { return LeftPixel_; }

protected:
    void FillScrollBarData() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;
    void LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) override;
    void Paint() override;

private:
    int LineHeight() const;

    int TopLine_ = 0;
    int LeftPixel_ = 0;
};
