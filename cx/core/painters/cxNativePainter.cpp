#include "Bitmap.h"
#include "Edges.h"
#include "TextLayout.h"
#include "cxCore.h"
#include "cxLookAndFeelPainters.h"
#include "dxThemeConsts.h"

using TcxStandard = TcxStandardLookAndFeelPainter;
using TcxNative = TcxWinXPLookAndFeelPainter;

namespace {

// States by TcxButtonState. Other parts have no look of their own for some of them.
constexpr int PushButtonStates[] = {5, 1, 2, 3, 4};
constexpr int ItemStates[] = {1, 1, 2, 3, 4};
constexpr int HeaderStates[] = {1, 1, 2, 3, 1};
constexpr int CheckedOffset = 4;

constexpr TRect Sample{0, 0, 100, 100}; // in which margins are measured

// Its theme is NoTheme when there is none for the object.
TdxThemePart Part(TdxThemeObject object, int part, int state) {
    return {AcquireThemeHandle(object), part, state};
}

TdxThemePart ButtonPart(TcxButtonState state) {
    return Part(totButton, BP_PUSHBUTTON, ThemeStateOfButtonState(state));
}

TdxThemePart MarkPart(int part, TcxButtonState state, bool checked) {
    return Part(totButton, part, ItemStates[state] + (checked ? CheckedOffset : 0));
}

bool Paint(TcxCanvas& canvas, const TRect& rect, const TdxThemePart& part, const TRect* clip = nullptr) {
    if (part.Theme)
        CallDrawThemeBackground(part, canvas, rect, clip);
    return part.Theme;
}

TcxCanvas& Screen() {
    return *TcxCore::Current().SharedScreenCanvas;
}

TSize TrueSize(const TdxThemePart& part, TSize fallback) {
    return part.Theme ? CallGetThemePartSize(part, Screen(), TS_TRUE, fallback) : fallback;
}

TInsets Margins(const TdxThemePart& part, int fallback) {
    const TRect content =
        CallGetThemeBackgroundContentRect(part, Screen(), Sample, Sample.Inflated(-fallback, -fallback));
    return {content.Left, content.Top, Sample.Right - content.Right, Sample.Bottom - content.Bottom};
}

void DrawImage(TcxCanvas& canvas, TPoint place, const QImage& image) {
    const QSize size = image.deviceIndependentSize().toSize();
    canvas.Wrapped().DrawImage(TRect::Bounds(place.X, place.Y, size.width(), size.height()), image,
                               image.rect(), TRasterOp::Copy);
}

} // namespace

int ThemeStateOfButtonState(TcxButtonState state) {
    return PushButtonStates[state];
}

const TcxNative& TcxNative::Instance() {
    static const TcxNative instance;
    return instance;
}

void TcxNative::PaintThemeText(TcxCanvas& canvas, const TdxThemePart& part,
                               const TcxContentParams& content) const {
    if (content.Text.isEmpty())
        return;
    constexpr quint32 Horizontal[] = {DT_LEFT, DT_RIGHT, DT_CENTER};
    constexpr quint32 Vertical[] = {DT_TOP, DT_BOTTOM, DT_VCENTER};
    if (content.Font)
        canvas.ReplaceFont(*content.Font);
    canvas.WrappedFont().SetColor(content.TextColor);
    TRect rect = content.TextRect;
    if (content.MultiLine && content.AlignVert != vaTop) { // themes align only single lines
        const quint32 place = content.AlignVert == vaCenter ? tfVCenter : tfBottom;
        rect.Top = std::max(rect.Top, canvas.MeasureTextBounds(content.Text, rect, tfWordBreak | place).Top);
    }
    CallDrawThemeText(part, canvas, content.Text,
                      DT_NOPREFIX | DT_EDITCONTROL | Horizontal[content.AlignHorz] |
                          Vertical[content.AlignVert] | (content.MultiLine ? DT_WORDBREAK : DT_SINGLELINE) |
                          (content.ShowEndEllipsis ? quint32(DT_END_ELLIPSIS) : 0),
                      rect);
}

// Frames

int TcxNative::FrameSize() const {
    return AcquireThemeHandle(totListView) ? 1 : TcxStandard::FrameSize();
}

