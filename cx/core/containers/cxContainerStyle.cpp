#include "cxContainerStyle.h"

#include "WinControls.h"

// The values in effect: those of this style, else of its controllers, else the standard ones.

const TcxContainerStyle* TcxContainerStyle::AssignedBy(TcxContainerStyleValue value) const {
    const TcxContainerStyle* style = this;
    while (!(style->AssignedValues_ & value)) {
        if (DirectAccessMode_ || !style->Controller_)
            return nullptr;
        style = style->Controller_->Style();
    }
    return style;
}

TColor TcxContainerStyle::BorderColor() const {
    if (DirectAccessMode_)
        return clDefault;
    const TcxContainerStyle* by = AssignedBy(svBorderColor);
    return by ? by->BorderColor_ : StandardBorderColor();
}

TcxContainerBorderStyle TcxContainerStyle::BorderStyle() const {
    const TcxContainerStyle* by = AssignedBy(svBorderStyle);
    return by ? by->BorderStyle_ : StandardBorderStyle();
}

TcxBorders TcxContainerStyle::Edges() const {
    if (DirectAccessMode_)
        return {};
    const TcxContainerStyle* by = AssignedBy(svEdges);
    return by ? by->Edges_ : StandardEdges();
}

bool TcxContainerStyle::HotTrack() const {
    const TcxContainerStyle* by = AssignedBy(svHotTrack);
    return by ? by->HotTrack_ : StandardHotTrack();
}

bool TcxContainerStyle::Shadow() const {
    if (DirectAccessMode_)
        return false;
    const TcxContainerStyle* by = AssignedBy(svShadow);
    return by ? by->Shadow_ : StandardShadow();
}

bool TcxContainerStyle::TransparentBorder() const {
    if (DirectAccessMode_)
        return true;
    const TcxContainerStyle* by = AssignedBy(svTransparentBorder);
    return by ? by->TransparentBorder_ : StandardTransparentBorder();
}

const TWinControl* TcxContainerStyle::ColoredParent() const {
    IcxStyleOwner* owner = OwnerContainer();
    return owner && owner->StyledControl().ParentColor() ? owner->StyledControl().Parent() : nullptr;
}

TColor TcxContainerStyle::Color() const {
    if (DirectAccessMode_)
        return Color_;
    const TWinControl* parent = ColoredParent();
    return parent ? parent->Color() : EffectiveColor();
}

TColor TcxContainerStyle::EffectiveColor() const {
    if (DirectAccessMode_)
        return Color_;
    if (const TcxContainerStyle* by = AssignedBy(svColor))
        return by->Color_;
    const TWinControl* parent = ColoredParent();
    return parent ? parent->Color() : StandardColor();
}

TcxContainerBorderStyle TcxContainerStyle::StandardBorderStyle() const {
    switch (LookAndFeel_->Kind()) {
    case lfFlat:
        return cbsFlat;
    case lfStandard:
        return cbs3D;
    case lfUltraFlat:
        break;
    }
    return cbsUltraFlat;
}

// Assigning

void TcxContainerStyle::SetBorderColor(TColor color) {
    Store(svBorderColor, BorderColor_, color);
}

void TcxContainerStyle::SetBorderStyle(TcxContainerBorderStyle style) {
    Store(svBorderStyle, BorderStyle_, style);
}

void TcxContainerStyle::SetColor(TColor color) {
    Store(svColor, Color_, color);
}

void TcxContainerStyle::SetEdges(TcxBorders edges) {
    Store(svEdges, Edges_, edges);
}

void TcxContainerStyle::SetHotTrack(bool hotTrack) {
    Store(svHotTrack, HotTrack_, hotTrack);
}

void TcxContainerStyle::SetShadow(bool shadow) {
    Store(svShadow, Shadow_, shadow);
}

void TcxContainerStyle::SetTransparentBorder(bool transparentBorder) {
    Store(svTransparentBorder, TransparentBorder_, transparentBorder);
}

TcxContainerStyleValues TcxContainerStyle::AssignedValues() const {
    return DirectAccessMode_ ? (1u << StyleValueTotal()) - 1 : AssignedValues_;
}

void TcxContainerStyle::SetAssignedValues(TcxContainerStyleValues values) {
    if (std::exchange(AssignedValues_, values) != values)
        PullFontAndSignal();
}

