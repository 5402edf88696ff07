#include "cxGridBandedColumn.h"

#include "Guards.h"
#include "UsableSize.h"
#include "cxGridBandedTableView.h"

#include <climits>

// Its place

TPersistent* TcxGridBandedColumnPosition::GetOwner() const {
    return Column_;
}

TcxGridBandedTableView* TcxGridBandedColumnPosition::View() const {
    return Column_->GridView();
}

void TcxGridBandedColumnPosition::Assign(const TPersistent* source) {
    const auto* position = qobject_cast<const TcxGridBandedColumnPosition*>(source);
    if (!position)
        return TPersistent::Assign(source);
    // The source may stand in the same band, where it moves when this column comes.
    const int band = position->BandIndex(), row = position->RowIndex(), col = position->ColIndex();
    SetLineCount(position->LineCount());
    WhileAlive(
        this, [&] { SetBandIndex(band); }, [&] { SetRowIndex(row); }, [&] { SetColIndex(col); });
}

void TcxGridBandedColumnPosition::SetBandIndex(int index) {
    if (!View())
        return;
    if (View()->PlacesColumnsLater()) {
        Wish_.Band = index;
        return;
    }
    Join(View()->Bands()->FindBand(index));
}

void TcxGridBandedColumnPosition::SetRowIndex(int index) {
    if (View() && View()->PlacesColumnsLater())
        Wish_.Row = index;
    else if (Band_ && index >= 0 && index != RowIndex())
        PutInto(index, INT_MAX);
}

void TcxGridBandedColumnPosition::SetColIndex(int index) {
    if (View() && View()->PlacesColumnsLater())
        Wish_.Col = index;
    else if (Band_ && index >= 0)
        PutInto(RowIndex(), index);
}

TcxGridBandRows::TPlace TcxGridBandedColumnPosition::VisiblePlace() const {
    const auto rows = Band_ ? Band_->Rows().Visible() : std::vector<const TcxGridBandRow*>();
    for (size_t row = 0; row < rows.size(); ++row) {
        const auto columns = rows[row]->VisibleColumns();
        if (const auto found = std::ranges::find(columns, Column_); found != columns.end())
            return {int(row), int(found - columns.begin())};
    }
    return {};
}

void TcxGridBandedColumnPosition::SetLineCount(int count) {
    count = UsableSize(count, 1);
    if (std::exchange(LineCount_, count) != count)
        Column_->NoteSizeChange();
}

void TcxGridBandedColumnPosition::Join(TcxGridBand* band) {
    if (band == Band_)
        return;
    const bool wasVisible = Column_->IsVisibleForLayout();
    MoveTo(band);
    if (const bool isVisible = Column_->IsVisibleForLayout(); isVisible != wasVisible)
        View()->ItemVisibilityChanged(Column_, isVisible);
    else
        View()->PostSizeChange();
}

void TcxGridBandedColumnPosition::MoveTo(TcxGridBand* band) {
    if (Band_)
        Band_->Rows_.RemoveColumn(Column_);
    Band_ = band;
    if (band)
        band->Rows_.PutColumn(Column_, {0, INT_MAX});
}

void TcxGridBandedColumnPosition::JoinWantedBand() {
    if (const auto index = std::exchange(Wish_.Band, {}))
        MoveTo(View()->Bands()->FindBand(*index));
    if (!Band_)
        Wish_ = {};
}

void TcxGridBandedColumnPosition::PutInto(int row, int col) {
    Band_->Rows_.PutColumn(Column_, {row, col});
    View()->PostSizeChange();
}

// Options and styles

void TcxGridBandedColumnOptions::Assign(const TPersistent* source) {
    if (const auto* options = qobject_cast<const TcxGridBandedColumnOptions*>(source))
        SetVertSizing(options->VertSizing());
    TcxGridColumnOptions::Assign(source);
}

void TcxGridBandedColumnOptions::SetVertSizing(bool allowed) {
    if (std::exchange(VertSizing_, allowed) != allowed)
        NoteChange();
}

TcxViewParams TcxGridBandedColumnStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    const TcxGridBand* band = static_cast<TcxGridBandedColumn*>(Item())->Position()->Band();
    return band && index == isContent
               ? band->Styles()->ContentParams(subject ? subject->Record : TcxCustomGridRecord(), Item())
               : TcxGridColumnStyles::DefaultAttributes(index, subject);
}

// A column

void TcxGridBandedColumn::Create(TComponent* owner) {
    Position_ = NewOwned<TcxGridBandedColumnPosition>(this);
    TcxGridColumn::Create(owner);
}

Owned<TcxCustomGridTableItemOptions> TcxGridBandedColumn::MakeOptions() {
    return NewOwned<TcxGridBandedColumnOptions>(this);
}

Owned<TcxCustomGridTableItemStyles> TcxGridBandedColumn::MakeStyles() {
    return NewOwned<TcxGridBandedColumnStyles>(this);
}

void TcxGridBandedColumn::Assign(const TPersistent* source) {
    const DestroyGuard gone(this);
    if (const auto* column = qobject_cast<const TcxGridBandedColumn*>(source))
        SetPosition(column->Position());
    if (!gone.Fired())
        TcxGridColumn::Assign(source);
}

TcxGridBandedTableView* TcxGridBandedColumn::GridView() const {
    return qobject_cast<TcxGridBandedTableView*>(TcxCustomGridTableItem::GridView());
}

bool TcxGridBandedColumn::IsVisibleForLayout() const {
    return TcxGridColumn::IsVisibleForLayout() && HasPlace() && Position_->Band()->Visible();
}

bool TcxGridBandedColumn::ScrollsHorizontally() const {
    return TcxGridColumn::ScrollsHorizontally() && Position_->Band() &&
           Position_->Band()->FixedKind() == fkNone;
}

bool TcxGridBandedColumn::VertSizingAllowed() const {
    return Options()->VertSizing() && GridView() && GridView()->OptionsCustomize()->ColumnVertSizing();
}

// Its settings in a stored layout

QStringList TcxGridBandedColumn::ListStoredProperties() const {
    return TcxGridColumn::ListStoredProperties() +
           QStringList{"BandIndex", "ColIndex", "RowIndex", "LineCount"};
}

TVariant TcxGridBandedColumn::ReadStoredProperty(const QString& name) const {
    if (name == "BandIndex")
        return Position_->BandIndex();
    if (name == "ColIndex")
        return Position_->ColIndex();
    if (name == "RowIndex")
        return Position_->RowIndex();
    if (name == "LineCount")
        return Position_->LineCount();
    return TcxGridColumn::ReadStoredProperty(name);
}

// The columns beside this one are read later. ReapplyStoredPositions then puts all into their places.
void TcxGridBandedColumn::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "BandIndex")
        Position_->SetBandIndex(value.ToInteger());
    else if (name == "ColIndex")
        Position_->Wish_.Col = value.ToInteger();
    else if (name == "RowIndex")
        Position_->Wish_.Row = value.ToInteger();
    else if (name == "LineCount")
        Position_->SetLineCount(value.ToInteger());
    else
        TcxGridColumn::WriteStoredProperty(name, value);
}
