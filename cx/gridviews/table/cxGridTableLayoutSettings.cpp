#include "cxGridTableLayoutSettings.h"

#include "Bitmap.h"
#include "cxGridDataCells.h"
#include "cxGridRecordDetails.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"
#include "cxGridTexts.h"

namespace {

using TStyles = TcxGridTableViewStyles;

// Asks a view what it shows, and measures its texts. Handlers may change styles and texts. When one has freed
// the view, nothing more is asked, and the result isn't used.
class TTableMeasuring {
public:
    explicit TTableMeasuring(TcxGridTableView& view)
        : View_(view), Gone_(&view), Options_(*view.OptionsView()), Canvas_(view.Site()->DrawingCanvas()),
          Cells_(view, Canvas_) {}

    bool ViewGone() const { return Gone_.Fired(); }

    // Columns

    TcxGridColumnSettings ColumnSettings(TcxGridColumn& column) const {
        TcxGridColumnSettings settings;
        settings.Item = &column;
        settings.Width = column.Width();
        settings.MinWidth = column.MinWidth();
        settings.KeepsWidth = View_.KeepsWidth(column);
        settings.LineCount = column.LineCount();
        settings.HasFilterButton = column.FilteringAllowed(/*byButton*/ true);
        settings.HasSortMark = column.SortOrder() != soNone;
        settings.Glyph = {column.HeaderGlyph()->Width(), column.HeaderGlyph()->Height()};
        settings.GlyphHorz = column.HeaderGlyphAlignmentHorz();
        settings.GlyphVert = column.HeaderGlyphAlignmentVert();
        return settings;
    }

    void AskForHeaders(TcxGridTableSettings& settings) {
        settings.ColumnAutoWidth = Options_.ColumnAutoWidth();
        settings.HasHeader = Options_.Header();
        settings.HeaderHeight = Options_.HeaderHeight();
        for (TcxCustomGridTableItem* item : View_.VisibleItems()) {
            auto& column = *static_cast<TcxGridColumn*>(item);
            settings.Columns.push_back(ColumnSettings(column));
            settings.Columns.back().HasSizingEdge = column.SizingAllowed();
            settings.Columns.back().HasVertSizingEdge = column.VertSizingAllowed();
        }
        settings.HeaderLineHeight = HeaderLineHeight(settings.Columns);
    }

    // As the highest header needs it, or without any the view's style.
    int HeaderLineHeight(const std::vector<TcxGridColumnSettings>& columns) {
        int height = 0;
        for (const TcxGridColumnSettings& column : columns)
            if (column.Item)
                height = std::max(height, LineHeight([&] { return HeaderParams(column.Item); }));
        return height > 0 ? height : LineHeight([&] { return View_.Styles()->HeaderParams(nullptr); });
    }

    int CaptionHeight(const TcxGridColumnSettings& column, int width) {
        const TcxViewParams params = column.Item ? HeaderParams(column.Item) : TcxViewParams();
        if (ViewGone() || !column.Item)
            return 0;
        Canvas_.ReplaceFont(*params.Font);
        return Canvas_.MeasureTextBounds(column.Item->Caption(), {0, 0, width, 0}, tfWordBreak).Height();
    }

    void AskForGroupByBox(TcxGridTableSettings& settings) {
        settings.HasGroupByBox = Options_.GroupByBox();
        if (!settings.HasGroupByBox)
            return;
        const TcxDataControllerGroups& groups = View_.DataController()->Groups();
        for (int level = 0; !ViewGone() && level < groups.LevelCount(); ++level) {
            TcxGridColumn& column = *View_.ColumnAt(groups.ItemIndexOfLevel(level));
            settings.GroupColumns.push_back(ColumnSettings(column));
            settings.GroupColumns.back().CaptionWidth = CaptionWidth(column);
        }
        settings.GroupByLineHeight =
            settings.GroupColumns.empty()
                ? LineHeight([&] { return View_.Styles()->GatherStyleAttributes(TStyles::vsGroupByBox); })
                : HeaderLineHeight(settings.GroupColumns);
    }

    int CaptionWidth(TcxGridColumn& column) {
        const DestroyGuard columnGone(&column);
        const TcxViewParams params = HeaderParams(&column);
        if (ViewGone() || columnGone.Fired())
            return 0;
        Canvas_.ReplaceFont(*params.Font);
        return Canvas_.MeasureTextWidth(column.Caption());
    }