bool TcxContainerStyle::HasExplicitValue(TcxContainerStyleValue value) const {
    return value < svTransparentBorder && AssignedBy(value);
}

void TcxContainerStyle::RevertToDefaults() {
    const DestroyGuard guard(this);
    LockChanges();
    if (IcxStyleOwner* owner = OwnerContainer()) {
        owner->StyledControl().SetParentColor(false);
        if (!guard.Fired())
            owner->StyledControl().SetParentFont(true);
    }
    if (guard.Fired())
        return;
    LookAndFeel_->Reset();
    SetAssignedValues({});
    UnlockChanges();
}

void TcxContainerStyle::Assign(const TPersistent* source) {
    const auto* style = qobject_cast<const TcxContainerStyle*>(source);
    if (!style)
        return TPersistent::Assign(source);
    LockChanges();
    SetStyleController(style->StyleController());
    LookAndFeel_->Assign(style->LookAndFeel());
    BorderColor_ = style->BorderColor_;
    BorderStyle_ = style->BorderStyle_;
    Edges_ = style->Edges_;
    HotTrack_ = style->HotTrack_;
    Shadow_ = style->Shadow_;
    TransparentBorder_ = style->TransparentBorder_;
    Color_ = style->Color_;
    if (style->Font_) {
        const TColor textColor = style->DirectAccessMode_ ? style->DirectTextColor : style->Font_->Color();
        CopyFont(style->Font_);
        if (DirectAccessMode_)
            DirectTextColor = textColor;
        else if (textColor != Font_->Color())
            Font_->SetColor(textColor);
    }
    SetAssignedValues(style->AssignedValues());
    ChangedWhileLocked_ = true;
    UnlockChanges();
}

// The font

void TcxContainerStyle::SetFont(const TFont* font) {
    CopyFont(font);
    if (DirectAccessMode_)
        return;
    AssignedValues_ |= svFont;
    SignalChange();
}

void TcxContainerStyle::FollowFont(TFont* font) {
    CopyFont(font);
    if (DirectAccessMode_)
        return;
    AssignedValues_ &= ~svFont;
    PullControllerFont();
}

void TcxContainerStyle::CopyFont(const TFont* font) {
    if (DirectAccessMode_) {
        Font_ = const_cast<TFont*>(font); // only read here
        return;
    }
    const TNotifyEvent onChange = std::exchange(Font_->OnChange, nullptr);
    Font_->Assign(font);
    Font_->OnChange = onChange;
}

void TcxContainerStyle::HandleFontChange() {
    AssignedValues_ |= svFont;
    SignalChange();
}

void TcxContainerStyle::PullControllerFont() {
    const TcxContainerStyle* by = DirectAccessMode_ ? this : AssignedBy(svFont);
    if (by && by != this)
        CopyFont(by->Font_);
}

void TcxContainerStyle::PullFontAndSignal() {
    PullControllerFont();
    SignalChange();
}

// Signalling changes

void TcxContainerStyle::SignalChange() {
    ChangedWhileLocked_ = ChangeLockCount_ > 0;
    if (!ChangedWhileLocked_ && !DirectAccessMode_ && !Destroying_)
        OnChanged(this);
}

void TcxContainerStyle::UnlockChanges() {
    if (ChangeLockCount_ == 0)
        return;
    --ChangeLockCount_;
    if (ChangedWhileLocked_)
        SignalChange();
}

// Life

void TcxContainerStyle::Create(TPersistent* owner, bool directAccessMode) {
    DirectAccessMode_ = directAccessMode;
    Owner_ = owner;
    Container_ = dynamic_cast<IcxStyleOwner*>(owner);
    if (directAccessMode) {
        AssignedValues_ = svColor | svFont;
    } else {
        OwnFont_ = NewOwned<TFont>();
        OwnFont_->OnChange = [this](QObject*) { HandleFontChange(); };
        Font_ = OwnFont_.get();
    }
    LookAndFeel_ = NewOwned<TcxLookAndFeel>(this);
    LookAndFeel_->OnChanged = [this](TcxLookAndFeel*, TcxLookAndFeelValues) { SignalChange(); };
    SetStyleController(nullptr);
}

void TcxContainerStyle::BeforeDestruction() {
    Destroying_ = true;
    TPersistent::BeforeDestruction();
}

