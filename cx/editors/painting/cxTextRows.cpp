#include "cxTextRows.h"

#include "PlacedLine.h"
#include "UnspacedWords.h"
#include "WholeCharacters.h"

static const QString Ellipsis = QStringLiteral("...");

static bool IsLineBreak(QChar character) {
    return character == '\r' || character == '\n';
}

static bool IsWordBreak(QChar character) {
    return character == ' ' || character == '\t';
}

quint32 TextRowAlignment(TAlignment horz, TcxEditVertAlignment vert, const TTextDirection& direction) {
    static constexpr quint32 horizontal[] = {etfLeft, etfRight, etfCenter};
    static constexpr quint32 vertical[] = {etfTop, etfBottom, etfMiddle};
    return horizontal[direction.Aligned(horz)] | vertical[vert] |
           (direction.FromRight ? quint32(etfRtlReading) : 0);
}

TcxTextParams PrepareTextParams(TCanvas& canvas, quint32 flags) {
    const TFontMetrics metrics = canvas.TextMetrics();
    TcxTextParams params;
    params.Flags = flags;
    params.FontHeight = metrics.Height;
    if (params.Has(etfExternalLeading))
        params.ExternalLeading = metrics.ExternalLeading;
    params.RowHeight = params.FontHeight + params.ExternalLeading;
    if (params.Has(etfEndEllipsis))
        params.EllipsisWidth = canvas.TextWidth(Ellipsis);
    if (params.Has(etfExpandTabs))
        params.TabWidth = metrics.TabWidth();
    return params;
}

namespace {

// One character at least.
QStringView FittingStart(TCanvas& canvas, const TcxTextParams& params, QStringView text, int width) {
    const int count = canvas.FitText(text, width, params.TabWidth);
    return text.first(count > 0 ? count : TWholeCharacters(text).Next(0));
}

class TRowBreaker {
public:
    TRowBreaker(TCanvas& canvas, QStringView text, const TcxTextParams& params, int maxWidth)
        : Canvas_(canvas), Text_(text), Characters_(text), Words_(text),
          Widths_(canvas.CharWidths(text, params.TabWidth)), Params_(params), MaxWidth_(maxWidth) {}

    bool AtEnd() const { return Next_ >= Text_.size(); }

    TcxTextRow NextRow(bool isLast) {
        TcxTextRow row;
        row.Offset = int(Next_);
        row.Text = Text_.mid(Next_, RowLength(isLast));
        Next_ += row.Text.size();
        if (Params_.FillsRows())
            while (!row.Text.isEmpty() && IsWordBreak(row.Text.back()))
                row.Text.chop(1);
        row.BreakCount = int(std::count_if(row.Text.begin(), row.Text.end(), IsWordBreak));
        row.Width = Canvas_.TextWidth(row.Text, Params_.TabWidth);
        const bool endsParagraph = SkipBreak() || AtEnd();
        if (endsParagraph && Params_.Horizontal() == etfJustify)
            row.BreakCount = 0;
        return row;
    }

private:
    qsizetype RowLength(bool isLast) {
        const bool isSingle = Params_.Has(etfSingleLine);
        const bool breaks = !isSingle && (Params_.Has(etfWordBreak) || Params_.FillsRows());
        const bool endsInEllipsis = isLast && Params_.Has(etfEndEllipsis) && !Params_.Has(etfEditControl) &&
                                    !Params_.Has(etfNoClip) && !Params_.FillsRows();
        const bool isOneLine = isSingle || endsInEllipsis;
        qsizetype afterWord = 0;
        int width = 0;
        for (qsizetype length = 1; Next_ + length <= Text_.size(); ++length) {
            const QChar character = Text_[Next_ + length - 1];
            if (IsLineBreak(character) && !isOneLine)
                return length - 1;
            if (IsWordBreak(character))
                afterWord = length;
            if (!breaks && !isOneLine)
                continue;
            width = Widths_.EndOf(Next_ + length - 1, width);
            if (width > MaxWidth_ && !isOneLine && afterWord > 0)
                return afterWord;
            if (Words_.IsBetween(Next_ + length))
                afterWord = length;
            if (width <= MaxWidth_)
                continue;
            if (isSingle && MayShowItsEnd())
                break;
            const QStringView tooWide = Text_.mid(Next_, Characters_.EndAt(int(Next_ + length)) - Next_);
            if (isOneLine)
                return tooWide.size();
            if (Params_.Has(etfCharBreak))
                return FittingStart(Canvas_, Params_, tooWide, MaxWidth_).size();
        }
        return Text_.size() - Next_;
    }

    // Where words are read from the right, what comes last may stand at the left. A long text is cut all the
    // same: many cells may show one.
    bool MayShowItsEnd() const {
        constexpr qsizetype longest = 1000;
        return Text_.size() <= longest && TPlacedLine::HasTurns(Text_);
    }

