#include "TextLayout.h"

#include "Canvas.h"
#include "Numbers.h"
#include "UnspacedWords.h"
#include "WholeCharacters.h"

#include <limits>
#include <utility>

namespace {

const QLatin1String Ellipsis("...");

// A text as it is shown, and which of its characters an "&" underlines.
struct TMarkedText {
    QString Text;
    int Hotkey = -1;
};

TMarkedText ParseHotkey(const QString& text) {
    if (!text.contains('&'))
        return {text};
    TMarkedText result;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == '&') {
            if (++i == text.size())
                break;
            if (text[i] != '&' && result.Hotkey < 0)
                result.Hotkey = int(result.Text.size());
        }
        result.Text += text[i];
    }
    return result;
}

bool IsBlank(QChar character) {
    return character == ' ' || character == '\t';
}

// Breaks one text into lines and puts them into the rectangle.
class TTextLayout {
public:
    TTextLayout(TCanvas& canvas, const QString& text, const TRect& rect, quint32 flags)
        : Canvas_(canvas), Rect_(rect), Flags_(flags), LineHeight_(canvas.TextMetrics().Height),
          TabWidth_(Has(DT_EXPANDTABS) ? canvas.TextMetrics().TabWidth() : 0) {
        if (!Has(DT_SINGLELINE | DT_NOCLIP | DT_CALCRECT)) {
            const int partial = Has(DT_EDITCONTROL) ? 0 : LineHeight_ - 1;
            VisibleLines_ = std::max(1, (Rect_.Height() + partial) / LineHeight_);
        }
        Marked_ = Has(DT_NOPREFIX) ? TMarkedText{text} : ParseHotkey(text);
        if (!Has(DT_SINGLELINE))
            BreakParagraphs();
        else if (!Marked_.Text.isEmpty())
            AddLine(0, int(Marked_.Text.size()));
    }

    TSize Extent() const {
        int width = 0;
        for (const TLine& line : Lines_)
            width = std::max(width, Width(line.Text));
        return {width, Height()};
    }

    int Height() const { return int(Lines_.size()) * LineHeight_; }

    void Draw() {
        Shorten();
        int top = Rect_.Top;
        if (Has(DT_SINGLELINE) && Has(DT_VCENTER))
            top = HalfDown(Rect_.Top + Rect_.Bottom - LineHeight_);
        else if (Has(DT_SINGLELINE) && Has(DT_BOTTOM))
            top = Rect_.Bottom - LineHeight_;
        for (const TLine& line : Lines_) {
            DrawLine(line, top);
            top += LineHeight_;
        }
    }

private:
    struct TLine {
        QString Text;
        int Start = 0; // in the whole text
        int End = 0;   // there, before an ellipsis
    };

    bool Has(quint32 flag) const { return Flags_ & flag; }

    int Width(QStringView text) const { return Canvas_.TextWidth(text, TabWidth_); }

    // How many characters there is room for when the text goes on behind them.
    int Seen(QStringView text) const {
        return Canvas_.CharWidths(text, TabWidth_).CountWithin(Rect_.Width());
    }
    bool Fits(QStringView text) const { return Seen(text) == text.size(); }

    // A line holds one character at least, however narrow it is.
    int Fit(QStringView text, int width) const {
        const int count = Canvas_.FitText(text, width, TabWidth_);
        return count > 0 ? count : TWholeCharacters(text).Next(0);
    }

    // One line more than can be seen tells that something is left out.
    bool Enough() const { return Lines_.size() > VisibleLines_; }

    void BreakParagraphs() {
        const QString& text = Marked_.Text;
        int start = 0;
        while (start < text.size() && !Enough()) {
            int end = start;
            while (end < text.size() && text[end] != '\r' && text[end] != '\n')
                ++end;
            BreakWords(start, end);
            const bool pair = QStringView(text).mid(end, 2) == QLatin1String("\r\n");
            start = end + (pair ? 2 : 1);
        }
    }

    void BreakWords(int start, int end) {
        const QString& text = Marked_.Text;
        if (Has(DT_WORDBREAK)) {
            TUnspacedWords words(text);
            int lineEnd;
            while ((lineEnd = LineEnd(text, words, start, end)) < end) {
                int textEnd = lineEnd;
                while (textEnd > start && IsBlank(text[textEnd - 1]))
                    --textEnd;
                AddLine(start, textEnd);
                start = lineEnd;
                while (start < end && IsBlank(text[start]))
                    ++start;
                if (start == end || Enough())
                    return;
            }
        }
        AddLine(start, end);
    }

