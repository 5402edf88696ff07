#pragma once

#include "cxGridStyles.h"

class TcxCustomGridTableView;

using TcxGridGetCellStyleEvent =
    TEvent<TcxCustomGridTableView*, TcxCustomGridRecord, TcxCustomGridTableItem*, TcxStyle*&>;

// The styles of one column, or of one row of a card. They come before the view's.
class TcxCustomGridTableItemStyles : public TcxCustomGridStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* Content READ Content WRITE SetContent)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetContentStyle MEMBER OnGetContentStyle)

public:
    enum { isContent = 0 };

    void Assign(const TPersistent* source) override;
    TcxCustomGridView* OwnerGridView() const override;
    TcxCustomGridTableItem* Item() const;

    TcxStyle* Content() const { return StyleAtIndex(isContent); }
    void SetContent(TcxStyle* style) { SetStyleAtIndex(isContent, style); }

    TcxViewParams ItemContentAttributes(const TcxCustomGridRecord& record) const;

    TcxGridGetCellStyleEvent OnGetContentStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;
};

// How a cell shows that its record is selected.
enum class TcxGridCellSelection {
    None,
    Active,
    Inactive, // the view hasn't the keyboard focus
};

class TcxCustomGridTableViewStyles : public TcxCustomGridViewStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* Content READ Content WRITE SetContent)
    Q_PROPERTY(TcxStyle* ContentEven READ ContentEven WRITE SetContentEven)
    Q_PROPERTY(TcxStyle* ContentOdd READ ContentOdd WRITE SetContentOdd)
    Q_PROPERTY(TcxStyle* Inactive READ Inactive WRITE SetInactive)
    Q_PROPERTY(TcxStyle* IncSearch READ IncSearch WRITE SetIncSearch)
    Q_PROPERTY(TcxStyle* Selection READ Selection WRITE SetSelection)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetContentStyle MEMBER OnGetContentStyle)

public:
    enum { vsContent = 1, vsContentEven, vsContentOdd, vsInactive, vsIncSearch, vsSelection };

    void Assign(const TPersistent* source) override;

    TcxStyle* Content() const { return StyleAtIndex(vsContent); }
    void SetContent(TcxStyle* style) { SetStyleAtIndex(vsContent, style); }
    TcxStyle* ContentEven() const { return StyleAtIndex(vsContentEven); }
    void SetContentEven(TcxStyle* style) { SetStyleAtIndex(vsContentEven, style); }
    TcxStyle* ContentOdd() const { return StyleAtIndex(vsContentOdd); }
    void SetContentOdd(TcxStyle* style) { SetStyleAtIndex(vsContentOdd, style); }
    TcxStyle* Inactive() const { return StyleAtIndex(vsInactive); }
    void SetInactive(TcxStyle* style) { SetStyleAtIndex(vsInactive, style); }
    TcxStyle* IncSearch() const { return StyleAtIndex(vsIncSearch); }
    void SetIncSearch(TcxStyle* style) { SetStyleAtIndex(vsIncSearch, style); }
    TcxStyle* Selection() const { return StyleAtIndex(vsSelection); }
    void SetSelection(TcxStyle* style) { SetStyleAtIndex(vsSelection, style); }

    // With what a cell is drawn; without an item, the row of a group. These run the events: afterwards the
    // view may have gone.
    TcxViewParams DataCellAttributes(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
                                     TcxGridCellSelection selection) const;
    virtual TcxViewParams ContentAttributes(const TcxCustomGridRecord& record,
                                            TcxCustomGridTableItem* item) const;
    // The view's share: what holds where the item's own styles say nothing.
    TcxViewParams ContentAttributesOf(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item) const;

    TcxGridGetCellStyleEvent OnGetContentStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;
    TcxCustomGridTableView* TableView() const;
};
