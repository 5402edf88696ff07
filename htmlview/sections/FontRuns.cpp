#include "FontRuns.h"

#include "DocumentRoot.h"

void ThtTabcontrol::CMEnter(TMessage& message) {
    ReachedByKey_ = message.Reason == TFocusReason::Key;
    TWinControl::CMEnter(message);
}

void ThtTabcontrol::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS;
}

TFontObj::TFontObj(TSection& section, int startPos, const TProperties& style)
    : Section(section), StartPos(startPos) {
    SetStyle(style);
}

TFontObj::~TFontObj() {
    EndLink();
}

void TFontObj::SetStyle(const TProperties& style) {
    Title = style.Element().Title;
    const TAlignCode align = style.GetVertAlign();
    VAlign = align == acSub || align == acSuper ? align : acNone;
    Font_ = style.GetFont();
    if (IsLink())
        SetLink(Target_, style);
}

int TFontObj::Shift() const {
    return VAlign == acSuper ? -LineHeight() / 3 : VAlign == acSub ? Descent() / 2 + 1 : 0;
}

void TFontObj::SetLink(const TUrlTarget& target, const TProperties& style) {
    const bool joins = !IsLink();
    Target_ = target;
    if (joins)
        Section.Document.Links.Add(*this);
    Looks_ = std::make_unique<TFontInfoArray>(style.LinkFonts());
    ChooseFont();
}

void TFontObj::EndLink() {
    if (!IsLink())
        return;
    Section.Document.Links.Remove(*this);
    Target_.Reset();
    Looks_.reset();
}

void TFontObj::SetVisited(bool visited) {
    if (Visited_ == visited)
        return;
    Visited_ = visited;
    ChooseFont();
}

void TFontObj::SetHover(bool hover) {
    if (Hover_ == hover)
        return;
    Hover_ = hover;
    ChooseFont();
}

void TFontObj::ChooseFont() {
    const TFontRef before = std::exchange(
        Font_, FontFor((*Looks_)[(Visited_ ? lkVisited : lkPlain) + (Hover_ ? lkHover : lkPlain)]));
    if (&before->Face() != &Font_->Face() || before->LetterSpacing != Font_->LetterSpacing)
        Section.MeasureAnew();
}

TLinkList::~TLinkList() = default;

void TLinkList::Clear() {
    Runs_.clear();
    // When a stop with the focus goes, the focus looks for the next stop and must find none here.
    std::exchange(TabStops_, {}).clear();
}

void TLinkList::Add(TFontObj& run) {
    Runs_.push_back(&run);
}

void TLinkList::Remove(TFontObj& run) {
    const auto found = std::find(Runs_.rbegin(), Runs_.rend(), &run);
    if (found != Runs_.rend())
        Runs_.erase(std::next(found).base());
}

std::span<TFontObj* const> TLinkList::RunsOf(int linkNumber) const {
    const auto [first, last] = std::equal_range(Runs_.begin(), Runs_.end(), linkNumber, TByNumber());
    return {first, last};
}

void TLinkList::SetHover(int linkNumber, bool hover) {
    for (TFontObj* run : RunsOf(linkNumber))
        run->SetHover(hover);
}

void TLinkList::Activate(int linkNumber, bool active) {
    for (TFontObj* run : RunsOf(linkNumber))
        run->SetActive(active);
    Document_.Host.InvalidateDocument();
}

void TLinkList::DetachTabStops() {
    for (const auto& [number, stop] : TabStops_)
        stop->SetParent(nullptr);
}

ThtTabcontrol* TLinkList::TabStopOf(int linkNumber) {
    TWinControl* panel = Document_.Host.PaintPanel();
    if (!panel || Document_.NoTabStops || RunsOf(linkNumber).empty())
        return nullptr;
    Owned<ThtTabcontrol>& stop = TabStops_[linkNumber];
    if (stop)
        return stop.get();

    stop = NewOwned<ThtTabcontrol>(nullptr);
    stop->SetBounds(-4000, 0, 1, 1);
    stop->SetTabStop(true);
    stop->OnEnter = [this, linkNumber, control = stop.get()](QObject*) {
        Activate(linkNumber, true);
        if (control->ReachedByKey())
            Document_.Host.LinkReached(*RunsOf(linkNumber).front());
    };
    stop->OnExit = [this, linkNumber](QObject*) { Activate(linkNumber, false); };
    stop->OnKeyDown = [this, linkNumber](QObject*, int& key, TShiftState shift) {
        if (key == VK_RETURN)
            Document_.Host.FollowLinkLater(RunsOf(linkNumber).front()->Target());
        else
            Document_.Host.DocumentKeyDown(key, shift);
    };
    stop->SetParent(panel);
    return stop.get();
}
