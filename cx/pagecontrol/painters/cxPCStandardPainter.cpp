#include "cxPCStandardPainter.h"

#include "TextLayout.h"

bool DrawsNativeTabs(const TcxLookAndFeel& lookAndFeel) {
    return lookAndFeel.NativeStyle() && AcquireThemeHandle(totTab) != NoTheme;
}

// Sizes

// Tabs leave room for an image even when they have none.
int TcxPCStandardPainter::ImageRoom() const {
    if (!Images().HasImages())
        return 0;
    return Images().ImageSize().Width + 2 * ParentInfo().ImageBorder() + Metrics().ImageWidthPadding;
}

static constexpr int TextMargin = 12; // on both sides together

int TcxPCStandardPainter::GetMinRotatedTabWidth() const {
    return std::max(Metrics().MinTabWidth, ImageRoom() + TextMargin);
}

int TcxPCStandardPainter::CalculateTabNormalHeight() const {
    const TcxPCPainterMetrics& metrics = Metrics();
    int height = std::max(metrics.MinTabHeight, Canvas().MeasureTextHeight("Zg") + metrics.TextPadding);
    if (Images().HasImages())
        height = std::max(height, Images().ImageSize().Height + 2 * ParentInfo().ImageBorder() +
                                      metrics.ImagePadding);
    return std::max(height, ParentInfo().TabHeight() - metrics.HeightBeyondTab);
}

int TcxPCStandardPainter::CalculateTabNormalWidth(const TcxTab& tab) const {
    const int least = GetMinRotatedTabWidth();
    if (ParentInfo().TabWidth() >= (Metrics().TakesAnyWidth ? 1 : least))
        return ParentInfo().TabWidth();
    return std::max(least, ImageRoom() + TextMargin + Canvas().MeasureTextWidth(tab.DisplayCaption()));
}

// Places

TcxPCNavigatorInput TcxPCStandardPainter::NavigatorInput(TcxPCNavigatorButtons buttons) const {
    return {NavigatorMetrics(), ParentInfo().TabPosition(), ParentInfo().NavigatorPosition(), buttons,
            ParentInfo().ClientRect().Size()};
}

TcxPCTabsLayoutData TcxPCStandardPainter::CalculateLayoutData(TcxPCNavigatorButtons buttons) const {
    const TcxPCPainterMetrics& metrics = Metrics();
    const TcxTabPosition position = ParentInfo().TabPosition();
    const TcxPCAxis along = ParentInfo().Along();
    const TcxPCNavigatorInput navigator = NavigatorInput(buttons);
    TRect strip = ParentInfo().ClientRect();
    if (navigator.IsAtEnd())
        along.End(strip) -= navigator.Length();
    else
        along.Start(strip) += navigator.Length();

    TcxPCTabsLayoutData data;
    data.RowsRect = OffsetRectByCorrection(strip, TurnedToSide(metrics.Rows, position));
    data.TabsRect = OffsetRectByCorrection(data.RowsRect, TurnedToSide(metrics.TabsArea, position));
    data.AvailableLength = along.Length(data.RowsRect);
    if (IsNearSide(position))
        data.NearExtraDepth = metrics.PageOverlap;
    else
        data.FarExtraDepth = -metrics.PageOverlap;
    data.SideSeparation = std::max(0, GetTabsSpacing().Y - metrics.PageOverlap);
    return data;
}

TRect TcxPCStandardPainter::GetPageFrameRect() const {
    const TcxPCPainterMetrics& metrics = Metrics();
    TRect rect = ParentInfo().ClientRect().Inflated(-metrics.FrameInset, -metrics.FrameInset);
    if (ParentInfo().HideTabs())
        return NormalizeRect(rect);
    const TcxPCAxis across = ParentInfo().Across();
    const bool isNear = IsNearSide(ParentInfo().TabPosition());
    if (ParentInfo().NearSideRowCount() > 0)
        across.Start(rect) = across.End(ParentInfo().TopLeftTabsArea()) +
                             (isNear ? metrics.TabsDistance : metrics.OppositeTabsDistance);
    if (ParentInfo().NearSideRowCount() < ParentInfo().RowCount())
        across.End(rect) = across.Start(ParentInfo().BottomRightTabsArea()) -
                           (isNear ? metrics.OppositeTabsDistance : metrics.TabsDistance);
    return NormalizeRect(rect);
}

TRect TcxPCStandardPainter::ButtonRect(TcxPCNavigatorButton button) const {
    for (const TcxPCButtonPlace& place : PlaceNavigatorButtons(NavigatorInput(ParentInfo().NavButtons())))
        if (place.Button == button)
            return place.Rect;
    return {};
}

TRect TcxPCStandardPainter::GetGoDialogButtonBounds() const {
    return ButtonRect(nbGoDialog);
}

