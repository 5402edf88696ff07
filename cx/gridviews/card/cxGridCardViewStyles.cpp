#include "cxGridCardViewStyles.h"

#include "cxGridCardView.h"
#include "cxGridDataCells.h"

TcxGridCardView* TcxGridCardViewStyles::CardView() const {
    return static_cast<TcxGridCardView*>(OwnerGridView());
}

void TcxGridCardViewStyles::Assign(const TPersistent* source) {
    TcxCustomGridTableViewStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxGridCardViewStyles*>(source)) {
        CopyStyles(*styles, vsCaptionRow, vsRowCaption);
        OnGetCaptionRowStyle = styles->OnGetCaptionRowStyle;
        OnGetCardBorderStyle = styles->OnGetCardBorderStyle;
        OnGetRowCaptionStyle = styles->OnGetRowCaptionStyle;
    }
}

TcxViewParams TcxGridCardViewStyles::CaptionRowParams(const TcxCustomGridRecord& record,
                                                      TcxCustomGridTableItem* item) const {
    return GatherAsked(vsCaptionRow, {record, item},
                       [&](TcxStyle*& style) { OnGetCaptionRowStyle(CardView(), record, item, style); });
}

TcxViewParams TcxGridCardViewStyles::CardBorderParams(const TcxCustomGridRecord& record) const {
    return GatherAsked(vsCardBorder, {record},
                       [&](TcxStyle*& style) { OnGetCardBorderStyle(CardView(), record, style); });
}

TcxViewParams TcxGridCardViewStyles::RowCaptionParams(const TcxCustomGridRecord& record,
                                                      TcxCustomGridTableItem* item) const {
    return GatherAsked(vsRowCaption, {record, item},
                       [&](TcxStyle*& style) { OnGetRowCaptionStyle(CardView(), record, item, style); });
}

TcxViewParams TcxGridCardViewStyles::ContentAttributes(const TcxCustomGridRecord& record,
                                                       TcxCustomGridTableItem* item) const {
    const auto* row = static_cast<TcxGridCardViewRow*>(item);
    return row && row->Kind() == rkCaption ? row->Styles()->CaptionRowParams(record)
                                           : TcxCustomGridTableViewStyles::ContentAttributes(record, item);
}

TcxViewParams TcxGridCardViewStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    if (!CardView() || index < vsCaptionRow)
        return TcxCustomGridTableViewStyles::DefaultAttributes(index, subject);
    const TcxStyleSubject cell = subject ? *subject : TcxStyleSubject();
    const TcxPainter painter = CardView()->ViewLookAndFeelPainter();
    if (index == vsCardBorder) // tells which cards are selected
        return DataCellAttributes(cell.Record, nullptr, CellSelectionOf(*CardView(), cell.Record, nullptr));
    const TcxViewParams content = TcxCustomGridTableViewStyles::ContentAttributes(cell.Record, cell.Item);
    return index == vsCaptionRow
               ? WithColors(content, painter->StdHeaderColor(), painter->StdHeaderTextColor())
               : content;
}
