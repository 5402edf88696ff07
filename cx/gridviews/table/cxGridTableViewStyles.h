#pragma once

#include "cxGridTableStyles.h"

class TcxGridColumn;
class TcxGridTableView;

using TcxGridGetHeaderStyleEvent = TEvent<TcxGridTableView*, TcxGridColumn*, TcxStyle*&>;
using TcxGridGetGroupStyleEvent = TEvent<TcxGridTableView*, TcxCustomGridRecord, int, TcxStyle*&>;

class TcxGridColumnStyles : public TcxCustomGridTableItemStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* Footer READ Footer WRITE SetFooter)
    Q_PROPERTY(TcxStyle* Header READ Header WRITE SetHeader)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetFooterStyle MEMBER OnGetFooterStyle)
    Q_PROPERTY(TcxGridGetHeaderStyleEvent OnGetHeaderStyle MEMBER OnGetHeaderStyle)

public:
    enum { isFooter = 1, isHeader };

    void Assign(const TPersistent* source) override;

    TcxStyle* Footer() const { return StyleAtIndex(isFooter); }
    void SetFooter(TcxStyle* style) { SetStyleAtIndex(isFooter, style); }
    TcxStyle* Header() const { return StyleAtIndex(isHeader); }
    void SetHeader(TcxStyle* style) { SetStyleAtIndex(isHeader, style); }

    // These run the events of the column and the view: afterwards both may have gone.
    TcxViewParams
    FooterParams(const TcxCustomGridRecord& record) const; // of a group; none: the view's footer
    TcxViewParams HeaderParams() const;

    TcxGridGetCellStyleEvent OnGetFooterStyle;
    TcxGridGetHeaderStyleEvent OnGetHeaderStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;

private:
    TcxGridColumn* Column() const;
    TcxGridTableView* TableView() const;
};

class TcxGridTableViewStyles : public TcxCustomGridTableViewStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* FilterBox READ FilterBox WRITE SetFilterBox)
    Q_PROPERTY(TcxStyle* Footer READ Footer WRITE SetFooter)
    Q_PROPERTY(TcxStyle* Group READ Group WRITE SetGroup)
    Q_PROPERTY(TcxStyle* GroupByBox READ GroupByBox WRITE SetGroupByBox)
    Q_PROPERTY(TcxStyle* Header READ Header WRITE SetHeader)
    Q_PROPERTY(TcxStyle* NewItemRowInfoText READ NewItemRowInfoText WRITE SetNewItemRowInfoText)
    Q_PROPERTY(TcxStyle* Indicator READ Indicator WRITE SetIndicator)
    Q_PROPERTY(TcxStyle* Preview READ Preview WRITE SetPreview)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetFooterStyle MEMBER OnGetFooterStyle)
    Q_PROPERTY(TcxGridGetGroupStyleEvent OnGetGroupStyle MEMBER OnGetGroupStyle)
    Q_PROPERTY(TcxGridGetHeaderStyleEvent OnGetHeaderStyle MEMBER OnGetHeaderStyle)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetPreviewStyle MEMBER OnGetPreviewStyle)

public:
    enum {
        vsFilterBox = vsSelection + 1,
        vsFooter,
        vsGroup,
        vsGroupByBox,
        vsHeader,
        vsNewItemRowInfoText,
        vsIndicator,
        vsPreview,
    };

    void Assign(const TPersistent* source) override;

    TcxStyle* FilterBox() const { return StyleAtIndex(vsFilterBox); }
    void SetFilterBox(TcxStyle* style) { SetStyleAtIndex(vsFilterBox, style); }
    TcxStyle* Footer() const { return StyleAtIndex(vsFooter); }
    void SetFooter(TcxStyle* style) { SetStyleAtIndex(vsFooter, style); }
    TcxStyle* Group() const { return StyleAtIndex(vsGroup); }
    void SetGroup(TcxStyle* style) { SetStyleAtIndex(vsGroup, style); }
    TcxStyle* GroupByBox() const { return StyleAtIndex(vsGroupByBox); }
    void SetGroupByBox(TcxStyle* style) { SetStyleAtIndex(vsGroupByBox, style); }
    TcxStyle* Header() const { return StyleAtIndex(vsHeader); }
    void SetHeader(TcxStyle* style) { SetStyleAtIndex(vsHeader, style); }
    TcxStyle* NewItemRowInfoText() const { return StyleAtIndex(vsNewItemRowInfoText); }
    void SetNewItemRowInfoText(TcxStyle* style) { SetStyleAtIndex(vsNewItemRowInfoText, style); }
    TcxStyle* Indicator() const { return StyleAtIndex(vsIndicator); }
    void SetIndicator(TcxStyle* style) { SetStyleAtIndex(vsIndicator, style); }
    TcxStyle* Preview() const { return StyleAtIndex(vsPreview); }
    void SetPreview(TcxStyle* style) { SetStyleAtIndex(vsPreview, style); }

    // These run the events: afterwards the view may have gone. Record and column may be none.
    TcxViewParams FooterParams(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item) const;
    TcxViewParams GroupParams(const TcxCustomGridRecord& record, int level) const; // the record's, if any
    TcxViewParams HeaderParams(TcxGridColumn* column) const;
    TcxViewParams PreviewParams(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item) const;
    TcxViewParams ContentAttributes(const TcxCustomGridRecord& record,
                                    TcxCustomGridTableItem* item) const override;

    TcxGridGetCellStyleEvent OnGetFooterStyle, OnGetPreviewStyle;
    TcxGridGetGroupStyleEvent OnGetGroupStyle;
    TcxGridGetHeaderStyleEvent OnGetHeaderStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;

private:
    TcxGridTableView* TableView() const;
};

class TcxGridTableViewStyleSheet : public TcxCustomStyleSheet {
    Q_OBJECT
    Q_PROPERTY(TcxGridTableViewStyles* Styles READ Styles WRITE AssignStylesObject)

public:
    Q_INVOKABLE TcxGridTableViewStyleSheet() = default;

    TcxGridTableViewStyles* Styles() const { return static_cast<TcxGridTableViewStyles*>(StylesObject()); }

protected:
    Owned<TcxCustomStyles> MakeStyles() override;
};