    bool Skip(QChar character) {
        const bool isThere = !AtEnd() && Text_[Next_] == character;
        Next_ += isThere ? 1 : 0;
        return isThere;
    }

    // True when a line ends here.
    bool SkipBreak() {
        while (Skip(' ')) {
        }
        Skip('\t');
        const bool hasReturn = Skip('\r');
        return Skip('\n') || hasReturn;
    }

    TCanvas& Canvas_;
    QStringView Text_;
    TWholeCharacters Characters_;
    TUnspacedWords Words_;
    TCharWidths Widths_;
    const TcxTextParams& Params_;
    int MaxWidth_;
    qsizetype Next_ = 0;
};

bool IsLastRow(const TcxTextParams& params, int rowCount, int maxLineCount, int availableHeight) {
    if (params.Has(etfSingleLine) || (maxLineCount > 0 && rowCount >= maxLineCount))
        return true;
    if (params.Vertical() != etfTop || params.Has(etfCalcRect))
        return false;
    const bool wantsWholeRows = params.Has(etfEditControl) && !params.Has(etfNoClip);
    return qint64(rowCount + (wantsWholeRows ? 1 : 0)) * params.RowHeight > availableHeight;
}

int LeftOfRow(const TRect& rect, const TcxTextParams& params, int width) {
    int left = rect.Left;
    if (params.Horizontal() == etfCenter)
        left += (rect.Width() - width) / 2;
    else if (params.Horizontal() == etfRight)
        left = rect.Right - width;
    return params.Has(etfNoLeftExceed) ? std::max(left, rect.Left) : left;
}

class TRowPainter {
public:
    TRowPainter(TCanvas& canvas, const QString& text, const TRect& rect, const TcxTextParams& params,
                const TcxTextSelection& selection)
        : Canvas_(canvas), Text_(text), Rect_(rect), Params_(params), Selection_(selection) {}

    void Draw(TcxTextRow row, bool hasEllipsis) const {
        if (hasEllipsis)
            CutForEllipsis(row);
        const TPlacedLine line = Placed(row, hasEllipsis);
        if (Params_.Has(etfNoLeftExceed))
            row.Left -= line.HiddenAtLeft(Rect_.Width()); // as in its edit
        const TRect band{row.Left, row.Top, row.Left + line.Right(), row.Top + Params_.RowHeight};
        const bool exceeds =
            band.Right - band.Left > Rect_.Width() || band.Top < Rect_.Top || band.Bottom > Rect_.Bottom;
        const TRect* clip = exceeds && !Params_.Has(etfNoClip) ? &Rect_ : nullptr;
        Canvas_.DrawLine(row.Left, row.Top, /*opaque*/ false, clip, line, line.All());
        DrawSelection(row, line, clip);
        if (hasEllipsis && band.Right < Rect_.Right)
            Canvas_.ExtTextOut(band.Right, row.Top, false, &Rect_, Ellipsis);
    }

private:
    void CutForEllipsis(TcxTextRow& row) const {
        row.Text = FittingStart(Canvas_, Params_, row.Text, Rect_.Width() - Params_.EllipsisWidth);
        row.Width = Canvas_.TextWidth(row.Text, Params_.TabWidth);
        row.Left = std::max(LeftOfRow(Rect_, Params_, row.Width + Params_.EllipsisWidth), Rect_.Left);
    }

    // What a row that fills its width lacks is shared by its blanks.
    TPlacedLine Placed(const TcxTextRow& row, bool hasEllipsis) const {
        const bool isStretched = Params_.FillsRows() && row.BreakCount > 0 && !hasEllipsis;
        const qint64 spare = isStretched ? std::max(Rect_.Width() - row.Width, 0) : 0;
        std::vector<int> begins = Canvas_.CharWidths(row.Text, Params_.TabWidth).Begins();
        int breaks = 0;
        for (qsizetype i = 0; spare > 0 && i < row.Text.size(); ++i) {
            breaks += IsWordBreak(row.Text[i]);
            begins[size_t(i) + 1] += int(spare * breaks / row.BreakCount);
        }
        const QStringView text = Text_;
        return {Text_.mid(row.Offset, row.Text.size()), std::move(begins), text.first(row.Offset),
                text.sliced(row.Offset + row.Text.size()), Params_.Has(etfRtlReading)};
    }

