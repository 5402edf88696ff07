#include "cxCheckBoxViews.h"

#include "cxControlRoutines.h"

static constexpr int CaptionGap = 3; // between mark and caption

// Painting

void TcxCustomCheckBoxViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    TcxCustomEditViewInfo::RenderFrameAndBackground(canvas);
    Image.BackgroundColor = Transparent ? clNone : FillColor;
    DrawCheckBox(canvas, CheckRect, Image);
    if (Caption.isEmpty() || !Font)
        return;
    PaintCheckBoxCaption(canvas);
    if (IsFocused())
        canvas.PaintFocusFrame(FocusRect);
}

void TcxCustomCheckBoxViewInfo::PaintCheckBoxCaption(TcxCanvas& canvas) {
    canvas.ReplaceFont(*Font);
    canvas.WrappedFont().SetColor(TextColor);
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.PaintText(Caption, CaptionRect, CaptionFlags, IsEnabled());
    canvas.WrappedBrush().SetStyle(bsSolid);
}

QRegion TcxCustomCheckBoxViewInfo::ChangedArea(const TcxContainerViewInfo& oldInfo) const {
    const auto& old = static_cast<const TcxCustomCheckBoxViewInfo&>(oldInfo);
    if (CheckRect != old.CheckRect || Caption != old.Caption || CaptionRect != old.CaptionRect ||
        CaptionFlags != old.CaptionFlags)
        return QRegion(AreaRect);
    QRegion changed = TcxCustomEditViewInfo::ChangedArea(old);
    if (Image != old.Image)
        changed += CheckRect;
    if (IsFocused() != old.IsFocused() || FocusRect != old.FocusRect)
        changed += QRegion(FocusRect) | QRegion(old.FocusRect);
    return changed;
}

void TcxCustomCheckBoxViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomEditViewInfo::ShiftBy(dx, dy);
    for (TRect* rect : {&CheckRect, &CaptionRect, &FocusRect})
        *rect = rect->Moved(dx, dy);
}

// Working it out

void TcxCustomCheckBoxViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                                TcxCustomEditViewInfo& info,
                                                const TcxEditMouse& mouse) const {
    TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    info.PaintedBorderStyle = cbsNone;
    info.LineWidth = 0;
    info.ThemeUsed = false;
    info.ThemeStateId = 0;
    info.ApplyBackgroundColor(Style().Color());

    auto& check = static_cast<TcxCustomCheckBoxViewInfo&>(info);
    PrepareImage(check, mouse);
    if (!IsInplace())
        check.Transparent = check.Image.Themed; // the control has erased the background
    check.Caption = CheckAlignment() == taCenter ? QString() : Caption;
    check.CaptionFlags = CaptionDrawFlags();
    PlaceParts(check, CheckBoxImageSize(canvas, check.Image));
    if (!Enabled) { // it casts a shadow
        ++check.CaptionRect.Right;
        ++check.CaptionRect.Bottom;
    }
    check.CheckRect = Direction.Placed(check.CheckRect, check.InnerRect);
    check.CaptionRect = Direction.Placed(check.CaptionRect, check.InnerRect);
    check.FocusRect = check.IsFocused() && !check.Caption.isEmpty() ? FocusRect(canvas, check) : TRect();
}

void TcxCustomCheckBoxViewData::ComputeDisplayContent(TcxCanvas&, const TVariant& editValue,
                                                      TcxCustomEditViewInfo& info) const {
    static_cast<TcxCustomCheckBoxViewInfo&>(info).Image.State = CheckProperties_.StateOf(editValue);
}

TAlignment TcxCustomCheckBoxViewData::CheckAlignment() const {
    return IsInplace() && !CheckProperties_.AlignsInPlace() ? taCenter : CheckProperties_.HorzAlignment();
}

void TcxCustomCheckBoxViewData::PrepareImage(TcxCustomCheckBoxViewInfo& info,
                                             const TcxEditMouse& mouse) const {
    static constexpr TcxContainerBorderStyle hotBorders[] = {cbsFlat, cbsThick, cbsThick,
                                                             cbs3D,   cbs3D,    cbsUltraFlat};
    const TcxContainerBorderStyle border = Style().BorderStyle();
    TcxCheckImage& image = info.Image;
    image.NullStyle = CheckProperties_.NullStyle();
    image.Glyph = CheckProperties_.Glyph();
    image.GlyphCount = CheckProperties_.GlyphCount();
    image.Themed = ThemeObjectUsable(Style().LookAndFeel()->NativeStyle(), totButton);
    image.ButtonState = ButtonState(info, mouse);
    image.BorderStyle = info.HotLevel == TcxHotLevel::Hot ? hotBorders[border] : border;
    image.Active = info.IsFocused() || InDesignMode;
    if (IsInplace())
        image.BorderColor =
            image.ButtonState == cxbsHot || (InDesignMode && Enabled) ? clHighlight : clBtnShadow;
    else if (border == cbsSingle && !Style().HasExplicitValue(svBorderColor))
        image.BorderColor = clBtnShadow;
    else
        image.BorderColor = info.LineColor;
}

