#include "cxProgressBarViews.h"

#include "Numbers.h"
#include "cxExtendedPainting.h"
#include "dxThemeConsts.h"

// What is where

bool TcxCustomProgressBarViewInfo::HasOverload() const {
    return Look.Settings.ShowOverload && !Look.Themed && Look.Position >= Look.Range.Overload;
}

int TcxCustomProgressBarViewInfo::OverloadStart() const {
    return HasOverload() ? Look.Room.OffsetOf(Look.Range.Overload, Look.Range) : Filled();
}

TRect TcxCustomProgressBarViewInfo::ProgressRect() const {
    return Look.Room.Part(0, OverloadStart());
}

TRect TcxCustomProgressBarViewInfo::OverloadRect() const {
    return HasOverload() ? Look.Room.Part(OverloadStart(), Filled()) : TRect();
}

QString TcxCustomProgressBarViewInfo::ValueText() const {
    return Look.Settings.TextStyle == cxtsPosition
               ? FloatToStr(Look.Position)
               : QStringLiteral("%1 %").arg(Look.Range.PercentOf(Look.Position));
}

QRegion TcxCustomProgressBarViewInfo::ChangedArea(const TcxContainerViewInfo& old) const {
    const auto& oldBar = static_cast<const TcxCustomProgressBarViewInfo&>(old);
    const bool isSame = Look == oldBar.Look && Tile == oldBar.Tile && Transparent == oldBar.Transparent;
    return isSame ? TcxCustomEditViewInfo::ChangedArea(old) : QRegion(AreaRect);
}

void TcxCustomProgressBarViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomEditViewInfo::ShiftBy(dx, dy);
    Look.Bar = Look.Bar.Moved(dx, dy);
    Look.Room.Rect = Look.Room.Rect.Moved(dx, dy);
}

// Painting

void TcxCustomProgressBarViewInfo::RenderTo(TcxCanvas& canvas) {
    if (!Look.Themed)
        TcxCustomEditViewInfo::RenderTo(canvas);
    else if (!Transparent) {
        canvas.FillColor(Look.Bar, FillColor);
        const int part = Look.Room.IsVertical() ? PP_BARVERT : PP_BAR;
        CallDrawThemeBackground({AcquireThemeHandle(totProgress), part, 1}, canvas, Look.Bar);
    }
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(Look.Bar);
    PaintBar(canvas);
    if (Look.Settings.ShowPeak)
        canvas.FillColor(Look.Room.PeakMark(Look.Range.Peak, Look.Settings.PeakSize, Look.Range),
                         Look.Settings.PeakColor);
    if (Look.Settings.ShowText)
        PaintValueText(canvas);
}

void TcxCustomProgressBarViewInfo::PaintBar(TcxCanvas& canvas) const {
    switch (Look.Settings.BarStyle) {
    case cxbsSolid:
        return PaintPlain(canvas);
    case cxbsGradient:
        return Look.Themed ? PaintPlain(canvas) : PaintGradient(canvas);
    case cxbsLEDs:
    case cxbsGradientLEDs:
        return PaintLights(canvas);
    case cxbsBitmap:
    case cxbsBitmapLEDs:
        return PaintTiles(canvas);
    }
}

// The colours run over the whole bar, not over what is filled of it.
TColor TcxCustomProgressBarViewInfo::ColorAt(int offset, bool isOverload) const {
    const TcxProgressBarSettings& settings = Look.Settings;
    const bool isGradient = settings.BarStyle == cxbsGradient || settings.BarStyle == cxbsGradientLEDs;
    const int length = Look.Room.IsVertical() ? Look.Bar.Height() : Look.Bar.Width();
    const int start = OverloadStart();
    if (isOverload)
        return isGradient ? GradientColor(settings.OverloadBeginColor, settings.OverloadEndColor,
                                          std::max(offset - start, 0), length - start)
                          : settings.OverloadBeginColor;
    return isGradient ? GradientColor(settings.BeginColor, settings.EndColor, offset, length)
                      : settings.BeginColor;
}

void TcxCustomProgressBarViewInfo::PaintPart(TcxCanvas& canvas, const TRect& rect, TColor color) const {
    if (rect.Empty())
        return;
    if (!Look.Themed)
        return canvas.FillColor(rect, color);
    const int part = Look.Room.IsVertical() ? PP_CHUNKVERT : PP_CHUNK;
    CallDrawThemeBackground({AcquireThemeHandle(totProgress), part, 1}, canvas, rect);
}

