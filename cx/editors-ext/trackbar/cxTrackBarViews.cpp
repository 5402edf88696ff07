#include "cxTrackBarViews.h"

#include "cxExtendedPainting.h"
#include "cxTrackBarThumbs.h"
#include "dxThemeConsts.h"

// Painting

void TcxCustomTrackBarViewInfo::PlaceAt(int position) {
    Look.Position = position;
    Look.Layout = LayOutTrackBar(Look.Settings, Room, position);
    Look.ThumbState = !IsEnabled()                        ? TcxThumbState::Disabled
                      : ThumbDragged                      ? TcxThumbState::Pressed
                      : Look.Layout.Thumb.Contains(Mouse) ? TcxThumbState::Hot
                                                          : TcxThumbState::Normal;
}

void TcxCustomTrackBarViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomEditViewInfo::ShiftBy(dx, dy);
    Room.Bounds = Room.Bounds.Moved(dx, dy);
    Mouse = Mouse + TPoint{dx, dy};
    PlaceAt(Look.Position);
}

QRegion TcxCustomTrackBarViewInfo::ChangedArea(const TcxContainerViewInfo& old) const {
    const auto& oldBar = static_cast<const TcxCustomTrackBarViewInfo&>(old);
    const bool isSame = Look == oldBar.Look && IsFocused() == oldBar.IsFocused();
    return isSame ? TcxCustomEditViewInfo::ChangedArea(old) : QRegion(AreaRect);
}

void TcxCustomTrackBarViewInfo::RenderTo(TcxCanvas& canvas) {
    TcxCustomEditViewInfo::RenderTo(canvas);
    if (IsFocused() && !IsInplace)
        canvas.PaintFocusFrame(InnerRect);
    {
        const TcxClipScope clip(canvas);
        canvas.NarrowClipRect(Room.Bounds);
        if (Look.Settings.ShowTrack) {
            DrawTrack(canvas);
            if (!Look.Layout.Selection.Empty())
                canvas.FillColor(Look.Layout.Selection, Look.Settings.SelectionColor);
        }
        if (Look.Settings.ShowTicks)
            DrawTicks(canvas);
        if (Look.Settings.ThumbType == cxttRegular)
            DrawThumb(canvas);
    }
    if (Look.Settings.ThumbType == cxttCustom)
        DrawOwnThumb(canvas);
}

// Comes last: the handler may free the editor.
void TcxCustomTrackBarViewInfo::DrawOwnThumb(TcxCanvas& canvas) const {
    const TcxDrawThumbEvent draw = Properties->OnDrawThumb;
    draw(const_cast<TcxCustomTrackBarProperties*>(Properties), canvas, Look.Layout.Thumb);
}

void TcxCustomTrackBarViewInfo::DrawTrack(TcxCanvas& canvas) const {
    const TRect& track = Look.Layout.Track;
    if (Look.Themed)
        return CallDrawThemeBackground({AcquireThemeHandle(totTrackBar),
                                        Look.Settings.IsVertical() ? TKP_TRACKVERT : TKP_TRACK,
                                        int(Look.ThumbState)},
                                       canvas, track);
    canvas.FillColor(track, Look.Settings.TrackColor);
    const TRect frame{track.Left, track.Top, track.Right, track.Bottom + 1};
    switch (Look.Kind) {
    case lfFlat:
        Draw3DFrame(canvas, Draw3DFrame(canvas, frame, clBtnShadow, clBtnHighlight), clBtnFace, clBtnFace);
        break;
    case lfStandard:
        Draw3DFrame(canvas, Draw3DFrame(canvas, frame, clBtnShadow, clBtnHighlight), cl3DDkShadow, cl3DLight);
        break;
    case lfUltraFlat:
        Draw3DFrame(canvas, frame, clWindowFrame, clWindowFrame);
        break;
    }
}

