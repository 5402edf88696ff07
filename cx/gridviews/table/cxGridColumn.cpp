#include "cxGridColumn.h"

#include "Guards.h"
#include "cxContainer.h"
#include "cxGrid.h"
#include "cxGridTableLayoutSettings.h"
#include "cxGridTableView.h"

// Options

void TcxGridColumnOptions::Assign(const TPersistent* source) {
    if (const auto* options = qobject_cast<const TcxGridColumnOptions*>(source))
        SetHorzSizing(options->HorzSizing());
    TcxCustomGridTableItemOptions::Assign(source);
}

void TcxGridColumnOptions::SetHorzSizing(bool allowed) {
    if (std::exchange(HorzSizing_, allowed) != allowed)
        NoteChange();
}

// Life

void TcxGridColumn::Create(TComponent* owner) {
    HeaderGlyph_ = NewOwned<TBitmap>();
    HeaderGlyph_->OnChange = [this](QObject*) { NoteLayoutChange(); };
    TcxCustomGridTableItem::Create(owner);
}

Owned<TcxCustomGridTableItemOptions> TcxGridColumn::MakeOptions() {
    return NewOwned<TcxGridColumnOptions>(this);
}

Owned<TcxCustomGridTableItemStyles> TcxGridColumn::MakeStyles() {
    return NewOwned<TcxGridColumnStyles>(this);
}

void TcxGridColumn::BeforeDestruction() {
    if (IsPreview())
        GridView()->Preview()->SetColumn(nullptr);
    TcxCustomGridTableItem::BeforeDestruction();
}

void TcxGridColumn::Assign(const TPersistent* source) {
    if (const auto* column = qobject_cast<const TcxGridColumn*>(source)) {
        FooterAlignmentHorz_ = column->FooterAlignmentHorz_;
        SetHeaderGlyph(column->HeaderGlyph());
        SetHeaderGlyphAlignmentHorz(column->HeaderGlyphAlignmentHorz());
        SetHeaderGlyphAlignmentVert(column->HeaderGlyphAlignmentVert());
        SetHidden(column->Hidden_);
        OnCustomDrawFooterCell = column->OnCustomDrawFooterCell;
        OnCustomDrawHeader = column->OnCustomDrawHeader;
        OnHeaderClick = column->OnHeaderClick;
        OnUserFiltering = column->OnUserFiltering;
    }
    TcxCustomGridTableItem::Assign(source);
}

bool TcxGridColumn::StoresProperty(const QByteArray& name) const {
    if (name == "Hidden" || name == "Visible")
        return !IsPreview();
    return TcxCustomGridTableItem::StoresProperty(name);
}

std::optional<bool> TcxGridColumn::IsPropertySet(const QByteArray& name) const {
    if (name != "FooterAlignmentHorz")
        return TcxCustomGridTableItem::IsPropertySet(name);
    return FooterAlignmentHorz_ &&
           (!DataBinding() || *FooterAlignmentHorz_ != DataBinding()->DefaultAlignment());
}

TcxGridTableView* TcxGridColumn::GridView() const {
    return static_cast<TcxGridTableView*>(TcxCustomGridTableItem::GridView());
}

void TcxGridColumn::NoteLayoutChange() {
    const DestroyGuard guard(this);
    TcxCustomGridTableItem::NoteLayoutChange();
    if (!guard.Fired() && GridView())
        GridView()->RefreshCustomizationForm();
}

// How it is shown

TAlignment TcxGridColumn::FooterAlignmentHorz() const {
    return FooterAlignmentHorz_ ? *FooterAlignmentHorz_
           : DataBinding()      ? DataBinding()->DefaultAlignment()
                                : taLeftJustify;
}

void TcxGridColumn::SetFooterAlignmentHorz(TAlignment alignment) {
    if (std::exchange(FooterAlignmentHorz_, alignment) != alignment)
        NoteLayoutChange();
}

void TcxGridColumn::SetHeaderGlyphAlignmentHorz(TAlignment alignment) {
    if (std::exchange(HeaderGlyphAlignmentHorz_, alignment) != alignment)
        NoteLayoutChange();
}

void TcxGridColumn::SetHeaderGlyphAlignmentVert(TcxAlignmentVert alignment) {
    if (std::exchange(HeaderGlyphAlignmentVert_, alignment) != alignment)
        NoteLayoutChange();
}