void TcxNative::PaintFrame(TcxCanvas& canvas, const TRect& rect) const {
    const TdxThemePart part = Part(totListView, LVP_EMPTYTEXT, 0);
    if (!part.Theme) {
        TcxStandard::PaintFrame(canvas, rect);
        return;
    }
    const TcxClipScope clip(canvas);
    canvas.CutClipRect(rect.Inflated(-1, -1));
    Paint(canvas, rect, part);
}

// Buttons

void TcxNative::PaintArrowButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                 TcxArrowDir direction, bool drawButton) const {
    constexpr int StatesOfArrow = 4;
    if (!Paint(canvas, rect, Part(totScrollBar, SBP_ARROWBTN, direction * StatesOfArrow + ItemStates[state])))
        TcxStandard::PaintArrowButton(canvas, rect, state, direction, drawButton);
}

void TcxNative::PaintButtonBody(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const {
    if (!Paint(canvas, rect, ButtonPart(state)))
        TcxStandard::PaintButtonBody(canvas, rect, state);
}

int TcxNative::ButtonFrameSize(TcxButtonState state) const {
    const int fallback = TcxStandard::ButtonFrameSize(cxbsNormal);
    const TdxThemePart part = ButtonPart(state);
    return part.Theme ? Margins(part, fallback).Left : fallback;
}

TColor TcxNative::ButtonFaceColor(TcxButtonState state) const {
    const TdxThemePart part = ButtonPart(state);
    return part.Theme ? CallGetThemeColor(part, TMT_COLOR, clBtnFace) : TcxStandard::ButtonFaceColor(state);
}

TRect TcxNative::ButtonFocusArea(TcxCanvas& canvas, const TRect& rect) const {
    const TRect fallback = TcxStandard::ButtonFocusArea(canvas, rect);
    const TdxThemePart part = ButtonPart(cxbsNormal);
    return part.Theme ? CallGetThemeBackgroundContentRect(part, canvas, rect, fallback) : fallback;
}

TInsets TcxNative::ButtonGroupBorders(int buttonCount, int buttonIndex) const {
    const TdxThemePart part = ButtonPart(cxbsNormal);
    if (!part.Theme)
        return TcxStandard::ButtonGroupBorders(buttonCount, buttonIndex);
    const TInsets margins = Margins(part, TcxStandard::ButtonFrameSize(cxbsNormal));
    const int more = CallIsThemeBackgroundPartiallyTransparent(part) ? 1 : 0;
    return {margins.Left + more, margins.Top + more, margins.Right + more, margins.Bottom + more};
}

TColor TcxNative::ButtonGlyphColor(TcxButtonState state) const {
    const TColor fallback = TcxStandard::ButtonGlyphColor(state);
    const TdxThemePart part = ButtonPart(state);
    return part.Theme ? CallGetThemeColor(part, TMT_TEXTCOLOR, fallback) : fallback;
}

void TcxNative::PaintButton(TcxCanvas& canvas, const TRect& rect, const QString& caption,
                            TcxButtonState state, bool drawFrame, TColor faceColor, TColor textColor) const {
    const TdxThemePart part = ButtonPart(state);
    if (!Paint(canvas, rect, part))
        TcxStandard::PaintButton(canvas, rect, caption, state, drawFrame, faceColor, textColor);
    else if (!caption.isEmpty())
        CallDrawThemeText(part, canvas, caption, DT_CENTER | DT_VCENTER | DT_SINGLELINE, rect);
}

// Expand boxes

void TcxNative::PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const {
    if (Paint(canvas, rect, Part(totTreeView, TVP_GLYPH, expanded ? 2 : 1)))
        canvas.CutClipRect(rect);
    else
        TcxStandard::PaintExpandBox(canvas, rect, expanded, color);
}

int TcxNative::ExpandBoxSize() const {
    const int fallback = TcxStandard::ExpandBoxSize();
    return TrueSize(Part(totTreeView, TVP_GLYPH, 2), {fallback, fallback}).Width;
}

void TcxNative::PaintSmallExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor frameColor,
                                    TColor faceColor) const {
    if (AcquireThemeHandle(totTreeView))
        PaintExpandBox(canvas, rect, expanded, clDefault);
    else
        TcxStandard::PaintSmallExpandBox(canvas, rect, expanded, frameColor, faceColor);
}

int TcxNative::SmallExpandBoxSize() const {
    return AcquireThemeHandle(totTreeView) ? ExpandBoxSize() : TcxStandard::SmallExpandBoxSize();
}

