#include "ClearImage.h"
#include "FormControls.h"
#include "Guards.h"
#include "Htmlview.h"
#include "ImageObjects.h"
#include "Input.h"
#include "Metrics.h"
#include "PaintPanel.h"

#include <QPainter>
#include <QScopeGuard>

namespace {

constexpr int StillZone = 20; // around the point where the middle button was pressed

// Over the document while the middle button's scrolling goes on
constexpr TCursor crScrollWaits{3};
constexpr TCursor crScrollsUp{4};
constexpr TCursor crScrollsDown{5};

// A dot with an arrow on either side, or on one
QImage ScrollPointer(bool up, bool down) {
    QImage image = ClearImage(32, 32);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::white, 1));
    painter.setBrush(Qt::black);
    painter.drawEllipse(QPointF(16, 16), 3, 3);
    if (up)
        painter.drawPolygon(QPolygonF({{16, 4}, {22, 10.5}, {10, 10.5}}));
    if (down)
        painter.drawPolygon(QPolygonF({{16, 28}, {22, 21.5}, {10, 21.5}}));
    return image;
}

void AddScrollCursors() {
    AddCursor(crScrollWaits, ScrollPointer(true, true), {16, 16});
    AddCursor(crScrollsUp, ScrollPointer(true, false), {16, 16});
    AddCursor(crScrollsDown, ScrollPointer(false, true), {16, 16});
}

bool IsWordCharacter(QChar c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c.unicode() >= 192;
}

// The address of a picture's link may end with the point under the mouse.
bool IsSameLink(const TLinkHit& a, const TLinkHit& b) {
    return a.Control == b.Control && (a.Link.LinkNumber == b.Link.LinkNumber ||
                                      (a.Link.Url == b.Link.Url && a.Link.Target == b.Link.Target));
}

} // namespace

// Pressing

void THTMLViewer::PanelMouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const TPageGuard page(*this);
    PressedPage_ = Page_;
    FollowedLink_.reset();
    Press_.reset();
    const bool endsScrolling = MiddleButtonMode_;
    if (endsScrolling)
        EndMiddleButtonMode();
    else
        NotePress(button, x, y);
    MouseDown(button, shift, x, y);
    if (!page.Fired() && CanFocus())
        SetFocus();
    if (page.Fired() || Formatting_ || endsScrolling)
        return;
    if (button == mbMiddle) {
        MiddleButtonMode_ = true;
        MiddleButtonY_ = y;
        AddScrollCursors();
        Panel_->SetCursor(crScrollWaits);
    } else if (button == mbLeft) {
        Selecting_ = true;
        MouseDownPosition_ = Document().CaretAt(InDocument(x, y)).Position;
        if (MouseDownPosition_ >= 0 && shift.testFlag(ssShift)) {
            Select(std::min(CaretPosition_, MouseDownPosition_),
                   std::max(CaretPosition_, MouseDownPosition_));
            MouseDownPosition_ = CaretPosition_; // the mouse moves the other end
        } else if (MouseDownPosition_ >= 0) {
            Select(MouseDownPosition_, MouseDownPosition_);
            CaretPosition_ = MouseDownPosition_;
        }
        Document().PressActiveImage(true);
    }
}

void THTMLViewer::NotePress(TMouseButton button, int x, int y) {
    if (Formatting_)
        return;
    const TPoint point = InDocument(x, y);
    Press_ = std::make_unique<TPress>(TPress{
        button, {x, y}, Document().HitLink(point), Document().HitObject(point), WordAtPoint(x, y).Text});
}

void THTMLViewer::NoteMove(int x, int y) {
    const auto isFar = [](int a, int b) { return std::abs(a - b) >= Metrics().DragThreshold; };
    if (Press_ && (isFar(x, Press_->Point.X) || isFar(y, Press_->Point.Y)))
        Press_->HasMoved = true;
}

bool THTMLViewer::MayBeClick() const {
    return Press_ && !Press_->HasMoved && (Press_->Link.Link.IsLink() || Press_->Link.Control);
}

// Who clicks quickly on "next" means each page. What else lies there in the next page isn't meant.
bool THTMLViewer::IsNextClick(int x, int y) const {
    return PressedPage_ != Page_ && FollowedLink_ && !Formatting_ &&
           IsSameLink({.Link = *FollowedLink_}, Document().HitLink(InDocument(x, y)));
}

