#include "InterimViewer.h"

#include "Input.h"
#include "Metrics.h"
#include "Numbers.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <QRegularExpression>
#include <QTextBlock>
#include <QTextDocument>

namespace {

constexpr int LineHeight = 16;
constexpr int Margin = 6;

// The text is all there is: pictures and style sheets are neither fetched nor read.
class TTextOnly : public QTextDocument {
    QVariant loadResource(int type, const QUrl&) override {
        return type == ImageResource ? QVariant(QImage(1, 1, QImage::Format_ARGB32)) : QVariant(QByteArray());
    }
};

// What stands in for the fonts that forms name.
QString FontFamily(const QString& name) {
    if (name == "Times New Roman")
        return "Liberation Serif";
    return name == "Courier New" ? "Liberation Mono" : "DejaVu Sans Condensed";
}

} // namespace

THTMLViewer::THTMLViewer() : Document_(std::make_unique<TTextOnly>()) {}
THTMLViewer::~THTMLViewer() = default;

void THTMLViewer::Create(TComponent* owner) {
    TInputControl::Create(owner);
    const auto addBar = [this](TScrollBarKind kind) {
        auto* bar = New<TScrollBar>(this);
        bar->SetKind(kind);
        bar->SetVisible(false);
        bar->SetTabStop(false);
        bar->SmallChange = LineHeight;
        bar->OnChange = [this](QObject*) { Invalidate(); };
        bar->SetParent(this);
        return bar;
    };
    VerticalBar_ = addBar(sbVertical);
    HorizontalBar_ = addBar(sbHorizontal);
    SetBounds(0, 0, 150, 150);
}

void THTMLViewer::SetBorderStyle(THTMLBorderStyle style) {
    BorderStyle_ = style;
    LayoutDocument();
}

// Loading

void THTMLViewer::LoadFromLines(const QStringList& lines, const QString& reference) {
    QFont font(FontFamily(DefFontName));
    font.setPixelSize(MulDiv(DefFontSize, 96, 72));
    font.setHintingPreference(QFont::PreferFullHinting);
    font.setStyleStrategy(QFont::StyleStrategy(QFont::PreferAntialias | QFont::NoSubpixelAntialias));
    const qreal width = Document_->textWidth();
    Document_ = std::make_unique<TTextOnly>(); // the old text would be laid out again at every setting
    Document_->setUndoRedoEnabled(false);
    Document_->setTextWidth(width);
    Document_->setDefaultFont(font);
    Document_->setDocumentMargin(Margin);
    Document_->setDefaultStyleSheet(QStringLiteral("a { color: #0000ff; }"
                                                   "pre { font-family: '%1'; }"
                                                   "table { border-collapse: collapse; border-style: solid;"
                                                   "        border-color: #808080; }"
                                                   "td { padding: 2px; }")
                                        .arg(FontFamily(DefPreFontName)));

    // Rows without cells take no room, and the end of a line that a break has ended already is no second
    // break, not even in preformatted text.
    static const QRegularExpression emptyRow("<tr>\\s*</tr>", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression endAfterBreak("(?<=<br>)\n", QRegularExpression::CaseInsensitiveOption);
    Document_->setHtml(lines.join('\n').remove(emptyRow).remove(endAfterBreak));
    LayoutDocument();
    ScrollTo(0);
    HorizontalBar_->SetPosition(0);
    if (const qsizetype anchor = reference.indexOf('#'); anchor >= 0)
        ScrollToAnchor(reference.mid(anchor + 1));
    Invalidate();
}

// A scroll bar takes room, which may make the other one necessary. A long text has its bar already, so that
// it is laid out no more than once.
void THTMLViewer::LayoutDocument() {
    const auto isNeeded = [this](TScrollBar* bar) {
        Document_->setTextWidth(ViewRect().Width());
        const QSizeF size = Document_->size();
        return bar == VerticalBar_ ? size.height() > ViewRect().Height() : size.width() > ViewRect().Width();
    };
    VerticalBar_->SetVisible(true);
    HorizontalBar_->SetVisible(false);
    VerticalBar_->SetVisible(isNeeded(VerticalBar_));
    HorizontalBar_->SetVisible(isNeeded(HorizontalBar_));
    VerticalBar_->SetVisible(VerticalBar_->Visible() || isNeeded(VerticalBar_));

    const TRect view = ViewRect();
    const QSize size = Document_->size().toSize();
    const int barSize = Metrics().ScrollBarSize;
    const auto place = [](TScrollBar* bar, const TRect& bounds, int length, int page) {
        bar->SetBounds(bounds.Left, bounds.Top, bounds.Width(), bounds.Height());
        bar->SetParams(bar->Position(), {0, length - 1, page});
        bar->LargeChange = page - LineHeight;
    };
    place(VerticalBar_, TRect::Bounds(view.Right, view.Top, barSize, view.Height()), size.height(),
          view.Height());
    place(HorizontalBar_, TRect::Bounds(view.Left, view.Bottom, view.Width(), barSize), size.width(),
          view.Width());
    Invalidate();
}

TRect THTMLViewer::ViewRect() const {
    const int border = BorderStyle_ == htNone ? 0 : 1;
    TRect rect = ClientRect().Inflated(-border, -border);
    if (VerticalBar_->Visible())
        rect.Right -= Metrics().ScrollBarSize;
    if (HorizontalBar_->Visible())
        rect.Bottom -= Metrics().ScrollBarSize;
    return rect;
}

void THTMLViewer::Resize() {
    LayoutDocument();
    TInputControl::Resize();
}

void THTMLViewer::ScrollTo(int y) {
    VerticalBar_->SetPosition(y);
}

bool THTMLViewer::ScrollToAnchor(const QString& name) {
    const auto isNamed = [&name](const QTextCharFormat& format) {
        return format.anchorNames().contains(name);
    };
    const auto scrollTo = [this](const QTextBlock& block, int position) {
        const qreal top = Document_->documentLayout()->blockBoundingRect(block).top();
        ScrollTo(int(top + block.layout()->lineForTextPosition(position).y()) - Margin);
        return true;
    };
    for (QTextBlock block = Document_->begin(); block.isValid(); block = block.next()) {
        if (isNamed(block.charFormat()))
            return scrollTo(block, 0);
        for (auto part = block.begin(); !part.atEnd(); ++part)
            if (isNamed(part.fragment().charFormat()))
                return scrollTo(block, part.fragment().position() - block.position());
    }
    return false;
}

// Painting

void THTMLViewer::Paint() {
    const TRect view = ViewRect();
    Canvas().Brush.SetColor(DefBackground);
    Canvas().FillRect(ClientRect());
    if (BorderStyle_ == htSingle || (BorderStyle_ == htFocused && Focused())) {
        Canvas().Brush.SetColor(clBtnShadow);
        Canvas().FrameRect(ClientRect());
    }

    const auto painter = PaintContext().Painter(view);
    const QPoint scrolled(HorizontalBar_->Position() - view.Left, VerticalBar_->Position() - view.Top);
    painter->translate(-scrolled);
    QAbstractTextDocumentLayout::PaintContext context;
    context.clip = QRect(view).translated(scrolled);
    context.palette.setColor(QPalette::Text, ToQColor(clBtnText));
    Document_->documentLayout()->draw(painter.get(), context);
}

void THTMLViewer::WMSetFocus(TMessage& message) {
    Invalidate();
    TInputControl::WMSetFocus(message);
}

void THTMLViewer::WMKillFocus(TMessage& message) {
    Invalidate();
    TInputControl::WMKillFocus(message);
}

// Links

QString THTMLViewer::LinkAt(int x, int y) const {
    const TRect view = ViewRect();
    if (!view.Contains({x, y}))
        return {};
    return Document_->documentLayout()->anchorAt(
        QPointF(x - view.Left + HorizontalBar_->Position(), y - view.Top + VerticalBar_->Position()));
}

void THTMLViewer::MouseMove(TShiftState shift, int x, int y) {
    SetCursor(LinkAt(x, y).isEmpty() ? crDefault : crHandPoint);
    TInputControl::MouseMove(shift, x, y);
}

void THTMLViewer::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    PressedLink_ = button == mbLeft ? LinkAt(x, y) : QString();
    TInputControl::MouseDown(button, shift, x, y);
}

