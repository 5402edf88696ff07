#include "cxGridBandedTableView.h"

#include "Guards.h"
#include "cxGridBandedLayoutSettings.h"
#include "cxGridBandedTableController.h"
#include "cxGridBandedTablePainting.h"

void TcxGridBandedTableView::Create(TComponent* owner) {
    TcxGridTableView::Create(owner);
    Bands_ = NewOwned<TcxGridBands>(this);
    if (owner && owner->IsDesigning())
        Bands_->Add();
}

std::unique_ptr<TcxCustomGridTableController> TcxGridBandedTableView::MakeController() {
    return std::make_unique<TcxGridBandedTableController>(*this);
}

Owned<TcxCustomGridBackgroundBitmaps> TcxGridBandedTableView::MakeBackgroundBitmaps() {
    return NewOwned<TcxGridBandedTableBackgroundBitmaps>(this);
}

Owned<TcxCustomGridOptionsView> TcxGridBandedTableView::MakeOptionsView() {
    return NewOwned<TcxGridBandedTableOptionsView>(this);
}

Owned<TcxCustomGridTableOptionsCustomize> TcxGridBandedTableView::MakeOptionsCustomize() {
    return NewOwned<TcxGridBandedTableOptionsCustomize>(this);
}

Owned<TcxCustomGridViewStyles> TcxGridBandedTableView::MakeStyles() {
    return NewOwned<TcxGridBandedTableViewStyles>(this);
}

void TcxGridBandedTableView::CopyFromView(const TcxCustomGridView& source) {
    const auto* view = qobject_cast<const TcxGridBandedTableView*>(&source);
    const TcxHeldValue<bool> copying(this, CopiesColumns_, view != nullptr);
    WhileAlive(
        this,
        [&] {
            if (!view)
                return;
            OnBandPosChanged = view->OnBandPosChanged;
            OnBandSizeChanged = view->OnBandSizeChanged;
            OnCustomDrawBandHeader = view->OnCustomDrawBandHeader;
            SetBands(view->Bands());
        },
        [&] { TcxGridTableView::CopyFromView(source); });
}

// Columns

ClassOf<TcxCustomGridTableItem> TcxGridBandedTableView::ItemClass() const {
    return ClassOf<TcxCustomGridTableItem>::Of<TcxGridBandedColumn>();
}

std::vector<TcxCustomGridTableItem*> TcxGridBandedTableView::VisibleItems() const {
    std::vector<TcxCustomGridTableItem*> items;
    const std::vector<TcxGridBand*> bands = Bands_->Visible();
    for (const TcxGridBandFixedKind kind : {fkLeft, fkRight, fkNone})
        for (const TcxGridBand* band : bands)
            if (band->FixedKind() == kind)
                std::ranges::copy_if(band->Columns(), std::back_inserter(items),
                                     &TcxGridBandedColumn::IsVisibleForLayout);
    return items;
}

void TcxGridBandedTableView::AdoptItem(TcxCustomGridTableItem* item) {
    const QPointer<TcxGridBandedColumn> column = qobject_cast<TcxGridBandedColumn*>(item);
    WhileAlive(
        this, [&] { TcxGridTableView::AdoptItem(item); },
        [&] {
            const auto bands = Bands_->Visible();
            if (column && !PlacesColumnsLater() && !bands.empty())
                column->Position()->Join(bands.front());
        });
}

void TcxGridBandedTableView::DiscardItem(TcxCustomGridTableItem* item) {
    if (auto* column = qobject_cast<TcxGridBandedColumn*>(item))
        column->Position()->MoveTo(nullptr);
    TcxGridTableView::DiscardItem(item);
}

void TcxGridBandedTableView::AfterSettingsApplied() {
    ReapplyStoredPositions();
    TcxGridTableView::AfterSettingsApplied();
}

// Columns can only be put in order when all of them are in their bands.
void TcxGridBandedTableView::ReapplyStoredPositions() {
    for (TcxCustomGridTableItem* item : Items())
        if (auto* column = qobject_cast<TcxGridBandedColumn*>(item))
            column->Position()->JoinWantedBand();
    for (TcxGridBand* band : Bands_->All())
        band->ArrangeAsWanted();
    PostSizeChange();
}

// Widths

void TcxGridBandedTableView::SizeBand(TcxGridBand* band, int width) {
    const QPointer<TcxGridBand> sized = band;
    WhileAlive(
        this, [&] { StoreAutoBandWidths(); },
        [&] {
            if (!sized)
                return;
            const TcxHeldValue<QPointer<TcxGridBand>> holding(this, SizedBand_, sized);
            band->SetWidth(width);
            StoreAutoBandWidths();
        });
}