void THTMLViewer::PanelDoubleClick(TShiftState shift, int x, int y) {
    if (!Formatting_)
        Document().PressActiveImage(true);
    NotePress(mbLeft, x, y);
    if (Press_)
        Press_->Link = {}; // what the first click was for is done
    if (Processing_ || FollowedLink_)
        return;
    if (!NoSelect_) {
        const TWord word = WordAtPoint(x, y);
        if (!word.Text.isEmpty()) {
            Select(word.Start, word.Start + int(word.Text.size()));
            CaretPosition_ = word.Start;
        }
    }
    OnMouseDouble(this, mbLeft, shift, x, y);
}

THTMLViewer::TWord THTMLViewer::WordAtPoint(int x, int y) {
    const int clicked = Document().CaretAt(InDocument(x, y)).Character;
    if (clicked < 0 || !IsWordCharacter(Document().CharAt(clicked)))
        return {};
    const TSection* text = Document().TextAt(clicked);
    int start = clicked;
    while (start > text->FirstPos && IsWordCharacter(Document().CharAt(start - 1)))
        --start;
    int end = clicked;
    while (end < text->FirstPos + text->CharCount && IsWordCharacter(Document().CharAt(end)))
        ++end;
    return {start, text->Text().mid(start - text->FirstPos, end - start)};
}

void THTMLViewer::Select(int from, int to) {
    if (NoSelect_)
        to = from;
    if (Document().SelStart == from && Document().SelEnd == to)
        return;
    const bool isSeen = Document().SelStart < Document().SelEnd || from < to || Document().ShowDummyCaret;
    Document().SelStart = from;
    Document().SelEnd = to;
    if (isSeen)
        Panel_->Invalidate();
}

void THTMLViewer::ExtendSelectionTo(int x, int y) {
    if (!Selecting_ || MouseDownPosition_ < 0 || MayBeClick())
        return;
    const int position = Document().CaretAt(InDocument(x, std::clamp(y, 0, Height()))).Position;
    if (position < 0)
        return;
    Select(std::min(MouseDownPosition_, position), std::max(MouseDownPosition_, position));
}

// Moving

void THTMLViewer::PanelMouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    NoteMove(x, y);
    MouseMove(shift, x, y);
    if (guard.Fired() || Formatting_)
        return;
    if (MiddleButtonMode_) {
        if (std::abs(y - MiddleButtonY_) > StillZone && !ScrollTimer_->Enabled())
            AutoScroll();
        return;
    }

    const TPoint point = InDocument(x, y);
    const TLinkHit hit = Document().HitLink(point);
    Document().ShowHover(hit, shift.testFlag(ssLeft));
    TCursor cursor = hit.Link.IsLink() || hit.Control ? crHandPoint : crArrow;
    if (OnImageClick || OnImageOver) {
        if (const TObjectHit object = Document().HitObject(point)) {
            OnImageOver(this, object.Object, shift, object.Place.X, object.Place.Y);
            if (guard.Fired())
                return;
        }
    }
    if (cursor == crArrow && !hit.Image && Document().CaretAt(point).Character >= 0)
        cursor = Cursor();
    Panel_->SetCursor(cursor);
    HoverTimer_->SetEnabled(cursor == crHandPoint || Document().HasActiveImage());
    Hover(hit.Link.Url, hit.Link.Target);
    if (guard.Fired() || !shift.testFlag(ssLeft))
        return;
    if ((y <= 0 || y >= Height()) && !ScrollTimer_->Enabled())
        AutoScroll();
    if (!guard.Fired() && !NoSelect_)
        ExtendSelectionTo(x, y);
}

void THTMLViewer::Hover(const QString& url, const QString& target) {
    if (url == LinkURL_ && target == LinkTarget_)
        return;
    LinkURL_ = url;
    LinkTarget_ = target;
    OnHotSpotCovered(this, url);
}

// The mouse may have left the panel without a message.
void THTMLViewer::HoverTimerTick() {
    if (FindControl(WindowFromPoint(GetCursorPos())) == Panel_)
        return;
    Document().CancelHover();
    HoverTimer_->SetEnabled(false);
    Hover({}, {});
}

