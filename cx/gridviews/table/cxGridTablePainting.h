#pragma once

#include "cxGridLayout.h"

#include "cxEditStyle.h"

class TcxGridTableView;

// Paints the picture of a table once. What it has painted is cut out, so that no cell draws over the header.
class TcxGridTablePainting {
public:
    TcxGridTablePainting(TcxGridTableView& view, const TcxGridLayout& layout, TcxCanvas& canvas);

    void Run();

private:
    void PaintHeader();
    void PaintRow(const TcxGridRowPlace& row);
    void PaintCell(const TcxGridRowPlace& row, const TcxGridItemPlace& item);
    void PaintGridLines(const TcxGridRowPlace& row);

    TcxGridTableView& View_;
    const TcxGridLayout& Layout_;
    TcxCanvas& Canvas_;
    const TFont& Font_;
    Owned<TcxEditStyle> Style_;
};
