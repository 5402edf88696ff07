#include "Backgrounds.h"
#include "DocumentForms.h"
#include "DocumentImages.h"
#include "Forms.h"
#include "Guards.h"
#include "Htmlview.h"
#include "Input.h"
#include "Metrics.h"
#include "PaintPanel.h"

namespace {

int BarSize() {
    return Metrics().ScrollBarSize;
}

} // namespace

// Layout. A scroll bar takes room, which may make another one necessary.

void THTMLViewer::FormatAt(int width) {
    const DestroyGuard guard(this);
    const TExtent extent = Document().LayoutDocument(width, ClientHeight() - BorderWidth());
    if (guard.Fired())
        return;
    DocumentSize_ = {extent.Width, extent.Height};
    FormattedWidth_ = width;
}

// A document that came out wider than its room gets a horizontal bar, which leaves less height.
bool THTMLViewer::NeedsVerticalBar() const {
    const int height = Height() - BorderWidth();
    const bool hasHorizontalBar = ScrollBars_ == ssBoth && DocumentSize_.Width > FormattedWidth_;
    return DocumentSize_.Height >= height - (hasHorizontalBar ? BarSize() : 0);
}

void THTMLViewer::LayoutDocument() {
    constexpr int longSource = 10000; // gets the vertical bar at once, which saves a second layout
    FormattedFor_ = Room();
    const int width = Width() - BorderWidth();
    const bool wasFormatting = std::exchange(Formatting_, true);
    const DestroyGuard guard(this);
    if (ScrollBars_ == ssNone || ScrollBars_ == ssHorizontal) {
        FormatAt(width);
    } else if (Options_.testFlag(htShowVScroll) || DocumentSource_.size() >= longSource) {
        FormatAt(width - BarSize());
    } else {
        FormatAt(width);
        if (!guard.Fired() && NeedsVerticalBar())
            FormatAt(width - BarSize());
    }
    if (guard.Fired())
        return;
    Formatting_ = wasFormatting;
    UpdateScrollBars();
}

void THTMLViewer::UpdateScrollBars() {
    const int border = BorderWidth();
    const int width = Width() - border;
    const int height = Height() - border;
    const bool mayHaveVertical = ScrollBars_ == ssVertical || ScrollBars_ == ssBoth;
    const bool mayHaveHorizontal = ScrollBars_ == ssHorizontal || ScrollBars_ == ssBoth;
    const bool keepsVertical = mayHaveVertical && Options_.testFlag(htShowVScroll);

    const bool needsVertical = mayHaveVertical && NeedsVerticalBar();
    const bool showsVertical = needsVertical || keepsVertical;
    const int textWidth = width - (showsVertical ? BarSize() : 0);
    const bool showsHorizontal = mayHaveHorizontal && DocumentSize_.Width > textWidth;
    const int textHeight = std::max(0, height - (showsHorizontal ? BarSize() : 0));

    const int edge = border / 2;
    Panel_->SetBounds(edge, edge, std::max(0, textWidth), textHeight);
    HorizontalBar_->SetBounds(edge, edge + textHeight, std::max(0, textWidth), BarSize());
    HorizontalBar_->LargeChange = std::max(1, textWidth - 20);
    HorizontalBar_->SetParams(HorizontalBar_->Position(), {0, DocumentSize_.Width - 1, textWidth});
    HorizontalBar_->SetVisible(showsHorizontal);
    VerticalBar_->SetBounds(edge + textWidth, edge, BarSize(), textHeight);
    VerticalBar_->LargeChange = std::max(1, textHeight - VerticalBar_->SmallChange);
    VerticalBar_->SetParams(VerticalBar_->Position(), {0, DocumentSize_.Height - 1, textHeight});
    VerticalBar_->SetEnabled(needsVertical);
    VerticalBar_->SetVisible(showsVertical);
}

THTMLViewer::TRoom THTMLViewer::Room() const {
    return {Width() - BorderWidth(), Height() - BorderWidth(), ScrollBars_, Options_.testFlag(htShowVScroll)};
}

void THTMLViewer::Reformat() {
    if (Processing_)
        return;
    if (Document().Empty())
        UpdateScrollBars();
    else
        Process(0, [&] { LayOutAnew(); });
}

