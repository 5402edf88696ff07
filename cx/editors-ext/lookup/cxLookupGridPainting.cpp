#include "Asking.h"
#include "cxEditViewData.h"
#include "cxLookAndFeelPainters.h"
#include "cxLookupGrid.h"

namespace {

// The editor that shows the cells of a column. Columns may share its properties, so these have the data of
// this column only while the object exists.
class TCellEditor {
public:
    TCellEditor(TcxCustomLookupGrid& grid, const TcxLookupGridColumn& column)
        : Properties_(column.Properties()), OldProvider_(Properties_->DefaultValuesProvider()),
          Silent_(Properties_, Properties_->ChangesLocked, true),
          Style_(NewOwned<TcxEditStyle>(nullptr, /*directAccessMode*/ true)) {
        Properties_->AttachDefaultValuesProvider(column.DefaultValuesProvider());
        Style_->LookAndFeel()->AttachMaster(grid.LookAndFeel());
        Style_->SetButtonTransparency(ebtHideInactive);
        Style_->SetFont(&grid.CurrentFont());
        ViewData_ = Properties_->NewViewData(*Style_, /*isInplace*/ true);
    }
    ~TCellEditor() {
        if (Properties_)
            Properties_->AttachDefaultValuesProvider(OldProvider_);
    }
    TCellEditor(const TCellEditor&) = delete;
    TCellEditor& operator=(const TCellEditor&) = delete;

    bool ShowsText() const { return Properties_->UsesTextForState(/*focused*/ false); }

    int Height(TcxCanvas& canvas) const {
        return ViewData_->MeasureEdit(canvas, TVariant::Null()).Height + 2 * Margin;
    }

    void Paint(TcxCanvas& canvas, const TVariant& value, const TRect& rect, TColor color, TColor textColor) {
        Style_->SetColor(color);
        Style_->DirectTextColor = textColor;
        ViewData_->ContentMargins = {Margin, Margin, Margin, Margin};
        const std::unique_ptr<TcxCustomEditViewInfo> info = Properties_->NewViewInfo();
        ViewData_->ComputeViewInfo(canvas, rect, *info);
        ViewData_->ComputeDisplayContent(canvas, value, *info);
        info->RenderTo(canvas);
    }

private:
    static constexpr int Margin = 1;

    const QPointer<TcxCustomEditProperties> Properties_;
    const QPointer<TcxCustomEditDefaultValuesProvider> OldProvider_;
    const TcxHeldValue<bool> Silent_;
    const Owned<TcxEditStyle> Style_;
    std::unique_ptr<TcxCustomEditViewData> ViewData_;
};

} // namespace

// Sizes

int TcxCustomLookupGrid::MeasureRowHeight() {
    int height = 0;
    for (int i = 0; i < Columns_->Count(); ++i)
        height = std::max(height, TCellEditor(*this, *Columns_->Items(i)).Height(DrawingCanvas()));
    return height;
}

TcxLookupGridLayout TcxCustomLookupGrid::ComputeLayout(int topRow) {
    TcxAutoWidthObject widths;
    for (int i = 0; i < Columns_->Count(); ++i) {
        const TcxLookupGridColumn& column = *Columns_->Items(i);
        widths.NewItem(column.MinWidth(), column.Width(), column.Fixed());
    }
    TcxLookupGridRoom room;
    room.Bounds = GetInnerArea();
    if (Options_->ShowHeader())
        room.HeaderHeight = PainterClass()->HeaderHeightFor(DrawingCanvas().MeasureFontHeight(CurrentFont()));
    room.RowHeight = MeasureRowHeight();
    room.Lines = Options_->GridLines();
    room.RowCount = RowCount();
    room.TopRow = topRow;
    return {room, widths};
}

// Painting. A handler that makes the text of a cell may change or free the grid.

