#include "cxPlainStyles.h"

#include "Edges.h"
#include "TextLayout.h"
#include "cxGraphics.h"
#include "dxThemeConsts.h"

#include <QPainter>
#include <QPainterPath>

namespace {

constexpr int Done = 0;
constexpr int Refused = 1;

// Colours

TColor Blend(TColor from, TColor to, int percent) {
    const QColor a = ToQColor(from);
    const QColor b = ToQColor(to);
    const auto mix = [percent](int x, int y) { return x + (y - x) * percent / 100; };
    return RGB(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue()));
}

TColor Accent() {
    return Blend(clHighlight, clWindow, 20);
}
TColor Face() {
    return Blend(clBtnFace, clWindow, 55);
}
TColor Line() {
    return Blend(clBtnFace, clBtnText, 28);
}
TColor FaintLine() {
    return Blend(clBtnFace, clBtnText, 12);
}
TColor Glyph() {
    return Blend(clBtnText, clBtnFace, 25);
}

// Most parts number their states like this, with more of their own behind.
enum TState { Normal = 1, Hot, Pressed, Disabled, Focused };

struct TLook {
    TColor Fill;
    TColor Border;
};

TLook LookOf(int state, TColor idle) {
    switch (state) {
    case Hot:
        return {Blend(clWindow, clHighlight, 12), Accent()};
    case Pressed:
        return {Blend(clWindow, clHighlight, 28), Accent()};
    case Disabled:
        return {clBtnFace, FaintLine()};
    case Focused:
        return {idle, Accent()};
    default:
        return {idle, Line()};
    }
}

TColor GlyphColor(int state) {
    return state == Disabled ? Line() : state == Pressed ? TColor(clBtnText) : Glyph();
}

// Shapes

void PaintBox(TcxCanvas& canvas, const TRect& rect, const TLook& look) {
    canvas.FillColor(rect, look.Fill);
    canvas.PaintFrameSides(rect, look.Border);
}

// Lines that run smoothly through points around the middle of a rectangle.
void PaintStroke(TcxCanvas& canvas, const TRect& rect, std::initializer_list<QPointF> points, TColor color,
                 double width = 1.5) {
    const auto painter = canvas.DeviceContext().Painter(rect);
    painter->setRenderHint(QPainter::Antialiasing);
    painter->translate((rect.Left + rect.Right) / 2.0, (rect.Top + rect.Bottom) / 2.0);
    painter->setPen(QPen(ToQColor(color), width, Qt::SolidLine, Qt::RoundCap, Qt::MiterJoin));
    painter->drawPolyline(points.begin(), int(points.size()));
}

enum class TWay { Up, Down, Left, Right };

void PaintChevron(TcxCanvas& canvas, const TRect& rect, TWay way, TColor color) {
    const double half = std::clamp(std::min(rect.Width(), rect.Height()) / 4, 2, 4);
    const double deep = half / 2;
    switch (way) {
    case TWay::Up:
        return PaintStroke(canvas, rect, {{-half, deep}, {0, -deep}, {half, deep}}, color);
    case TWay::Down:
        return PaintStroke(canvas, rect, {{-half, -deep}, {0, deep}, {half, -deep}}, color);
    case TWay::Left:
        return PaintStroke(canvas, rect, {{deep, -half}, {-deep, 0}, {deep, half}}, color);
    case TWay::Right:
        return PaintStroke(canvas, rect, {{-deep, -half}, {deep, 0}, {-deep, half}}, color);
    }
}

void PaintCross(TcxCanvas& canvas, const TRect& rect, TColor color) {
    constexpr double Half = 3;
    PaintStroke(canvas, rect, {{-Half, -Half}, {Half, Half}}, color);
    PaintStroke(canvas, rect, {{-Half, Half}, {Half, -Half}}, color);
}

void PaintDisc(TcxCanvas& canvas, const TRect& rect, const TLook& look) {
    const auto painter = canvas.DeviceContext().Painter(rect);
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(ToQColor(look.Border));
    painter->setBrush(ToQColor(look.Fill));
    painter->drawEllipse(QRectF(rect.Left + 0.5, rect.Top + 0.5, rect.Width() - 1, rect.Height() - 1));
}

TRect Centered(const TRect& rect, TSize size) {
    return TRect::Bounds(rect.Left + (rect.Width() - size.Width) / 2,
                         rect.Top + (rect.Height() - size.Height) / 2, size.Width, size.Height);
}

// Parts, class by class

constexpr TSize MarkSize{13, 13};

