#include "cxGridBands.h"

#include "Guards.h"
#include "cxControlRoutines.h"
#include "cxGridBandedTableView.h"

#include <climits>

// Options

void TcxGridBandOptions::Assign(const TPersistent* source) {
    const auto* options = qobject_cast<const TcxGridBandOptions*>(source);
    if (!options)
        return TPersistent::Assign(source);
    HoldOwnColumnsOnly = options->HoldOwnColumnsOnly;
    Moving = options->Moving;
    Sizing = options->Sizing;
}

// Styles

TcxGridBand* TcxGridBandStyles::Band() const {
    return static_cast<TcxGridBand*>(Owner());
}

TcxCustomGridView* TcxGridBandStyles::OwnerGridView() const {
    return Band()->GridView();
}

void TcxGridBandStyles::Assign(const TPersistent* source) {
    TcxCustomGridStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxGridBandStyles*>(source)) {
        CopyStyles(*styles, bsBackground, bsHeader);
        OnGetHeaderStyle = styles->OnGetHeaderStyle;
    }
}

TcxViewParams TcxGridBandStyles::ContentParams(const TcxCustomGridRecord& record,
                                               TcxCustomGridTableItem* item) const {
    const TcxStyleSubject subject{record, item};
    return GatherStyleAttributes(bsContent, nullptr, &subject);
}

TcxViewParams TcxGridBandStyles::HeaderParams() const {
    return GatherAsked(bsHeader, {},
                       [&](TcxStyle*& style) { OnGetHeaderStyle(Band()->GridView(), Band(), style); });
}

TcxViewParams TcxGridBandStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    const TcxGridBandedTableView* view = Band()->GridView();
    if (!view)
        return TcxCustomGridStyles::DefaultAttributes(index, subject);
    switch (index) {
    case bsBackground:
        return view->Styles()->GatherStyleAttributes(TcxGridBandedTableViewStyles::vsBandBackground);
    case bsContent:
        return view->Styles()->ContentAttributesOf(subject ? subject->Record : TcxCustomGridRecord(),
                                                   subject ? subject->Item : nullptr);
    case bsHeader:
        return view->Styles()->BandHeaderParams(Band());
    }
    return TcxCustomGridStyles::DefaultAttributes(index, subject);
}

// A band

void TcxGridBand::Create(TCollection* bands) {
    Options_ = NewOwned<TcxGridBandOptions>();
    Styles_ = NewOwned<TcxGridBandStyles>(this);
    TCollectionItem::Create(bands);
}

// Its columns stay in the view, but are seen nowhere.
void TcxGridBand::Destroy() {
    const QPointer<TcxGridBandedTableView> view = GridView();
    const auto left = Columns();
    for (TcxGridBandedColumn* column : left)
        column->Position()->MoveTo(nullptr);
    TCollectionItem::Destroy();
    for (const QPointer<TcxGridBandedColumn>& column :
         std::vector<QPointer<TcxGridBandedColumn>>(left.begin(), left.end()))
        if (view && column)
            view->Controller().ItemLeaves(column); // and the focus goes to another one
}

void TcxGridBand::Assign(const TPersistent* source) {
    const auto* band = qobject_cast<const TcxGridBand*>(source);
    if (!band)
        return TCollectionItem::Assign(source);
    SetCaption(band->Caption());
    SetFixedKind(band->FixedKind());
    SetHeaderAlignmentHorz(band->HeaderAlignmentHorz());
    SetHeaderAlignmentVert(band->HeaderAlignmentVert());
    SetHidden(band->Hidden());
    SetOptions(band->Options());
    SetStyles(band->Styles());
    SetWidth(band->Width());
    OnHeaderClick = band->OnHeaderClick;
    SetVisible(band->Visible());
}

TcxGridBandedTableView* TcxGridBand::GridView() const {
    const auto* bands = static_cast<const TcxGridBands*>(Collection());
    return bands ? bands->GridView() : nullptr;
}

std::vector<TcxGridBandedColumn*> TcxGridBand::Columns() const {
    std::vector<TcxGridBandedColumn*> columns;
    for (const TcxGridBandRow& row : Rows_.All())
        columns.insert(columns.end(), row.Columns.begin(), row.Columns.end());
    return columns;
}

void TcxGridBand::MoveColumn(TcxGridBandedColumn* column, TcxGridBandRows::TPlace place, bool toNewRow) {
    const QPointer<TcxGridBandedColumn> moved = column;
    WhileAlive(
        this, [&] { column->Position()->Join(this); },
        [&] {
            if (!moved || column->Position()->Band() != this)
                return;
            if (toNewRow)
                Rows_.InsertRow(place.Row);
            Rows_.PutColumn(column, place);
            Changed();
        });
}

void TcxGridBand::ArrangeAsWanted() {
    std::vector<TcxGridBandRows::TWantedPlace> wanted;
    for (TcxGridBandedColumn* column : Columns()) {
        const auto [_, row, col] = std::exchange(column->Position()->Wish_, {});
        wanted.push_back({{row.value_or(-1) >= 0 ? *row : column->Position()->RowIndex(),
                           col.value_or(-1) >= 0 ? *col : INT_MAX},
                          column});
    }
    Rows_.Rearrange(std::move(wanted));
}