    // The end of the line that begins at start: behind the last word that fits, or else behind the first one.
    int LineEnd(const QString& text, TUnspacedWords& words, int start, int end) const {
        const QStringView rest = QStringView(text).mid(start, end - start);
        const int fitting = start + Seen(rest);
        if (fitting == end)
            return end;
        const auto isEnd = [&](int i) { return IsBlank(text[i]) || (i > start && words.IsBetween(i)); };
        for (int i = fitting; i > start; --i)
            if (isEnd(i))
                return i;
        if (Has(DT_EDITCONTROL))
            return start + Fit(rest, Rect_.Width());
        int i = fitting;
        while (i < end && !isEnd(i))
            ++i;
        return i;
    }

    void AddLine(int start, int end) { Lines_.push_back({Marked_.Text.mid(start, end - start), start, end}); }

    // Leaves out the lines that cannot be seen, and puts the ellipsis where the visible text ends too early.
    void Shorten() {
        if (Lines_.empty())
            return;
        const bool cut = Lines_.size() > VisibleLines_;
        if (cut)
            Lines_.resize(VisibleLines_);
        TLine& last = Lines_.back();
        if (Has(DT_PATH_ELLIPSIS) && !Fits(last.Text)) {
            const qsizetype separator = std::max(last.Text.lastIndexOf('\\'), last.Text.lastIndexOf('/'));
            if (separator > 0)
                PutEllipsis(last, last.Text.mid(separator));
        }
        if (Has(DT_PATH_ELLIPSIS | DT_END_ELLIPSIS) && (cut || !Fits(last.Text)))
            PutEllipsis(last, {});
    }

    // Keeps what fits before the ellipsis and the tail.
    void PutEllipsis(TLine& line, const QString& tail) const {
        const QString ending = Ellipsis + tail;
        const QStringView head = QStringView(line.Text).chopped(tail.size());
        const int kept = Fit(head, Rect_.Width() - Width(ending));
        line.Text = head.left(kept).toString() + ending;
        line.End = std::min(line.End, line.Start + kept);
    }

    void DrawLine(const TLine& line, int top) {
        int left = Rect_.Left;
        if (Has(DT_CENTER))
            left = HalfDown(Rect_.Left + Rect_.Right - Width(line.Text));
        else if (Has(DT_RIGHT))
            left = Rect_.Right - Width(line.Text);

        const TRect* clip = Has(DT_NOCLIP) ? nullptr : &Rect_;
        const QStringView text = Marked_.Text;
        const bool goesOn = line.End - line.Start == line.Text.size(); // else it ends with an ellipsis
        TPlacedLine placed =
            Canvas_.PlaceSeen(left, clip, line.Text, Has(DT_RTLREADING), TabWidth_, text.first(line.Start),
                              goesOn ? text.sliced(line.End) : QStringView());
        if (Marked_.Hotkey < line.End)
            placed.Hotkey = Marked_.Hotkey - line.Start;

        // The gaps of tabs aren't filled.
        for (int start = 0, end; start <= placed.Size(); start = end + 1) {
            const qsizetype tab = TabWidth_ > 0 ? placed.Text().indexOf('\t', start) : -1;
            end = tab < 0 ? placed.Size() : int(tab);
            Canvas_.DrawLine(left, top, /*opaque*/ Canvas_.Brush.Style() == bsSolid, clip, placed,
                             {start, end});
        }
    }

    TCanvas& Canvas_;
    TRect Rect_;
    quint32 Flags_;
    int LineHeight_;
    int TabWidth_;
    size_t VisibleLines_ = std::numeric_limits<int>::max();
    TMarkedText Marked_;
    std::vector<TLine> Lines_;
};

} // namespace

int DrawText(TCanvas& canvas, const QString& text, TRect& rect, quint32 flags) {
    TTextLayout layout(canvas, text, rect, flags);
    const int height = layout.Height();
    if (flags & DT_CALCRECT) {
        const TSize extent = layout.Extent();
        rect.Right = rect.Left + extent.Width;
        rect.Bottom = rect.Top + extent.Height;
    } else {
        // The layout places each text itself, from the top left corner, and leaves the pen where it is.
        const bool alignToBaseline = std::exchange(canvas.AlignToBaseline, false);
        const bool updatePenPos = std::exchange(canvas.UpdatePenPos, false);
        layout.Draw();
        canvas.AlignToBaseline = alignToBaseline;
        canvas.UpdatePenPos = updatePenPos;
    }
    return height;
}

int DrawText(TCanvas& canvas, const QString& text, const TRect& rect, quint32 flags) {
    TRect area = rect;
    return DrawText(canvas, text, area, flags);
}

QString StripHotkey(const QString& text) {
    return ParseHotkey(text).Text;
}

QChar HotkeyOf(const QString& text) {
    const TMarkedText marked = ParseHotkey(text);
    return marked.Hotkey < 0 ? QChar() : marked.Text[marked.Hotkey];
}
