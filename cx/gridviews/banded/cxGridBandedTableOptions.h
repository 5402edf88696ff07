#pragma once

#include "cxGridBands.h"
#include "cxGridTableOptions.h"
#include "cxGridTableViewStyles.h"

#include "UsableSize.h"

class TcxGridBandedTableOptionsCustomize : public TcxGridTableOptionsCustomize {
    Q_OBJECT
    Q_PROPERTY(bool BandHiding MEMBER BandHiding)
    Q_PROPERTY(bool BandMoving MEMBER BandMoving)
    Q_PROPERTY(bool BandSizing MEMBER BandSizing)
    Q_PROPERTY(bool ColumnVertSizing READ ColumnVertSizing WRITE SetColumnVertSizing)

public:
    void Assign(const TPersistent* source) override;

    bool BandHiding = false; // by dragging it away
    bool BandMoving = true;
    bool BandSizing = true;
    bool ColumnVertSizing() const { return ColumnVertSizing_; }
    void SetColumnVertSizing(bool allowed) { Change(ColumnVertSizing_, allowed); }

private:
    bool ColumnVertSizing_ = true;
};

class TcxGridBandedTableOptionsView : public TcxGridTableOptionsView {
    Q_OBJECT
    Q_PROPERTY(bool BandHeaderEndEllipsis READ BandHeaderEndEllipsis WRITE SetBandHeaderEndEllipsis)
    Q_PROPERTY(int BandHeaderHeight READ BandHeaderHeight WRITE SetBandHeaderHeight)
    Q_PROPERTY(int BandHeaderLineCount READ BandHeaderLineCount WRITE SetBandHeaderLineCount)
    Q_PROPERTY(bool BandHeaders READ BandHeaders WRITE SetBandHeaders)
    Q_PROPERTY(
        Colors::TColor FixedBandSeparatorColor READ FixedBandSeparatorColor WRITE SetFixedBandSeparatorColor)
    Q_PROPERTY(int FixedBandSeparatorWidth READ FixedBandSeparatorWidth WRITE SetFixedBandSeparatorWidth)

public:
    void Assign(const TPersistent* source) override;

    bool BandHeaderEndEllipsis() const { return BandHeaderEndEllipsis_; }
    void SetBandHeaderEndEllipsis(bool ellipsis) { Change(BandHeaderEndEllipsis_, ellipsis); }
    int BandHeaderHeight() const { return BandHeaderHeight_; }
    void SetBandHeaderHeight(int height) { Change(BandHeaderHeight_, UsableSize(height), gcSize); }
    int BandHeaderLineCount() const { return BandHeaderLineCount_; }
    void SetBandHeaderLineCount(int count) { Change(BandHeaderLineCount_, UsableSize(count, 1), gcSize); }
    bool BandHeaders() const { return BandHeaders_; }
    void SetBandHeaders(bool show) { Change(BandHeaders_, show, gcSize); }
    TColor FixedBandSeparatorColor() const { return FixedBandSeparatorColor_; }
    void SetFixedBandSeparatorColor(TColor color) { Change(FixedBandSeparatorColor_, color); }
    TColor EffectiveFixedBandSeparatorColor() const;
    int FixedBandSeparatorWidth() const { return FixedBandSeparatorWidth_; }
    void SetFixedBandSeparatorWidth(int width) {
        Change(FixedBandSeparatorWidth_, UsableSize(width), gcSize);
    }

private:
    bool BandHeaderEndEllipsis_ = false;
    int BandHeaderHeight_ = 0;
    int BandHeaderLineCount_ = 1;
    bool BandHeaders_ = true;
    TColor FixedBandSeparatorColor_ = clDefault;
    int FixedBandSeparatorWidth_ = 2;
};

class TcxGridBandedTableBackgroundBitmaps : public TcxGridTableBackgroundBitmaps {
    Q_OBJECT
    Q_PROPERTY(TBitmap* BandBackground READ BandBackground WRITE SetBandBackground)
    Q_PROPERTY(TBitmap* BandHeader READ BandHeader WRITE SetBandHeader)

public:
    enum { BandBackgroundIndex = PreviewIndex + 1, BandHeaderIndex };

    TBitmap* BandBackground() { return BitmapAtIndex(BandBackgroundIndex); }
    void SetBandBackground(const TBitmap* bitmap) { SetBitmapAtIndex(BandBackgroundIndex, bitmap); }
    TBitmap* BandHeader() { return BitmapAtIndex(BandHeaderIndex); }
    void SetBandHeader(const TBitmap* bitmap) { SetBitmapAtIndex(BandHeaderIndex, bitmap); }

protected:
    int StyleIndexForBitmap(int index) const override;
};

class TcxGridBandedTableViewStyles : public TcxGridTableViewStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* BandBackground READ BandBackground WRITE SetBandBackground)
    Q_PROPERTY(TcxStyle* BandHeader READ BandHeader WRITE SetBandHeader)
    Q_PROPERTY(TcxGridBandGetHeaderStyle OnGetBandHeaderStyle MEMBER OnGetBandHeaderStyle)

public:
    enum { vsBandBackground = vsPreview + 1, vsBandHeader };

    void Assign(const TPersistent* source) override;

    TcxStyle* BandBackground() const { return StyleAtIndex(vsBandBackground); }
    void SetBandBackground(TcxStyle* style) { SetStyleAtIndex(vsBandBackground, style); }
    TcxStyle* BandHeader() const { return StyleAtIndex(vsBandHeader); }
    void SetBandHeader(TcxStyle* style) { SetStyleAtIndex(vsBandHeader, style); }

    TcxViewParams BandHeaderParams(TcxGridBand* band) const; // runs the event: the view may have gone

    TcxGridBandGetHeaderStyle OnGetBandHeaderStyle;

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;
};

class TcxGridBandedTableViewStyleSheet : public TcxCustomStyleSheet {
    Q_OBJECT
    Q_PROPERTY(TcxGridBandedTableViewStyles* Styles READ Styles WRITE AssignStylesObject)

public:
    Q_INVOKABLE TcxGridBandedTableViewStyleSheet() = default;

    TcxGridBandedTableViewStyles* Styles() const {
        return static_cast<TcxGridBandedTableViewStyles*>(StylesObject());
    }

protected:
    Owned<TcxCustomStyles> MakeStyles() override;
};