    // Footer and filter box

    void AskForFooters(TcxGridTableSettings& settings) {
        settings.HasFooter = Options_.Footer();
        settings.HasGroupFooters = Options_.GroupFooters() != gfInvisible;
        settings.ShowsCollapsedFooters = Options_.GroupFooters() == gfAlwaysVisible;
        if (!settings.HasFooter && !settings.HasGroupFooters)
            return;
        settings.FooterLineHeight = LineHeight([&] { return View_.Styles()->FooterParams({}, nullptr); });
        if (ViewGone())
            return;
        for (TcxGridColumnSettings& column : settings.Columns)
            if (column.Item)
                column.FooterSummary =
                    View_.DataController()->Summary()->FooterSummaryItems()->PositionOfItem(column.Item);
    }

    int GroupSummary(const TcxCustomGridTableItem* item, int level) const {
        return ViewGone() || !item ? -1
                                   : View_.DataController()->Summary()->GroupFooterItemIndex(level, item);
    }

    // The text matters only where it may be broken into lines.
    int SumHeight(const TcxGridFooterCellPlace& place, int level, const TcxCustomGridRecord& record) {
        const bool breaks = !ViewGone() && place.Item && Options_.ItemCaptionAutoHeight() && LineCount_ == 1;
        const QString text = breaks ? SumText(View_, place.SummaryIndex, level, record) : QString();
        if (ViewGone() || !place.Item)
            return 0;
        const auto* column = static_cast<TcxGridColumn*>(place.Item.data());
        const TcxViewParams params = column->Styles()->FooterParams(record);
        if (ViewGone() || !place.Item)
            return 0;
        const int line = Canvas_.MeasureFontHeight(*params.Font);
        if (text.isEmpty())
            return line;
        const int width = View_.ViewLookAndFeelPainter()->FooterTextRect(place.Bounds).Width();
        Canvas_.ReplaceFont(*params.Font);
        return std::max(line, Canvas_.MeasureTextBounds(text, {0, 0, width, 0}, tfWordBreak).Height());
    }

    void AskForFilterBox(TcxGridTableSettings& settings) {
        const TcxCustomGridTableFiltering& filtering = *View_.Filtering();
        settings.HasFilter = !View_.DataController()->Filter()->HasNoItems();
        settings.HasFilterBox =
            filtering.Visible() == fvAlways || (filtering.Visible() == fvNonEmpty && settings.HasFilter);
        if (!settings.HasFilterBox)
            return;
        const TcxViewParams params = View_.Styles()->GatherStyleAttributes(TStyles::vsFilterBox);
        settings.FilterLineHeight = Canvas_.MeasureFontHeight(*params.Font);
        if (filtering.CustomizeDialog())
            settings.CustomizeText =
                Canvas_.MeasureText(ResolveResourceString(cxGridTexts::FilterCustomizeButton));
    }

    // Rows

    void AskForRows(TcxGridTableSettings& settings) {
        TcxCustomDataController& data = *View_.DataController();
        settings.IndicatorWidth = Options_.Indicator() ? Options_.IndicatorWidth() : 0;
        settings.GridLines = Options_.GridLines();
        settings.LevelIndent = settings.Painter->ExpandBoxSize() + 6;
        settings.GroupLevels = data.Groups().LevelCount();
        settings.HasDetails = View_.HasDetailLevels();
        settings.RowSeparator = Options_.RowSeparatorWidth();
        settings.PreviewOnTop = View_.Preview()->Place() == ppTop;
        settings.RowCount = data.RowTotal();
        settings.ScrollsBeyondRows = View_.Controller().ScrollsBeyondRows();
        settings.TopRow = View_.Controller().TopRecordIndex();
        settings.LeftPos = View_.Controller().LeftPos();
        HorizontalLine_ = Options_.GridLines() == glBoth || Options_.GridLines() == glHorizontal ? 1 : 0;
        Indents_ = settings.Indents();
        LineCount_ = settings.LineCount = View_.LineCount();
        DataRowHeight_ = settings.RowHeight = LineCount_ * CellLineHeight(settings);
        if (!ViewGone())
            GroupRowHeight_ = settings.GroupLevels > 0 ? GroupRowHeight({}) : DataRowHeight_;
        settings.LowestRow = std::max(std::min(DataRowHeight_, GroupRowHeight_) + settings.RowSeparator, 1);
        if (!ViewGone() && Options_.NewItemRow()) {
            settings.NewItemRow = View_.ViewData().NewItemRecord();
            settings.NewItemRowHeight = DataRowHeight_;
            settings.NewItemRowSeparator = Options_.NewItemRowSeparatorWidth();
            settings.CanSizeNewItemRow = CanSizeDataRows();
        }
    }

