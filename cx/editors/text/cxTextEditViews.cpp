#include "cxTextEditViews.h"

#include "cxControlRoutines.h"

// Painting

void TcxCustomTextEditViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    TcxCustomEditViewInfo::RenderFrameAndBackground(canvas);
    const TRect rect = IsInplace ? InnerRect : InnerRect.Inflated(-1, -1);
    if (SelectedLook)
        canvas.FillColor(rect, clHighlight);
    if (InnerEditVisible)
        return;
    PaintContent(canvas);
    if (IsFocused() && !IsInplace && !PopupShown) {
        canvas.WrappedFont().SetColor(SelectedLook ? clHighlightText : clBtnText);
        canvas.ChangeBrushColor(SelectedLook ? clHighlight : FillColor);
        canvas.PaintFocusFrame(rect);
    }
}

TRect TcxCustomTextEditViewInfo::ThemedContentRect(TcxCanvas& canvas) const {
    if (!UsesComboBoxLook)
        return TcxCustomEditViewInfo::ThemedContentRect(canvas);
    if (TakesNoText(EditingMode))
        return InnerRect;
    TRect content = AreaRect.Inflated(-3, -3);
    content.Right = InnerRect.Right - 1;
    return content;
}

void TcxCustomTextEditViewInfo::PaintContent(TcxCanvas& canvas) {
    if (Text.isEmpty() || !Font)
        return;
    canvas.ReplaceFont(*Font);
    canvas.WrappedFont().SetColor(SelectedLook ? clHighlightText : TextColor);
    AdjustTextFont(canvas);
    TRect rect = TextRect;
    DrawTextEx(canvas.Wrapped(), Text, rect, TextFlags, MaxLineCount, 0, 0, Selection);
}

void TcxCustomTextEditViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomEditViewInfo::ShiftBy(dx, dy);
    TextRect = TextRect.Moved(dx, dy);
}

std::optional<TcxCustomEditViewInfo::THint>
TcxCustomTextEditViewInfo::TextHintAt(TcxCanvas& canvas, TPoint point, const TRect& clip) const {
    const TRect seen = clip.Empty() ? TextRect : TextRect.Intersected(clip);
    if (Text.isEmpty() || !Font || !seen.Contains(point))
        return std::nullopt;
    canvas.ReplaceFont(*Font);
    const TcxTextParams params =
        PrepareTextParams(canvas.Wrapped(), TextFlags & ~quint32(etfVerticalMask | etfEndEllipsis));
    TRect room = TextRect;
    room.Bottom = room.Top + TRect::Farthest;
    if (params.Has(etfSingleLine))
        room.Right = room.Left + TRect::Farthest;
    TcxTextRows rows;
    const bool whole = MakeTextRows(canvas.Wrapped(), Text, room, MaxLineCount, params, rows);
    PlaceTextRows(TextRect, params, rows);
    const bool isSeen = std::ranges::all_of(rows, [&](const TcxTextRow& row) {
        const QStringView text = row.Text.trimmed(); // blanks at the end of a row may be cut off
        const int blanks = canvas.Wrapped().TextWidth(row.Text.mid(text.end() - row.Text.begin()));
        return row.Left >= seen.Left && row.Left + row.Width - blanks <= seen.Right &&
               row.Top + params.RowHeight <= seen.Bottom;
    });
    if (whole && isSeen)
        return std::nullopt;
    return THint{Text, TextRect, !params.Has(etfSingleLine)};
}

// Working it out

void TcxCustomTextEditViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                                TcxCustomEditViewInfo& info,
                                                const TcxEditMouse& mouse) const {
    TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    auto& text = static_cast<TcxCustomTextEditViewInfo&>(info);
    text.SelectedLook = false;
    text.EditingMode = TextProperties_.TextEditingMode();
    text.UsesComboBoxLook = UsesComboBoxLook();
    text.InnerEditVisible = InnerEditVisible;
    text.PopupShown = PopupShown;
    text.MaxLineCount = MaxLineCount;
    text.TextRect = DeflateRectBy(text.InnerRect, TextMargins());
    text.TextFlags = FittedTextFlags(canvas, text);
}

void TcxCustomTextEditViewData::ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                                                      TcxCustomEditViewInfo& info) const {
    ShowDisplayText(canvas, DisplayText(editValue), static_cast<TcxCustomTextEditViewInfo&>(info));
}