void PaintCheckMark(TcxCanvas& canvas, const TRect& rect, int state) {
    const int own = (state - 1) % 4 + 1;
    const int value = (state - 1) / 4; // unchecked, checked, neither
    const TRect box = Centered(rect, MarkSize);
    const TColor mark = own == Disabled ? Line() : Accent();
    PaintBox(canvas, box, LookOf(own, clWindow));
    if (value == 1)
        PaintStroke(canvas, box, {{-3, 0}, {-1, 2.5}, {3.5, -2.5}}, mark, 2);
    else if (value == 2)
        canvas.FillColor(box.Inflated(-3, -3), mark);
}

void PaintRadioMark(TcxCanvas& canvas, const TRect& rect, int state) {
    const int own = (state - 1) % 4 + 1;
    const TRect disc = Centered(rect, MarkSize);
    PaintDisc(canvas, disc, LookOf(own, clWindow));
    if (state > 4) {
        const TColor mark = own == Disabled ? Line() : Accent();
        PaintDisc(canvas, disc.Inflated(-4, -4), {mark, mark});
    }
}

void PaintButton(TcxCanvas& canvas, int part, int state, const TRect& rect) {
    switch (part) {
    case BP_RADIOBUTTON:
        return PaintRadioMark(canvas, rect, state);
    case BP_CHECKBOX:
        return PaintCheckMark(canvas, rect, state);
    case BP_GROUPBOX:
        return canvas.PaintFrameSides(rect, FaintLine());
    default:
        return PaintBox(canvas, rect, LookOf(state, Face()));
    }
}

void PaintComboBox(TcxCanvas& canvas, int, int state, const TRect& rect) {
    PaintBox(canvas, rect, LookOf(state, Face()));
    PaintChevron(canvas, rect, TWay::Down, GlyphColor(state));
}

void PaintEdit(TcxCanvas& canvas, int, int state, const TRect& rect) {
    TLook look = LookOf(state, clWindow);
    if (state == Hot)
        look = {clWindow, Glyph()};
    PaintBox(canvas, rect, look);
}

// A button that shows only its glyph until the mouse is over it.
void PaintBareButton(TcxCanvas& canvas, int state, const TRect& rect) {
    if (state == Hot || state == Pressed)
        canvas.FillColor(rect, LookOf(state, clBtnFace).Fill);
}

void PaintExplorerBar(TcxCanvas& canvas, int part, int state, const TRect& rect) {
    PaintBareButton(canvas, state, rect);
    if (part == EBP_HEADERPIN) { // lies, its point to the left
        const TColor color = GlyphColor(state);
        PaintStroke(canvas, rect, {{-5.5, 0.5}, {-1.5, 0.5}}, color, 1);
        PaintStroke(canvas, rect, {{-1.5, -2.5}, {-1.5, 3.5}}, color, 1);
        PaintStroke(canvas, rect, {{-1.5, -1.5}, {3.5, -1.5}, {3.5, 2.5}, {-1.5, 2.5}}, color, 1);
        return;
    }
    const int shift = 2;
    const TWay way = part == EBP_NORMALGROUPCOLLAPSE ? TWay::Up : TWay::Down;
    PaintChevron(canvas, rect.Moved(0, -shift), way, GlyphColor(state));
    PaintChevron(canvas, rect.Moved(0, shift), way, GlyphColor(state));
}

void PaintHeader(TcxCanvas& canvas, int, int state, const TRect& rect) {
    canvas.FillColor(rect, LookOf(state, Face()).Fill);
    canvas.PaintFrameSides(rect, FaintLine(), 1, bRight);
    canvas.PaintFrameSides(rect, Line(), 1, bBottom);
}

void PaintListView(TcxCanvas& canvas, int, int, const TRect& rect) {
    PaintBox(canvas, rect, {clWindow, Line()});
}

void PaintProgress(TcxCanvas& canvas, int part, int, const TRect& rect) {
    if (part == PP_CHUNK || part == PP_CHUNKVERT)
        canvas.FillColor(rect, Accent());
    else
        PaintBox(canvas, rect, {Face(), Line()});
}

void PaintScrollBar(TcxCanvas& canvas, int part, int state, const TRect& rect) {
    const TColor track = Blend(clBtnFace, clWindow, 35);
    switch (part) {
    case SBP_ARROWBTN: {
        const int own = (state - 1) % 4 + 1;
        canvas.FillColor(rect, own == Normal || own == Disabled ? track : LookOf(own, track).Fill);
        PaintChevron(canvas, rect, TWay((state - 1) / 4), GlyphColor(own));
        break;
    }
    case SBP_THUMBBTNHORZ:
    case SBP_THUMBBTNVERT: {
        canvas.FillColor(rect, track);
        const int darkness = state == Disabled ? 8 : state == Hot ? 38 : state == Pressed ? 50 : 26;
        const bool vertical = part == SBP_THUMBBTNVERT;
        canvas.FillColor(rect.Inflated(vertical ? -2 : 0, vertical ? 0 : -2),
                         Blend(clBtnFace, clBtnText, darkness));
        break;
    }
    case SBP_GRIPPERHORZ:
    case SBP_GRIPPERVERT:
        break;
    case SBP_SIZEBOX:
        for (int row = 0; row < 3; ++row)
            for (int dot = 0; dot <= row; ++dot)
                canvas.FillColor(TRect::Bounds(rect.Right - 4 - 4 * dot, rect.Bottom - 12 + 4 * row, 2, 2),
                                 Line());
        break;
    default:
        canvas.FillColor(rect, state == Pressed ? Blend(track, clBtnText, 15) : track);
    }
}