void TcxNative::PaintGroupExpandButton(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                       TcxButtonState state) const {
    const int part = expanded ? EBP_NORMALGROUPCOLLAPSE : EBP_NORMALGROUPEXPAND;
    if (!Paint(canvas, rect, Part(totExplorerBar, part, HeaderStates[state])))
        TcxStandard::PaintGroupExpandButton(canvas, rect, expanded, state);
}

int TcxNative::GroupExpandButtonSize() const {
    const int fallback = TcxStandard::GroupExpandButtonSize();
    return TrueSize(Part(totExplorerBar, EBP_NORMALGROUPEXPAND, 1), {fallback, fallback}).Width;
}

bool TcxNative::GroupExpandButtonHit(const TRect& rect, TPoint point) const {
    const TdxThemePart part = Part(totExplorerBar, EBP_NORMALGROUPEXPAND, 1);
    return part.Theme ? CallGetThemeBackgroundRegion(part, Screen(), rect).contains(QPoint(point))
                      : TcxStandard::GroupExpandButtonHit(rect, point);
}

// Check boxes and radio buttons

// The theme draws the whole box.
int TcxNative::CheckBorderSize() const {
    return AcquireThemeHandle(totButton) ? 0 : TcxStandard::CheckBorderSize();
}

void TcxNative::PaintCheckFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const {
    if (!AcquireThemeHandle(totButton))
        TcxStandard::PaintCheckFrame(canvas, rect, state);
}

void TcxNative::PaintCheck(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool checked,
                           TColor color) const {
    if (!Paint(canvas, rect, MarkPart(BP_CHECKBOX, state, checked)))
        TcxStandard::PaintCheck(canvas, rect, state, checked, color);
}

TSize TcxNative::FilterCheckSize() const {
    return TrueSize(MarkPart(BP_CHECKBOX, cxbsNormal, true), TcxStandard::FilterCheckSize());
}

void TcxNative::PaintRadioGlyph(TcxCanvas& canvas, int x, int y, TcxButtonState state, bool checked,
                                bool focused, TColor background, bool emphasized) const {
    const TdxThemePart part = MarkPart(BP_RADIOBUTTON, state, checked);
    if (!part.Theme) {
        TcxStandard::Instance().PaintRadioGlyph(canvas, x, y, state, checked, focused, background,
                                                emphasized);
        return;
    }
    const TSize size = RadioGlyphSize();
    const TRect rect = TRect::Bounds(x, y, size.Width, size.Height);
    if (background != clDefault)
        canvas.FillColor(rect, background);
    Paint(canvas, rect, part);
}

TSize TcxNative::RadioGlyphSize() const {
    return TrueSize(MarkPart(BP_RADIOBUTTON, cxbsNormal, false), TcxStandard::RadioGlyphSize());
}

// Headers and footers

void TcxNative::PaintHeader(TcxCanvas& canvas, const TcxHeaderParams& header) const {
    const TdxThemePart part = Part(totHeader, HP_HEADERITEM, HeaderStates[header.State]);
    if (!Paint(canvas, header.Bounds, part)) {
        TcxStandard::PaintHeader(canvas, header);
        return;
    }
    TcxContentParams content = header.Content;
    const int shift = header.State == cxbsPressed ? 1 : 0;
    content.TextRect = content.TextRect.Moved(shift, shift);
    PaintThemeText(canvas, part, content);
}

int TcxNative::HeaderFrameWidth() const {
    const int fallback = TcxStandard::HeaderFrameWidth();
    const TdxThemePart part = Part(totHeader, HP_HEADERITEM, 1);
    if (!part.Theme)
        return fallback;
    const TInsets margins = Margins(part, fallback);
    return (margins.Left + margins.Top) / 2;
}

void TcxNative::PaintSortArrow(TcxCanvas& canvas, const TRect& rect, bool ascending) const {
    TcxUltraFlatLookAndFeelPainter::Instance().PaintSortArrow(canvas, rect, ascending);
}

TSize TcxNative::SortMarkSize() const {
    return TcxUltraFlatLookAndFeelPainter::Instance().SortMarkSize();
}

void TcxNative::PaintFooterCell(TcxCanvas& canvas, const TRect& rect, const TcxContentParams& content) const {
    const TdxThemePart part = Part(totTrackBar, TKP_TRACK, 1);
    if (!Paint(canvas, rect, part)) {
        TcxStandard::PaintFooterCell(canvas, rect, content);
        return;
    }
    TcxContentParams inside = content;
    inside.TextRect = FooterTextRect(rect);
    PaintThemeText(canvas, part, inside);
}