void TcxCustomTrackBarViewInfo::DrawTicks(TcxCanvas& canvas) const {
    static constexpr int LargestNumber = 255; // that is written beside lines
    const TcxTrackBarSettings& settings = Look.Settings;
    const TRect& track = Look.Layout.Track;
    const int origin = (settings.IsVertical() ? track.Top : track.Left) + Look.Layout.ThumbLength / 2;
    SetRotatedFont(canvas, *Font, 0);
    canvas.WrappedFont().SetColor(TextColor);
    if (settings.TextOrientation == tbtoVertical) {
        if (!IsTrueType(*Font))
            canvas.WrappedFont().SetName("Arial");
        canvas.WrappedFont().SetOrientation(900);
    }
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.WrappedPen().Color = settings.TickColor;

    for (const int value : TrackBarTicks(settings, Look.Layout, Look.Position)) {
        const int place = origin + Look.Layout.OffsetOf(value);
        const bool isEnd = value == settings.Min || value == settings.Max;
        const bool isMarked = (isEnd || value == Look.Position) && value >= 0 && value <= LargestNumber;
        if (settings.TickType == tbttNumbers || (settings.TickType == tbttValueNumber && isMarked))
            DrawTickNumber(canvas, place, value);
        else
            DrawTickLine(canvas, place,
                         isEnd ? settings.TickSize + settings.TickSize / 2 : settings.TickSize);
    }
    canvas.WrappedFont().SetOrientation(0);
    canvas.WrappedBrush().SetStyle(bsSolid);
}

void TcxCustomTrackBarViewInfo::DrawTickLine(TcxCanvas& canvas, int place, int length) const {
    const bool vertical = Look.Settings.IsVertical();
    const TRect& thumb = Look.Layout.Thumb;
    const int before = vertical ? thumb.Left : thumb.Top;
    const int behind = vertical ? thumb.Right : thumb.Bottom;
    const auto line = [&](int from, int to) {
        canvas.MovePenTo(vertical ? from : place, vertical ? place : from);
        canvas.StrokeLineTo(vertical ? to : place, vertical ? place : to);
    };
    if (Look.Settings.HasTicksBehind())
        line(behind + 2, behind + length + 2);
    if (Look.Settings.HasTicksBefore())
        line(before - length - 1, before - 1);
}

// An upright text begins at its lower end.
void TcxCustomTrackBarViewInfo::DrawTickNumber(TcxCanvas& canvas, int place, int value) const {
    const bool upright = Look.Settings.TextOrientation == tbtoVertical;
    const QString text = QString::number(value);
    const auto [width, height] = canvas.MeasureText(text);
    const TRect& thumb = Look.Layout.Thumb;
    TPoint before, behind;
    if (Look.Settings.IsVertical()) {
        const int y = upright ? place + width / 2 : place - height / 2;
        before = {thumb.Left - (upright ? height : width) - 1, y};
        behind = {thumb.Right + 2, y};
    } else {
        const int x = upright ? place - (height / 2 - 1) : place - width / 2;
        before = {x, upright ? thumb.Top - 1 : thumb.Top - height - 1};
        behind = {x, upright ? thumb.Bottom + width + 1 : thumb.Bottom + 1};
    }
    if (Look.Settings.HasTicksBehind())
        canvas.Wrapped().TextOut(behind.X, behind.Y, text);
    if (Look.Settings.HasTicksBefore())
        canvas.Wrapped().TextOut(before.X, before.Y, text);
}

TColor TcxCustomTrackBarViewInfo::ThumbFaceColor() const {
    switch (Look.ThumbState) {
    case TcxThumbState::Disabled:
        return clBtnShadow;
    case TcxThumbState::Normal:
        return Look.Settings.ThumbColor;
    default:
        if (Look.Kind != lfUltraFlat)
            return Look.Settings.ThumbHighlightColor;
        return TcxUltraFlatLookAndFeelPainter::Instance().ButtonFaceColor(
            Look.ThumbState == TcxThumbState::Hot ? cxbsHot : cxbsPressed);
    }
}

void TcxCustomTrackBarViewInfo::DrawThumb(TcxCanvas& canvas) const {
    const bool vertical = Look.Settings.IsVertical();
    const TcxTrackBarTickMarks marks = Look.Settings.TickMarks;
    const TRect& thumb = Look.Layout.Thumb;
    if (Look.Themed) {
        static constexpr int parts[][2] = {
            {TKP_THUMB, TKP_THUMBVERT}, {TKP_THUMBTOP, TKP_THUMBLEFT}, {TKP_THUMBBOTTOM, TKP_THUMBRIGHT}};
        return CallDrawThemeBackground(
            {AcquireThemeHandle(totTrackBar), parts[marks][vertical], int(Look.ThumbState)}, canvas, thumb);
    }
    if (marks != cxtmBoth) {
        const TcxThumbTip tip = marks == cxtmBottomRight ? vertical ? TcxThumbTip::Right : TcxThumbTip::Down
                                : vertical               ? TcxThumbTip::Left
                                                         : TcxThumbTip::Up;
        return DrawPointedThumb(canvas, thumb, tip, Look.Layout.ThumbLength, Look.Kind, ThumbFaceColor());
    }
    TRect face{thumb.Left, thumb.Top, thumb.Right + 1, thumb.Bottom + 1};
    switch (Look.Kind) {
    case lfFlat:
        face = Draw3DFrame(canvas, face, clWindow, clBtnShadow);
        break;
    case lfStandard:
        face =
            Draw3DFrame(canvas, Draw3DFrame(canvas, face, clWindow, clWindowFrame), clBtnFace, clBtnShadow);
        break;
    case lfUltraFlat:
        face = Draw3DFrame(canvas, face, clWindowFrame, clWindowFrame);
        break;
    }
    canvas.FillColor(face, ThumbFaceColor());
}

