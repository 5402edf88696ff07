#include "cxGridCardViewOptions.h"

#include "cxGridCardView.h"

void TcxGridCardViewOptionsView::Assign(const TPersistent* source) {
    if (const auto* view = qobject_cast<const TcxGridCardViewOptionsView*>(source)) {
        SetCaptionSeparator(view->CaptionSeparator());
        SetCaptionWidth(view->CaptionWidth());
        SetCardBorderWidth(view->CardBorderWidth());
        SetCardWidth(view->CardWidth());
        SetSeparatorColor(view->SeparatorColor());
        SetSeparatorWidth(view->SeparatorWidth());
    }
    TcxCustomGridTableOptionsView::Assign(source);
}

TColor TcxGridCardViewOptionsView::EffectiveSeparatorColor() const {
    return SeparatorColor_ == clDefault ? GridView()->ViewLookAndFeelPainter()->StdCardSeparatorColor()
                                        : SeparatorColor_;
}

const TBitmap* TcxGridCardViewBackgroundBitmaps::OfCaptions() const {
    const TBitmap* own = EffectiveBitmap(RowCaptionIndex);
    return own ? own : EffectiveBitmap(ContentIndex);
}

int TcxGridCardViewBackgroundBitmaps::StyleIndexForBitmap(int index) const {
    switch (index) {
    case CaptionRowIndex:
        return TcxGridCardViewStyles::vsCaptionRow;
    case CardBorderIndex:
        return TcxGridCardViewStyles::vsCardBorder;
    case RowCaptionIndex:
        return TcxGridCardViewStyles::vsRowCaption;
    }
    return TcxCustomGridTableBackgroundBitmaps::StyleIndexForBitmap(index);
}