// A press counts while the mouse stays over it.
TcxButtonState TcxCustomCheckBoxViewData::ButtonState(const TcxCustomCheckBoxViewInfo& info,
                                                      const TcxEditMouse& mouse) const {
    if (!Enabled)
        return cxbsDisabled;
    if (SpacePressed)
        return cxbsPressed;
    if (InDesignMode || !info.AreaRect.Contains(mouse.Point))
        return cxbsNormal;
    if (!mouse.Shift)
        return cxbsHot;
    const bool isHeld = mouse.Button == ccmbLeft || info.Image.ButtonState == cxbsPressed;
    return isHeld && (mouse.Shift & ~TShiftState(ssDouble)) == ssLeft ? cxbsPressed : cxbsNormal;
}

void TcxCustomCheckBoxViewData::PlaceParts(TcxCustomCheckBoxViewInfo& info, TSize checkSize) const {
    const TAlignment side = CheckAlignment();
    TRect caption = info.InnerRect;
    if (!IsInplace())
        caption = caption.Inflated(-2, -2);
    else if (side == taLeftJustify)
        caption.Right -= 2;
    else if (side == taRightJustify)
        caption.Left += 2;

    const TRect room = IsInplace() || info.Image.Themed ? info.InnerRect : info.InnerRect.Inflated(-2, -2);
    const int width = std::min(checkSize.Width, room.Width());
    const int height = std::min(checkSize.Height, room.Height());
    const int free = room.Width() - width;
    const int left = room.Left + (side == taLeftJustify ? 0 : side == taRightJustify ? free : free / 2);
    info.CheckRect = TRect::Bounds(left, room.Top + (room.Height() - height) / 2, width, height);

    if (checkSize.Width > room.Width())
        caption.Right = caption.Left;
    else if (side == taLeftJustify)
        caption.Left = info.CheckRect.Right + CaptionGap;
    else if (side == taRightJustify)
        caption.Right = info.CheckRect.Left - CaptionGap + (IsInplace() ? 1 : 0);
    info.CaptionRect = caption;
}

quint32 TcxCustomCheckBoxViewData::CaptionDrawFlags() const {
    const bool multiLine = CheckProperties_.MultiLine();
    return tfShowPrefix | DirectionFlags(Direction, CheckAlignment() == taCenter ? taCenter : taLeftJustify) |
           (multiLine ? tfWordBreak | tfNoClip : tfSingleLine) |
           (IsInplace() || !multiLine ? tfVCenter : tfTop);
}

TRect TcxCustomCheckBoxViewData::FocusRect(TcxCanvas& canvas, const TcxCustomCheckBoxViewInfo& info) const {
    TRect text = info.CaptionRect;
    if (!CheckProperties_.FullFocusRect()) {
        canvas.ReplaceFont(*info.Font);
        text = canvas.MeasureTextBounds(info.Caption, text, info.CaptionFlags);
    }
    const int below = IsInplace() ? -1 : 1; // in a cell it stays within
    const TRect most{info.CaptionRect.Left - 1, info.CaptionRect.Top - below,
                     std::min(info.CaptionRect.Right + 1, info.EdgeRect.Right),
                     info.CaptionRect.Bottom + below};
    return text.Inflated(1, 1).Intersected(most);
}

TSize TcxCustomCheckBoxViewData::MeasureContent(TcxCanvas& canvas, const TVariant&,
                                                TcxEditLimits limits) const {
    const int around = IsInplace() ? 0 : 4;
    TcxCustomCheckBoxViewInfo info;
    PrepareImage(info, {});
    TSize check = CheckBoxImageSize(canvas, info.Image);
    info.InnerRect = {0, 0, limits.Width, check.Height};
    PlaceParts(info, check);
    if (!info.Image.Themed)
        check = {check.Width + around, check.Height + around};

    canvas.ReplaceFont(*Style().Font());
    const bool hasCaption = CheckAlignment() != taCenter && !IsInplace() && !Caption.isEmpty();
    TSize text = canvas.MeasureText(hasCaption ? StripAccelChar(Caption) : "Gg");
    const int room = info.CaptionRect.Width();
    if (hasCaption && CheckProperties_.MultiLine() && room > 0)
        text = canvas.MeasureTextBounds(Caption, {0, 0, room, 0}, CaptionDrawFlags() & ~quint32(tfVCenter))
                   .Size();
    return {check.Width + text.Width + CaptionGap, std::max(check.Height, text.Height + around)};
}
