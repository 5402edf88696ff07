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
    return {.Face = &FontFace(CurrentFont())};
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
    const int room = std::max(area.Width() - Rows()[row].Width, 0);
    const int indent = Alignment_ == taCenter ? room / 2 : Alignment_ == taRightJustify ? room : 0;
    return area.Left + indent - ScrollX_;
}

TPoint TCustomEdit::PosFromChar(int index) const {
    const int row = Rows().RowOf(index);
    return {RowLeft(row) + Rows().PlaceOf(index), TextRect().Top + (row - TopRow_) * Rows().RowHeight()};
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

// While the mouse is pressed, a row or character that is partly visible isn't scrolled into view, so that the
// text under the mouse stays there.
void TCustomEdit::ScrollToCaret() {
    const bool isPressed = Selecting_ != TSelecting::No && ControlState().testFlag(csLButtonDown) &&
                           TextRect().Contains(ScreenToClient(GetCursorPos()));
    const int width = TextRect().Width();
    const int place = Rows().PlaceOf(SeenCaret());
    int x = ScrollX_;
    if (place < x)
        x = isPressed ? place : place - width / 4; // some of the text before it can be seen
    else if (place > x + width)
        x = place - width;
    const int row = Rows().RowOf(SeenCaret());
    ScrollTo(x, std::clamp(TopRow_, row - RowsSeen() + (isPressed ? 0 : 1), row));
}

void TCustomEdit::ViewChanged() {
    if (!Focused())
        return;
    CreateCaret(Handle(), {1, Rows().RowHeight()});
    SetCaretPos(Handle(), PosFromChar(SeenCaret()));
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
    ScrollTo(ScrollX_, TopRow_);
    TBorderedControl::WMSize(message);
}

void TCustomEdit::CMFontChanged(TMessage& message) {
    ScrollTo(ScrollX_, TopRow_);
    TBorderedControl::CMFontChanged(message);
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

TCustomEdit::TLook TCustomEdit::LookAt(int seenIndex) const {
    using enum TLook;
    if (Composed_.Text.isEmpty()) {
        const bool selected = seenIndex >= SelStart() && seenIndex < SelStart() + SelLength();
        return selected && (Focused() || !HideSelection_) ? Selected : Plain;
    }
    const int index = seenIndex - SelStart();
    if (index < 0 || index >= Composed_.Text.size())
        return Plain;
    const auto [from, to] = std::minmax({Composed_.Caret, Composed_.Caret + Composed_.Marked});
    return index >= from && index < to ? Marked : Composed;
}

void TCustomEdit::PaintRow(int row, int top) {
    const TTextRows& rows = Rows();
    const QString& text = rows.Text();
    const TRect area = TextRect();
    const int left = RowLeft(row);
    const int end = rows[row].End;

    TCanvas& canvas = Canvas();
    const TColor color = Enabled() ? canvas.Font().Color() : clGrayText;
    const int begin = rows[row].Start;
    TWholeCharacters characters(QStringView(text).mid(begin, end - begin));
    int place = 0;
    for (int i = begin; i < end && left + place < area.Right;) {
        const int start = i;
        const int startPlace = place;
        const TLook look = LookAt(i);
        do { // as much as looks alike and is seen
            const int next = begin + characters.Next(i - begin);
            place = rows.Advance(place, i, next);
            i = next;
        } while (i < end && text[i] != '\t' && text[start] != '\t' && LookAt(i) == look &&
                 left + place > area.Left && left + place < area.Right);

        const bool highlighted = look == TLook::Selected || look == TLook::Marked;
        const TRect part{left + startPlace, top, left + place, top + rows.RowHeight()};
        const auto fill = [&](TColor with, int from, int height) {
            canvas.Brush.SetColor(with);
            canvas.FillRect(TRect{part.Left, from, part.Right, from + height}.Intersected(area));
        };
        if (highlighted)
            fill(clHighlight, top, part.Height());
        canvas.Font().SetColor(highlighted ? clHighlightText : color);
        if (text[start] != '\t')
            canvas.ExtTextOut(part.Left, top, false, &area, QStringView(text).mid(start, i - start));
        if (look == TLook::Composed || look == TLook::Marked) {
            const TFontMetrics& metrics = rows.Format().Face->Metrics();
            fill(canvas.Font().Color(), top + metrics.Ascent + metrics.LineThickness, metrics.LineThickness);
        }
    }
    canvas.Font().SetColor(color);
}