void TcxCustomLookupGrid::Paint() {
    const TAsking asking(this);
    TcxCanvas& canvas = DrawingCanvas();
    if (FrameThickness() > 0)
        PainterClass()->PaintFrame(canvas, GetAreaRect());
    canvas.NarrowClipRect(GetInnerArea());
    PaintHeaders();
    for (const TRect& rest : {Layout_.RestBelow(), Layout_.RestBeside()})
        if (!rest.Empty())
            canvas.FillColor(rest, Color());
    for (int row = Layout_.TopRow(); row <= Layout_.LastRow() && HandleAllocated(); ++row)
        if (row < RowCount() && canvas.IsAreaVisible(Layout_.RowRect(row)))
            PaintRow(row);
}

void TcxCustomLookupGrid::PaintHeaders() {
    if (!Options_->ShowHeader())
        return;
    for (int i = 0; i < Layout_.ColumnCount(); ++i)
        PaintHeader(i);
}

void TcxCustomLookupGrid::PaintHeader(int column) {
    const TcxPainter painter = PainterClass();
    const TcxLookupGridColumn& item = *Columns_->Items(column);
    TcxHeaderParams header;
    header.Bounds = Layout_.HeaderRect(column);
    header.Neighbors.setFlag(nLeft, column > 0);
    header.Neighbors.setFlag(nRight, column < Layout_.ColumnCount() - 1);
    header.Borders = painter->HeaderSides(header.Neighbors);
    header.Content.TextRect = painter->HeaderInnerRect(header.Bounds, header.Borders).Inflated(-2, -2);
    header.Content.AlignHorz = item.HeaderAlignment();
    header.Content.ShowEndEllipsis = true;
    header.Content.Text = item.Caption();
    header.Content.Font = &CurrentFont();
    header.Content.TextColor = painter->StdHeaderTextColor();
    header.Content.BkColor = painter->StdHeaderColor();
    TRect mark = header.Content.TextRect;
    if (item.SortOrder() != soNone) {
        mark.Left = mark.Right - painter->SortMarkArea().Width;
        header.Content.TextRect.Right = std::max(mark.Left, header.Content.TextRect.Left);
    }
    painter->PaintHeader(DrawingCanvas(), header);
    if (item.SortOrder() != soNone)
        painter->PaintSortArrow(DrawingCanvas(), mark, item.SortOrder() == soAscending);
}

void TcxCustomLookupGrid::PaintRow(int row) {
    for (int i = 0; i < Layout_.ColumnCount() && row < RowCount(); ++i)
        PaintCell(row, i);
    if (!HandleAllocated() || row > Layout_.LastRow())
        return;
    PaintLines(row);
    if (row == FocusedRowIndex() && (IsPopup_ || IsFocusedNow()))
        DrawingCanvas().PaintFocusFrame(Layout_.RowContent(row));
}

void TcxCustomLookupGrid::PaintCell(int row, int column) {
    const int record = DataController_->FillRowInfo(row).RecordIndex;
    TCellEditor editor(*this, *Columns_->Items(column));
    const TVariant value = editor.ShowsText() ? TVariant(DataController_->DisplayTextAt(record, column))
                                              : DataController_->ValueAt(record, column);
    if (!HandleAllocated() || column >= Layout_.ColumnCount())
        return;
    const bool isHighlighted =
        DataController_->Selection().IsRowSelected(row) && column != FocusedColumnIndex();
    const TcxPainter painter = PainterClass();
    editor.Paint(DrawingCanvas(), value, Layout_.CellRect(row, column),
                 isHighlighted ? painter->StdSelectionColor() : Color(),
                 isHighlighted ? painter->StdSelectionTextColor() : CurrentFont().Color());
}

void TcxCustomLookupGrid::PaintLines(int row) {
    const TRect whole = Layout_.RowRect(row);
    for (int i = 0; i < Layout_.ColumnCount(); ++i) {
        const TRect cell = Layout_.CellRect(row, i);
        const int next = Layout_.HeaderRect(i).Right;
        DrawingCanvas().FillColor({cell.Right, whole.Top, next, whole.Bottom}, clBtnFace);
    }
    DrawingCanvas().FillColor({whole.Left, Layout_.RowContent(row).Bottom, whole.Right, whole.Bottom},
                              clBtnFace);
}
