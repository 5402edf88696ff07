#include "cxGridTableViewStyles.h"

#include "cxGridTableView.h"

// Of a column

TcxGridColumn* TcxGridColumnStyles::Column() const {
    return static_cast<TcxGridColumn*>(Item());
}

TcxGridTableView* TcxGridColumnStyles::TableView() const {
    return static_cast<TcxGridTableView*>(OwnerGridView());
}

void TcxGridColumnStyles::Assign(const TPersistent* source) {
    TcxCustomGridTableItemStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxGridColumnStyles*>(source)) {
        CopyStyles(*styles, isFooter, isHeader);
        OnGetFooterStyle = styles->OnGetFooterStyle;
        OnGetHeaderStyle = styles->OnGetHeaderStyle;
    }
}

TcxViewParams TcxGridColumnStyles::FooterParams(const TcxCustomGridRecord& record) const {
    return GatherAsked(isFooter, {record, Column()},
                       [&](TcxStyle*& style) { OnGetFooterStyle(TableView(), record, Column(), style); });
}

TcxViewParams TcxGridColumnStyles::HeaderParams() const {
    return GatherAsked(isHeader, {{}, Column()},
                       [&](TcxStyle*& style) { OnGetHeaderStyle(TableView(), Column(), style); });
}

TcxViewParams TcxGridColumnStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    if (TableView() && index == isFooter)
        return TableView()->Styles()->FooterParams(subject ? subject->Record : TcxCustomGridRecord(),
                                                   Column());
    if (TableView() && index == isHeader)
        return TableView()->Styles()->HeaderParams(Column());
    return TcxCustomGridTableItemStyles::DefaultAttributes(index, subject);
}

// Of a table

TcxGridTableView* TcxGridTableViewStyles::TableView() const {
    return static_cast<TcxGridTableView*>(OwnerGridView());
}

void TcxGridTableViewStyles::Assign(const TPersistent* source) {
    TcxCustomGridTableViewStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxGridTableViewStyles*>(source)) {
        CopyStyles(*styles, vsFilterBox, vsPreview);
        OnGetFooterStyle = styles->OnGetFooterStyle;
        OnGetGroupStyle = styles->OnGetGroupStyle;
        OnGetHeaderStyle = styles->OnGetHeaderStyle;
        OnGetPreviewStyle = styles->OnGetPreviewStyle;
    }
}

TcxViewParams TcxGridTableViewStyles::FooterParams(const TcxCustomGridRecord& record,
                                                   TcxCustomGridTableItem* item) const {
    return GatherAsked(vsFooter, {record, item},
                       [&](TcxStyle*& style) { OnGetFooterStyle(TableView(), record, item, style); });
}

TcxViewParams TcxGridTableViewStyles::GroupParams(const TcxCustomGridRecord& record, int level) const {
    return GatherAsked(vsGroup, {record}, [&](TcxStyle*& style) {
        OnGetGroupStyle(TableView(), record, record ? record.RowLevel() : level, style);
    });
}

TcxViewParams TcxGridTableViewStyles::HeaderParams(TcxGridColumn* column) const {
    return GatherAsked(vsHeader, {{}, column},
                       [&](TcxStyle*& style) { OnGetHeaderStyle(TableView(), column, style); });
}

TcxViewParams TcxGridTableViewStyles::PreviewParams(const TcxCustomGridRecord& record,
                                                    TcxCustomGridTableItem* item) const {
    return GatherAsked(vsPreview, {record, item},
                       [&](TcxStyle*& style) { OnGetPreviewStyle(TableView(), record, item, style); });
}

TcxViewParams TcxGridTableViewStyles::ContentAttributes(const TcxCustomGridRecord& record,
                                                        TcxCustomGridTableItem* item) const {
    if (record.IsGroupingRow())
        return GroupParams(record, -1);
    if (item && static_cast<TcxGridColumn*>(item)->IsPreview())
        return PreviewParams(record, item);
    return TcxCustomGridTableViewStyles::ContentAttributes(record, item);
}

Owned<TcxCustomStyles> TcxGridTableViewStyleSheet::MakeStyles() {
    return NewOwned<TcxGridTableViewStyles>(this);
}

TcxViewParams TcxGridTableViewStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    const TcxGridTableView* view = TableView();
    const TcxViewParams params = TcxCustomGridTableViewStyles::DefaultAttributes(index, subject);
    if (!view || index < vsFilterBox) // the base may have run events for these
        return params;
    const TcxPainter painter = view->ViewLookAndFeelPainter();
    switch (index) {
    case vsFilterBox:
        return WithColors(params, painter->StdFilterBoxColor(), painter->StdFilterBoxTextColor());
    case vsFooter:
        return WithColors(params, painter->StdFooterColor(), painter->StdFooterTextColor());
    case vsGroup:
        return WithColors(GatherStyleAttributes(vsContent), painter->StdGroupColor(),
                          painter->StdGroupTextColor());
    case vsGroupByBox:
        return WithColors(params, painter->StdGroupByBoxColor(), painter->StdGroupByBoxTextColor());
    case vsHeader:
        return WithColors(params, painter->StdHeaderColor(), painter->StdHeaderTextColor());
    case vsNewItemRowInfoText: {
        const TcxViewParams content = ContentAttributesOf({}, nullptr);
        return WithColors(content, content.Color, clGrayText);
    }
    case vsIndicator:
        return WithColors(params, painter->StdHeaderColor(), params.TextColor);
    case vsPreview: {
        const TcxStyleSubject column = subject ? *subject : TcxStyleSubject();
        const TcxViewParams content =
            TcxCustomGridTableViewStyles::ContentAttributes(column.Record, column.Item);
        return WithColors(content, content.Color, painter->StdBlueColor());
    }
    default:
        return params;
    }
}