    TcxGridRowSettings RowSettings(int rowIndex, const TcxGridLayout& columns) {
        TcxGridRowSettings row;
        row.Height = DataRowHeight_;
        if (ViewGone())
            return row;
        row.Record = View_.ViewData().RecordAt(rowIndex);
        const TcxRowInfo info = row.Record.RowInfo();
        row.Level = info.Level;
        row.EndedGroups = row.Record.IsLastRow()
                              ? info.Level
                              : std::max(info.Level - View_.ViewData().RecordAt(rowIndex + 1).RowLevel(), 0);
        row.CanExpand = row.Record.CanUnfold();
        row.IsExpanded = row.CanExpand && row.Record.IsUnfolded();
        if (row.Record.IsGroupingRow()) {
            row.Kind = TcxGridRowKind::Group;
            row.CanSizeHeight = View_.OptionsCustomize()->GroupRowSizing;
            row.Height = View_.HasVariableRowHeights() ? GroupRowHeight(row.Record) : GroupRowHeight_;
        } else {
            row.CanSizeHeight = CanSizeDataRows();
            row.Height = View_.HasVariableRowHeights() ? CellsHeight(row.Record, columns) : DataRowHeight_;
            row.PreviewHeight = PreviewHeight(row.Record, columns);
        }
        return row;
    }

    TcxGridDetailsSize DetailsSize(const TcxCustomGridRecord& record, TSize room) {
        return ViewGone() ? TcxGridDetailsSize() : View_.MeasureDetails(record, room);
    }

private:
    template <class F>
    int LineHeight(F ask) {
        const TcxViewParams params = ViewGone() ? TcxViewParams() : ask();
        const bool known = !ViewGone() && params.Font; // a column that its handler frees has no font
        return known ? Canvas_.MeasureFontHeight(*params.Font) : 0;
    }
    static TcxViewParams HeaderParams(TcxCustomGridTableItem* item) {
        return static_cast<TcxGridColumn*>(item)->Styles()->HeaderParams();
    }

    bool CanSizeDataRows() const { return View_.OptionsCustomize()->DataRowSizing && LineCount_ == 1; }

    int CellLineHeight(const TcxGridTableSettings& settings) {
        if (Options_.DataRowHeight() > 0)
            return Options_.DataRowHeight();
        int height = 0;
        for (const TcxGridColumnSettings& column : settings.Columns) {
            const TcxViewParams params =
                column.Item ? column.Item->Styles()->ItemContentAttributes({}) : TcxViewParams();
            if (ViewGone())
                return 1;
            if (!column.Item)
                continue;
            height = std::max(height, column.Item->DefaultCellHeight(Canvas_, *params.Font));
        }
        if (settings.Columns.empty())
            height = 4 + LineHeight([&] { return View_.Styles()->ContentAttributes({}, nullptr); });
        return height + HorizontalLine_;
    }

    int GroupRowHeight(const TcxCustomGridRecord& record) {
        if (Options_.GroupRowHeight() > 0)
            return Options_.GroupRowHeight();
        const int line = LineHeight([&] { return View_.Styles()->GroupParams(record, 0); });
        const int button = ViewGone() ? 0 : View_.ViewLookAndFeelPainter()->ExpandBoxSize();
        return std::max(line, button) + 4 + HorizontalLine_;
    }

