#include "Edits.h"
#include "Input.h"

// What is seen of an edit's text.

const TTextRows& TCustomEdit::OwnRows() const {
    const TRowFormat format = RowFormat();
    if (std::exchange(OwnRowsOutdated_, false) || format != OwnRows_.Format()) {
        OwnRows_.Lay(PasswordChar_.isNull() ? Text() : QString(Content_.Length(), PasswordChar_), format);
        SeenRowsOutdated_ = true;
    }
    return OwnRows_;
}

const TTextRows& TCustomEdit::Rows() const {
    const TTextRows& rows = OwnRows();
    if (Composed_.Text.isEmpty())
        return rows;
    if (std::exchange(SeenRowsOutdated_, false)) {
        const QString& composed = Composed_.Text;
        QString text = rows.Text();
        text.replace(SelStart(), SelLength(),
                     PasswordChar_.isNull() ? composed : QString(composed.size(), PasswordChar_));
        SeenRows_ = rows; // so that only what differs is measured
        SeenRows_.Lay(text, rows.Format());
    }
    return SeenRows_;
}

int TCustomEdit::SeenCaret() const {
    return Composed_.Text.isEmpty() ? Caret() : SelStart() + Composed_.Caret;
}

TRowFormat TCustomEdit::RowFormat() const {
    return {.Face = &FontFace(CurrentFont()), .FromRight = TextDirection().FromRight};
}

TRect TCustomEdit::TextRect() const {
    const TRect client = ClientRect();
    const int space = BorderStyle() == Borders::bsNone ? 0 : 1;
    return {client.Left + LeftMargin_, client.Top + space, client.Right - RightMargin_,
            client.Bottom - space};
}

int TCustomEdit::RowsSeen() const {
    return std::max(TextRect().Height() / Rows().RowHeight(), 1);
}

int TCustomEdit::RowLeft(int row) const {
    const TRect area = TextRect();
    const int width = Rows()[row].Width;
    const int room = std::max(area.Width() - width, 0);
    const TAlignment alignment = TextDirection().Aligned(Alignment_);
    const int indent = alignment == taCenter ? room / 2 : alignment == taRightJustify ? room : 0;
    return TextDirection().FromRight ? area.Right - (room - indent) + ScrollX_ - width
                                     : area.Left + indent - ScrollX_;
}

TPoint TCustomEdit::PosFromChar(int index, bool isBeforeNext) const {
    const int row = Rows().RowOf(index);
    return {RowLeft(row) + Rows().PlaceOf(index, isBeforeNext),
            TextRect().Top + (row - TopRow_) * Rows().RowHeight()};
}

int TCustomEdit::CharFromPos(TPoint point) const {
    const int below = point.Y - TextRect().Top;
    const int height = Rows().RowHeight();
    const int row = TopRow_ + (below < 0 ? -1 : below / height);
    const int nearest = std::clamp(row, 0, Rows().Count() - 1);
    return Rows().IndexAt(nearest, point.X - RowLeft(nearest));
}

// Scrolling

void TCustomEdit::ScrollTo(int x, int topRow) {
    ScrollX_ = std::clamp(x, 0, std::max(Rows().Width() - TextRect().Width(), 0));
    TopRow_ = std::clamp(topRow, 0, std::max(Rows().Count() - RowsSeen(), 0));
    Invalidate();
    ViewChanged();
}

int TCustomEdit::ReadPlaceOf(int index, bool isBeforeNext) const {
    const int x = PosFromChar(index, isBeforeNext).X;
    return ScrollX_ + (TextDirection().FromRight ? TextRect().Right - x : x - TextRect().Left);
}

// A text that is read the other way than its edit begins at the far end.
void TCustomEdit::ScrollToStart(int topRow) {
    ScrollTo(ReadPlaceOf(0, /*isBeforeNext*/ true) - TextRect().Width(), topRow);
}

void TCustomEdit::KeepScrolled() {
    const bool fromRight = TextDirection().FromRight;
    const bool hasTurned = OwnRows_.Format().FromRight != fromRight; // ScrollX_ counts from the other side
    if (hasTurned && Focused())
        ScrollToCaret();
    else if (!Focused() && (hasTurned || Rows().GoesFromRight() != fromRight))
        ScrollToStart(TopRow_);
    else
        ScrollTo(ScrollX_, TopRow_);
}

