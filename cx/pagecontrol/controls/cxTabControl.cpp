#include "cxTabControl.h"

#include "FormText.h"
#include "cxControlRoutines.h"
#include "cxPCPainters.h"

TcxCustomTabControl::TcxCustomTabControl() = default;
TcxCustomTabControl::~TcxCustomTabControl() = default;

void TcxCustomTabControl::Create(TComponent* owner) {
    Tabs_ = NewOwned<TcxTabs>(this);
    TcxControl::Create(owner);
    SetControlStyle(csAcceptsControls | csClickEvents | csOpaque | csDoubleClicks);
    TabImages_.OnChange = [this] { ImagesChanged(); };
    ChoosePainter();
    SetBounds(Left(), Top(), 289, 193);
}

void TcxCustomTabControl::Destroy() {
    TabImages_.OnChange = nullptr;
    TcxControl::Destroy();
}

// The painter

const TcxPCPainterClass& TcxCustomTabControl::PainterDescription() const {
    return Painter_->PainterClass();
}

void TcxCustomTabControl::SetStyle(int style) {
    if (style == 0) {
        Style_ = 0;
        return ChoosePainter();
    }
    const TcxPCPainterClass* type = PaintersFactory().GetPainterClass(style);
    if (style == Style_ || !type)
        return;
    Style_ = style;
    SetPainter(*type);
}

void TcxCustomTabControl::ChoosePainter() {
    const TcxPCPaintersFactory& factory = PaintersFactory();
    int style = factory.GetStyleID(*LookAndFeel());
    if (style < 0)
        style = factory.GetDefaultStyleID(*LookAndFeel());
    SetPainter(*factory.GetPainterClass(style));
}

void TcxCustomTabControl::SetPainter(const TcxPCPainterClass& type) {
    if (Painter_ && &Painter_->PainterClass() == &type)
        return;
    Painter_ = type.Create(*this, type);
    SizesChanged();
}

void TcxCustomTabControl::LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) {
    const DestroyGuard guard(this);
    TcxControl::LookAndFeelUpdated(sender, changed);
    if (!guard.Fired() && Style_ == 0)
        ChoosePainter();
    if (!guard.Fired())
        SizesChanged();
}

void TcxCustomTabControl::Paint() {
    const std::shared_ptr<TcxPCCustomPainter> painter = Painter_;
    const TcxClipScope clip(DrawingCanvas());
    painter->Paint();
}

// Settings

template <class T>
void TcxCustomTabControl::ChangeLayout(T& setting, T value) {
    if (std::exchange(setting, value) != value)
        SizesChanged();
}

void TcxCustomTabControl::SetHideTabs(bool hideTabs) {
    ChangeLayout(HideTabs_, hideTabs);
}

void TcxCustomTabControl::SetHotTrack(bool hotTrack) {
    if (std::exchange(HotTrack_, hotTrack) != hotTrack)
        UpdateHotTrack(CurrentShiftState());
}

void TcxCustomTabControl::SetImageBorder(int border) {
    if (border >= 0)
        ChangeLayout(ImageBorder_, border);
}

void TcxCustomTabControl::SetImages(TImageList* images) {
    if (images == Images())
        return;
    if (Images())
        RemoveFreeNotification(Images());
    if (images)
        FreeNotification(images);
    TabImages_.SetBaseImages(images);
}

void TcxCustomTabControl::Notification(TComponent* component, TOperation operation) {
    TcxControl::Notification(component, operation);
    if (operation == TOperation::Remove && Images() && component == Images())
        TabImages_.SetBaseImages(nullptr);
}

// A limit that leaves less than the shortest tab is raised to it.
int TcxCustomTabControl::MaxRotatedTabWidth() const {
    return MaxRotatedTabWidth_ <= 0 ? 0 : std::max(MaxRotatedTabWidth_, Painter_->GetMinRotatedTabWidth());
}