    // As high as the highest text of the record, but at least DataRowHeight_.
    int CellsHeight(const TcxCustomGridRecord& record, const TcxGridLayout& columns) {
        int line = DataRowHeight_ / LineCount_;
        TcxGridDataCellRoom room;
        room.MaxLineCount = Options_.CellTextMaxLineCount();
        for (const TcxGridItemPlace& column : columns.Items) {
            if (!column.Item)
                continue;
            room.Bounds.Right = column.CellWidth();
            room.Borders = columns.CellBorders(column);
            const int height = Cells_.MeasureHeight(record, column.Item, room) + HorizontalLine_;
            line = std::max(line, (height + column.LineCount - 1) / column.LineCount);
            if (ViewGone())
                break;
        }
        return line * LineCount_;
    }

    int PreviewHeight(const TcxCustomGridRecord& record, const TcxGridLayout& columns) {
        if (ViewGone() || !View_.Preview()->Active())
            return 0;
        const TcxGridPreview& preview = *View_.Preview();
        int height = 0;
        if (preview.AutoHeight()) {
            TcxGridDataCellRoom room;
            room.MaxLineCount = preview.MaxLineCount();
            room.Bounds.Right = columns.Header.Width() - Indents_;
            room.Borders = columns.CellBorders(/*isLast*/ true);
            room.Margins = {preview.LeftIndent(), 1, preview.RightIndent(), 1};
            height = Cells_.MeasureHeight(record, preview.Column(), room);
        } else {
            height = 4 + preview.MaxLineCount() * LineHeight([&] {
                             return View_.Styles()->ContentAttributes(record, preview.Column());
                         });
        }
        return height == 0 ? 0 : height + HorizontalLine_;
    }

    TcxGridTableView& View_;
    const DestroyGuard Gone_;
    const TcxGridTableOptionsView& Options_;
    TcxCanvas& Canvas_;
    TcxGridDataCells Cells_;
    int HorizontalLine_ = 0; // below each row
    int Indents_ = 0;        // before each record
    int LineCount_ = 1;      // of the cells of a row
    int DataRowHeight_ = 1;
    int GroupRowHeight_ = 1;
};

} // namespace

TcxGridTableSettings TableLayoutSettings(TcxGridTableView& view, const TRect& room) {
    const auto measuring = std::make_shared<TTableMeasuring>(view);
    TcxGridTableSettings settings;
    settings.Room = room;
    settings.ScrollBars = view.ShownScrollBars();
    settings.Painter = view.ViewLookAndFeelPainter();
    settings.NavigatorWidth = view.Navigator().Width();
    for (const auto ask :
         {&TTableMeasuring::AskForHeaders, &TTableMeasuring::AskForGroupByBox,
          &TTableMeasuring::AskForFooters, &TTableMeasuring::AskForFilterBox, &TTableMeasuring::AskForRows})
        if (!measuring->ViewGone())
            (*measuring.*ask)(settings);
    if (!measuring->ViewGone() && view.OptionsView()->ItemCaptionAutoHeight())
        settings.CaptionHeight = [measuring](const TcxGridColumnSettings& column, int width) {
            return measuring->CaptionHeight(column, width);
        };
    settings.SumHeight = [measuring](const TcxGridFooterCellPlace& cell, int level,
                                     const TcxCustomGridRecord& record) {
        return measuring->SumHeight(cell, level, record);
    };
    settings.GroupSummary = [measuring](const TcxCustomGridTableItem* item, int level) {
        return measuring->GroupSummary(item, level);
    };
    settings.Row = [measuring](int rowIndex, const TcxGridLayout& columns) {
        return measuring->RowSettings(rowIndex, columns);
    };
    settings.Details = [measuring](const TcxCustomGridRecord& record, TSize size) {
        return measuring->DetailsSize(record, size);
    };
    return settings;
}

QString SumText(const TcxGridTableView& view, int summaryIndex, int level,
                const TcxCustomGridRecord& record) {
    const TcxDataSummary& summary = *view.DataController()->Summary();
    return level < 0 ? summary.FooterText(summaryIndex)
                     : summary.GroupFooterText(record.RowIndex(), level, summaryIndex);
}

int HeaderBestFit(TcxGridTableView& view, TcxGridColumn& column) {
    TTableMeasuring measuring(view);
    TcxGridColumnSettings settings = measuring.ColumnSettings(column);
    settings.CaptionWidth = measuring.CaptionWidth(column);
    return measuring.ViewGone() ? 0 : HeaderBestFit(view.ViewLookAndFeelPainter(), settings);
}