int TcxNative::FooterCellInset() const {
    const int fallback = TcxStandard::FooterCellInset();
    const TdxThemePart part = Part(totTrackBar, TKP_TRACK, 1);
    return part.Theme ? Margins(part, fallback).Left : fallback;
}

void TcxNative::PaintFooterFrame(TcxCanvas& canvas, const TRect& rect) const {
    const TdxThemePart part = Part(totEdit, 0, 0);
    if (part.Theme)
        CallDrawThemeEdge(part, canvas, rect, BDR_RAISEDINNER, BF_RECT);
    else
        TcxStandard::PaintFooterFrame(canvas, rect);
}

// The small buttons of filters and docked windows

void TcxNative::PaintCloseButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const {
    if (!Paint(canvas, rect, Part(totWindow, WP_SMALLCLOSEBUTTON, ItemStates[state])))
        TcxStandard::PaintCloseButton(canvas, rect, state);
}

TSize TcxNative::CloseButtonSize() const {
    constexpr int Room = 4; // around the theme's picture
    const TSize fallback = TcxStandard::CloseButtonSize();
    const TSize size =
        TrueSize(Part(totWindow, WP_SMALLCLOSEBUTTON, 1), {fallback.Width - Room, fallback.Height - Room});
    return {size.Width + Room, size.Height + Room};
}

void TcxNative::PaintFilterDropButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                      bool active) const {
    if (!Paint(canvas, rect, Part(totComboBox, CP_DROPDOWNBUTTON, ItemStates[state])))
        TcxStandard::PaintFilterDropButton(canvas, rect, state, active);
}

void TcxNative::PaintCrossButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const {
    if (!Paint(canvas, rect, ButtonPart(state))) {
        TcxStandard::PaintCrossButton(canvas, rect, state);
        return;
    }
    const int shift = state == cxbsDisabled ? 1 : 0;
    PaintCrossGlyph(canvas, rect.Inflated(-2, -2).Moved(shift, shift), state);
}

TSize TcxNative::PinButtonSize() const {
    return TrueSize(Part(totExplorerBar, EBP_HEADERPIN, 1), TcxStandard::PinButtonSize());
}

// The theme only has the picture of a lying pin (`off`). Turned to the left it is the pin that sticks.
void TcxNative::PaintPinButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool off,
                               TColor background) const {
    const TdxThemePart part = Part(totExplorerBar, EBP_HEADERPIN, HeaderStates[state]);
    if (!part.Theme) {
        TcxStandard::PaintPinButton(canvas, rect, state, off, background);
        return;
    }
    const TSize size = off ? rect.Size() : TSize{rect.Height(), rect.Width()};
    const Owned<TBitmap> pin = NewOwned<TBitmap>();
    pin->SetSizeToPaint(size.Width, size.Height);
    TcxCanvas pinCanvas(pin->Canvas());
    const TRect area{0, 0, size.Width, size.Height};
    pinCanvas.FillColor(area, background == clDefault ? clBtnFace : background);
    Paint(pinCanvas, area, part);
    DrawImage(canvas, rect.TopLeft(),
              off ? pin->FineImage() : pin->FineImage().transformed(QTransform().rotate(-90)));
}

// Tabs

namespace {

// Paints a tab above its page. An edge at which it touches another tab isn't seen, and only the selected tab
// reaches into the page.
void PaintTabItem(TcxCanvas& canvas, const TRect& rect, const TdxThemePart& part, bool hasLeft, bool hasRight,
                  bool selected) {
    const TRect item{rect.Left - (hasLeft ? 0 : 2), rect.Top, rect.Right + (hasRight ? 0 : 2),
                     rect.Bottom + (selected ? 1 : 0)};
    const TRect clip{rect.Left, rect.Top, rect.Right, rect.Bottom - (selected ? 0 : 1)};
    Paint(canvas, item, part, &clip);
}

QImage Transposed(const QImage& image) {
    return image.transformed(QTransform(0, 1, 1, 0, 0, 0));
}

// Paints a tab beside its page: like one above it, mirrored along the diagonal.
void PaintSideTabItem(TcxCanvas& canvas, const TRect& rect, const TdxThemePart& part, bool hasTop,
                      bool hasBottom, bool selected) {
    const Owned<TBitmap> picture = NewOwned<TBitmap>();
    picture->SetSizeToPaint(rect.Width(), rect.Height());
    const TRect area{0, 0, rect.Width(), rect.Height()};
    picture->Canvas().CopyRect(area, canvas.Wrapped(), rect);
    picture->SetImage(Transposed(picture->FineImage()));
    TcxCanvas pictureCanvas(picture->Canvas());
    PaintTabItem(pictureCanvas, {0, 0, rect.Height(), rect.Width()}, part, hasTop, hasBottom, selected);
    DrawImage(canvas, rect.TopLeft(), Transposed(picture->FineImage()));
}

} // namespace

