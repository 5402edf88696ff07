#include "cxGridCardLayoutSettings.h"

#include "cxGrid.h"
#include "cxGridCardView.h"
#include "cxGridDataCells.h"
#include "cxGridSite.h"

namespace {

// Asks a view what it shows, and measures its texts. Handlers may change styles and texts. When one has freed
// the view, nothing more is asked, and the result isn't used.
class TCardMeasuring {
public:
    TCardMeasuring(TcxGridCardView& view, int contentWidth)
        : View_(view), Gone_(&view), Options_(*view.OptionsView()), ContentWidth_(contentWidth),
          Canvas_(view.Site()->DrawingCanvas()), Cells_(view, Canvas_) {}

    // The height of all cards; 0 if texts decide about the height of each.
    int CommonHeight() {
        if (!Options_.CellAutoHeight() && !Options_.ItemCaptionAutoHeight())
            Common_ = Measure({});
        return Common_ && !Gone_.Fired() ? 2 * Options_.CardBorderWidth() + Common_->LinesHeight() : 0;
    }

    TcxGridCardSettings Card(int rowIndex) {
        if (Gone_.Fired())
            return {};
        const TcxCustomGridRecord record = View_.ViewData().RecordAt(rowIndex);
        if (!Common_)
            return Measure(record);
        TcxGridCardSettings card = *Common_;
        card.Record = record;
        card.CaptionWidth = CaptionsWidth(record); // its style may be its own
        return card;
    }

private:
    TcxGridCardSettings Measure(const TcxCustomGridRecord& record) {
        TcxGridCardSettings card;
        card.Record = record;
        card.CaptionWidth = CaptionsWidth(record);
        for (const auto& row : Rows())
            if (!Gone_.Fired() && row) {
                const int caption = CaptionHeight(record, RowOf(row), card.CaptionWidth);
                const int value = row ? ValueHeight(record, RowOf(row), card.CaptionWidth) : 0;
                if (row)
                    card.Lines.push_back(
                        {row, RowOf(row).Options()->ShowCaption(), std::max(caption, value)});
            }
        return card;
    }

    std::vector<QPointer<TcxCustomGridTableItem>> Rows() const {
        std::vector<QPointer<TcxCustomGridTableItem>> rows;
        if (!Gone_.Fired())
            for (TcxCustomGridTableItem* item : View_.VisibleItems())
                rows.push_back(item);
        return rows;
    }

    int CaptionsWidth(const TcxCustomGridRecord& record) {
        int width = Options_.CaptionWidth();
        if (width == 0)
            for (const auto& row : Rows())
                if (!Gone_.Fired() && row)
                    width = std::max(width, CaptionWidth(record, RowOf(row)));
        return std::min(width, ContentWidth_);
    }

    static TcxGridCardViewRow& RowOf(TcxCustomGridTableItem* item) {
        return *static_cast<TcxGridCardViewRow*>(item);
    }

    // Null when a handler has freed the view or the row.
    const TFont* CaptionFont(const TcxCustomGridRecord& record, const TcxGridCardViewRow& row) const {
        return row.Kind() == rkCaption ? row.Styles()->CaptionRowParams(record).Font
                                       : row.Styles()->CaptionParams(record).Font;
    }

    int CaptionWidth(const TcxCustomGridRecord& record, TcxGridCardViewRow& row) {
        if (!row.Options()->ShowCaption())
            return 0;
        const DestroyGuard rowGone(&row);
        const TFont* font = CaptionFont(record, row);
        if (Gone_.Fired() || rowGone.Fired())
            return 0;
        Canvas_.ReplaceFont(*font);
        return Canvas_.MeasureTextWidth(row.CaptionText()) + 2 * GridCellTextOffset + 2;
    }

    int CaptionHeight(const TcxCustomGridRecord& record, TcxGridCardViewRow& row, int width) {
        const DestroyGuard rowGone(&row);
        const TFont* font = CaptionFont(record, row);
        if (Gone_.Fired() || rowGone.Fired())
            return 0;
        int height = Canvas_.MeasureFontHeight(*font);
        if (Options_.ItemCaptionAutoHeight() && row.Options()->ShowCaption()) {
            Canvas_.ReplaceFont(*font);
            const TRect room{0, 0, width - 2 * GridCellTextOffset, 0};
            height =
                std::max(height, Canvas_.MeasureTextBounds(row.CaptionText(), room, tfWordBreak).Height());
        }
        return height + 2 * GridCellTextOffset;
    }

    int ValueHeight(const TcxCustomGridRecord& record, TcxGridCardViewRow& row, int captionWidth) {
        const DestroyGuard rowGone(&row);
        const TcxViewParams params = View_.Styles()->ContentAttributes(record, &row);
        if (Gone_.Fired() || rowGone.Fired())
            return 0;
        const int height = row.DefaultCellHeight(Canvas_, *params.Font);
        if (!Options_.CellAutoHeight() || !record)
            return height;
        TcxGridDataCellRoom room;
        room.MaxLineCount = Options_.CellTextMaxLineCount();
        room.Bounds.Right = ContentWidth_ - (row.Options()->ShowCaption() ? captionWidth : 0);
        return std::max(height, Cells_.MeasureHeight(record, &row, room));
    }

    TcxGridCardView& View_;
    const DestroyGuard Gone_;
    const TcxGridCardViewOptionsView& Options_;
    const int ContentWidth_;
    TcxCanvas& Canvas_;
    TcxGridDataCells Cells_;
    std::optional<TcxGridCardSettings> Common_;
};

} // namespace

TcxGridCardViewSettings CardLayoutSettings(TcxGridCardView& view, const TRect& room) {
    const TcxGridCardViewOptionsView& options = *view.OptionsView();
    TcxGridCardViewSettings settings;
    settings.Room = room;
    settings.ScrollBars = view.ShownScrollBars();
    settings.NavigatorWidth = view.Navigator().Width();
    settings.HasColumns = view.LayoutDirection() == ldHorizontal;
    settings.CardWidth = options.CardWidth();
    settings.CardBorderWidth = options.CardBorderWidth();
    settings.SeparatorWidth = options.SeparatorWidth();
    for (TcxCustomGridTableItem* item : view.VisibleItems())
        settings.Items.push_back(item);
    settings.CardCount = view.DataController()->RowTotal();
    settings.TopCard = view.Controller().TopRecordIndex();
    const auto measuring = std::make_shared<TCardMeasuring>(view, settings.ContentWidth());
    settings.Card = [measuring](int rowIndex) { return measuring->Card(rowIndex); };
    settings.CardHeight = measuring->CommonHeight();
    return settings;
}
