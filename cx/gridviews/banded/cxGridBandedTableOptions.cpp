#include "cxGridBandedTableOptions.h"

#include "cxGridBandedTableView.h"

void TcxGridBandedTableOptionsCustomize::Assign(const TPersistent* source) {
    if (const auto* customize = qobject_cast<const TcxGridBandedTableOptionsCustomize*>(source)) {
        BandHiding = customize->BandHiding;
        BandMoving = customize->BandMoving;
        BandSizing = customize->BandSizing;
        SetColumnVertSizing(customize->ColumnVertSizing());
    }
    TcxGridTableOptionsCustomize::Assign(source);
}

void TcxGridBandedTableOptionsView::Assign(const TPersistent* source) {
    if (const auto* view = qobject_cast<const TcxGridBandedTableOptionsView*>(source)) {
        SetBandHeaderEndEllipsis(view->BandHeaderEndEllipsis());
        SetBandHeaderHeight(view->BandHeaderHeight());
        SetBandHeaderLineCount(view->BandHeaderLineCount());
        SetBandHeaders(view->BandHeaders());
        SetFixedBandSeparatorColor(view->FixedBandSeparatorColor());
        SetFixedBandSeparatorWidth(view->FixedBandSeparatorWidth());
    }
    TcxGridTableOptionsView::Assign(source);
}

TColor TcxGridBandedTableOptionsView::EffectiveFixedBandSeparatorColor() const {
    return FixedBandSeparatorColor_ == clDefault ? GridView()->ViewLookAndFeelPainter()->StdSeparatorColor()
                                                 : FixedBandSeparatorColor_;
}

int TcxGridBandedTableBackgroundBitmaps::StyleIndexForBitmap(int index) const {
    switch (index) {
    case BandBackgroundIndex:
        return TcxGridBandedTableViewStyles::vsBandBackground;
    case BandHeaderIndex:
        return TcxGridBandedTableViewStyles::vsBandHeader;
    }
    return TcxGridTableBackgroundBitmaps::StyleIndexForBitmap(index);
}

// Styles

void TcxGridBandedTableViewStyles::Assign(const TPersistent* source) {
    TcxGridTableViewStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxGridBandedTableViewStyles*>(source)) {
        CopyStyles(*styles, vsBandBackground, vsBandHeader);
        OnGetBandHeaderStyle = styles->OnGetBandHeaderStyle;
    }
}

TcxViewParams TcxGridBandedTableViewStyles::BandHeaderParams(TcxGridBand* band) const {
    return GatherAsked(vsBandHeader, {},
                       [&](TcxStyle*& style) { OnGetBandHeaderStyle(band->GridView(), band, style); });
}

TcxViewParams TcxGridBandedTableViewStyles::DefaultAttributes(int index,
                                                              const TcxStyleSubject* subject) const {
    const TcxViewParams params = TcxGridTableViewStyles::DefaultAttributes(index, subject);
    if (!OwnerGridView() || index < vsBandBackground) // the base may have run events for these
        return params;
    const TcxPainter painter = OwnerGridView()->ViewLookAndFeelPainter();
    return index == vsBandHeader
               ? WithColors(params, painter->StdHeaderColor(), painter->StdHeaderTextColor())
               : WithColors(params, painter->StdBandBackgroundColor(), painter->StdBandBackgroundTextColor());
}

Owned<TcxCustomStyles> TcxGridBandedTableViewStyleSheet::MakeStyles() {
    return NewOwned<TcxGridBandedTableViewStyles>(this);
}