void TcxCustomTextEditViewData::ShowDisplayText(TcxCanvas& canvas, const QString& text,
                                                TcxCustomTextEditViewInfo& info) const {
    info.Text = TextProperties_.ApplyEchoAndCase(text);
    info.Selection = Selection;
    info.TextFlags = FittedTextFlags(canvas, info);
}

QString TcxCustomTextEditViewData::DisplayText(const TVariant& editValue) const {
    if (ReadyText)
        return *ReadyText;
    return TextProperties_.ShowsDataDisplayFormat() ? VarToStr(editValue)
                                                    : TextProperties_.DisplayValueOf(editValue, IsEditing);
}

quint32 TcxCustomTextEditViewData::TextDrawFlags() const {
    const TcxEditAlignment& alignment = *TextProperties_.Alignment();
    return TextRowAlignment(alignment.Horz(), alignment.Vert(), Direction) | etfSingleLine | etfNoLeftExceed |
           etfNoTopExceed;
}

// A cell that breaks its text does so only where one row isn't enough.
quint32 TcxCustomTextEditViewData::FittedTextFlags(TcxCanvas& canvas,
                                                   const TcxCustomTextEditViewInfo& info) const {
    const quint32 flags = TextDrawFlags() | (EndEllipsis ? quint32(etfEndEllipsis) : 0);
    const bool breaks = WordWrap && !TextProperties_.IsMultiLine() && flags & etfSingleLine && info.Font &&
                        TextProperties_.SupportedFeatures() & efWordWrap;
    if (!breaks || info.Text.isEmpty())
        return flags;
    canvas.ReplaceFont(*info.Font);
    const quint32 broken = (flags & ~quint32(etfSingleLine)) | etfWordBreak | etfEditControl;
    TRect room = info.TextRect;
    room.Bottom = room.Top + TRect::Farthest;
    const int rows = DrawTextEx(canvas.Wrapped(), info.Text, room, broken | etfCalcRect | etfCalcRowCount);
    if (rows <= 1)
        return flags;
    const bool tooHigh = rows * canvas.Wrapped().TextMetrics().Height > info.TextRect.Height();
    return tooHigh ? broken & ~quint32(etfVerticalMask) : broken;
}

bool TcxCustomTextEditViewData::HasItemLook() const {
    return !IsInplace() && TakesNoText(TextProperties_.TextEditingMode());
}

TInsets TcxCustomTextEditViewData::TextMargins() const {
    const TcxEditAlignment& alignment = *TextProperties_.Alignment();
    TInsets margins{1, 1, alignment.Horz() == taRightJustify ? 2 : 1, IsInplace() ? 1 : 3};
    if (HasItemLook()) {
        ++margins.Left;
        if (alignment.Vert() == taTopJustify) {
            ++margins.Top;
            --margins.Bottom;
        }
    }
    return margins;
}

TSize TcxCustomTextEditViewData::MeasureContent(TcxCanvas& canvas, const TVariant& editValue,
                                                TcxEditLimits limits) const {
    const QString text = TextProperties_.ApplyEchoAndCase(DisplayText(editValue));
    const int extra = HasItemLook() && !(UsesComboBoxLook() && IsThemed());
    const TSize around = TextSurround();
    const quint32 flags = TextDrawFlags() & ~quint32(etfVerticalMask);
    canvas.ReplaceFont(*Style().Font());
    const int rowHeight = canvas.MeasureTextHeight(QStringLiteral("Zg"));
    TCanvas& paper = canvas.Wrapped();
    TRect room{0, 0, TRect::Farthest, TRect::Farthest};
    if (limits.Width < 0) {
        const TcxTextParams params = PrepareTextParams(paper, flags);
        TcxTextRows rows;
        MakeTextRows(paper, text, room, limits.LineCount, params, rows);
        return {MaxRowWidth(rows) + extra + around.Width, rowHeight + around.Height};
    }
    if (text.isEmpty() && !limits.EmptyNeedsLine)
        return {limits.Width, 0};
    const TInsets margins = TextMargins();
    room.Right = limits.Width - (IsInplace() ? margins.Left + margins.Right : 0) - extra;
    if (room.Right <= 0)
        return {0, rowHeight + around.Height};
    int rows = 1;
    if (!text.isEmpty()) {
        const quint32 broken =
            flags & etfSingleLine ? (flags & ~quint32(etfSingleLine)) | etfWordBreak | etfEditControl : flags;
        rows = std::max(
            DrawTextEx(paper, text, room, broken | etfCalcRect | etfCalcRowCount, limits.LineCount), 1);
    }
    return {limits.Width, rows * rowHeight + around.Height};
}