void TcxGridBand::SetVisible(bool visible) {
    if (std::exchange(Visible_, visible) == visible)
        return;
    std::vector<QPointer<TcxGridBandedColumn>> columns;
    for (TcxGridBandedColumn* column : Columns())
        if (column->Visible())
            columns.emplace_back(column);
    const DestroyGuard gone(this);
    Changed();
    for (const auto& column : columns)
        if (!gone.Fired() && Visible_ == visible && column && column->Position()->Band() == this)
            GridView()->ItemVisibilityChanged(column, visible);
}

int TcxGridBand::VisibleIndex() const {
    if (!GridView())
        return -1;
    const auto visible = GridView()->Bands()->Visible();
    const auto found = std::ranges::find(visible, this);
    return found == visible.end() ? -1 : int(found - visible.begin());
}

void TcxGridBand::SetWidthWhileSizing(int width) {
    GridView()->SizeBand(this, width);
}

// Fits all columns at once: fitting a single one would give its room to the others of its row, and leave the
// band as wide as it was.
void TcxGridBand::ApplyBestFit() {
    std::vector<QPointer<TcxGridBandedColumn>> columns;
    for (TcxGridBandedColumn* column : Columns())
        if (column->Visible() && !GridView()->ServesAsPattern())
            columns.emplace_back(column);
    const TcxWaitCursor wait;
    const DestroyGuard gone(this);
    SetWidth(0);
    for (const auto& column : columns) {
        const int width = !gone.Fired() && column ? column->ComputeBestFitWidth() : 0;
        if (column && width > 0)
            column->SetWidth(width);
    }
}

bool TcxGridBand::CanHide() const {
    return GridView()->Bands()->Visible().size() > 1;
}

bool TcxGridBand::MovingAllowed() const {
    return GridView()->OptionsCustomize()->BandMoving && Options_->Moving;
}

bool TcxGridBand::SizingAllowed() const {
    return GridView()->OptionsCustomize()->BandSizing && Options_->Sizing;
}

// Its settings in a stored layout

QString TcxGridBand::StoredObjectName() const {
    return QStringLiteral("Band%1").arg(Index());
}

QStringList TcxGridBand::ListStoredProperties() const {
    return {"Caption", "Width", "Visible", "Hidden", "Index"};
}

TVariant TcxGridBand::ReadStoredProperty(const QString& name) const {
    if (name == "Caption")
        return Caption();
    if (name == "Width")
        return Width();
    if (name == "Visible")
        return Visible();
    if (name == "Hidden")
        return Hidden();
    if (name == "Index")
        return Index();
    return TVariant::Null();
}

// A layout may come from a time when there were more bands.
void TcxGridBand::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "Caption")
        SetCaption(VarToStr(value));
    else if (name == "Width")
        SetWidth(value.ToInteger());
    else if (name == "Visible")
        SetVisible(value.ToBoolean());
    else if (name == "Hidden")
        SetHidden(value.ToBoolean());
    else if (name == "Index")
        SetIndex(std::clamp(value.ToInteger(), 0, Collection()->Count() - 1));
}

// All bands

void TcxGridBands::Create(TcxGridBandedTableView* view) {
    View_ = view;
    TOwnedCollection::Create(view, ClassOf<TCollectionItem>::Of<TcxGridBand>());
}

TcxGridBand* TcxGridBands::FindBand(int index) const {
    return index >= 0 && index < Count() ? BandAt(index) : nullptr;
}

std::vector<TcxGridBand*> TcxGridBands::All() const {
    std::vector<TcxGridBand*> bands;
    for (int i = 0; i < Count(); ++i)
        bands.push_back(BandAt(i));
    return bands;
}

std::vector<TcxGridBand*> TcxGridBands::Visible() const {
    std::vector<TcxGridBand*> visible;
    for (const TcxGridBandFixedKind kind : {fkLeft, fkNone, fkRight})
        for (TcxGridBand* band : All())
            if (band->Visible() && band->FixedKind() == kind)
                visible.push_back(band);
    return visible;
}

std::pair<int, int> TcxGridBands::VisibleRange(TcxGridBandFixedKind kind) const {
    const auto visible = Visible();
    const auto count = [&](TcxGridBandFixedKind of) {
        return int(std::ranges::count(visible, of, &TcxGridBand::FixedKind));
    };
    const int first = kind == fkLeft    ? 0
                      : kind == fkRight ? int(visible.size()) - count(fkRight)
                                        : count(fkLeft);
    return {first, first + count(kind)};
}

TcxGridBand* TcxGridBands::CreateStoredChild(const QString& className) {
    return className == ItemClass().Name() ? Add() : nullptr;
}

void TcxGridBands::Update(TCollectionItem*) {
    WhileAlive(
        View_, [&] { View_->PostSizeChange(); }, [&] { View_->RefreshCustomizationForm(); });
}