TcxPCNavigatorButton TcxPCStandardPainter::GetButtonAt(TPoint point) const {
    for (const TcxPCButtonPlace& place : PlaceNavigatorButtons(NavigatorInput(ParentInfo().NavButtons())))
        if (place.Rect.Contains(point))
            return place.Button;
    return nbNone;
}

void TcxPCStandardPainter::ButtonStateChanged(TcxPCNavigatorButton button) {
    InvalidateRect(ButtonRect(button));
}

void TcxPCStandardPainter::NavigatorChanged() {
    for (const TcxPCButtonPlace& place : PlaceNavigatorButtons(NavigatorInput(ParentInfo().NavButtons())))
        InvalidateRect(place.Rect);
}

// The current tab covers some of its neighbours and of the page's frame.
void TcxPCStandardPainter::TabChanged(int visibleIndex, TcxTabChange change) {
    if (change == TcxTabChange::Current)
        InvalidateRect(ParentControl().GetTabsAreaOfTab(visibleIndex).Inflated(1, 1));
    else
        InvalidateRect(GetTabDrawRect(ParentInfo().VisibleTab(visibleIndex)));
}

// Painting, from back to front

void TcxPCStandardPainter::PaintFrame() {
    Canvas().FillColor(ParentInfo().ClientRect(), ParentInfo().Color());
    const TRect page = GetPageFrameRect();
    if (HasFrame() && !page.Empty())
        DrawRaisedFrame(page.Inflated(2, 2));
}

void TcxPCStandardPainter::DrawRaisedFrame(const TRect& rect) {
    Canvas().PaintTwoToneFrame(rect, clBtnHighlight, cl3DDkShadow);
    Canvas().PaintTwoToneFrame(rect.Inflated(-1, -1), cl3DLight, clBtnShadow);
}

void TcxPCStandardPainter::PaintTabs() {
    const auto drawAll = [this](bool isMain) {
        for (int i = ParentControl().GetShownTabRange().First;
             !Gone() && i <= ParentControl().GetShownTabRange().Last; ++i)
            if (ParentInfo().VisibleTab(i).IsMainTab() == isMain)
                DrawTab(i);
    };
    drawAll(false);
    if (!Gone())
        drawAll(true);
}

void TcxPCStandardPainter::DrawTab(int visibleIndex) {
    const TcxClipScope clip(Canvas());
    const TRect area = GetTabDrawRect(ParentInfo().VisibleTab(visibleIndex));
    Canvas().NarrowClipRect(area);
    const auto exists = [&] { return !Gone() && visibleIndex < ParentControl().Tabs()->VisibleTabCount(); };
    if (!Canvas().IsAreaVisible(area) || DoCustomDraw(visibleIndex) || !exists())
        return;
    const int imageIndex = ParentInfo().VisibleTab(visibleIndex).GetImageIndex();
    if (!exists())
        return;
    const Owned<TFont> font = PrepareTabFont(visibleIndex);
    if (!exists())
        return;
    DrawTabFrame(ParentInfo().VisibleTab(visibleIndex));
    DrawTabContent(PlaceContent(visibleIndex, imageIndex, *font), *font);
}

void TcxPCStandardPainter::DrawFocus(const TcxTab& tab, const TRect& rect) {
    if (tab.IsMainTab() && tab.IsEffectivelyEnabled() && ParentInfo().Focused())
        Canvas().PaintFocusFrame(rect);
}

// Image and text

namespace {

// The beginning of a caption that shows so many characters. The mark of an accelerator stays with it, and one
// that marks nothing shows as "_".
QString CaptionStart(const QString& caption, qsizetype characters) {
    QString start;
    for (qsizetype i = 0; characters > 0 && i < caption.size(); ++i, --characters) {
        if (caption[i] != '&')
            start += caption[i];
        else if (++i < caption.size())
            start += caption.mid(i - 1, 2);
        else
            start += '_';
    }
    return start;
}

} // namespace

QString ShortenCaption(TCanvas& canvas, const QString& caption, int width) {
    static const QString dots = QStringLiteral("...");
    const QString whole = CaptionStart(caption, caption.size());
    const QString shown = StripHotkey(whole);
    if (canvas.TextWidth(shown) <= width)
        return whole;
    const int withDots = canvas.FitText(shown, width - canvas.TextWidth(dots));
    return withDots > 0 ? CaptionStart(caption, withDots) + dots
                        : CaptionStart(caption, canvas.FitText(shown, width));
}

const TcxPCTabMargins& TcxPCStandardPainter::TabMargins(const TcxTab& tab) const {
    return IsTabDown(tab) ? Metrics().DownMargins : Metrics().Margins;
}