bool TcxGridColumn::IsPreview() const {
    return GridView() && GridView()->Preview()->Column() == this;
}

void TcxGridColumn::SetHidden(bool hidden) {
    if (std::exchange(Hidden_, hidden) != hidden && GridView())
        GridView()->RefreshCustomizationForm();
}

// Sizes

// With ColumnAutoWidth the columns keep the widths with which they are shown: one that the user makes wider
// takes the room from those behind it.
void TcxGridColumn::SetWidthWhileSizing(int width) {
    if (GridView())
        GridView()->SizeColumn(this, width);
    else
        SetWidth(width);
}

int TcxGridColumn::ComputeBestFitWidth() {
    const DestroyGuard guard(this);
    int width = TcxCustomGridTableItem::ComputeBestFitWidth();
    if (!guard.Fired() && GridView()->Layout())
        GridView()->EnsureLayout(); // with the lines and footers that it has now
    if (guard.Fired())
        return 0;
    const auto* options = GridView()->OptionsView();
    const auto layout = GridView()->Layout();
    const TcxGridItemPlace* place = layout ? layout->PlaceOf(this) : nullptr;
    if (place ? layout->CellBorders(*place).testFlag(bRight)
              : options->GridLines() == glBoth || options->GridLines() == glVertical)
        ++width;
    if (!IsVisibleForLayout() || !GridView()->CountsAsVisible())
        return width;
    if (options->Header())
        width = std::max(width, HeaderBestFit(*GridView(), *this));
    return guard.Fired() ? 0 : std::max(width, FootersBestFit());
}

int TcxGridColumn::FootersBestFit() const {
    const auto layout = GridView()->Layout();
    const TcxDataSummary& summary = *GridView()->DataController()->Summary();
    TcxCanvas& canvas = SharedScreenCanvas();
    const DestroyGuard guard(this);
    int width = 0;
    const auto measure = [&](const TcxGridFooterPlace& footer, const TcxCustomGridRecord& record) {
        for (const TcxGridFooterCellPlace& cell : footer.Cells) {
            if (guard.Fired() || cell.Item != this)
                continue;
            const QString text = footer.Level < 0 ? summary.FooterText(cell.SummaryIndex)
                                                  : summary.GroupFooterText(record.RowIndex(), footer.Level,
                                                                            cell.SummaryIndex);
            const TcxViewParams params = guard.Fired() ? TcxViewParams() : Styles()->FooterParams(record);
            if (guard.Fired())
                return;
            const TcxPainter painter = GridView()->ViewLookAndFeelPainter();
            canvas.ReplaceFont(*params.Font);
            width = std::max(width, canvas.MeasureTextWidth(text) + 2 * GridCellTextOffset +
                                        2 * (painter->FooterCellInset() + painter->FooterCellFrameWidth()));
        }
    };
    if (!layout)
        return 0;
    measure(layout->Footer, {});
    for (const TcxGridRowPlace& row : layout->Rows)
        for (const TcxGridFooterPlace& footer : row.Footers)
            measure(footer, row.Record);
    return width;
}

// What the user may do

bool TcxGridColumn::FilteringAllowed(bool byButton) const {
    return TcxCustomGridTableItem::FilteringAllowed(byButton) &&
           (!byButton || GridView()->OptionsCustomize()->ColumnFiltering());
}

bool TcxGridColumn::FilterButtonAllowed() const {
    return TcxCustomGridTableItem::FilterButtonAllowed() && !Hidden();
}

bool TcxGridColumn::SizingAllowed() const {
    return Options()->HorzSizing() && (!GridView() || GridView()->OptionsCustomize()->ColumnHorzSizing());
}

// Its settings in a stored layout

QStringList TcxGridColumn::ListStoredProperties() const {
    return TcxCustomGridTableItem::ListStoredProperties() << "GroupIndex"
                                                          << "Width";
}

TVariant TcxGridColumn::ReadStoredProperty(const QString& name) const {
    if (name == "GroupIndex")
        return GroupIndex();
    if (name == "Width")
        return Width();
    return TcxCustomGridTableItem::ReadStoredProperty(name);
}

void TcxGridColumn::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "Width")
        SetWidth(value.ToInteger());
    else
        TcxCustomGridTableItem::WriteStoredProperty(name, value);
}
