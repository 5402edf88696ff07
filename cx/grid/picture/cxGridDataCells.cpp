#include "cxGridDataCells.h"

#include "Text.h"
#include "cxControlRoutines.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxMaskEditProperties.h"
#include "cxTextEditViews.h"

TcxGridCellSelection CellSelectionOf(const TcxCustomGridTableView& view, const TcxCustomGridRecord& record,
                                     const TcxCustomGridTableItem* item) {
    if (!view.ShowsCellSelected(record, item))
        return TcxGridCellSelection::None;
    return view.UsesActiveSelectionColors(record) ? TcxGridCellSelection::Active
                                                  : TcxGridCellSelection::Inactive;
}

// The row for a new record doesn't grow with its texts.
TcxGridDataCellRoom RoomOfCell(const TcxCustomGridTableView& view, const TcxGridLayout& layout,
                               const TcxGridRowPlace& row, const TcxGridItemPlace& item) {
    TcxGridDataCellRoom room;
    room.Bounds = layout.CellBounds(row, item);
    room.Borders = layout.CellBorders(item);
    room.Multiline = view.HasVariableRowHeights() && row.Kind != TcxGridRowKind::NewItem;
    room.MaxLineCount = view.OptionsView()->CellTextMaxLineCount();
    return room;
}

TcxGridDataCells::TcxGridDataCells(TcxCustomGridTableView& view, TcxCanvas& canvas)
    : View_(view), Canvas_(canvas), Gone_(&view), Style_(NewOwned<TcxEditStyle>(nullptr, true)) {
    Style_->SetHotTrack(true);
    if (view.Grid())
        Style_->LookAndFeel()->AttachMaster(view.Grid()->LookAndFeel());
}

TcxGridDataCells::~TcxGridDataCells() = default;

bool TcxGridDataCells::Make(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
                            const TcxGridDataCellRoom& room, const TcxEditMouse& mouse) {
    if (!Prepare(record, item, room))
        return false;
    Cell.Place(room.Bounds, room.Borders);
    Cell.TextBounds = DeflateRectBy(Cell.InnerBounds, room.Margins);
    EditViewInfo_ = Editor_->Properties->NewViewInfo();
    Cell.EditViewInfo = EditViewInfo_.get();
    Editor_->ViewData->ComputeViewInfo(Canvas_, Cell.InnerBounds, *EditViewInfo_, mouse);
    EditViewInfo_->Transparent = room.HasBackground && !Editor_->ViewData->Selected;
    Editor_->ViewData->ComputeDisplayContent(Canvas_, Cell.Value, *EditViewInfo_);
    if (auto* text = dynamic_cast<TcxCustomTextEditViewInfo*>(EditViewInfo_.get()))
        text->Selection = FoundIn(text->Text);
    return true;
}

int TcxGridDataCells::MeasureHeight(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
                                    const TcxGridDataCellRoom& room) {
    if (!Prepare(record, item, room))
        return 0;
    if (!(Editor_->Properties->SupportedFeatures() & efWordWrap))
        return item->DefaultCellHeight(Canvas_, *Cell.Params.Font);
    const TInsets& margins = room.Margins;
    Cell.Place(room.Bounds, room.Borders);
    const int width = std::max(Cell.InnerBounds.Width() - margins.Left - margins.Right, 0);
    const int height =
        MeasureEditor({.LineCount = room.MaxLineCount, .Width = width, .EmptyNeedsLine = false}).Height;
    return height == 0 ? 0 : height + margins.Top + margins.Bottom;
}

int TcxGridDataCells::MeasureWidth(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item) {
    const TcxGridDataCellRoom room;
    if (!Prepare(record, item, room))
        return 0;
    const int width = MeasureEditor({}).Width;
    return width == 0 ? 0 : width + room.Margins.Left + room.Margins.Right;
}

TSize TcxGridDataCells::MeasureEditor(TcxEditLimits limits) const {
    TcxCustomEditViewData& editor = *Editor_->ViewData;
    editor.ContentMargins = {};
    return editor.MeasureEdit(Canvas_, Cell.Value, limits);
}