TcxPCCustomPainter::TTabContent TcxPCStandardPainter::PlaceContent(int visibleIndex, int imageIndex,
                                                                   const TFont& font) const {
    const TcxTab& tab = ParentInfo().VisibleTab(visibleIndex);
    TTabContent content;
    content.Tab = visibleIndex;
    content.ImageIndex = imageIndex;
    TcxPCContentInput input{.Bounds = tab.GetFullRect(),
                            .Rotation = ParentInfo().Arrangement().TextRotation(),
                            .Margins = TabMargins(tab),
                            .ImageBorder = ParentInfo().ImageBorder()};
    if (Images().HasImages())
        input.Margins.Text.Left += input.Margins.TextIndentWithImages;
    if (PainterClass().AllowsRowReordering && tab.TextHeadsToPage()) {
        ++input.Margins.Image.Bottom;
        ++input.Margins.Text.Bottom;
    }
    if (imageIndex >= 0)
        input.ImageSize = Images().ImageSize();
    TCanvas& canvas = Canvas().Wrapped();
    Canvas().ReplaceFont(font);
    content.Text = ShortenCaption(canvas, tab.Caption(), input.RoomForText());
    content.TextRect =
        input.PlaceText({canvas.TextWidth(StripHotkey(content.Text)), canvas.TextHeight(u"Zg")});
    Canvas().ReplaceFont(ParentControl().CurrentFont());
    content.ImagePlace = input.PlaceImage(!content.Text.isEmpty()).TopLeft();
    return content;
}

// Navigator buttons

void TcxPCStandardPainter::PaintButtons() {
    for (const TcxPCButtonPlace& place : PlaceNavigatorButtons(NavigatorInput(ParentInfo().NavButtons())))
        DrawNavigatorButton(place.Button, place.Rect);
}

void TcxPCStandardPainter::DrawNavigatorButton(TcxPCNavigatorButton button, const TRect& rect) {
    static constexpr TGlyphPlaces places{.Up = {5, 7},
                                         .Down = {5, 7},
                                         .Left = {6, 5},
                                         .Right = {8, 5},
                                         .Go = {3, 8},
                                         .VerticalGo = {6, 4},
                                         .ArrowShift = {1, 1},
                                         .GoShift = {}};
    const TcxPCNavigatorButtonState state = ParentInfo().NavButtonState(button);
    const bool isPressed = state == nbsPressed;
    Canvas().Paint3DEdgeRing(rect, isPressed, /*outer*/ true);
    Canvas().Paint3DEdgeRing(rect.Inflated(-1, -1), isPressed, /*outer*/ false);
    Canvas().FillColor(rect.Inflated(-2, -2), clBtnFace);
    DrawNavigatorGlyph(button, rect, places, state == nbsHot ? ParentInfo().HotTrackColor() : clBtnText,
                       state == nbsDisabled ? TGlyphLook::Engraved : TGlyphLook::Plain);
}

TcxPCStandardPainter::TGlyphWay TcxPCStandardPainter::GlyphWay(TcxPCNavigatorButton button) const {
    const bool isVertical = ParentInfo().Along().IsVertical();
    if (button == nbGoDialog)
        return TGlyphWay::Down;
    if (button == nbBack)
        return isVertical ? TGlyphWay::Up : TGlyphWay::Left;
    return isVertical ? TGlyphWay::Down : TGlyphWay::Right;
}

void TcxPCStandardPainter::DrawNavigatorGlyph(TcxPCNavigatorButton button, const TRect& rect,
                                              const TGlyphPlaces& places, TColor color, TGlyphLook look) {
    static constexpr TPoint triangles[][3] = {{{0, 1}, {1, 0}, {2, 1}},
                                              {{0, 0}, {2, 0}, {1, 1}},
                                              {{0, 1}, {1, 0}, {1, 2}},
                                              {{0, 0}, {1, 1}, {0, 2}}};
    const TPoint starts[] = {places.Up, places.Down, places.Left, places.Right};
    const int way = int(GlyphWay(button));
    const bool isGo = button == nbGoDialog;
    const int size = isGo ? 3 : 4;
    TPoint start = !isGo ? starts[way] : ParentInfo().Along().IsVertical() ? places.VerticalGo : places.Go;
    if (ParentInfo().NavButtonState(button) == nbsPressed)
        start = start + (isGo ? places.GoShift : places.ArrowShift);

    const auto draw = [&](int shift, TColor tone) {
        std::array<TPoint, 3> points;
        for (int i = 0; i < 3; ++i)
            points[size_t(i)] =
                rect.TopLeft() + start +
                TPoint{triangles[way][i].X * size + shift, triangles[way][i].Y * size + shift};
        Canvas().WrappedPen() = {.Color = tone};
        Canvas().ChangeBrushColor(tone);
        Canvas().PaintPolygon(points);
    };
    if (look == TGlyphLook::Plain)
        return draw(0, color);
    draw(1, clBtnHighlight);
    draw(0, clBtnShadow);
}
