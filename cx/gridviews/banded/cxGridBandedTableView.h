#pragma once

#include "cxGridBandedColumn.h"
#include "cxGridBandedTableOptions.h"
#include "cxGridTableView.h"

using TcxGridBandEvent = TEvent<TcxGridBandedTableView*, TcxGridBand*>;
using TcxGridBandCustomDrawHeaderEvent =
    TEvent<TcxGridBandedTableView*, TcxCanvas&, const TcxGridBandHeaderViewInfo&, bool& /*done*/>;

// A table whose columns stand in bands, in one or more rows.
class TcxGridBandedTableView : public TcxGridTableView {
    Q_OBJECT
    Q_PROPERTY(TcxGridBandedTableBackgroundBitmaps* BackgroundBitmaps READ BackgroundBitmaps WRITE
                   SetBackgroundBitmaps)
    Q_PROPERTY(TcxGridBands* Bands READ Bands WRITE SetBands)
    Q_PROPERTY(
        TcxGridBandedTableOptionsCustomize* OptionsCustomize READ OptionsCustomize WRITE SetOptionsCustomize)
    Q_PROPERTY(TcxGridBandedTableOptionsView* OptionsView READ OptionsView WRITE SetOptionsView)
    Q_PROPERTY(TcxGridBandedTableViewStyles* Styles READ Styles WRITE SetStyles)
    Q_PROPERTY(TcxGridBandEvent OnBandPosChanged MEMBER OnBandPosChanged)
    Q_PROPERTY(TcxGridBandEvent OnBandSizeChanged MEMBER OnBandSizeChanged)
    Q_PROPERTY(TcxGridBandCustomDrawHeaderEvent OnCustomDrawBandHeader MEMBER OnCustomDrawBandHeader)

public:
    Q_INVOKABLE TcxGridBandedTableView() = default;
    void Create(TComponent* owner) override;

    TcxGridBands* Bands() const { return Bands_.get(); }
    void SetBands(const TcxGridBands* bands) { Bands_->Assign(bands); }
    TcxGridBandedTableBackgroundBitmaps* BackgroundBitmaps() const {
        return static_cast<TcxGridBandedTableBackgroundBitmaps*>(TcxGridTableView::BackgroundBitmaps());
    }
    TcxGridBandedTableOptionsCustomize* OptionsCustomize() const {
        return static_cast<TcxGridBandedTableOptionsCustomize*>(TcxGridTableView::OptionsCustomize());
    }
    TcxGridBandedTableOptionsView* OptionsView() const {
        return static_cast<TcxGridBandedTableOptionsView*>(TcxGridTableView::OptionsView());
    }
    TcxGridBandedTableViewStyles* Styles() const {
        return static_cast<TcxGridBandedTableViewStyles*>(TcxGridTableView::Styles());
    }

    // Columns. A new one joins the first band that is visible.
    ClassOf<TcxCustomGridTableItem> ItemClass() const override;
    TcxGridBandedColumn* CreateColumn() { return static_cast<TcxGridBandedColumn*>(CreateItem()); }
    TcxGridBandedColumn* ColumnAt(int index) const {
        return static_cast<TcxGridBandedColumn*>(TcxGridTableView::ColumnAt(index));
    }
    // Those of bands fixed on the left, then on the right, then of the others; in each band row by row.
    std::vector<TcxCustomGridTableItem*> VisibleItems() const override;
    void AdoptItem(TcxCustomGridTableItem* item) override;
    void DiscardItem(TcxCustomGridTableItem* item) override;

    // Places given while a form is read or another view is copied wait until all columns are there.
    bool PlacesColumnsLater() const { return IsBeingLoaded() || CopiesColumns_; }
    void ReapplyStoredPositions(); // after a stored layout was read into the columns

    void SizeBand(TcxGridBand* band, int width); // as the user does
    // With ColumnAutoWidth: whether the band or column keeps its width while the others share the rest.
    bool KeepsWidth(const TcxGridBand& band) const;
    bool KeepsWidth(const TcxGridColumn& column) const override;
    int RowsFittingUpTo(int rowIndex) override;
    int LineCount() const override;

    std::vector<TcxGridStoredChild> ListStoredChildren() const override;

    TcxGridBandEvent OnBandPosChanged, OnBandSizeChanged;
    TcxGridBandCustomDrawHeaderEvent OnCustomDrawBandHeader;

protected:
    void CopyFromView(const TcxCustomGridView& source) override;
    void AfterSettingsApplied() override;
    std::unique_ptr<TcxCustomGridTableController> MakeController() override;
    Owned<TcxCustomGridBackgroundBitmaps> MakeBackgroundBitmaps() override;
    Owned<TcxCustomGridOptionsView> MakeOptionsView() override;
    Owned<TcxCustomGridTableOptionsCustomize> MakeOptionsCustomize() override;
    Owned<TcxCustomGridViewStyles> MakeStyles() override;

    std::shared_ptr<const TcxGridLayout> MakeLayout(const TRect& room) override;
    void PaintOn(TcxCanvas& canvas) override;
    bool ScrollPixels(const TcxGridLayout& old) override;

    void StoreAutoWidths(const TcxGridColumn& sized) override;

private:
    void StoreAutoBandWidths();
    const TcxGridBandRow* RowOf(const TcxGridColumn& column) const; // null: none

    Owned<TcxGridBands> Bands_; // goes last, when all columns have left it
    bool CopiesColumns_ = false;
    QPointer<TcxGridBand> SizedBand_;
};