// Asks for all that handlers decide. The editor comes last: its properties may be shared, and answer for the
// item that asked last.
bool TcxGridDataCells::Prepare(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
                               const TcxGridDataCellRoom& room) {
    const QPointer<TcxCustomGridTableItem> heldItem = item;
    const auto isThere = [&] { return !Gone_.Fired() && heldItem && record; };
    Cell = {};
    Cell.Kind = ghtCell;
    Cell.GridView = &View_;
    Cell.Record = record;
    Cell.Item = item;
    const TcxGridCellSelection selection = CellSelectionOf(View_, record, item);
    Cell.Params = View_.Styles()->DataCellAttributes(record, item, selection);
    if (!isThere())
        return false;
    Cell.Value = record.ValueFor(item->Index());
    Cell.Text = record.DisplayTextFor(item->Index());
    if (Cell.Text.isEmpty())
        Cell.Text = room.TextWhenEmpty;
    if (!isThere())
        return false;
    TcxCustomEditProperties* properties = item->PropertiesForRecord(record);
    if (!isThere() || !properties)
        return false;
    ChooseEditor(properties);
    Editor_->ViewData->Selected = selection != TcxGridCellSelection::None;
    SetUpEditor(room);
    UseParams();
    return true;
}

// Whether the cell shows Cell.Text rather than what its editor makes of the value: a text stays as it is, but
// for a mask that is to be seen whole; the data or a handler may have written it; and it may stand in place
// of an empty value.
bool TcxGridDataCells::HasOwnText(const TcxCustomEditProperties& properties) const {
    const auto* mask = qobject_cast<const TcxCustomMaskEditProperties*>(&properties);
    const bool isPlainText = VarIsStr(Cell.Value) && properties.UsesTextForState(/*focused*/ false) &&
                             !(mask && mask->AlwaysShowsMaskOf(Cell.Value));
    return isPlainText || Cell.Item->DataBinding()->HasCustomDisplayText() ||
           (VarIsNull(Cell.Value) && !Cell.Text.isEmpty());
}

void TcxGridDataCells::ChooseEditor(TcxCustomEditProperties* properties) {
    auto editor = std::find_if(Editors_.begin(), Editors_.end(),
                               [&](const TEditor& known) { return known.Properties == properties; });
    if (editor == Editors_.end())
        editor = Editors_.insert(editor, {properties, properties->NewViewData(*Style_, /*isInplace*/ true)});
    Editor_ = &*editor;
}

void TcxGridDataCells::SetUpEditor(const TcxGridDataCellRoom& room) {
    const bool forFocused = Cell.Record.ShowsFocused();
    Style_->SetButtonTransparency(Cell.Item->ShowsEditButtons(forFocused) ? ebtNone : ebtHideInactive);
    Editor_->ViewData->ContentMargins = room.Margins;
    Editor_->ViewData->ReadyText = HasOwnText(*Editor_->Properties) ? std::optional(Cell.Text) : std::nullopt;
    if (auto* text = dynamic_cast<TcxCustomTextEditViewData*>(Editor_->ViewData.get())) {
        text->WordWrap = room.Multiline;
        text->MaxLineCount = room.MaxLineCount;
        // A number or a date that is cut off would read as another one: "1225" as "12".
        text->EndEllipsis = View_.OptionsView()->CellEndEllipsis() || !VarIsStr(Cell.Value);
    }
}

void TcxGridDataCells::UseParams() {
    Style_->SetFont(Cell.Params.Font);
    Style_->SetColor(Cell.Params.Color);
    Style_->DirectTextColor = Cell.Params.TextColor;
}

void TcxGridDataCells::ParamsChanged() {
    UseParams();
    EditViewInfo_->Font = Cell.Params.Font;
    EditViewInfo_->TextColor = Cell.Params.TextColor;
    EditViewInfo_->ApplyBackgroundColor(Cell.Params.Color);
}

// What the user has typed to find the focused record, if it is seen: "1234" may be written as "$1,234.00".
TcxTextSelection TcxGridDataCells::FoundIn(const QString& text) const {
    const TcxDataControllerSearch& search = View_.DataController()->Search();
    if (!search.IsActiveSearch() || search.TypedItemIndex() != Cell.Item->Index() ||
        !Cell.Record.IsFocusedRecord())
        return {};
    const qsizetype start = WithoutCase(text).indexOf(WithoutCase(search.TypedText()));
    if (start < 0)
        return {};
    const TcxViewParams params =
        View_.Styles()->GatherStyleAttributes(TcxCustomGridTableViewStyles::vsIncSearch);
    TcxTextSelection found;
    found.Start = int(start);
    found.Length = int(search.TypedText().size());
    if (params.Color != clDefault)
        found.BackgroundColor = params.Color;
    if (params.TextColor != clDefault)
        found.TextColor = params.TextColor;
    return found;
}
