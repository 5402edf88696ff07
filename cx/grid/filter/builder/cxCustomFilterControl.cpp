#include "cxCustomFilterControl.h"

#include "Forms.h"
#include "cxFilterControlPainter.h"
#include "cxTextEdit.h"

// Life

static constexpr struct {
    TColor Color;
    TFontStyles::Int Style;
} FontDefaults[FilterFontCount] = {
    {clRed, fsUnderline}, {clGreen, fsUnderline}, {clMaroon, fsUnderline}, {clBlue, 0}};

void TcxCustomFilterControl::Create(TComponent* owner) {
    TcxControl::Create(owner);
    Criteria_ = NewOwned<TcxFilterControlCriteria>(this);
    DefaultProperties_ = NewOwned<TcxTextEditProperties>(nullptr);
    for (int i = 0; i < FilterFontCount; ++i) {
        Fonts_[i] = NewOwned<TFont>();
        Fonts_[i]->SetColor(FontDefaults[i].Color);
        Fonts_[i]->SetStyle(TFontStyles(FontDefaults[i].Style));
        Fonts_[i]->OnChange = [this](QObject*) { LayoutChanged(); };
    }
    Root_ = std::make_unique<TcxFilterGroup>();
    ListRows();
    Focused_ = MainPartOf(Root_.get());
    ViewInfo_ = std::make_unique<TcxFilterControlViewInfo>(*this);
    Choice_ = std::make_unique<TcxFilterChoiceList>(*this);
    Editing_ = std::make_unique<TcxFilterValueEditing>(*this);
    NullString_ = EmptyText();
    FormatControllerInstance().AddListener(this);
    SetWantTabs(false);
    SetColor(clBtnFace);
    SetBounds(0, 0, 300, 200);
}

void TcxCustomFilterControl::Destroy() {
    FormatControllerInstance().RemoveListener(this);
    StopMouseLeaveWatch(this);
    Editing_.reset();
    Choice_.reset();
    RowMenu_.reset();
    TcxControl::Destroy();
    ViewInfo_.reset();
}

void TcxCustomFilterControl::Loaded() {
    WhileAlive(
        this, [&] { TcxControl::Loaded(); }, [&] { LayoutChanged(); });
}

QString TcxCustomFilterControl::EmptyText() {
    static constexpr TcxResourceString empty{u"<empty>"};
    return ResolveResourceString(empty);
}

void TcxCustomFilterControl::HandleCreated() {
    TcxControl::HandleCreated();
    NullString_ = EmptyText(); // the texts may have been replaced since it was made
    LayoutChanged();
}

void TcxCustomFilterControl::SetEnabled(bool enabled) {
    WhileAlive(
        this, [&] { TcxControl::SetEnabled(enabled); }, [&] { LayoutChanged(); });
}

void TcxCustomFilterControl::SetParent(TWinControl* parent) {
    WhileAlive(
        this, [&] { TcxControl::SetParent(parent); }, [&] { LayoutChanged(); });
}

// Looks

// All of its texts follow its font, but for colour and style.
void TcxCustomFilterControl::AfterFontChange() {
    if (!IsLoading() || ComponentState().testFlag(csReading) || IsDesigning()) {
        const TcxHeldValue<int> locked(this, LockCount_, LockCount_ + 1);
        for (const auto& font : Fonts_) {
            font->SetName(CurrentFont().Name());
            font->SetHeight(CurrentFont().Height());
            font->SetCharset(CurrentFont().Charset());
        }
    }
    WhileAlive(
        this, [&] { TcxControl::AfterFontChange(); }, [&] { LayoutChanged(); });
}

bool TcxCustomFilterControl::FontIsDefault(TcxFilterFont font) const {
    TFont usual;
    usual.Assign(&CurrentFont());
    usual.SetColor(FontDefaults[font].Color);
    usual.SetStyle(TFontStyles(FontDefaults[font].Style));
    usual.SetOrientation(PartFont(font)->Orientation());
    usual.SetPitch(PartFont(font)->Pitch());
    return PartFont(font)->SameAs(usual);
}

void TcxCustomFilterControl::AfterColorChange() {
    TcxControl::AfterColorChange();
    LayoutChanged();
}

void TcxCustomFilterControl::LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) {
    TcxControl::LookAndFeelUpdated(sender, changed);
    LayoutChanged();
}

void TcxCustomFilterControl::SetHotTrackOnUnfocused(bool value) {
    if (std::exchange(HotTrackOnUnfocused_, value) != value)
        LayoutChanged();
}

void TcxCustomFilterControl::SetNullString(const QString& text) {
    if (std::exchange(NullString_, text) != text)
        LayoutChanged();
}

void TcxCustomFilterControl::SetShowLevelLines(bool value) {
    if (std::exchange(ShowLevelLines_, value) != value)
        Invalidate();
}

void TcxCustomFilterControl::SetWantTabs(bool value) {
    WantTabs_ = value;
    SetWantedKeys(value ? wkAll | wkArrows | wkChars | wkTab : wkAll | wkArrows | wkChars);
}

void TcxCustomFilterControl::Paint() {
    TcxFilterControlPainter(*this).Paint();
}

// Layout

void TcxCustomFilterControl::EndUpdate() {
    --LockCount_;
    LayoutChanged();
}

