#pragma once

#include "cxGridDataCells.h"
#include "cxGridLayout.h"
#include "cxGridPainting.h"

class TcxGridCardView;

// Paints the picture of a card view once.
class TcxGridCardPainting : private TcxGridPainting {
public:
    TcxGridCardPainting(TcxGridCardView& view, const TcxGridLayout& layout, TcxCanvas& canvas);

    void Run();

private:
    void PaintSeparators();
    void PaintCard(const TcxGridRowPlace& card);
    void PaintBorder(const TcxGridRowPlace& card);
    void PaintCaption(const TcxGridRowPlace& card, const TcxGridCardLinePlace& line);
    void PaintValueOf(const TcxGridRowPlace& card, const TcxGridCardLinePlace& line);

    TcxGridCardView& View_;
    const TcxGridLayout& Layout_;
    TcxGridDataCells Cells_;
};
