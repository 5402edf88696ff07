#include "cxContainer.h"

#include "Guards.h"
#include "cxControlScrollBar.h"
#include "cxCore.h"

void TcxContainer::Create(TComponent* owner) {
    Creating_ = true;
    ViewInfo_ = CreateViewInfo(); // these two are asked while the rest is made
    Style_ = CreateStyle();
    TcxControl::Create(owner);
    LookAndFeel()->AttachMaster(Style_->LookAndFeel());
    Style_->OnChanged = [this](QObject*) { AfterStyleChange(Style_.get()); };
    ThemeNotifier_ = std::make_unique<TdxThemeChangedNotificator>([this] { RefreshState(); });
    SetControlStyle(ControlStyle() | csCaptureMouse | csSetCaption);
    SetTabStop(true);
    SetParentColor(false);
    SetColor(clWindow);
    Creating_ = false;
}

Owned<TcxContainerStyle> TcxContainer::CreateStyle() {
    return NewOwned<TcxContainerStyle>(this, UsesDirectStyle());
}

std::unique_ptr<TcxContainerViewInfo> TcxContainer::CreateViewInfo() {
    return std::make_unique<TcxContainerViewInfo>();
}

void TcxContainer::BeforeDestruction() {
    ContainerDestroying_ = true;
    TcxControl::BeforeDestruction();
}

void TcxContainer::Destroy() {
    StopMouseLeaveWatch(this);
    ThemeNotifier_.reset();
    if (Style_)
        Style_->OnChanged = nullptr;
    TcxControl::Destroy(); // its children may still ask how it looks
    Style_.reset();
}

void TcxContainer::Loaded() {
    WhileAlive(
        this, [&] { TcxControl::Loaded(); }, [&] { AfterStyleChange(Style_.get()); });
}

void TcxContainer::CreateHandle() {
    WhileAlive(
        this, [&] { TcxControl::CreateHandle(); }, [&] { RefreshState(); });
}

// The style and what is set on the control itself

void TcxContainer::AfterStyleChange(TcxContainerStyle* style) {
    if (Creating_ || IsLoading() || IsContainerDestroying())
        return;
    const DestroyGuard guard(this);
    RefreshState();
    const bool awaitsParent = ParentColor() && !Parent() && !style->HasExplicitValue(svColor);
    if (!guard.Fired() && !awaitsParent && style->EffectiveColor() != Color()) {
        SetParentColor(false);
        const TcxHeldValue<bool> changing(this, ChangeFromStyle_, true);
        SetColor(style->Color());
    }
    if (!guard.Fired())
        TakeStyleFont();
}

// The style says what they are, or leaves them to its controller. A font can also be the control's own.
bool TcxContainer::StoresProperty(const QByteArray& name) const {
    const bool isOfStyle = name == "Color" || (name == "Font" && Style_->HasExplicitValue(svFont));
    return !isOfStyle && TcxControl::StoresProperty(name);
}

void TcxContainer::TakeStyleFont() {
    const TFont* font = Style_->Font();
    if (!font || font->SameAs(CurrentFont()))
        return;
    const TcxHeldValue<bool> changing(this, ChangeFromStyle_, true);
    SetFont(font);
}

void TcxContainer::AfterColorChange() {
    if (ChangeFromStyle_ || ParentColor())
        RefreshState();
    else
        Style_->SetColor(Color());
}

void TcxContainer::CMParentColorChanged(TMessage& message) {
    const DestroyGuard guard(this);
    TcxControl::CMParentColorChanged(message);
    if (!guard.Fired() && ParentColor() && !Style_->DirectAccessMode())
        Style_->SetAssignedValues(Style_->AssignedValues() & ~TcxContainerStyleValues(svColor));
    if (!guard.Fired() && Style_->Color() != Color())
        AfterStyleChange(Style_.get());
}

void TcxContainer::AfterFontChange() {
    const DestroyGuard guard(this);
    if (!ChangeFromStyle_) {
        Style_->FollowFont(Font());
        if (!IsLoading() && !Style_->Font()->SameAs(CurrentFont())) // the style controller sets the font
            return TakeStyleFont();
    }
    TcxControl::AfterFontChange();
    if (!guard.Fired())
        PlaceInnerControl();
    if (!guard.Fired())
        MirrorInnerScrollBars();
    if (!guard.Fired())
        RefreshState();
}

void TcxContainer::AfterCursorChange() {
    TcxControl::AfterCursorChange();
    if (InnerControl_)
        InnerControl_->SetCursor(Cursor());
}

void TcxContainer::AfterEnabledChange() {
    const DestroyGuard guard(this);
    if (InnerControl_)
        InnerControl_->SetEnabled(Enabled());
    for (const bool vertical : {false, true}) {
        if (guard.Fired())
            return;
        if (HScrollBar()) // then there are both
            (vertical ? VScrollBar() : HScrollBar())->SetEnabled(Enabled());
    }
    if (!guard.Fired())
        RefreshState();
}

// What else changes its look

void TcxContainer::CMEnabledChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TcxControl::CMEnabledChanged(message); }, [&] { AfterEnabledChange(); });
}

void TcxContainer::CMCtl3DChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TcxControl::CMCtl3DChanged(message); }, [&] { RefreshState(); });
}

void TcxContainer::WMSysColorChange(TMessage& message) {
    WhileAlive(
        this, [&] { TcxControl::WMSysColorChange(message); }, [&] { RefreshState(); });
}

void TcxContainer::WMSettingChange(TMessage& message) {
    WhileAlive(
        this, [&] { TcxControl::WMSettingChange(message); }, [&] { RefreshState(); });
}

void TcxContainer::Resize() {
    const DestroyGuard guard(this);
    TcxControl::Resize();
    if (!guard.Fired() && !Creating_)
        RefreshState();
}

// For containers and popups

TcxScreenCanvas& SharedScreenCanvas() {
    return *TcxCore::Current().SharedScreenCanvas;
}

void TcxFreeNotificator::Notification(TComponent* component, TOperation operation) {
    TComponent::Notification(component, operation);
    if (operation == TOperation::Remove)
        OnFreeNotification(component);
}

void RequestFreeNotice(TComponent* receiver, TComponent* source) {
    if (receiver && source)
        receiver->FreeNotification(source);
}