void TcxNative::PaintTab(TcxCanvas& canvas, const TcxTabParams& tab) const {
    const TdxThemePart part = Part(totTab, TABP_TABITEM, ItemStates[tab.State]);
    if (!part.Theme || tab.Bounds.Empty())
        return;
    const bool selected = tab.State == cxbsPressed;
    if (tab.Vertical)
        PaintSideTabItem(canvas, tab.Bounds, part, tab.Borders & bTop, tab.Borders & bBottom, selected);
    else
        PaintTabItem(canvas, tab.Bounds, part, tab.Borders & bLeft, tab.Borders & bRight, selected);

    TcxContentParams content;
    content.TextRect = tab.Bounds;
    content.TextRect.Bottom -= selected ? 2 : 0;
    content.AlignHorz = taCenter;
    content.Text = tab.Text;
    content.Font = tab.Font;
    content.TextColor = tab.TextColor;
    PaintThemeText(canvas, part, content);
}

void TcxNative::PaintTabEdge(TcxCanvas& canvas, const TRect& rect, TcxSide side, TcxBorders borders,
                             bool vertical) const {
    if (!AcquireThemeHandle(totTab))
        TcxStandard::PaintTabEdge(canvas, rect, side, borders, vertical);
}

// The near edge of a page whose other edges lie outside of the strip.
void TcxNative::PaintTabStrip(TcxCanvas& canvas, const TRect& rect, TcxBorders borders, bool vertical) const {
    constexpr int Depth = 10;
    const TdxThemePart part = Part(totTab, TABP_PANE, 0);
    if (!part.Theme) {
        TcxStandard::PaintTabStrip(canvas, rect, borders, vertical);
        return;
    }
    const TRect content = CallGetThemeBackgroundContentRect(part, canvas, rect, rect);
    TRect page = rect;
    page.Right += vertical ? Depth : rect.Width() - content.Width();
    page.Bottom += vertical ? rect.Height() - content.Height() : Depth;
    Paint(canvas, page, part, &rect);
}

bool TcxNative::NativeTabInset(bool) const {
    return AcquireThemeHandle(totTab);
}

bool TcxNative::NativeTabSideInset(TcxSide) const {
    return AcquireThemeHandle(totTab);
}

// Indicators and scroll bars

void TcxNative::PaintIndicatorItem(TcxCanvas& canvas, const TRect& rect, TcxIndicatorGlyph kind, TColor color,
                                   const TcxDrawBackground& onDrawBackground) const {
    TcxFlatLookAndFeelPainter::Instance().PaintIndicatorItem(canvas, rect, kind, color, onDrawBackground);
}

void TcxNative::PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                                   TcxButtonState state) const {
    if (!AcquireThemeHandle(totScrollBar)) {
        TcxStandard::PaintScrollBarPart(canvas, horizontal, rect, part, state);
        return;
    }
    if (rect.Empty())
        return;
    const auto paint = [&](int number, int themeState) {
        Paint(canvas, rect, Part(totScrollBar, number, themeState));
    };
    switch (part) {
    case spNone:
        break;
    case spLineUp:
    case spLineDown:
        PaintArrowButton(canvas, rect, state, ScrollBarArrow(horizontal, part), true);
        break;
    case spThumb:
        paint(horizontal ? SBP_THUMBBTNHORZ : SBP_THUMBBTNVERT, ItemStates[state]);
        paint(horizontal ? SBP_GRIPPERHORZ : SBP_GRIPPERVERT, 0);
        break;
    case spPageUp:
        paint(horizontal ? SBP_LOWERTRACKHORZ : SBP_LOWERTRACKVERT, ItemStates[state]);
        break;
    case spPageDown:
        paint(horizontal ? SBP_UPPERTRACKHORZ : SBP_UPPERTRACKVERT, ItemStates[state]);
        break;
    }
}
