#include "cxGridTableLayoutSettings.h"

#include "cxGridSite.h"
#include "cxGridTableView.h"

TcxGridTableSettings TableLayoutSettings(TcxGridTableView& view, const TRect& room) {
    TcxCanvas& canvas = view.Site()->DrawingCanvas();
    const int lineHeight = canvas.MeasureFontHeight(view.Site()->CurrentFont());
    TcxGridTableSettings settings;
    settings.Room = room;
    settings.ScrollBars = GetSystemScrollBarSize();
    settings.Painter = view.ViewLookAndFeelPainter();
    settings.HeaderLineHeight = lineHeight;
    for (TcxCustomGridTableItem* item : view.VisibleItems())
        settings.Columns.push_back({.Item = item, .Width = item->Width()});
    settings.LevelIndent = settings.Painter->ExpandBoxSize() + 6;
    settings.GroupLevels = view.DataController()->Groups().LevelCount();
    settings.RowCount = view.DataController()->RowTotal();
    settings.LowestRow = lineHeight + 4 + 1;
    settings.Row = [&view, height = settings.LowestRow](int rowIndex, int) {
        TcxGridRowSettings row;
        row.Record = view.ViewData().RecordAt(rowIndex);
        row.Level = row.Record.RowLevel();
        row.Kind = row.Record.IsGroupingRow() ? TcxGridRowKind::Group : TcxGridRowKind::Data;
        row.Height = height;
        return row;
    };
    settings.TopRow = view.Controller().TopRecordIndex();
    settings.LeftPos = view.Controller().LeftPos();
    return settings;
}
