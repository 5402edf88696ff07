#include "DocumentRoot.h"

#include "DocumentForms.h"
#include "DocumentImages.h"
#include "DocumentPanels.h"
#include "ImageObjects.h"

TSectionList::TSectionList(IDocumentHost& host)
    : TCell(*this), Host(host), IDNames(*this), Links(*this), Forms_(std::make_unique<TDocumentForms>(*this)),
      Images_(std::make_unique<TDocumentImages>(*this)) {}

TSectionList::~TSectionList() {
    ClearDocument();
}

void TSectionList::ClearDocument() {
    ClosePanels();
    Forms_->DetachControls();
    IDNames.Clear();
    Links.Clear();
    InlineBoxes.Clear();
    Texts_.clear();
    TextsBySource_.clear();
    LateDrawings_.clear();
    SelStart = SelEnd = CharacterCount_ = TextCount = HoverLink_ = 0;
    ActiveImage_ = nullptr;
    TabStops_.reset();
    NoTabStops = false;
    Clear();
    Forms_->Clear();
    Images_->Clear();
    Styles.Clear();
}

void TSectionList::ClosePanels() {
    const std::vector<TPanelObj*> panels = Panels;
    for (TPanelObj* panel : panels)
        panel->Close();
}

void TSectionList::ApplyDefaults(const TDocumentDefaults& defaults) {
    Defaults_ = defaults;
    Styles.SetDefaults(defaults);
    LinksActive_ = defaults.LinksActive;
    SetBackgroundColor(defaults.Background);
}

void TSectionList::SetBackgroundColor(TColor color) {
    DocumentColor_ = color;
    Host.BackgroundChanged(color);
}

// Layout

TExtent TSectionList::LayoutDocument(int width, int availHeight) {
    Pass = {.Number = Pass.Number + 1};
    ProgressTold_ = 0;
    Images_->BeginLayout();
    Forms_->SizeControls();
    CharacterCount_ = 0;
    const TExtent extent = Layout(0, width, availHeight, 0, CharacterCount_);
    Images_->EndLayout();
    Forms_->HideUndisplayed();
    ListSections();
    TabStops_.reset(); // a handler may have asked for them before all had their places
    return extent;
}

void TSectionList::TextLaidOut(int number) {
    if (number % 50 != 0 || number <= ProgressTold_)
        return;
    ProgressTold_ = number;
    Host.Progress(ProgressShare + number * (100 - ProgressShare) / TextCount);
}

void TSectionList::ListSections() {
    if (!Texts_.empty())
        return;
    VisitTexts([&](TSection& text) {
        if (text.CharCount > 0)
            Texts_.push_back(&text);
    });
    TextsBySource_ = Texts_;
    std::stable_sort(TextsBySource_.begin(), TextsBySource_.end(), [](const TSection* a, const TSection* b) {
        return a->FirstSource() < b->FirstSource();
    });
}

// Painting

void TSectionList::PaintDocument(TCanvas& canvas, const TRect& clip, TPoint scroll) {
    constexpr int focusFrame = 3; // around a check box
    Images_->BeginPaint(clip.Moved(scroll.X, scroll.Y));
    LateDrawings_.clear();
    // The lines above and below the area reach into it.
    const int reach = std::max(Pass.Overreach, focusFrame) + InlineBoxes.WidestBorder();
    Paint({canvas, clip.Inflated(0, reach), TPoint() - scroll});
    for (const TLateDrawing& drawing : LateDrawings_)
        drawing.Object.Draw(drawing.Space, drawing.Run);
    LateDrawings_.clear();
    Images_->EndPaint();
}

void TSectionList::DrawLater(TFloatingObj& object, const TFontObj& run, const TPaintSpace& space) {
    LateDrawings_.push_back({object, run, space});
}

void TSectionList::PlaceControls(const TRect& view, TPoint scroll) {
    if (Forms_->Controls().empty() && Panels.empty())
        return;
    Forms_->BeginPaint();
    for (TPanelObj* panel : Panels)
        panel->Shown = false;
    TCanvas nowhere; // painting finds out where controls and panels are
    PaintDocument(nowhere, view, scroll);
    Forms_->HideUnshown();
    std::vector<QPointer<ThvPanel>> unshown; // handlers of a lost focus may free panels
    for (const TPanelObj* panel : Panels)
        if (!panel->Shown)
            unshown.emplace_back(panel->Panel());
    for (const QPointer<ThvPanel>& panel : unshown)
        if (panel)
            panel->SetVisible(false);
}

void TSectionList::DetachControls() {
    const auto detach = [](TWinControl* control) {
        if (control)
            control->SetParent(nullptr);
    };
    Forms_->DetachControls();
    for (const TPanelObj* panel : Panels)
        detach(panel->Panel());
    Links.DetachTabStops();
}

const std::vector<TSectionList::TTabStop>& TSectionList::TabStops() {
    if (TabStops_)
        return *TabStops_;
    std::vector<TTabStop>& stops = TabStops_.emplace();
    const auto add = [&](int tabIndex, int position, TWinControl* control) {
        if (control)
            stops.push_back({control, tabIndex > 0 ? tabIndex : INT_MAX, position});
    };
    int lastLink = 0;
    for (const TFontObj* run : Links.Runs())
        if (const int link = run->Target().LinkNumber;
            link != std::exchange(lastLink, link) && run->Section.IsLaidOut())
            add(run->Target().TabIndex, run->Section.FirstPos + run->StartPos, Links.TabStopOf(link));
    for (const TFormControlObj* control : Forms_->Controls()) {
        const TAttribute* tabIndex = control->Attributes().Find(SymTabIndex);
        add(tabIndex ? tabIndex->Number : 0, control->DocPos, control->GetControl());
    }
    for (const TPanelObj* panel : Panels)
        add(0, panel->DocPos, panel->Panel());
    std::stable_sort(stops.begin(), stops.end(), [](const TTabStop& a, const TTabStop& b) {
        return std::pair(a.TabIndex, a.Position) < std::pair(b.TabIndex, b.Position);
    });
    for (size_t i = 0; i < stops.size(); ++i)
        stops[i].Control->SetTabOrder(int(i));
    return stops;
}