void TcxContainerStyle::Destroy() {
    if (Controller_)
        Controller_->DetachStyle(this);
    LookAndFeel_.reset();
    OwnFont_.reset();
    TPersistent::Destroy();
}

// A form's text

QString TcxContainerStyle::ValueNameAt(int index) const {
    static constexpr const char* names[] = {"BorderColor", "BorderStyle", "Color",  "Edges",
                                            "Font",        "HotTrack",    "Shadow", "TransparentBorder"};
    return index >= 0 && index < int(std::size(names)) ? names[index] : QString();
}

std::optional<bool> TcxContainerStyle::IsPropertySet(const QByteArray& name) const {
    for (int i = 0; i < StyleValueTotal(); ++i) {
        if (ValueNameAt(i) != QLatin1String(name))
            continue;
        const IcxStyleOwner* owner = OwnerContainer();
        const TcxContainerStyleValues unstored = owner ? owner->UnstoredStyleValues() : 0;
        return (AssignedValues_ & ~unstored & (1u << i)) != 0;
    }
    return TPersistent::IsPropertySet(name);
}

// The controller

TcxStyleController* TcxContainerStyle::StyleController() const {
    return Controller_ == FallbackController() ? nullptr : Controller_;
}

void TcxContainerStyle::SetStyleController(TcxStyleController* controller) {
    const auto fits = [this](const TcxStyleController* c) { return !c->Destroying_ && !c->Follows(this); };
    if (controller && !fits(controller))
        return;
    if (!controller)
        controller = FallbackController();
    if (controller && !fits(controller))
        controller = nullptr;
    if (controller == Controller_)
        return;
    LockChanges();
    if (Controller_)
        Controller_->DetachStyle(this);
    Controller_ = controller;
    if (Controller_)
        Controller_->AttachStyle(this);
    AfterControllerSwitch();
    UnlockChanges();
}

void TcxContainerStyle::AfterControllerSwitch() {
    PullFontAndSignal();
}

void TcxContainerStyle::FollowControllerChange() {
    PullFontAndSignal();
}

void TcxContainerStyle::ControllerRemoved(TcxStyleController* controller) {
    if (controller == Controller_)
        SetStyleController(nullptr);
}

void TcxStyleController::Create(TComponent* owner) {
    TComponent::Create(owner);
    Style_ = CreateStyle();
    Style_->OnChanged = [this](QObject*) { NotifyStyles(); };
}

Owned<TcxContainerStyle> TcxStyleController::CreateStyle() {
    return NewOwned<TcxContainerStyle>(this);
}

void TcxStyleController::BeforeDestruction() {
    Destroying_ = true;
    TComponent::BeforeDestruction();
}

void TcxStyleController::Destroy() {
    AttachedStyles_.Tell([this](TcxContainerStyle& style) { style.ControllerRemoved(this); });
    Style_.reset();
    TComponent::Destroy();
}

void TcxStyleController::Loaded() {
    TComponent::Loaded();
    NotifyStyles();
}

bool TcxStyleController::Follows(const TcxContainerStyle* style) const {
    for (const TcxStyleController* controller = this; controller && controller->Style_;
         controller = controller->Style_->Controller_)
        if (controller->Style_.get() == style)
            return true;
    return false;
}

void TcxStyleController::AttachStyle(TcxContainerStyle* style) {
    if (!style || AttachedStyles_.Contains(style))
        return;
    AttachedStyles_.Add(style);
    style->LookAndFeel()->AttachMaster(Style_->LookAndFeel());
}

void TcxStyleController::DetachStyle(TcxContainerStyle* style) {
    if (!AttachedStyles_.Contains(style))
        return;
    AttachedStyles_.Remove(style);
    style->LookAndFeel()->AttachMaster(nullptr);
}

void TcxStyleController::NotifyStyles() {
    const DestroyGuard guard(this);
    OnStyleChanged(this, Style_.get());
    if (guard.Fired())
        return;
    AttachedStyles_.Tell([&](TcxContainerStyle& style) {
        if (!guard.Fired())
            NotifyAttachedStyle(&style);
    });
}

void TcxStyleController::NotifyAttachedStyle(TcxContainerStyle* style) {
    const DestroyGuard guard(this);
    const DestroyGuard styleGuard(style);
    style->FollowControllerChange();
    if (!guard.Fired() && !styleGuard.Fired())
        OnStyleChanged(this, style);
}