void THTMLViewer::EndMiddleButtonMode() {
    MiddleButtonMode_ = false;
    ScrollTimer_->SetEnabled(false);
    Panel_->SetCursor(Cursor());
}

// Scrolls by one step, and every 100 ms by another one as long as the mouse is where it makes the text
// scroll.
void THTMLViewer::AutoScroll() {
    const TPoint mouse = Panel_->ScreenToClient(GetCursorPos());
    const int pull = mouse.Y - MiddleButtonY_;
    const int line = VerticalBar_->SmallChange;
    int step = 0;
    if (MiddleButtonMode_)
        step = std::abs(pull) > 60 ? 32 : std::abs(pull) > StillZone ? 8 : 0;
    else if (Selecting_ && (mouse.Y <= 0 || mouse.Y > Height()))
        step = mouse.Y < -15 || mouse.Y > Height() + 15 ? 8 * line : line;
    const bool isUp = MiddleButtonMode_ ? pull < 0 : mouse.Y <= 0;
    if (MiddleButtonMode_)
        Panel_->SetCursor(step == 0 ? crScrollWaits : isUp ? crScrollsUp : crScrollsDown);
    ScrollTimer_->SetEnabled(step > 0);
    if (step == 0)
        return;
    ScrollTo(VerticalPosition() + (isUp ? -step : step));
    if (!MiddleButtonMode_)
        ExtendSelectionTo(mouse.X, mouse.Y);
}

// Releasing

void THTMLViewer::PanelMouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    if (MiddleButtonMode_) {
        if (button != mbMiddle || y != MiddleButtonY_)
            EndMiddleButtonMode();
        return;
    }
    const TPageGuard page(*this);
    NoteMove(x, y);
    MouseUp(button, shift, x, y);
    if (page.Fired() || Formatting_)
        return;
    if (button == mbLeft) {
        ScrollTimer_->SetEnabled(false);
        ExtendSelectionTo(x, y);
        Selecting_ = false;
        Document().PressActiveImage(false);
    }
    if (!Press_ || Press_->Button != button) // the button was pressed elsewhere
        return;
    const std::unique_ptr<TPress> press = std::move(Press_);
    const TPoint point = InDocument(x, y);
    const auto isStillOn = [&](bool isSame) { return !press->HasMoved || isSame; };
    if (press->Object && OnImageClick &&
        isStillOn(press->Object.Object == Document().HitObject(point).Object)) {
        const TObjectHit& object = press->Object;
        OnImageClick(this, object.Object, button, shift, object.Place.X, object.Place.Y);
        if (page.Fired())
            return;
    }
    if (button == mbRight && OnRightClick) {
        const DestroyGuard guard(this);
        HoverTimer_->SetEnabled(false); // the link stays lit while a menu is open
        const auto end = qScopeGuard([&] {
            if (!guard.Fired())
                HoverTimer_->SetEnabled(true);
        });
        OnRightClick(this, {press->Link.Link.Url, press->Link.Link.Target, press->Object.Object,
                            press->Object.Place, press->Word});
        return;
    }
    // A press beside all text keeps an old selection, which doesn't stop the click on a link.
    const bool hasSelected = MouseDownPosition_ >= 0 && Document().SelStart < Document().SelEnd;
    if (button == mbLeft && !shift.testFlag(ssShift) && !hasSelected &&
        isStillOn(IsSameLink(press->Link, Document().HitLink(point))))
        ClickLink(*press);
}

void THTMLViewer::ClickLink(const TPress& press) {
    if (press.Link.Control) {
        const TcxHeldValue<const TFormControlObj*> clicked(this, ClickedControl_, press.Link.Control);
        return ClickImageControl(*press.Link.Control, press.Object.Place);
    }
    const TUrlTarget& link = press.Link.Link;
    if (!link.IsLink())
        return;
    const TPageGuard page(*this);
    if (ThtTabcontrol* stop = Document().Links.TabStopOf(link.LinkNumber); stop && stop->CanFocus()) {
        stop->SetFocus();
        if (page.Fired())
            return;
    }
    FollowedLink_ = link;
    FollowLink(link);
}