// What lies under a point

TLinkHit TSectionList::HitLink(TPoint point) const {
    TLinkHit hit;
    TPointQuery query{.Ask = [&](TSection& text, TPoint place) {
        hit = text.HitLink(place);
        return bool(hit);
    }};
    VisitAt(point, query);
    if (hit.Title.isEmpty())
        hit.Title = query.Title;
    return hit;
}

TObjectHit TSectionList::HitObject(TPoint point) const {
    TObjectHit hit;
    TPointQuery query{.Ask = [&](TSection& text, TPoint place) {
        hit = text.HitObject(place);
        return bool(hit);
    }};
    VisitAt(point, query);
    return hit;
}

TCaretHit TSectionList::CaretAt(TPoint point) const {
    TCaretHit hit;
    TPointQuery query{.Ask = [&](TSection& text, TPoint place) {
        hit = text.CaretAt(place);
        return bool(hit);
    }};
    VisitAt(point, query);
    return hit;
}

void TSectionList::ShowHover(const TLinkHit& hit, bool pressed) {
    const int link = hit.Link.LinkNumber;
    if (link != HoverLink_) {
        if (LinksActive()) {
            Links.SetHover(HoverLink_, false);
            Links.SetHover(link, true);
            Host.InvalidateDocument();
        }
        HoverLink_ = link;
    }
    if (ActiveImage_ && ActiveImage_ != hit.Image)
        ActiveImage_->SetHover(TImageObj::THover::None);
    ActiveImage_ = hit.Image;
    if (ActiveImage_)
        ActiveImage_->LastPoint = hit.Place;
    PressActiveImage(pressed);
}

void TSectionList::PressActiveImage(bool pressed) {
    if (ActiveImage_)
        ActiveImage_->SetHover(pressed ? TImageObj::THover::Pressed : TImageObj::THover::Over);
}

// Characters

TSection* TSectionList::TextAt(int position) const {
    const auto next = std::upper_bound(Texts_.begin(), Texts_.end(), position,
                                       [](int p, const TSection* text) { return p < text->FirstPos; });
    return next == Texts_.begin() || position >= CharacterCount_ ? nullptr : *std::prev(next);
}

QChar TSectionList::CharAt(int position) const {
    const TSection* text = TextAt(position);
    return text ? text->Text()[position - text->FirstPos] : QChar();
}

TPoint TSectionList::CursorPoint(int position) const {
    if (const TSection* text = TextAt(position))
        return text->CaretPoint(position);
    return Texts_.empty() ? TPoint() : Texts_.back()->CaretPoint(CharacterCount_ - 1) + TPoint{15, 0};
}

TReach TSectionList::ReachAt(int position) const {
    const TSection* text = TextAt(position);
    return text ? text->ReachAt(position) : TReach();
}

int TSectionList::SearchForward(int from, const QString& text, bool matchCase) const {
    for (const TSection* section : Texts_)
        if (const int position = section->SearchForward(from, text, matchCase); position >= 0)
            return position;
    return -1;
}

int TSectionList::SearchBackward(int from, const QString& text, bool matchCase) const {
    for (auto section = Texts_.rbegin(); section != Texts_.rend(); ++section)
        if (const int position = (*section)->SearchBackward(from, text, matchCase); position >= 0)
            return position;
    return -1;
}

int TSectionList::SourceIndexOf(int position) const {
    const TSection* text = TextAt(position);
    return text ? text->SourceIndexOf(position) : -1;
}

// All characters of an included text have the same source index: that of the directive.
int TSectionList::SourceToDocPos(int sourceIndex) const {
    auto text = std::lower_bound(TextsBySource_.begin(), TextsBySource_.end(), sourceIndex,
                                 [](const TSection* t, int index) { return t->FirstSource() < index; });
    if (text != TextsBySource_.begin())
        if (const int position = (*std::prev(text))->PositionOfSource(sourceIndex); position >= 0)
            return position;
    return text == TextsBySource_.end() ? CharacterCount_ : (*text)->FirstPos;
}

QString TSectionList::SelectedText() const {
    QString text;
    if (SelStart < SelEnd)
        CopySelection(text);
    return text;
}

// The reading position

// Of texts beside each other the widest one counts as being read, and between two texts the upper one.
TSectionList::TPlace TSectionList::PlaceAt(int y) const {
    TPlace place{-1, y};
    std::pair<bool, int> best;
    for (const TSection* text : Texts_) {
        const std::vector<LineRec>& lines = text->Lines();
        const auto next = std::upper_bound(lines.begin(), lines.end(), y,
                                           [](int at, const LineRec& line) { return at < line.Top; });
        if (next == lines.begin())
            continue;
        const LineRec& line = *std::prev(next);
        const bool isHere = y < line.Top + line.Advance();
        const std::pair rank{isHere, isHere ? line.AvailWidth : line.Top};
        if (place.Position >= 0 && rank <= best)
            continue;
        best = rank;
        place = {text->FirstPos + line.Start, y - line.Top};
    }
    return place;
}

std::optional<int> TSectionList::TopOf(const TPlace& place) const {
    if (place.Position < 0)
        return place.Offset;
    if (place.Position >= CharacterCount_)
        return std::nullopt;
    return CursorPoint(place.Position).Y + place.Offset;
}