void PaintSpin(TcxCanvas& canvas, int part, int state, const TRect& rect) {
    constexpr TWay Ways[] = {TWay::Up, TWay::Down, TWay::Right, TWay::Left};
    PaintBox(canvas, rect, LookOf(state, Face()));
    PaintChevron(canvas, rect, Ways[part - SPNP_UP], GlyphColor(state));
}

// A page has the colour of the forms, so that what stands on it need not know of the theme.
void PaintTab(TcxCanvas& canvas, int part, int state, const TRect& rect) {
    if (part == TABP_PANE) {
        PaintBox(canvas, rect, {clBtnFace, Line()});
        return;
    }
    const bool selected = state == Pressed;
    const TColor idle = Blend(clBtnFace, clBtnText, 6);
    canvas.FillColor(rect, selected ? TColor(clBtnFace) : state == Hot ? LookOf(Hot, idle).Fill : idle);
    canvas.PaintFrameSides(rect, Line(), 1, bLeft | bTop | bRight);
    if (selected)
        canvas.PaintFrameSides(rect, Accent(), 2, bTop);
}

void PaintTrackBar(TcxCanvas& canvas, int part, int state, const TRect& rect) {
    constexpr int DisabledThumb = 5; // 4: with the focus
    if (part == TKP_TRACK || part == TKP_TRACKVERT)
        PaintBox(canvas, rect, {Face(), FaintLine()});
    else if (part == TKP_TICS || part == TKP_TICSVERT)
        canvas.FillColor(rect, Line());
    else if (state == DisabledThumb)
        canvas.FillColor(rect, Line());
    else
        canvas.FillColor(rect,
                         state == Normal ? Accent() : Blend(clHighlight, clWindow, state == Hot ? 40 : 0));
}

void PaintTreeView(TcxCanvas& canvas, int, int state, const TRect& rect) {
    const bool expanded = state == 2;
    const TRect box = Centered(rect, {std::min(rect.Width(), 11), std::min(rect.Height(), 11)});
    PaintBox(canvas, box, {clWindow, Line()});
    const TRect sign = box.Inflated(-3, -3);
    const int middle = sign.Height() / 2;
    canvas.FillColor({sign.Left, sign.Top + middle, sign.Right, sign.Top + middle + 1}, Glyph());
    if (!expanded)
        canvas.FillColor({sign.Left + middle, sign.Top, sign.Left + middle + 1, sign.Bottom}, Glyph());
}

void PaintWindow(TcxCanvas& canvas, int, int state, const TRect& rect) {
    PaintBareButton(canvas, state, rect);
    PaintCross(canvas, rect, GlyphColor(state));
}

const struct {
    const char* Name;
    void (*Paint)(TcxCanvas& canvas, int part, int state, const TRect& rect);
} Classes[] = {
    {"Button", PaintButton},     {"ComboBox", PaintComboBox},
    {"Edit", PaintEdit},         {"ExplorerBar", PaintExplorerBar},
    {"Header", PaintHeader},     {"ListView", PaintListView},
    {"Progress", PaintProgress}, {"ScrollBar", PaintScrollBar},
    {"Spin", PaintSpin},         {"Tab", PaintTab},
    {"TrackBar", PaintTrackBar}, {"TreeView", PaintTreeView},
    {"Window", PaintWindow},
};

bool Is(HTHEME theme, void (*paint)(TcxCanvas&, int, int, const TRect&)) {
    return Classes[theme - 1].Paint == paint;
}

} // namespace

HTHEME TcxPlainStyles::OpenThemeData(HWND, const QString& classList) {
    for (const QString& name : classList.split(';'))
        for (size_t i = 0; i < std::size(Classes); ++i)
            if (name.compare(QLatin1String(Classes[i].Name), Qt::CaseInsensitive) == 0)
                return HTHEME(i + 1);
    return NoTheme;
}

// Drawing

int TcxPlainStyles::DrawThemeBackground(HTHEME theme, TCanvas& canvas, int part, int state, const TRect& rect,
                                        const TRect* clip) {
    if (rect.Empty())
        return Done;
    TcxCanvas target(canvas);
    std::optional<TcxClipScope> scope;
    if (clip) {
        scope.emplace(target);
        target.NarrowClipRect(*clip);
    }
    const TBrush brush = canvas.Brush;
    Classes[theme - 1].Paint(target, part, state, rect);
    canvas.Brush = brush;
    return Done;
}