void TcxCustomTabControl::SetMaxRotatedTabWidth(int width) {
    ChangeLayout(MaxRotatedTabWidth_, std::max(width, 0));
}

void TcxCustomTabControl::SetMultiLine(bool multiLine) {
    ChangeLayout(Arrangement_.MultiLine, multiLine);
}

void TcxCustomTabControl::SetNavigatorPosition(TcxPCNavigatorPosition position) {
    ChangeLayout(NavigatorPosition_, position);
}

void TcxCustomTabControl::SetOptions(TcxPCOptions options) {
    const TcxPCOptions changed = std::exchange(Options_, options) ^ options;
    Arrangement_.TopToBottomText = options.testFlag(pcoTopToBottomText);
    if (changed & ~TcxPCOptions(pcoSort))
        SizesChanged();
}

void TcxCustomTabControl::SetOwnerDraw(bool ownerDraw) {
    if (std::exchange(OwnerDraw_, ownerDraw) != ownerDraw)
        Invalidate();
}

void TcxCustomTabControl::SetRaggedRight(bool raggedRight) {
    ChangeLayout(Arrangement_.RaggedRight, raggedRight);
}

void TcxCustomTabControl::SetRotate(bool rotate) {
    ChangeLayout(Arrangement_.Rotate, rotate);
}

void TcxCustomTabControl::SetScrollOpposite(bool scrollOpposite) {
    if (std::exchange(Arrangement_.ScrollOpposite, scrollOpposite) != scrollOpposite && MultiLine())
        RowsChanged();
}

void TcxCustomTabControl::SetShowFrame(bool showFrame) {
    ChangeLayout(ShowFrame_, showFrame);
}

void TcxCustomTabControl::SetTabHeight(int height) {
    ChangeLayout(TabHeight_, height);
}

void TcxCustomTabControl::SetTabPosition(TcxTabPosition position) {
    ChangeLayout(Arrangement_.TabPosition, position);
}

void TcxCustomTabControl::SetTabWidth(int width) {
    ChangeLayout(TabWidth_, width);
}

// The current tab

bool TcxCustomTabControl::CanChange(int) {
    bool allowed = true;
    if (!IsUpdateLocked())
        OnChanging(this, allowed);
    return allowed;
}

void TcxCustomTabControl::Change() {
    if (!IsUpdateLocked())
        OnChange(this);
}

void TcxCustomTabControl::SetTabIndex(int index) {
    if (IsLoading()) {
        TabIndex_ = index; // Loaded applies it
        return;
    }
    if (index < -1 || index >= Tabs_->Count())
        return;
    QPointer<TcxTab> tab = index < 0 ? nullptr : Tabs_->GetTab(index);
    if (tab && !tab->Visible() && HiddenTabIsNeverCurrent())
        tab = nullptr;
    const bool none = !tab;
    const auto isCurrent = [&] { return TabIndex_ == (tab ? tab->Index() : -1); };
    const DestroyGuard guard(this);
    if (isCurrent() || !CanChange(tab ? tab->Index() : -1) || guard.Fired())
        return;
    if ((!tab && !none) || isCurrent()) // the handler has removed or chosen it
        return;

    for (int i = 0; i < Tabs_->Count(); ++i)
        Tabs_->GetTab(i)->SetSelected(false);
    TabIndex_ = tab ? tab->Index() : -1;
    SetFocusedTab(-1);
    UpdateCurrentVisibleIndex();
    const auto show = [&] {
        if (MultiLine())
            RowsChanged();
        else if (CurrentVisibleIndex_ >= 0)
            MakeTabVisible(CurrentVisibleIndex_);
        if (!guard.Fired())
            UpdateHotTrack(CurrentShiftState());
    };
    InAnyCase(
        this, [this] { Change(); }, show);
}