void TcxCustomProgressBarViewInfo::PaintBevel(TcxCanvas& canvas, const TRect& rect) const {
    if (Look.Settings.Bevel != cxbvNone && !rect.Empty())
        canvas.Paint3DEdgeRing(rect, /*sunken*/ Look.Settings.Bevel == cxbvLowered,
                               /*outer*/ Look.Settings.Bevel == cxbvLowered);
}

void TcxCustomProgressBarViewInfo::PaintPlain(TcxCanvas& canvas) const {
    PaintPart(canvas, ProgressRect(), Look.Settings.BeginColor);
    PaintPart(canvas, OverloadRect(), Look.Settings.OverloadBeginColor);
    PaintBevel(canvas, Look.Room.Part(0, Filled()));
}

void TcxCustomProgressBarViewInfo::PaintGradient(TcxCanvas& canvas) const {
    for (int offset = 0; offset < Filled(); ++offset)
        canvas.FillColor(Look.Room.Part(offset, offset + 1), ColorAt(offset, offset >= OverloadStart()));
    PaintBevel(canvas, Look.Room.Part(0, Filled()));
}

void TcxCustomProgressBarViewInfo::PaintLights(TcxCanvas& canvas) const {
    const int barThickness = Look.Room.IsVertical() ? Look.Bar.Width() : Look.Bar.Height();
    const bool fillsBar = Look.Settings.BarStyle == cxbsLEDs && !Look.Themed;
    const int thickness = fillsBar ? barThickness : Look.Room.Thickness();
    const int overload = OverloadStart() - (Look.Room.IsVertical() ? 0 : 1);
    for (const auto& [from, to, boundary] :
         ProgressBarLights(Look.Room, Filled(), std::max(2 * thickness / 3, 1), IsFull())) {
        const TRect light = Look.Room.Part(from, to);
        const bool endsFullBar = IsFull() && to == Filled(); // which shows an overload in any case
        PaintPart(canvas, light, ColorAt(boundary, HasOverload() && (endsFullBar || boundary >= overload)));
        PaintBevel(canvas, light);
    }
}

// The pictures begin at the corner of the bar, also in a cell.
void TcxCustomProgressBarViewInfo::PaintTiles(TcxCanvas& canvas) const {
    if (Tile.isNull())
        return;
    const TcxClipScope scope(canvas);
    TDeviceContext& context = canvas.DeviceContext();
    context.SetWindowOrigin(context.WindowOrigin() - AreaRect.TopLeft());
    const auto fill = [&](int from, int to) {
        canvas.Wrapped().FillRect(Look.Room.Part(from, to).Moved(-AreaRect.Left, -AreaRect.Top));
    };
    TBrush& brush = canvas.WrappedBrush();
    brush.SetPattern(Tile);
    if (Look.Settings.BarStyle == cxbsBitmap) {
        fill(0, Filled());
    } else {
        const int length = Look.Room.IsVertical() ? Tile.height() : Tile.width();
        for (const TcxProgressBarSegment& light : ProgressBarLights(
                 Look.Room, Filled(), std::min(length, Look.Room.Thickness()), /*showsFirst*/ true))
            fill(light.From, light.To);
    }
    brush.SetPattern({});
}

// Over the filled part the text inverts what is there, so that it can be read on any colour.
void TcxCustomProgressBarViewInfo::PaintValueText(TcxCanvas& canvas) const {
    const QString text = ValueText();
    const bool runsDown = Look.Settings.TextOrientation == cxorVertical;
    canvas.ReplaceFont(*Font);
    if (runsDown && !IsTrueType(*Font))
        canvas.WrappedFont().SetName("Arial");
    const TSize size = canvas.MeasureText(text);
    const TSize room = runsDown ? TSize{size.Height, size.Width} : size;
    const TRect place =
        TRect::Bounds(Look.Bar.Left + (Look.Bar.Width() - room.Width) / 2,
                      Look.Bar.Top + (Look.Bar.Height() - room.Height) / 2, room.Width, room.Height);
    const auto write = [&](TcxCanvas& target, TPoint corner, TColor color) {
        target.WrappedFont().SetColor(color);
        target.WrappedFont().SetOrientation(runsDown ? 2700 : 0);
        target.WrappedBrush().SetStyle(bsClear);
        target.Wrapped().TextOut(corner.X + (runsDown ? room.Width : 0), corner.Y, text);
        target.WrappedBrush().SetStyle(bsSolid);
        target.WrappedFont().SetOrientation(0);
    };
    const TRect filled = Look.Room.Part(0, Filled()).Intersected(place);
    const bool inverts = !Look.Settings.SolidTextColor && !filled.Empty();
    {
        const TcxClipScope clip(canvas);
        if (inverts)
            canvas.CutClipRect(filled);
        write(canvas, place.TopLeft(), TextColor);
    }
    if (!inverts)
        return;
    const Owned<TBitmap> letters = NewOwned<TBitmap>();
    letters->SetSize(place.Width(), place.Height());
    TcxCanvas paper(letters->Canvas());
    paper.FillColor(TRect::Bounds(0, 0, place.Width(), place.Height()), clBlack);
    paper.ReplaceFont(canvas.WrappedFont());
    write(paper, {0, 0}, clWhite);
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(filled);
    const QImage image = letters->Image();
    canvas.Wrapped().DrawImage(place, image, image.rect(), TRasterOp::Xor);
}