void TcxCustomFilterControl::LayoutChanged() {
    if (!ViewInfo_ || IsDestroying() || IsLoading() || !HandleAllocated())
        return;
    ViewInfo_->Calculate(); // also while updates are held back: it may be painted and clicked
    if (LockCount_ > 0)
        return;
    KeepContentInView();
    WhileAlive(
        this, [&] { RefreshScrollBars(); }, // which may come back here, when a bar leaves less room
        [&] { Editing_->Place(); }, [&] { Invalidate(); });
}

// Scrolls back when there is more room than the last rows need.
void TcxCustomFilterControl::KeepContentInView() {
    const TRect inner = GetInnerArea();
    const int room = inner.Bottom - ViewInfo_->AddConditionRect().Bottom - 2;
    const int topRow = std::max(TopRow_ - std::max(room / ViewInfo_->RowHeight(), 0), 0);
    const int excess = inner.Right + LeftPos_ - ViewInfo_->MaxRowWidth() - 2;
    const int leftPos = std::max(LeftPos_ - std::max(excess, 0), 0);
    if (topRow == TopRow_ && leftPos == LeftPos_)
        return;
    TopRow_ = topRow;
    LeftPos_ = leftPos;
    ViewInfo_->Calculate();
}

void TcxCustomFilterControl::ScrollIntoView(const TcxFilterHitInfo& part) {
    if (!HandleAllocated())
        return;
    const TRect inner = GetInnerArea();
    const auto row = std::ranges::find(Rows_, part.Row);
    const int line = int(part.Part == fhpAddCondition ? Rows_.size() : row - Rows_.begin());
    const int lastVisible = TopRow_ + std::max(inner.Height() / ViewInfo_->RowHeight(), 1) - 1;
    if (line < TopRow_)
        TopRow_ = line;
    else if (line > lastVisible)
        TopRow_ += line - lastVisible;
    ViewInfo_->Calculate();
    TRect rect = ViewInfo_->PartRect(part);
    if (part.Part == fhpRowButton && !part.Row->Parent())
        rect.Left -= FilterButtonIndent;
    int way = rect.Right < inner.Right ? 0 : rect.Right - inner.Right + 2;
    way = std::min(way, rect.Left - inner.Left); // its beginning is seen in any case
    LeftPos_ = std::max(LeftPos_ + way, 0);
    LayoutChanged();
}

// Scrolling

void TcxCustomFilterControl::FillScrollBarData() {
    const TRect inner = GetInnerArea();
    const int lines = inner.Height() / ViewInfo_->RowHeight();
    LoadScrollBarRange(sbVertical,
                       {.Max = int(Rows_.size()) - 1, .Page = std::max(lines - 1, 0), .Position = TopRow_});
    LoadScrollBarRange(
        sbHorizontal,
        {.Max = ViewInfo_->MaxRowWidth(), .Page = std::max(inner.Width(), 0), .Position = LeftPos_});
}

void TcxCustomFilterControl::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    const bool vertical = kind == sbVertical;
    const TRect inner = GetInnerArea();
    const int visible = vertical ? inner.Height() / ViewInfo_->RowHeight() : inner.Width();
    const int total = vertical ? int(Rows_.size()) : ViewInfo_->MaxRowWidth();
    const int step = vertical ? 1 : 8;
    const int page = std::max(vertical ? visible - 1 : visible, 1);
    int& place = vertical ? TopRow_ : LeftPos_;
    int wanted = place;
    switch (code) {
    case scLineUp:
        wanted -= step;
        break;
    case scLineDown:
        wanted += step;
        break;
    case scPageUp:
        wanted -= page;
        break;
    case scPageDown:
        wanted += page;
        break;
    case scTrack:
        wanted = position;
        break;
    default:
        break;
    }
    wanted = std::clamp(wanted, 0, std::max(total - visible + 1, 0));
    position = wanted;
    if (std::exchange(place, wanted) != wanted)
        LayoutChanged();
}

// The link component

void TcxFilterControl::SetLinkComponent(TComponent* component) {
    auto* link = dynamic_cast<IcxFilterControl*>(component);
    if (component && !link)
        return;
    if (component != LinkComponent_) {
        if (LinkComponent_)
            RemoveFreeNotification(LinkComponent_);
        if (component)
            FreeNotification(component);
    }
    LinkComponent_ = component;
    Link_ = link;
    if (!IsLoading()) // else the link may not be complete
        RefreshFromLink();
}

void TcxFilterControl::Loaded() {
    WhileAlive(
        this, [&] { TcxCustomFilterControl::Loaded(); }, [&] { RefreshFromLink(); });
}

void TcxFilterControl::Notification(TComponent* component, TOperation operation) {
    TcxCustomFilterControl::Notification(component, operation);
    if (operation != TOperation::Remove || component != LinkComponent_)
        return;
    LinkComponent_ = nullptr;
    Link_ = nullptr;
    if (!IsDestroying())
        Clear();
}

// The fonts of its parts are those of the control, but for colour and style.
bool TcxFilterControl::StoresProperty(const QByteArray& name) const {
    static constexpr std::pair<const char*, TcxFilterFont> fonts[] = {{"FontBoolOperator", ffBoolOperator},
                                                                      {"FontItem", ffItem},
                                                                      {"FontCondition", ffCondition},
                                                                      {"FontValue", ffValue}};
    for (const auto& [property, font] : fonts)
        if (name == property)
            return !FontIsDefault(font);
    return TcxCustomFilterControl::StoresProperty(name);
}