int TcxPlainStyles::DrawThemeEdge(HTHEME, TCanvas& canvas, int, int, const TRect& rect, quint32,
                                  quint32 flags, TRect* content) {
    const TBrush brush = canvas.Brush;
    TcxCanvas(canvas).PaintFrameSides(rect, FaintLine(), 1, TcxBorders(int(flags & BF_RECT)));
    canvas.Brush = brush;
    if (content)
        *content = rect.Inflated(-1, -1);
    return Done;
}

// Push buttons and disabled parts have text colours of their own, others that of the canvas.
int TcxPlainStyles::DrawThemeText(HTHEME theme, TCanvas& canvas, int part, int state, const QString& text,
                                  quint32 textFlags, quint32, const TRect& rect) {
    const TBrushStyle style = canvas.Brush.Style();
    const TColor color = canvas.Font().Color();
    canvas.Brush.SetStyle(bsClear);
    if (Is(theme, PaintButton) || state == Disabled) {
        TColor own = color;
        GetThemeColor(theme, part, state, TMT_TEXTCOLOR, own);
        canvas.Font().SetColor(own);
    }
    DrawText(canvas, text, rect, textFlags);
    canvas.Font().SetColor(color);
    canvas.Brush.SetStyle(style);
    return Done;
}

// Forms have one colour.
int TcxPlainStyles::DrawThemeParentBackground(HWND, TCanvas& canvas, const TRect* rect) {
    const TBrush brush = canvas.Brush;
    canvas.Brush.SetColor(clBtnFace);
    if (rect)
        canvas.FillRect(*rect);
    else
        canvas.FillRegion(canvas.Context().ClipRegion());
    canvas.Brush = brush;
    return Done;
}

// Questions

bool TcxPlainStyles::IsThemeBackgroundPartiallyTransparent(HTHEME theme, int part, int) {
    return (Is(theme, PaintButton) && (part == BP_RADIOBUTTON || part == BP_GROUPBOX)) ||
           Is(theme, PaintExplorerBar) || Is(theme, PaintWindow);
}

int TcxPlainStyles::GetThemeBackgroundContentRect(HTHEME theme, TCanvas&, int part, int, const TRect& bounds,
                                                  TRect& content) {
    const int inset = Is(theme, PaintButton) && part == BP_PUSHBUTTON ? 2 : 1;
    content = bounds.Inflated(-inset, -inset);
    return Done;
}

int TcxPlainStyles::GetThemeBackgroundRegion(HTHEME, TCanvas&, int, int, const TRect& rect, QRegion& region) {
    region = QRect(rect);
    return Done;
}

int TcxPlainStyles::GetThemePartSize(HTHEME theme, TCanvas&, int part, int, const TRect*, TThemeSize,
                                     TSize& size) {
    const struct {
        void (*Class)(TcxCanvas&, int, int, const TRect&);
        int Part; // 0: all others
        TSize Size;
    } sizes[] = {
        {PaintButton, BP_RADIOBUTTON, MarkSize},
        {PaintButton, BP_CHECKBOX, MarkSize},
        {PaintExplorerBar, EBP_HEADERPIN, {16, 14}},
        {PaintExplorerBar, 0, {17, 17}},
        {PaintScrollBar, SBP_GRIPPERHORZ, {8, 8}},
        {PaintScrollBar, SBP_GRIPPERVERT, {8, 8}},
        {PaintScrollBar, SBP_SIZEBOX, {14, 14}},
        {PaintTreeView, 0, {11, 11}},
        {PaintWindow, 0, {13, 13}},
    };
    for (const auto& entry : sizes)
        if (Is(theme, entry.Class) && (entry.Part == 0 || entry.Part == part)) {
            size = entry.Size;
            return Done;
        }
    return Refused;
}

int TcxPlainStyles::GetThemeColor(HTHEME theme, int part, int state, int property, TColor& color) {
    if (Is(theme, PaintButton) && part == BP_GROUPBOX && state == 2) // 2 is disabled here, not hot
        state = Disabled;
    const TLook look = LookOf(state, Is(theme, PaintEdit) ? TColor(clWindow) : Face());
    switch (property) {
    case TMT_COLOR:
    case TMT_FILLCOLOR:
        color = look.Fill;
        return Done;
    case TMT_BORDERCOLOR:
        color = look.Border;
        return Done;
    case TMT_TEXTCOLOR:
        color = state == Disabled ? Blend(clBtnText, clBtnFace, 55) : TColor(clBtnText);
        return Done;
    default:
        return Refused;
    }
}
