#include "cxPCPainters.h"

#include "Captions.h"

TcxPCClip::TcxPCClip(TcxCanvas& canvas, const TRect& rect, bool intersect) : Scope_(canvas) {
    if (intersect)
        canvas.NarrowClipRect(rect);
    else
        canvas.ApplyClipRegion(QRegion(rect.Moved(-canvas.WindowOrigin().X, -canvas.WindowOrigin().Y)));
    Visible_ = canvas.IsAreaVisible(rect);
}

// From back to front. The handlers that draw tabs come last, since they may free everything.
void TcxPCCustomPainter::Paint() {
    PaintFrame();
    if (ParentInfo_.HideTabs())
        return;
    BeforePaintTabs();
    PaintButtons();
    PaintTabs();
}

// Owner drawing

bool TcxPCCustomPainter::IsOwnerDrawing() const {
    return Control_.OwnerDraw() && Control_.OnDrawTab;
}

bool TcxPCCustomPainter::DoCustomDraw(int visibleIndex) {
    if (!IsOwnerDrawing())
        return false;
    bool defaultDraw = true;
    Control_.OnDrawTab(&Control_, &ParentInfo_.VisibleTab(visibleIndex), defaultDraw);
    return Gone() || !defaultDraw;
}

void TcxPCCustomPainter::PrepareTabFont(int visibleIndex, TFont& font) {
    Control_.OnDrawTabEx(&Control_, &ParentInfo_.VisibleTab(visibleIndex), &font);
}

// Content

void TcxPCCustomPainter::DrawTabContent(const TTabContent& content) {
    if (content.ImageIndex >= 0) {
        const bool enabled = ParentInfo_.VisibleTab(content.Tab).IsEffectivelyEnabled();
        Images().Draw(Canvas(), content.ImagePlace, content.ImageIndex, content.Background, enabled);
        const TSize size = Images().RotatedImageSize();
        if (content.Background != clNone)
            Canvas().CutClipRect(
                TRect::Bounds(content.ImagePlace.X, content.ImagePlace.Y, size.Width, size.Height));
    }
    if (!content.Text.isEmpty())
        DrawTabText(content);
}

// The handler sees the font that the text will have, and may change all of it.
void TcxPCCustomPainter::DrawTabText(const TTabContent& content) {
    const auto font = NewOwned<TFont>();
    font->Assign(&Control_.CurrentFont());
    PrepareTabFont(content.Tab, *font);
    if (Gone() || content.Tab >= Control_.Tabs()->VisibleTabCount())
        return;
    const TcxTab& tab = ParentInfo_.VisibleTab(content.Tab);
    const bool enabled = tab.IsEffectivelyEnabled();
    if (enabled && tab.IsHot() && (!IsNativePainting() || ParentInfo_.HotTrack()))
        font->SetColor(ParentInfo_.HotTrackColor());
    else if (enabled && tab.Highlighted())
        font->SetColor(HighlightColor(content.Tab));

    const TRect& rect = content.TextRect;
    const TcxPCRotation rotation = ParentInfo_.Arrangement().TextRotation();
    const bool isTurned = rotation != TcxPCRotation::None;
    const TRect line{0, 0, isTurned ? rect.Height() : rect.Width(), isTurned ? rect.Width() : rect.Height()};
    const auto picture = NewOwned<TBitmap>();
    QImage image(line.Width(), line.Height(), QImage::Format_ARGB32_Premultiplied);
    image.fill(content.Background == clNone ? QColor(Qt::transparent) : ToQColor(content.Background));
    picture->SetImage(image);
    picture->Canvas().Font().Assign(font.get());
    DrawCaption(picture->Canvas(), content.Text, line, DT_LEFT, enabled);
    RotateBitmap(*picture, rotation);
    Canvas().PlaceGraphic(rect.Left, rect.Top, *picture);
    if (content.Background != clNone)
        Canvas().CutClipRect(rect);
}

// Services

void TcxPCCustomPainter::InvalidateTab(int visibleIndex) {
    InvalidateRect(ParentInfo_.VisibleTab(visibleIndex).GetFullRect());
}

void TcxPCCustomPainter::InvalidateTabVisibleRect(int visibleIndex) {
    InvalidateRect(Control_.GetTabsAreaOfTab(visibleIndex));
}

void TcxPCCustomPainter::DrawPolyline(const std::vector<TPoint>& points, TColor color) {
    Canvas().WrappedPen() = {.Color = color};
    Canvas().PaintPolyline(points);
    Canvas().PutPixel(points.back().X, points.back().Y, color);
}