void THTMLViewer::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TInputControl::MouseUp(button, shift, x, y);
    if (guard.Fired() || button != mbLeft)
        return;
    const QString link = std::exchange(PressedLink_, {});
    if (!link.isEmpty() && link == LinkAt(x, y))
        FollowLink(link);
}

void THTMLViewer::FollowLink(const QString& link) {
    const DestroyGuard guard(this);
    bool handled = false;
    OnHotSpotClick(this, link, handled);
    if (!guard.Fired() && !handled && link.startsWith('#'))
        ScrollToAnchor(link.mid(1));
}

// Scrolling

bool THTMLViewer::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    static constexpr int Notch = 120;
    if (TInputControl::DoMouseWheel(shift, delta, screenPoint))
        return true;
    ScrollTo(VerticalPosition() - delta * Metrics().WheelScrollLines * LineHeight / Notch);
    return VerticalBar_->Visible();
}

void THTMLViewer::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS;
}

void THTMLViewer::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TInputControl::KeyDown(key, shift);
    if (guard.Fired())
        return;
    switch (key) {
    case VK_UP:
        return ScrollTo(VerticalPosition() - LineHeight);
    case VK_DOWN:
        return ScrollTo(VerticalPosition() + LineHeight);
    case VK_LEFT:
        return HorizontalBar_->SetPosition(HorizontalBar_->Position() - LineHeight);
    case VK_RIGHT:
        return HorizontalBar_->SetPosition(HorizontalBar_->Position() + LineHeight);
    case VK_PRIOR:
        return ScrollTo(VerticalPosition() - VerticalBar_->LargeChange);
    case VK_NEXT:
        return ScrollTo(VerticalPosition() + VerticalBar_->LargeChange);
    case VK_HOME:
        return ScrollTo(0);
    case VK_END:
        return ScrollTo(VerticalBar_->Max());
    }
}
