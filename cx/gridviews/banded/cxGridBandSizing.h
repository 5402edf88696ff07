#pragma once

#include "cxGridBands.h"
#include "cxGridLayout.h"
#include "cxGridSizing.h"

class TcxGridBandSizingObject : public TcxCustomGridSizingObject {
public:
    TcxGridBandSizingObject(TcxGridBandedTableView& view, const TcxGridHitTest& press);

protected:
    int Size() const override;
    int LimitSize(int size) const override;
    TRect SizingLineBounds(int size) const override;
    void ApplySize(int size) override;

private:
    TcxGridBandPlace Place() const;

    QPointer<TcxGridBand> Band_;
};

// Makes a column higher or lower, by whole lines.
class TcxGridColumnVertSizingObject : public TcxCustomGridSizingObject {
public:
    TcxGridColumnVertSizingObject(TcxGridBandedTableView& view, const TcxGridHitTest& press);

protected:
    bool IsHorizontal() const override { return false; }
    int Size() const override;
    int LimitSize(int size) const override;
    TRect SizingLineBounds(int size) const override;
    void ApplySize(int size) override;

private:
    TcxGridItemPlace Place() const;
    int LineHeight() const;

    QPointer<TcxCustomGridTableItem> Column_;
};