// While the mouse is pressed, a row or character that is partly visible isn't scrolled into view, so that the
// text under the mouse stays there.
void TCustomEdit::ScrollToCaret() {
    const bool isPressed = Selecting_ != TSelecting::No && ControlState().testFlag(csLButtonDown) &&
                           TextRect().Contains(ScreenToClient(GetCursorPos()));
    const int width = TextRect().Width();
    const int row = Rows().RowOf(SeenCaret());
    const int place = ReadPlaceOf(SeenCaret(), CaretIsBeforeNext_);
    // The letter before the caret begins behind it when it is read the other way than the text.
    const int letter = ReadPlaceOf(std::max(SeenCaret() - 1, Rows()[row].Start), /*isBeforeNext*/ true);
    int x = ScrollX_;
    if (place < x)
        x = isPressed ? place : place - width / 4; // some of the text before it can be seen
    else if (letter > std::max(x + width, place) && !isPressed)
        x = place - width * 3 / 4;
    else if (place > x + width)
        x = place - width;
    ScrollTo(x, std::clamp(TopRow_, row - RowsSeen() + (isPressed ? 0 : 1), row));
}

void TCustomEdit::ViewChanged() {
    if (!Focused())
        return;
    CreateCaret(Handle(), {1, Rows().RowHeight()});
    SetCaretPos(Handle(), CaretPos());
}

void TCustomEdit::WMSetFocus(TMessage& message) {
    if (message.Reason == TFocusReason::Mouse)
        ScrollTo(ScrollX_, TopRow_); // the text under the mouse stays there
    else
        ScrollToCaret();
    TBorderedControl::WMSetFocus(message);
}

void TCustomEdit::WMKillFocus(TMessage& message) {
    DestroyCaret(Handle());
    Invalidate();
    TBorderedControl::WMKillFocus(message);
}

void TCustomEdit::WMSize(TMessage& message) {
    KeepScrolled();
    TBorderedControl::WMSize(message);
}

void TCustomEdit::CMFontChanged(TMessage& message) {
    KeepScrolled();
    TBorderedControl::CMFontChanged(message);
}

void TCustomEdit::CMBiDiModeChanged(TMessage& message) {
    Focused() ? ScrollToCaret() : ScrollToStart();
    TBorderedControl::CMBiDiModeChanged(message);
}

// Painting

void TCustomEdit::Paint() {
    const TRect area = TextRect();
    int top = area.Top;
    for (int row = TopRow_; row < Rows().Count() && top < area.Bottom; ++row) {
        PaintRow(row, top);
        top += Rows().RowHeight();
    }
}

std::vector<TCustomEdit::TMarked> TCustomEdit::SeenMarks() const {
    const int start = SelStart();
    if (Composed_.Text.isEmpty() && !Focused() && HideSelection_)
        return {};
    if (Composed_.Text.isEmpty())
        return {{.Start = start, .End = start + SelLength(), .Highlighted = true}};
    const auto [from, to] = std::minmax({Composed_.Caret, Composed_.Caret + Composed_.Marked});
    return {{.Start = start, .End = start + int(Composed_.Text.size()), .Underlined = true},
            {.Start = start + from, .End = start + to, .Highlighted = true, .Underlined = true}};
}

// What is highlighted is drawn once more over the row, so that its letters stay as they are in their words.
void TCustomEdit::PaintRow(int row, int top) {
    const TRect area = TextRect();
    const int left = RowLeft(row);
    const int height = Rows().RowHeight();
    const TPlacedLine& line = Rows().Line(row);

    TCanvas& canvas = Canvas();
    const TFontMetrics& metrics = Rows().Format().Face->Metrics();
    const int underlineTop = top + metrics.Ascent + metrics.LineThickness;
    const TColor color = Enabled() ? canvas.Font().Color() : clGrayText;
    canvas.Font().SetColor(color);
    canvas.DrawLine(left, top, /*opaque*/ false, &area, line, line.All());
    for (const TMarked& marked : SeenMarks()) {
        const int start = Rows()[row].Start;
        canvas.Font().SetColor(marked.Highlighted ? clHighlightText : color);
        for (const auto& [spanLeft, spanRight] : line.Spans({marked.Start - start, marked.End - start})) {
            const TRect part = TRect{left + spanLeft, top, left + spanRight, top + height}.Intersected(area);
            canvas.Brush.SetColor(clHighlight);
            if (marked.Highlighted)
                canvas.DrawLine(left, top, /*opaque*/ true, &part, line, line.All());
            canvas.Brush.SetColor(canvas.Font().Color());
            if (marked.Underlined)
                canvas.FillRect(part.Intersected(
                    {part.Left, underlineTop, part.Right, underlineTop + metrics.LineThickness}));
        }
    }
    canvas.Font().SetColor(color);
}