// Working it out

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomProgressBarProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomProgressBarViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomProgressBarProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomProgressBarViewData>(*this, style, isInplace);
}

void TcxCustomProgressBarViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                                   TcxCustomEditViewInfo& info,
                                                   const TcxEditMouse& mouse) const {
    TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    if (bounds.Right == TRect::Farthest) // only the frame is measured
        return;
    info.ThemeUsed = false; // a theme's frame is that of text fields
    info.ApplyBackgroundColor(Enabled ? Style().Color() : clBtnFace);
    if (!IsInplace()) // the host of a cell sets this itself
        info.Transparent = BarProperties_.Transparent();

    auto& bar = static_cast<TcxCustomProgressBarViewInfo&>(info);
    auto& look = bar.Look;
    look.Settings = BarProperties_.Settings();
    look.Themed = ThemeObjectUsable(Style().LookAndFeel()->NativeStyle(), totProgress);
    look.Bar = IsInplace() || look.Themed ? bounds : info.InnerRect;
    const int border = look.Settings.BorderWidth;
    const int frame = !look.Themed ? 0 : IsInplace() ? 2 : 3;
    const TRect content = look.Themed ? bounds : info.InnerRect;
    const int farFrame = look.Themed ? 2 : 0;
    look.Room = {{content.Left + border + frame, content.Top + border + frame,
                  content.Right - border - farFrame, content.Bottom - border - farFrame},
                 look.Settings.Orientation};
    bar.Tile = Tile(info.FillColor);
    if (Position) // that of a cell comes with its value
        ShowPosition(*Position, bar);
}

QImage TcxCustomProgressBarViewData::Tile(TColor background) const {
    const TBitmap& image = *BarProperties_.ForegroundImage();
    const TcxProgressBarBarStyle style = BarProperties_.BarStyle();
    if (image.Empty() || (style != cxbsBitmap && style != cxbsBitmapLEDs))
        return {};
    if (!BarProperties_.TransparentImage())
        return image.Image();
    const Owned<TBitmap> seeThrough = NewOwned<TBitmap>();
    seeThrough->Assign(&image);
    seeThrough->SetTransparent(true);
    const Owned<TBitmap> tile = NewOwned<TBitmap>();
    tile->SetSize(image.Width(), image.Height());
    TcxCanvas canvas(tile->Canvas());
    canvas.FillColor(TRect::Bounds(0, 0, image.Width(), image.Height()), background);
    canvas.PlaceGraphic(0, 0, *seeThrough);
    return tile->Image();
}

void TcxCustomProgressBarViewData::ShowPosition(double position, TcxCustomProgressBarViewInfo& info) const {
    BarProperties_.RaisePeak(position);
    info.Look.Range = BarProperties_.Range();
    info.Look.Position = position;
}

void TcxCustomProgressBarViewData::ComputeDisplayContent(TcxCanvas&, const TVariant& editValue,
                                                         TcxCustomEditViewInfo& info) const {
    ShowPosition(BarProperties_.PositionOf(editValue), static_cast<TcxCustomProgressBarViewInfo&>(info));
}

TSize TcxCustomProgressBarViewData::MeasureContent(TcxCanvas& canvas, const TVariant&, TcxEditLimits) const {
    canvas.ReplaceFont(*Style().Font());
    const TSize around = TextSurround();
    const int frame = IsInplace() ? 0 : 4;
    return {frame + around.Width, canvas.MeasureTextHeight("Zg") + around.Height};
}