// Keeps the place that the user has scrolled to. If each layout kept what the last one has put at the top,
// the text would creep while the user resizes the window.
void THTMLViewer::LayOutAnew() {
    if (VerticalPosition() != ReadTop_)
        ReadPosition_ = DocumentPosition();
    const auto showPlace = [&] {
        Panel_->Invalidate();
        SetDocumentPosition(ReadPosition_);
        ReadTop_ = VerticalPosition();
    };
    WhileAlive(
        this, [&] { Document().Images().LoadBackgroundImage(); }, // pictures may have been off till now
        [&] { LayoutDocument(); }, showPlace, [&] { PlaceControls(); });
}

// A handler may have resized the viewer during the layout, for example by showing a progress bar. This layout
// calls no OnProgress, or the handler would do it again.
void THTMLViewer::LayOutForFinalRoom() {
    if (Processing_ || Document().Empty() || FormattedFor_ == Room())
        return;
    const std::shared_ptr<TViewedDocument> viewed = Viewed_;
    const TcxHeldValue processing(this, Processing_, true);
    const TcxHeldValue silent(this, IsSilent_, true);
    viewed->Host.Attempt([&] { LayOutAnew(); });
}

void THTMLViewer::Loaded() {
    TCustomControl::Loaded();
    UpdateScrollBars();
}

void THTMLViewer::Resize() {
    const auto layOut = [this] {
        if (Processing_)
            UpdateScrollBars();
        Reformat();
    };
    WhileAlive(this, layOut, [this] { TCustomControl::Resize(); });
}

// Places

TPoint THTMLViewer::ScrollPosition() const {
    return {HorizontalBar_->Position(), VerticalBar_->Position()};
}

int THTMLViewer::VerticalPosition() const {
    return VerticalBar_->Position();
}

void THTMLViewer::SetVerticalPosition(int y) {
    ScrollTo(y);
}

void THTMLViewer::ScrollTo(int y) {
    VerticalBar_->SetPosition(y);
}

qint64 THTMLViewer::DocumentPosition() const {
    const TSectionList::TPlace place = Document().PlaceAt(VerticalPosition());
    return (qint64(place.Position + 1) << 32) + place.Offset;
}

void THTMLViewer::SetDocumentPosition(qint64 position) {
    if (const auto top = Document().TopOf({int(position >> 32) - 1, int(position & INT_MAX)}))
        ScrollTo(*top);
}

// Something tall is in view when its upper part is, as ShowPlace may show no more of it.
bool THTMLViewer::IsInView(int position) const {
    const TReach reach = Document().ReachAt(position);
    const int y = VerticalPosition(), height = Panel_->Height();
    return reach.Top >= y && std::min(reach.Bottom, reach.Top + height / 2) <= y + height;
}

void THTMLViewer::ShowPlace(int position) {
    if (!IsInView(position))
        ScrollTo(Document().ReachAt(position).Top - Panel_->Height() / 2);
}

// The pixels that stay in view are moved; only what comes into view is painted.
void THTMLViewer::Scrolled() {
    const int top = VerticalPosition();
    const int distance = std::exchange(ShownTop_, top) - top;
    const TDocumentImages& images = Document().Images();
    const bool isFixed = !images.BackgroundImage().isNull() && images.BackgroundPosition().Fixed;
    if (Formatting_)
        return;
    const bool canMove =
        distance != 0 && !isFixed && std::abs(distance) < Panel_->Height() && Panel_->HandleAllocated();
    if (canMove)
        ScrollWindowEx(Panel_->Handle(), 0, distance);
    else
        Panel_->Invalidate();
    WhileAlive(
        this, [&] { PlaceControls(); },
        [&] {
            if (canMove)
                Panel_->Update();
        });
}

void THTMLViewer::PlaceControls() {
    const std::shared_ptr<TViewedDocument> viewed = Viewed_; // handlers of a lost focus may free the viewer
    viewed->Document.PlaceControls(Panel_->ClientRect(), ScrollPosition());
}

// Painting

void THTMLViewer::PaintDocument(TCanvas& canvas, const TRect& clip) {
    canvas.Brush.SetColor(Document().DocumentColor());
    canvas.FillRect(clip);
    if (Formatting_)
        return;
    const TPoint scroll = ScrollPosition();
    const TDocumentImages& images = Document().Images();
    if (images.ShowImages && !images.BackgroundImage().isNull()) {
        const TRect view = Panel_->ClientRect();
        const TRect page = TRect::Bounds(-scroll.X, -scroll.Y, std::max(DocumentSize_.Width, view.Width()),
                                         std::max(DocumentSize_.Height, view.Height()));
        TileImage(canvas, images.BackgroundImage(), images.BackgroundPosition(),
                  images.BackgroundPosition().Fixed ? view : page, clip);
    }
    Document().PaintDocument(canvas, clip, scroll);
}

