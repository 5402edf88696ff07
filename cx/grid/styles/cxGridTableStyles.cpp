#include "cxGridTableStyles.h"

#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"

// Of an item

TcxCustomGridTableItem* TcxCustomGridTableItemStyles::Item() const {
    return static_cast<TcxCustomGridTableItem*>(Owner());
}

TcxCustomGridView* TcxCustomGridTableItemStyles::OwnerGridView() const {
    return Item()->GridView();
}

void TcxCustomGridTableItemStyles::Assign(const TPersistent* source) {
    TcxCustomGridStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxCustomGridTableItemStyles*>(source)) {
        SetContent(styles->Content());
        OnGetContentStyle = styles->OnGetContentStyle;
    }
}

TcxViewParams TcxCustomGridTableItemStyles::ItemContentAttributes(const TcxCustomGridRecord& record) const {
    return GatherAsked(isContent, {record, Item()}, [&](TcxStyle*& style) {
        if (record)
            OnGetContentStyle(Item()->GridView(), record, Item(), style);
    });
}

TcxViewParams TcxCustomGridTableItemStyles::DefaultAttributes(int index,
                                                              const TcxStyleSubject* subject) const {
    const TcxCustomGridTableView* view = Item()->GridView();
    if (index != isContent || !view)
        return TcxCustomGridStyles::DefaultAttributes(index, subject);
    return view->Styles()->ContentAttributesOf(subject ? subject->Record : TcxCustomGridRecord(), Item());
}

// Of a view

TcxCustomGridTableView* TcxCustomGridTableViewStyles::TableView() const {
    return static_cast<TcxCustomGridTableView*>(OwnerGridView());
}

void TcxCustomGridTableViewStyles::Assign(const TPersistent* source) {
    TcxCustomGridViewStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxCustomGridTableViewStyles*>(source)) {
        CopyStyles(*styles, vsContent, vsSelection);
        OnGetContentStyle = styles->OnGetContentStyle;
    }
}

TcxViewParams TcxCustomGridTableViewStyles::DataCellAttributes(const TcxCustomGridRecord& record,
                                                               TcxCustomGridTableItem* item,
                                                               TcxGridCellSelection selection) const {
    const TcxStyleSubject subject{record, item};
    switch (selection) {
    case TcxGridCellSelection::None:
        break;
    case TcxGridCellSelection::Active:
        return GatherStyleAttributes(vsSelection, nullptr, &subject);
    case TcxGridCellSelection::Inactive:
        return GatherStyleAttributes(vsInactive, nullptr, &subject);
    }
    return ContentAttributes(record, item);
}

TcxViewParams TcxCustomGridTableViewStyles::ContentAttributes(const TcxCustomGridRecord& record,
                                                              TcxCustomGridTableItem* item) const {
    return item ? item->Styles()->ItemContentAttributes(record) : ContentAttributesOf(record, nullptr);
}

TcxViewParams TcxCustomGridTableViewStyles::ContentAttributesOf(const TcxCustomGridRecord& record,
                                                                TcxCustomGridTableItem* item) const {
    int index = vsContent;
    if (record && !record.BelongsToNewItemRow())
        index = record.RowIndex() % 2 == 0 ? vsContentEven : vsContentOdd;
    return GatherAsked(index, {record, item}, [&](TcxStyle*& style) {
        if (record)
            OnGetContentStyle(TableView(), record, item, style);
    });
}

TcxViewParams TcxCustomGridTableViewStyles::DefaultAttributes(int index,
                                                              const TcxStyleSubject* subject) const {
    const TcxViewParams params = TcxCustomGridViewStyles::DefaultAttributes(index, subject);
    if (!TableView())
        return params;
    const TcxPainter painter = TableView()->ViewLookAndFeelPainter();
    const auto ofCell = [&] {
        return subject && subject->Record ? ContentAttributes(subject->Record, subject->Item) : params;
    };
    switch (index) {
    case vsContent:
        return WithColors(params, painter->StdContentColor(), painter->StdContentTextColor());
    case vsContentEven:
    case vsContentOdd:
        return GatherStyleAttributes(vsContent, nullptr, subject);
    case vsInactive:
        return WithColors(ofCell(), painter->StdInactiveColor(), painter->StdInactiveTextColor());
    case vsSelection:
        return WithColors(ofCell(), painter->StdSelectionColor(), painter->StdSelectionTextColor());
    default: // also for vsIncSearch: the found text keeps its colours
        return params;
    }
}