// If the current tab is hidden, the next visible one takes its place, or else the last.
void TcxCustomTabControl::UpdateCurrentVisibleIndex() {
    int visibleIndex = -1;
    if (TabIndex_ >= 0) {
        Tabs_->VisibleTabs().Find(TabIndex_, visibleIndex);
        visibleIndex = std::min(visibleIndex, Tabs_->VisibleTabCount() - 1);
    }
    const int old = std::exchange(CurrentVisibleIndex_, visibleIndex);
    if (old == visibleIndex)
        return;
    for (const int changed : {old, visibleIndex})
        if (changed >= 0 && changed < Tabs_->VisibleTabCount())
            Tabs_->NotifyChanged(changed, TcxTabChange::Current);
}

void TcxCustomTabControl::ChangeTabState(QPointer<TcxTab>& state, int visibleIndex, TcxTabChange change) {
    const bool exists = visibleIndex >= 0 && visibleIndex < Tabs_->VisibleTabCount();
    const int old = VisibleIndexOf(state);
    state = exists ? Tabs_->GetVisibleTab(visibleIndex) : nullptr;
    const int now = VisibleIndexOf(state);
    if (old == now)
        return;
    for (const int changed : {old, now})
        if (changed >= 0)
            Tabs_->NotifyChanged(changed, change);
}

void TcxCustomTabControl::SetFocusedTab(int visibleIndex) {
    const DestroyGuard guard(this);
    ChangeTabState(FocusedTab_, visibleIndex, TcxTabChange::Focused);
    if (!FocusedTab_ || MultiLine())
        return;
    MakeTabVisible(FocusedTab());
    if (!guard.Fired())
        UpdateHotTrack(CurrentShiftState());
}

int TcxCustomTabControl::GetTabImageIndex(int tabIndex) const {
    int index = Tabs_->GetTab(tabIndex)->ImageIndex();
    const DestroyGuard guard(this);
    OnGetImageIndex(const_cast<TcxCustomTabControl*>(this), tabIndex, index);
    if (guard.Fired() || TabImages_.ImageSize() == TSize() || index >= Images()->Count())
        return -1;
    return std::max(index, -1);
}

void TcxCustomTabControl::FocusSwitched() {
    const DestroyGuard guard(this);
    TcxControl::FocusSwitched();
    if (!guard.Fired() && CurrentVisibleIndex_ >= 0)
        Tabs_->NotifyChanged(CurrentVisibleIndex_, TcxTabChange::ControlFocus);
}

// Forms

void TcxCustomTabControl::Loaded() {
    const DestroyGuard guard(this);
    TcxControl::Loaded();
    if (guard.Fired())
        return;
    const int index = std::exchange(TabIndex_, -1);
    RequestLayout();
    if (guard.Fired())
        return;
    const TUpdateLock lock(*this);
    SetTabIndex(index);
}

// A form stores the page area for which the controls on the pages were placed.
void TcxCustomTabControl::DefineProperties(TFormFiler& filer) {
    TcxControl::DefineProperties(filer);
    static constexpr std::pair<const char*, int TRect::*> edges[] = {{"ClientRectBottom", &TRect::Bottom},
                                                                     {"ClientRectLeft", &TRect::Left},
                                                                     {"ClientRectRight", &TRect::Right},
                                                                     {"ClientRectTop", &TRect::Top}};
    for (const auto& [name, edge] : edges) {
        const auto read = [this, edge = edge](const TFormValue& value) {
            if (!StoredPageRect_)
                StoredPageRect_.emplace();
            (*StoredPageRect_).*edge =
                int(std::clamp<double>(value.Number, -TRect::Farthest, TRect::Farthest));
        };
        const int place = GetPageRect().*edge;
        const bool isAlwaysStored = edge == &TRect::Right || edge == &TRect::Top;
        filer.DefineProperty(
            name, read,
            [place] { return TFormValue{.Kind = TFormValue::TKind::Number, .Number = double(place)}; },
            isAlwaysStored || place != 0);
    }
}