void THTMLViewer::Paint() {
    Canvas().Brush.SetColor(clBtnFace);
    Canvas().FillRect(ClientRect());
    if (BorderStyle_ == htNone)
        return;
    const TForm* form = GetParentForm(this); // it keeps the focus while another program has the keys
    const bool hasFocus = form && ContainsControl(form->ActiveControl());
    const bool hasBorder = BorderStyle_ == htSingle || hasFocus || IsDesigning();
    Canvas().Brush.SetColor(hasBorder ? clWindowFrame : Document().DocumentColor());
    Canvas().FrameRect(ClientRect());
}

void THTMLViewer::DoEnter() {
    WhileAlive(
        this, [this] { TCustomControl::DoEnter(); }, [this] { Invalidate(); });
}

void THTMLViewer::DoExit() {
    WhileAlive(
        this, [this] { TCustomControl::DoExit(); }, [this] { Invalidate(); });
}

// Keys and wheel

void THTMLViewer::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS;
}

void THTMLViewer::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TCustomControl::KeyDown(key, shift);
    if (guard.Fired())
        return;
    if (MiddleButtonMode_)
        return EndMiddleButtonMode();
    const std::optional<TScrollCode> code = ScrollCodeOf(key);
    if (!code)
        return;
    TScrollBar* bar = key == VK_LEFT || key == VK_RIGHT ? HorizontalBar_ : VerticalBar_;
    const TScrollRange range{bar->Min(), bar->Max(), bar->PageSize()};
    bar->SetPosition(
        ScrolledPosition(range, bar->Position(), {bar->SmallChange, bar->LargeChange}, *code, 0));
}

// After the user has scrolled, the Tab key goes to a link or control in view.
void THTMLViewer::CMDialogKey(TMessage& message) {
    TCustomControl::CMDialogKey(message);
    if (message.Result != 0 || message.Key != VK_TAB || (message.Shift & (ssAlt | ssCtrl)))
        return;
    if (TWinControl* stop = TabStopInView(!message.Shift.testFlag(ssShift))) {
        message.Result = 1;
        stop->TakeFocus(TFocusReason::Key);
    }
}

// The link or control in view that the Tab key goes to. Null when the key gets there by itself: when the one
// with the focus is in view, or the one that the key reaches from outside the viewer.
TWinControl* THTMLViewer::TabStopInView(bool forward) const {
    const TForm* form = GetParentForm(this);
    TWinControl* active = form->ActiveControl();
    const bool isHere = Panel_->ContainsControl(active);
    const TWinControl* from =
        isHere ? active
               : form->FindNextControl(active, forward, /*checkTabStop*/ true, /*checkParent*/ false);
    std::vector<TSectionList::TTabStop> stops = Document().TabStops();
    const auto place = std::ranges::find(stops, from, &TSectionList::TTabStop::Control);
    if (place == stops.end() || IsInView(place->Position))
        return nullptr;

    std::erase_if(stops, [&](const TSectionList::TTabStop& stop) { // panels may have gone
        return !stop.Control || stop.Control == active || !stop.Control->CanFocus() ||
               !stop.Control->TakesTab();
    });
    if (!forward)
        std::ranges::reverse(stops);
    const int y = VerticalPosition();
    const auto isInView = [&](const TSectionList::TTabStop& stop) { return IsInView(stop.Position); };
    const auto isAhead = [&](const TSectionList::TTabStop& stop) {
        return (Document().ReachAt(stop.Position).Top > y) == forward;
    };
    auto next = std::ranges::find_if(stops, isInView);
    if (next == stops.end())
        next = std::ranges::find_if(stops, isAhead);
    return next == stops.end() ? nullptr : next->Control.data();
}

bool THTMLViewer::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    constexpr int notch = 120;
    if (TCustomControl::DoMouseWheel(shift, delta, screenPoint))
        return true;
    const int lines = Metrics().WheelScrollLines;
    ScrollTo(VerticalPosition() -
             (lines > 0 ? delta * lines * VerticalBar_->SmallChange / notch : delta / 2));
    return true;
}
