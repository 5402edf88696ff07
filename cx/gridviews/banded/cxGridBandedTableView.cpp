#include "cxGridBandedTableView.h"

#include "Guards.h"
#include "cxGridBandedTableController.h"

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
    const std::vector<TcxGridBand*> bands = Bands_ ? Bands_->Visible() : std::vector<TcxGridBand*>();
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

// Only when each column is in its band can their order there be told.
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
    if (!OptionsView()->ColumnAutoWidth() || !WhileAlive(this, [&] { EnsureLayout(); }) || !Layout())
        return;
    for (const TcxGridBandPlace& place : Layout()->Bands)
        if (place.Band)
            static_cast<TcxGridBand*>(place.Band.data())->SetWidth(place.Width());
}

// The last one takes its room from those before it.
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
