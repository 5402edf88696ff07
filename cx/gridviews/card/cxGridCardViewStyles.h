#pragma once

#include "cxGridTableStyles.h"

class TcxGridCardView;

using TcxGridGetCardBorderStyleEvent = TEvent<TcxGridCardView*, TcxCustomGridRecord, TcxStyle*&>;

class TcxGridCardViewStyles : public TcxCustomGridTableViewStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* CaptionRow READ CaptionRow WRITE SetCaptionRow)
    Q_PROPERTY(TcxStyle* CardBorder READ CardBorder WRITE SetCardBorder)
    Q_PROPERTY(TcxStyle* RowCaption READ RowCaption WRITE SetRowCaption)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetCaptionRowStyle MEMBER OnGetCaptionRowStyle)
    Q_PROPERTY(TcxGridGetCardBorderStyleEvent OnGetCardBorderStyle MEMBER OnGetCardBorderStyle)
    Q_PROPERTY(TcxGridGetCellStyleEvent OnGetRowCaptionStyle MEMBER OnGetRowCaptionStyle)

public:
    enum { vsCaptionRow = vsSelection + 1, vsCardBorder, vsRowCaption };

    void Assign(const TPersistent* source) override;

    TcxStyle* CaptionRow() const { return StyleAtIndex(vsCaptionRow); }
    void SetCaptionRow(TcxStyle* style) { SetStyleAtIndex(vsCaptionRow, style); }
    TcxStyle* CardBorder() const { return StyleAtIndex(vsCardBorder); }
    void SetCardBorder(TcxStyle* style) { SetStyleAtIndex(vsCardBorder, style); }
    TcxStyle* RowCaption() const { return StyleAtIndex(vsRowCaption); }
    void SetRowCaption(TcxStyle* style) { SetStyleAtIndex(vsRowCaption, style); }

    // These run the events: afterwards the view may have gone.
    TcxViewParams CaptionRowParams(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item) const;
    TcxViewParams CardBorderParams(const TcxCustomGridRecord& record) const;
    TcxViewParams RowCaptionParams(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item) const;
    TcxViewParams ContentAttributes(const TcxCustomGridRecord& record,
                                    TcxCustomGridTableItem* item) const override;

    TcxGridGetCellStyleEvent OnGetCaptionRowStyle, OnGetRowCaptionStyle;
    TcxGridGetCardBorderStyleEvent OnGetCardBorderStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;

private:
    TcxGridCardView* CardView() const;
};

class TcxGridCardViewStyleSheet : public TcxCustomStyleSheet {
    Q_OBJECT
    Q_PROPERTY(TcxGridCardViewStyles* Styles READ Styles WRITE AssignStylesObject)

public:
    Q_INVOKABLE TcxGridCardViewStyleSheet() = default;

    TcxGridCardViewStyles* Styles() const { return static_cast<TcxGridCardViewStyles*>(StylesObject()); }

protected:
    Owned<TcxCustomStyles> MakeStyles() override { return NewOwned<TcxGridCardViewStyles>(this); }
};
