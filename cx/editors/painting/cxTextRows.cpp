#include "cxTextRows.h"

#include "WholeCharacters.h"

static const QString Ellipsis = QStringLiteral("...");

static bool IsLineBreak(QChar character) {
    return character == '\r' || character == '\n';
}

static bool IsWordBreak(QChar character) {
    return character == ' ' || character == '\t';
}

quint32 TextRowAlignment(TAlignment horz, TcxEditVertAlignment vert) {
    static constexpr quint32 horizontal[] = {etfLeft, etfRight, etfCenter};
    static constexpr quint32 vertical[] = {etfTop, etfBottom, etfMiddle};
    return horizontal[horz] | vertical[vert];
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
    params.TabWidth = std::max(metrics.AverageCharWidth * 8, 1);
    return params;
}

namespace {

// Where the next character begins when this one begins at x in its row.
int Advance(TCanvas& canvas, const TcxTextParams& params, int x, QChar character) {
    if (character == '\t' && params.Has(etfExpandTabs))
        return (x / params.TabWidth + 1) * params.TabWidth;
    return x + canvas.TextWidth(QStringView(&character, 1));
}

int WidthOf(TCanvas& canvas, const TcxTextParams& params, QStringView text) {
    int x = 0;
    for (const QChar character : text)
        x = Advance(canvas, params, x, character);
    return x;
}

class TRowBreaker {
public:
    TRowBreaker(TCanvas& canvas, QStringView text, const TcxTextParams& params, int maxWidth)
        : Canvas_(canvas), Text_(text), Characters_(text), Params_(params), MaxWidth_(maxWidth) {}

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
        row.Width = WidthOf(Canvas_, Params_, row.Text);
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
            width = Advance(Canvas_, Params_, width, character);
            if (width <= MaxWidth_)
                continue;
            if (isOneLine)
                return Characters_.EndAt(int(Next_ + length)) - Next_;
            if (afterWord > 0)
                return afterWord;
            const qsizetype whole = Characters_.StartAt(int(Next_ + length - 1)) - Next_;
            if (Params_.Has(etfCharBreak) && whole > 0)
                return whole;
        }
        return Text_.size() - Next_;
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
    TRowPainter(TCanvas& canvas, const TRect& rect, const TcxTextParams& params,
                const TcxTextSelection& selection)
        : Canvas_(canvas), Rect_(rect), Params_(params), Selection_(selection) {}

    void Draw(TcxTextRow row, bool hasEllipsis) {
        Spare_ = 0;
        if (hasEllipsis)
            CutForEllipsis(row);
        else if (Params_.FillsRows() && row.BreakCount > 0)
            Spare_ = std::max(Rect_.Width() - row.Width, 0);

        const TRect band{row.Left, row.Top, row.Left + row.Width + Spare_, row.Top + Params_.RowHeight};
        const bool exceeds =
            band.Right - band.Left > Rect_.Width() || band.Top < Rect_.Top || band.Bottom > Rect_.Bottom;
        const TRect* clip = exceeds && !Params_.Has(etfNoClip) ? &Rect_ : nullptr;
        DrawPieces(row, clip);
        DrawSelection(row, band, clip);
        if (hasEllipsis && band.Right < Rect_.Right)
            Canvas_.ExtTextOut(band.Right, row.Top, false, &Rect_, Ellipsis);
    }

private:
    // At least one character stays.
    void CutForEllipsis(TcxTextRow& row) const {
        const int room = Rect_.Width() - Params_.EllipsisWidth;
        TWholeCharacters characters(row.Text);
        int length = 0;
        int width = 0;
        for (; length < row.Text.size(); ++length) {
            const int next = Advance(Canvas_, Params_, width, row.Text[length]);
            if (next > room && length > 0)
                break;
            width = next;
        }
        row.Text.truncate(std::max(characters.StartAt(length), characters.Next(0)));
        row.Width = WidthOf(Canvas_, Params_, row.Text);
        row.Left = std::max(LeftOfRow(Rect_, Params_, width + Params_.EllipsisWidth), Rect_.Left);
    }

    // Where a character of the row begins. What the row lacks in width is shared by its blanks.
    int PlaceOf(const TcxTextRow& row, qsizetype index) const {
        const QStringView before = row.Text.first(index);
        int x = row.Left + WidthOf(Canvas_, Params_, before);
        if (Spare_ > 0)
            x += int(qint64(Spare_) * std::count_if(before.begin(), before.end(), IsWordBreak) /
                     row.BreakCount);
        return x;
    }

    void DrawPieces(const TcxTextRow& row, const TRect* clip) const {
        const auto endsPiece = [this](QChar character) {
            return (character == '\t' && Params_.Has(etfExpandTabs)) ||
                   (Spare_ > 0 && IsWordBreak(character));
        };
        for (qsizetype start = 0, end; start < row.Text.size(); start = end + 1) {
            end = std::find_if(row.Text.begin() + start, row.Text.end(), endsPiece) - row.Text.begin();
            if (end > start)
                Canvas_.ExtTextOut(PlaceOf(row, start), row.Top, false, clip,
                                   row.Text.mid(start, end - start));
        }
    }

    void DrawSelection(const TcxTextRow& row, const TRect& band, const TRect* clip) const {
        const qint64 length = row.Text.size();
        const qint64 from = qint64(Selection_.Start) - row.Offset;
        const qint64 start = std::clamp<qint64>(from, 0, length);
        const qint64 end = std::clamp<qint64>(from + Selection_.Length, 0, length);
        if (end <= start || Selection_.Start < 0)
            return;
        TRect selected{PlaceOf(row, start), band.Top, PlaceOf(row, end), band.Bottom};
        if (clip)
            selected = selected.Intersected(*clip);
        const TBrush brush = Canvas_.Brush;
        const TColor textColor = Canvas_.Font().Color();
        Canvas_.Brush.SetColor(Selection_.BackgroundColor);
        Canvas_.FillRect(selected);
        Canvas_.Font().SetColor(Selection_.TextColor);
        DrawPieces(row, &selected);
        Canvas_.Font().SetColor(textColor);
        Canvas_.Brush = brush;
    }

    TCanvas& Canvas_;
    const TRect& Rect_;
    const TcxTextParams& Params_;
    const TcxTextSelection& Selection_;
    int Spare_ = 0; // width that the blanks of the row share
};

} // namespace

bool MakeTextRows(TCanvas& canvas, const QString& text, const TRect& rect, int maxLineCount,
                  const TcxTextParams& params, TcxTextRows& rows) {
    rows.clear();
    if (text.isEmpty())
        return true;
    if (params.Has(etfCalcRect) && params.Has(etfSingleLine)) {
        rows.push_back({text, 0, WidthOf(canvas, params, text)});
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

void DrawTextRows(TCanvas& canvas, const TRect& rect, const TcxTextParams& params, const TcxTextRows& rows,
                  const TcxTextSelection& selection, bool forceEllipsis) {
    TRowPainter painter(canvas, rect, params, selection);
    for (const TcxTextRow& row : rows) {
        const bool isLast = &row == &rows.back();
        painter.Draw(row,
                     isLast && params.Has(etfEndEllipsis) && (forceEllipsis || row.Width > rect.Width()));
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
        DrawTextRows(canvas, inner, params, rows, selection, forceEllipsis);
        height = rows.back().Top + params.FontHeight - inner.Top;
    }
    return params.Has(etfCalcRowCount) || height == 0 ? int(rows.size()) : height;
}
