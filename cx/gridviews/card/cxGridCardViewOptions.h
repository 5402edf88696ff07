#pragma once

#include "cxGridCustomTableOptions.h"

#include "UsableSize.h"

// The settings of a card view, in groups.

class TcxGridCardViewOptionsBehavior : public TcxCustomGridTableOptionsBehavior {
    Q_OBJECT

public:
    TcxGridCardViewOptionsBehavior() { FocusCellOnCycle = true; }
};

class TcxGridCardViewOptionsView : public TcxCustomGridTableOptionsView {
    Q_OBJECT
    Q_PROPERTY(QChar CaptionSeparator READ CaptionSeparator WRITE SetCaptionSeparator)
    Q_PROPERTY(int CaptionWidth READ CaptionWidth WRITE SetCaptionWidth)
    Q_PROPERTY(int CardBorderWidth READ CardBorderWidth WRITE SetCardBorderWidth)
    Q_PROPERTY(int CardWidth READ CardWidth WRITE SetCardWidth)
    Q_PROPERTY(bool RowCaptionAutoHeight READ ItemCaptionAutoHeight WRITE SetItemCaptionAutoHeight)
    Q_PROPERTY(bool RowCaptionEndEllipsis READ ItemCaptionEndEllipsis WRITE SetItemCaptionEndEllipsis)
    Q_PROPERTY(Colors::TColor SeparatorColor READ SeparatorColor WRITE SetSeparatorColor)
    Q_PROPERTY(int SeparatorWidth READ SeparatorWidth WRITE SetSeparatorWidth)

public:
    void Assign(const TPersistent* source) override;

    QChar CaptionSeparator() const { return CaptionSeparator_; } // behind each caption; null: none
    void SetCaptionSeparator(QChar separator) { Change(CaptionSeparator_, separator); }
    int CaptionWidth() const { return CaptionWidth_; } // 0: as the widest one needs it
    void SetCaptionWidth(int width) { Change(CaptionWidth_, UsableSize(width)); }
    int CardBorderWidth() const { return CardBorderWidth_; }
    void SetCardBorderWidth(int width) { Change(CardBorderWidth_, UsableSize(width, 1), gcSize); }
    int CardWidth() const { return CardWidth_; }
    void SetCardWidth(int width) { Change(CardWidth_, UsableSize(width, 40), gcSize); }
    TColor SeparatorColor() const { return SeparatorColor_; }
    void SetSeparatorColor(TColor color) { Change(SeparatorColor_, color, gcRepaint); }
    TColor EffectiveSeparatorColor() const;
    int SeparatorWidth() const { return SeparatorWidth_; }
    void SetSeparatorWidth(int width) { Change(SeparatorWidth_, UsableSize(width), gcSize); }

private:
    QChar CaptionSeparator_ = ':';
    int CaptionWidth_ = 0;
    int CardBorderWidth_ = 2;
    int CardWidth_ = 200;
    TColor SeparatorColor_ = clDefault;
    int SeparatorWidth_ = 2;
};

class TcxGridCardViewBackgroundBitmaps : public TcxCustomGridTableBackgroundBitmaps {
    Q_OBJECT
    Q_PROPERTY(TBitmap* CaptionRow READ CaptionRow WRITE SetCaptionRow)
    Q_PROPERTY(TBitmap* CardBorder READ CardBorder WRITE SetCardBorder)
    Q_PROPERTY(TBitmap* RowCaption READ RowCaption WRITE SetRowCaption)

public:
    enum TIndex { CaptionRowIndex = ContentIndex + 1, CardBorderIndex, RowCaptionIndex };

    TBitmap* CaptionRow() { return BitmapAtIndex(CaptionRowIndex); }
    void SetCaptionRow(const TBitmap* bitmap) { SetBitmapAtIndex(CaptionRowIndex, bitmap); }
    TBitmap* CardBorder() { return BitmapAtIndex(CardBorderIndex); }
    void SetCardBorder(const TBitmap* bitmap) { SetBitmapAtIndex(CardBorderIndex, bitmap); }
    TBitmap* RowCaption() { return BitmapAtIndex(RowCaptionIndex); }
    void SetRowCaption(const TBitmap* bitmap) { SetBitmapAtIndex(RowCaptionIndex, bitmap); }

    const TBitmap* OfCaptions() const; // those of the cells, where they have none of their own

protected:
    int StyleIndexForBitmap(int index) const override;
};
