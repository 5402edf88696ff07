#include "cxGridBandedLayoutSettings.h"

#include "cxGridBandedTableView.h"
#include "cxGridSite.h"
#include "cxGridTableLayoutSettings.h"

namespace {

// A handler may have removed columns since they were listed.
std::vector<int> NumbersOf(const std::vector<TcxGridBandedColumn*>& columns,
                           const TcxGridTableSettings& settings) {
    std::vector<int> numbers;
    for (const TcxGridBandedColumn* column : columns)
        if (const auto found = std::ranges::find(settings.Columns, column, &TcxGridColumnSettings::Item);
            found != settings.Columns.end())
            numbers.push_back(int(found - settings.Columns.begin()));
    return numbers;
}

void AddBands(const TcxGridBandedTableView& view, TcxGridBandedTableSettings& settings) {
    for (TcxGridBand* band : view.Bands()->Visible()) {
        TcxGridBandSettings& added = settings.Bands.emplace_back();
        added.Band = band;
        added.FixedKind = band->FixedKind();
        added.Width = band->Width();
        added.KeepsWidth = view.KeepsWidth(*band);
        added.HasSizingEdge = band->SizingAllowed();
        for (const TcxGridBandRow* row : band->Rows().Visible())
            added.Rows.push_back(NumbersOf(row->VisibleColumns(), settings));
    }
    settings.SeparatorWidth = view.OptionsView()->FixedBandSeparatorWidth();
}

int BandHeaderHeight(TcxGridBandedTableView& view) {
    const DestroyGuard gone(&view);
    const TcxGridBandedTableOptionsView& options = *view.OptionsView();
    if (!options.BandHeaders())
        return 0;
    if (options.BandHeaderHeight() > 0)
        return options.BandHeaderHeight();
    TcxCanvas& canvas = view.Site()->DrawingCanvas();
    int line = 0;
    const auto bands = view.Bands()->Visible();
    for (const QPointer<TcxGridBand>& band : std::vector<QPointer<TcxGridBand>>(bands.begin(), bands.end())) {
        const TcxViewParams params = band ? band->Styles()->HeaderParams() : TcxViewParams();
        if (gone.Fired())
            return 0;
        if (params.Font)
            line = std::max(line, canvas.MeasureFontHeight(*params.Font));
    }
    return view.ViewLookAndFeelPainter()->HeaderHeightFor(line) * options.BandHeaderLineCount();
}

} // namespace

TcxGridBandedTableSettings BandedLayoutSettings(TcxGridBandedTableView& view, const TRect& room) {
    const DestroyGuard gone(&view);
    TcxGridBandedTableSettings settings;
    static_cast<TcxGridTableSettings&>(settings) = TableLayoutSettings(view, room);
    if (!gone.Fired())
        settings.BandHeaderHeight = BandHeaderHeight(view);
    if (!gone.Fired())
        AddBands(view, settings);
    return settings;
}

TcxGridBandedTableSettings BandedWidthSettings(const TcxGridBandedTableView& view) {
    TcxGridBandedTableSettings settings;
    settings.ColumnAutoWidth = view.OptionsView()->ColumnAutoWidth();
    settings.LevelIndent = view.ViewLookAndFeelPainter()->ExpandBoxSize() + 6;
    settings.GroupLevels = view.DataController()->Groups().LevelCount();
    settings.HasDetails = view.HasDetailLevels();
    for (TcxCustomGridTableItem* item : view.VisibleItems())
        settings.Columns.push_back({.Item = item,
                                    .Width = item->Width(),
                                    .MinWidth = item->MinWidth(),
                                    .KeepsWidth = view.KeepsWidth(static_cast<TcxGridColumn&>(*item))});
    AddBands(view, settings);
    return settings;
}