void TcxGridBandedTableView::StoreAutoBandWidths() {
    const auto layout = Layout();
    if (!OptionsView()->ColumnAutoWidth() || !layout)
        return;
    const TcxGridBandedTableSettings settings = BandedWidthSettings(*this);
    TcxGridBandedColumnBuilder widths(settings);
    widths.Fit(layout->RowsArea.Width());
    for (size_t i = 0; i < settings.Bands.size(); ++i)
        static_cast<TcxGridBand*>(settings.Bands[i].Band.data())->SetWidth(widths.BandWidth(int(i)));
}

// If the last band is sized, those before it give the room; else those behind the sized one do.
bool TcxGridBandedTableView::KeepsWidth(const TcxGridBand& band) const {
    if (!band.Options()->Sizing || &band == SizedBand_)
        return true;
    const auto visible = Bands_->Visible();
    return SizedBand_ && SizedBand_ != visible.back() && band.VisibleIndex() < SizedBand_->VisibleIndex();
}

std::vector<TcxGridStoredChild> TcxGridBandedTableView::ListStoredChildren() const {
    std::vector<TcxGridStoredChild> children = TcxGridTableView::ListStoredChildren();
    children.insert(children.begin(), {Bands_->StoredObjectName(), Bands_.get()});
    return children;
}

// Layout

int TcxGridBandedTableView::LineCount() const {
    int count = 1;
    for (const TcxGridBand* band : Bands_->Visible())
        count = std::max(count, band->Rows().LineCount());
    return count;
}

std::shared_ptr<const TcxGridLayout> TcxGridBandedTableView::MakeLayout(const TRect& room) {
    const TcxGridBandedTableSettings settings = BandedLayoutSettings(*this, room);
    TcxGridBandedColumnBuilder columns(settings);
    return BuildTableLayout(settings, columns);
}

int TcxGridBandedTableView::RowsFittingUpTo(int rowIndex) {
    if (!Site())
        return 1;
    const TcxGridBandedTableSettings settings = BandedLayoutSettings(*this, LayoutRoom());
    TcxGridBandedColumnBuilder columns(settings);
    return TableRowsFittingUpTo(settings, columns, rowIndex);
}

void TcxGridBandedTableView::PaintOn(TcxCanvas& canvas) {
    if (const auto layout = Layout())
        TcxGridBandedTablePainting(*this, *layout, canvas).Run();
}

// Pictures behind bands and their headers don't scroll.
bool TcxGridBandedTableView::ScrollPixels(const TcxGridLayout& old) {
    const bool isSideways = Layout()->LeftPos != old.LeftPos;
    for (const int bitmap : {TcxGridBandedTableBackgroundBitmaps::BandBackgroundIndex,
                             TcxGridBandedTableBackgroundBitmaps::BandHeaderIndex})
        if (isSideways && BackgroundBitmaps()->EffectiveBitmap(bitmap))
            return false;
    return TcxGridTableView::ScrollPixels(old);
}

// The columns of a band's row share its width. If the last one is sized, those before it give the room; else
// those behind the sized one do.
bool TcxGridBandedTableView::KeepsWidth(const TcxGridColumn& column) const {
    if (!column.Options()->HorzSizing() || &column == SizedColumn())
        return true;
    const TcxGridBandRow* row = SizedColumn() ? RowOf(*SizedColumn()) : nullptr;
    if (!row || row != RowOf(column))
        return false;
    const std::vector<TcxGridBandedColumn*> columns = row->VisibleColumns();
    return SizedColumn() != columns.back() &&
           std::ranges::find(columns, &column) < std::ranges::find(columns, SizedColumn());
}

const TcxGridBandRow* TcxGridBandedTableView::RowOf(const TcxGridColumn& column) const {
    const auto& position = *static_cast<const TcxGridBandedColumn&>(column).Position();
    return position.RowIndex() < 0 ? nullptr : &position.Band()->Rows().All()[position.RowIndex()];
}

void TcxGridBandedTableView::StoreAutoWidths(const TcxGridColumn& sized) {
    const auto layout = Layout();
    if (!layout)
        return;
    const TcxGridBandedTableSettings settings = BandedWidthSettings(*this);
    TcxGridBandedColumnBuilder columns(settings);
    columns.Fit(layout->RowsArea.Width());
    for (size_t i = 0; i < settings.Columns.size(); ++i) {
        auto* column = static_cast<TcxGridColumn*>(settings.Columns[i].Item.data());
        if (settings.ColumnAutoWidth || RowOf(*column) == RowOf(sized))
            column->SetWidth(columns.CellWidths()[i]);
    }
}
