#include "Edits.h"
#include "Input.h"

// What is seen of an edit's text.

const TTextRows& TCustomEdit::Rows() const {
    const TRowFormat format = RowFormat();
    if (std::exchange(RowsOutdated_, false) || format != Rows_.Format())
        Rows_.Lay(PasswordChar_.isNull() ? Text() : QString(Content_.Length(), PasswordChar_), format);
    return Rows_;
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

// What is pressed stays under the mouse, also where half a row or a part of a character is seen.
void TCustomEdit::ScrollToCaret() {
    const bool isPressed = Selecting_ != TSelecting::No && ControlState().testFlag(csLButtonDown) &&
                           TextRect().Contains(ScreenToClient(GetCursorPos()));
    const int width = TextRect().Width();
    const int place = Rows().PlaceOf(Caret());
    int x = ScrollX_;
    if (place < x)
        x = isPressed ? place : place - width / 4; // some of the text before it can be seen
    else if (place > x + width)
        x = place - width;
    const int row = Rows().RowOf(Caret());
    ScrollTo(x, std::clamp(TopRow_, row - RowsSeen() + (isPressed ? 0 : 1), row));
}

void TCustomEdit::ViewChanged() {
    if (!Focused())
        return;
    CreateCaret(Handle(), {1, Rows().RowHeight()});
    SetCaretPos(Handle(), PosFromChar(Caret()));
}

void TCustomEdit::WMSetFocus(TMessage& message) {
    if (message.Reason == TFocusReason::Mouse)
        ScrollTo(ScrollX_, TopRow_); // what is pressed stays under the mouse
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

void TCustomEdit::PaintRow(int row, int top) {
    const TTextRows& rows = Rows();
    const QString& text = rows.Text();
    const TRect area = TextRect();
    const int left = RowLeft(row);
    const int end = rows[row].End;
    const auto isSelected = [&](int index) {
        return index >= SelStart() && index < SelStart() + SelLength() && (Focused() || !HideSelection_);
    };

    TCanvas& canvas = Canvas();
    const TColor color = Enabled() ? canvas.Font().Color() : clGrayText;
    const int begin = rows[row].Start;
    TWholeCharacters characters(QStringView(text).mid(begin, end - begin));
    int place = 0;
    for (int i = begin; i < end && left + place < area.Right;) {
        const int start = i;
        const int startPlace = place;
        const bool selected = isSelected(i);
        do { // as much as looks alike and is seen
            const int next = begin + characters.Next(i - begin);
            place = rows.Advance(place, i, next);
            i = next;
        } while (i < end && text[i] != '\t' && text[start] != '\t' && isSelected(i) == selected &&
                 left + place > area.Left && left + place < area.Right);

        if (selected) {
            canvas.Brush.SetColor(clHighlight);
            canvas.FillRect(
                TRect{left + startPlace, top, left + place, top + rows.RowHeight()}.Intersected(area));
        }
        canvas.Font().SetColor(selected ? clHighlightText : color);
        if (text[start] != '\t')
            canvas.ExtTextOut(left + startPlace, top, false, &area, QStringView(text).mid(start, i - start));
    }
    canvas.Font().SetColor(color);
}