    // Letters that join the selected ones are cut at its edges.
    void DrawSelection(const TcxTextRow& row, const TPlacedLine& line, const TRect* clip) const {
        if (Selection_.Start < 0 || Selection_.Length <= 0)
            return;
        const int size = int(Text_.size());
        const int start = std::min(Selection_.Start, size);
        const int end = start + std::min(Selection_.Length, size - start);
        const TBrush brush = Canvas_.Brush;
        const TColor textColor = Canvas_.Font().Color();
        Canvas_.Brush.SetColor(Selection_.BackgroundColor);
        Canvas_.Font().SetColor(Selection_.TextColor);
        for (const auto& [left, right] : line.Spans({start - row.Offset, end - row.Offset})) {
            TRect selected{row.Left + left, row.Top, row.Left + right, row.Top + Params_.RowHeight};
            if (clip)
                selected = selected.Intersected(*clip);
            Canvas_.FillRect(selected);
            Canvas_.DrawLine(row.Left, row.Top, /*opaque*/ false, &selected, line, line.All());
        }
        Canvas_.Font().SetColor(textColor);
        Canvas_.Brush = brush;
    }

    TCanvas& Canvas_;
    const QString& Text_;
    const TRect& Rect_;
    const TcxTextParams& Params_;
    const TcxTextSelection& Selection_;
};

} // namespace

bool MakeTextRows(TCanvas& canvas, const QString& text, const TRect& rect, int maxLineCount,
                  const TcxTextParams& params, TcxTextRows& rows) {
    rows.clear();
    if (text.isEmpty())
        return true;
    if (params.Has(etfCalcRect) && params.Has(etfSingleLine)) {
        rows.push_back({text, 0, canvas.TextWidth(text, params.TabWidth)});
        return true;
    }
    TRowBreaker breaker(canvas, text, params, rect.Width());
    for (bool isLast = false; !isLast && !breaker.AtEnd();) {
        isLast = IsLastRow(params, int(rows.size()) + 1, maxLineCount, rect.Height());
        rows.push_back(breaker.NextRow(isLast));
    }
    const bool isCut = !breaker.AtEnd() && maxLineCount > 0 && int(rows.size()) == maxLineCount;
    return !isCut || params.Has(etfSingleLine) || params.Has(etfCalcRect);
}

void PlaceTextRows(const TRect& rect, const TcxTextParams& params, TcxTextRows& rows) {
    const int count = int(rows.size());
    int height = params.RowHeight;
    int spare = 0; // single pixels for the first gaps
    if (params.Vertical() == etfSpread && count > 1) {
        const int room = rect.Height() - params.FontHeight;
        if (height < room / (count - 1)) {
            height = room / (count - 1);
            spare = room % (count - 1);
        }
    }
    int top = rect.Top;
    if (params.Vertical() == etfMiddle)
        top += (rect.Height() - count * height) / 2;
    else if (params.Vertical() == etfBottom)
        top = rect.Bottom - count * height + params.ExternalLeading;
    if (params.Has(etfNoTopExceed))
        top = std::max(top, rect.Top);
    for (TcxTextRow& row : rows) {
        row.Left = LeftOfRow(rect, params, row.Width);
        row.Top = top;
        top += height + (spare-- > 0 ? 1 : 0);
    }
}

int MaxRowWidth(const TcxTextRows& rows, int count) {
    int width = 0;
    for (int i = 0; i < std::min(count, int(rows.size())); ++i)
        width = std::max(width, rows[i].Width);
    return width;
}

int DrawTextEx(TCanvas& canvas, const QString& text, TRect& rect, quint32 flags, int maxLineCount,
               int leftIndent, int rightIndent, const TcxTextSelection& selection) {
    TRect inner{rect.Left + leftIndent, rect.Top, rect.Right - rightIndent, rect.Bottom};
    const bool measures = flags & etfCalcRect;
    if (text.isEmpty() || (measures ? inner.Width() <= 0 : inner.Empty()))
        return 0;
    const TcxTextParams params = PrepareTextParams(canvas, flags);
    TcxTextRows rows;
    const bool isWhole = MakeTextRows(canvas, text, inner, maxLineCount, params, rows);
    int height = 0;
    if (measures) {
        inner.Right = inner.Left + MaxRowWidth(rows);
        inner.Bottom = inner.Top + int(rows.size() - 1) * params.RowHeight + params.FontHeight;
        rect = {inner.Left - leftIndent, inner.Top, inner.Right + rightIndent, inner.Bottom};
        height = inner.Height();
    } else {
        PlaceTextRows(inner, params, rows);
        const bool forceEllipsis = !isWhole && params.Has(etfEndEllipsis) && params.Has(etfEditControl);
        const TRowPainter painter(canvas, text, inner, params, selection);
        for (const TcxTextRow& row : rows) {
            const bool isTooLong = &row == &rows.back() && (forceEllipsis || row.Width > inner.Width());
            painter.Draw(row, isTooLong && params.Has(etfEndEllipsis));
        }
        height = rows.back().Top + params.FontHeight - inner.Top;
    }
    return params.Has(etfCalcRowCount) || height == 0 ? int(rows.size()) : height;
}
