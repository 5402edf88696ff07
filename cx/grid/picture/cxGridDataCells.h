#pragma once

#include "cxEditViewData.h"
#include "cxGridCellViewInfo.h"
#include "cxGridTableStyles.h"
#include "cxTextRows.h"

class TcxCustomGridTableView;
class TcxGridLayout;
struct TcxGridItemPlace;
struct TcxGridRowPlace;

// Without an item: of the row of a group.
TcxGridCellSelection CellSelectionOf(const TcxCustomGridTableView& view, const TcxCustomGridRecord& record,
                                     const TcxCustomGridTableItem* item);

// The room of a cell that shows a value, and how its text may use it.
struct TcxGridDataCellRoom {
    TRect Bounds;
    TcxBorders Borders;
    TInsets Margins{1, 1, 1, 1};
    bool Multiline = false;
    int MaxLineCount = 0; // 0: any
    QString TextWhenEmpty;
    bool HasBackground = false; // a picture is there already
};

TcxGridDataCellRoom RoomOfCell(const TcxCustomGridTableView& view, const TcxGridLayout& layout,
                               const TcxGridRowPlace& row, const TcxGridItemPlace& item);

// Shows values of records as their editors do. One of these serves all cells of a painting, or the cell that
// the mouse is over. Its calls run events: when the view has gone afterwards, they answer false or 0.
class TcxGridDataCells {
public:
    TcxGridDataCells(TcxCustomGridTableView& view, TcxCanvas& canvas);
    ~TcxGridDataCells();

    bool Make(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
              const TcxGridDataCellRoom& room, const TcxEditMouse& mouse = {});
    TcxCustomGridCellViewInfo Cell; // the last one that was made

    void ParamsChanged(); // after a handler has changed Cell.Params
    void Paint() { EditViewInfo_->RenderTo(Canvas_); }

    // The height that a cell of this width needs for all its lines, or for a value without lines.
    int MeasureHeight(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
                      const TcxGridDataCellRoom& room);
    int MeasureWidth(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item);

private:
    struct TEditor { // of one or many items
        QPointer<TcxCustomEditProperties> Properties;
        std::unique_ptr<TcxCustomEditViewData> ViewData;
    };

    bool Prepare(const TcxCustomGridRecord& record, TcxCustomGridTableItem* item,
                 const TcxGridDataCellRoom& room);
    bool HasOwnText(const TcxCustomEditProperties& properties) const;
    void ChooseEditor(TcxCustomEditProperties* properties);
    TSize MeasureEditor(TcxEditLimits limits) const;
    void SetUpEditor(const TcxGridDataCellRoom& room);
    void UseParams();
    TcxTextSelection FoundIn(const QString& text) const;

    TcxCustomGridTableView& View_;
    TcxCanvas& Canvas_;
    const DestroyGuard Gone_;
    Owned<TcxEditStyle> Style_;
    std::vector<TEditor> Editors_;
    TEditor* Editor_ = nullptr; // of the cell
    std::unique_ptr<TcxCustomEditViewInfo> EditViewInfo_;
};