// Working it out

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomTrackBarProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomTrackBarViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomTrackBarProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomTrackBarViewData>(*this, style, isInplace);
}

std::optional<TSize> TcxCustomTrackBarViewData::CustomThumbSize() const {
    const TcxGetThumbRectEvent ask = TrackBarProperties_.OnGetThumbRect;
    if (TrackBarProperties_.ThumbType() != cxttCustom || !ask)
        return std::nullopt;
    TRect rect;
    const bool vertical = TrackBarProperties_.Settings().IsVertical();
    ask(const_cast<TcxCustomTrackBarProperties*>(&TrackBarProperties_), rect);
    return vertical ? TSize{rect.Height(), rect.Width()} : rect.Size();
}

void TcxCustomTrackBarViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                                TcxCustomEditViewInfo& info,
                                                const TcxEditMouse& mouse) const {
    if (bounds.Right == TRect::Farthest) // only the frame is measured
        return TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    const DestroyGuard guard(&TrackBarProperties_);
    const std::optional<TSize> customThumb = CustomThumbSize();
    if (guard.Fired())
        return;
    TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    info.ThemeUsed = false; // a theme's frame is that of text fields
    info.ApplyBackgroundColor(Enabled ? Style().Color() : clBtnFace);

    auto& bar = static_cast<TcxCustomTrackBarViewInfo&>(info);
    bar.Properties = &TrackBarProperties_;
    bar.Look.Settings = TrackBarProperties_.Settings();
    if (!Enabled)
        bar.Look.Settings.TickColor = clBtnShadow;
    bar.Look.Kind = Style().LookAndFeel()->Kind();
    bar.Look.Themed = ThemeObjectUsable(Style().LookAndFeel()->NativeStyle(), totTrackBar);
    bar.Room = {bar.InnerRect, TickDepth(canvas), customThumb, bar.Look.Themed};
    bar.ThumbDragged = ThumbDragged;
    bar.Mouse = InDesignMode ? TPoint{-1, -1} : mouse.Point;
    bar.PlaceAt(Position); // a cell's comes with its value
}

void TcxCustomTrackBarViewData::ComputeDisplayContent(TcxCanvas&, const TVariant& editValue,
                                                      TcxCustomEditViewInfo& info) const {
    static_cast<TcxCustomTrackBarViewInfo&>(info).PlaceAt(
        TrackBarProperties_.MakeDisplayValue(editValue, IsEditing).ToInteger());
}

int TcxCustomTrackBarViewData::TickDepth(TcxCanvas& canvas) const {
    const TcxTrackBarSettings& settings = TrackBarProperties_.Settings();
    if (settings.TickType == tbttTicks)
        return settings.TickSize + 1;
    canvas.ReplaceFont(*Style().Font());
    const QString min = QString::number(settings.Min);
    const QString max = QString::number(settings.Max);
    const bool acrossBar = settings.IsVertical() == (settings.TextOrientation == tbtoVertical);
    return acrossBar ? canvas.MeasureTextHeight(min)
                     : canvas.MeasureTextWidth(min.size() > max.size() ? min : max);
}

TSize TcxCustomTrackBarViewData::MeasureContent(TcxCanvas& canvas, const TVariant&, TcxEditLimits) const {
    canvas.ReplaceFont(*Style().Font());
    const TSize sample = canvas.MeasureText("Wg");
    const int frame =
        IsInplace() || ThemeObjectUsable(Style().LookAndFeel()->NativeStyle(), totButton) ? 0 : 4;
    const TcxTrackBarSettings& settings = TrackBarProperties_.Settings();
    const bool hasOwnTrack = !settings.AutoSize && !settings.IsVertical(); // else there is room for any
    const int track = hasOwnTrack ? settings.TrackSize : 0;
    return {frame + sample.Width + 3, std::max(frame + track, sample.Height)};
}
