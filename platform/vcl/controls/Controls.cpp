#include "Controls.h"

#include "ChildNotices.h"
#include "Exceptions.h"
#include "FormText.h"
#include "Guards.h"
#include "Input.h"
#include "Menus.h"
#include "MessageQueue.h"
#include "Pointer.h"
#include "TextLayout.h"
#include "WinControls.h"

TControl::TControl() = default;
TControl::~TControl() = default;

void TControl::Destroy() {
    DespiteErrors([this] { EndDrag(/*drop*/ false); });
    DespiteErrors([this] { SetMouseCapture(false); });
    ForgetPointer(this);
    DespiteErrors([this] { SetParent(nullptr); }); // the layout may then call handlers of its siblings
    TComponent::Destroy();
}

void TControl::Detach() {
    SetParent(nullptr);
}

bool TControl::IsGoing() const {
    return TComponent::IsGoing() || (Parent_ && Parent_ != Owner() && Parent_->IsGoing());
}

const TPersistent* TControl::Whole() const {
    return Parent_ ? Parent_->Whole() : nullptr;
}

void TControl::Notification(TComponent* component, TOperation operation) {
    TComponent::Notification(component, operation);
    if (operation == TOperation::Remove && component == PopupMenu_)
        PopupMenu_ = nullptr;
}

void TControl::DefineProperties(TFormFiler& filer) {
    TComponent::DefineProperties(filer);
    filer.SkipProperties({"ImeMode", "ImeName"}); // input methods are the desktop's
}

// Parent

// Whether freeing control would free other, too, as each component frees what it owns and what lies in it.
static bool GoesWith(const TControl& control, const TComponent* other) {
    if (!other || other == &control)
        return other;
    const TComponent* owner = other->Owner();
    const TComponent* parent = other->GetParentComponent();
    return GoesWith(control, owner) || (parent != owner && GoesWith(control, parent));
}

void TControl::SetParent(TWinControl* parent) {
    if (parent == Parent_ || (parent && (IsBeingFreed() || parent->IsDestroying())))
        return;
    if (GoesWith(*this, parent))
        throw EInvalidOperation(QStringLiteral("A control cannot have itself as its parent"));
    const QPointer<TControl> self = this;
    const QPointer<TWinControl> target = parent;
    if (Parent_)
        Parent_->RemoveControl(this);
    if (self && target && !Parent_ && !GoesWith(*this, target)) // a handler may have changed the tree
        target->InsertControl(this);
}

TComponent* TControl::GetParentComponent() const {
    return Parent_;
}

void TControl::SetParentComponent(TComponent* parent) {
    if (auto* control = qobject_cast<TWinControl*>(parent))
        SetParent(control);
}

void TControl::BringToFront() {
    if (Parent_)
        Parent_->Restack(this, true);
}

void TControl::SendToBack() {
    if (Parent_)
        Parent_->Restack(this, false);
}

void TControl::FollowParent() {
    const DestroyGuard guard(this);
    for (const int notice : {CM_PARENTCOLORCHANGED, CM_PARENTFONTCHANGED, CM_PARENTBIDIMODECHANGED,
                             CM_PARENTSHOWHINTCHANGED, CM_PARENTCTL3DCHANGED})
        if (!guard.Fired())
            Perform(notice);
}

// State

static void TellParent(TControl& control, int change) {
    if (control.Parent())
        control.Parent()->Perform(CM_CHILDCHANGED, change, &control);
}

void TControl::SetVisible(bool visible) {
    if (visible == Visible_)
        return;
    Visible_ = visible;
    const DestroyGuard guard(this);
    Perform({.Msg = CM_VISIBLECHANGED, .Flag = visible});
    if (!guard.Fired())
        RequestAlign();
    if (!guard.Fired())
        TellParent(*this, CM_VISIBLECHANGED);
}

void TControl::Show() {
    const auto turnParentToIt = [this] {
        if (Parent_)
            Parent_->ShowControl(this);
    };
    WhileAlive(this, turnParentToIt, [this] { SetVisible(true); });
}

void TControl::SetEnabled(bool enabled) {
    if (enabled == Enabled_)
        return;
    Enabled_ = enabled;
    Perform(CM_ENABLEDCHANGED);
}

void TControl::SetText(const QString& text) {
    if (text == Text_)
        return;
    Text_ = text;
    const DestroyGuard guard(this);
    Perform(CM_TEXTCHANGED);
    if (!guard.Fired())
        TellParent(*this, CM_TEXTCHANGED);
}

void TControl::SetName(const QString& name) {
    const bool named = ControlStyle_.testFlag(csSetCaption) && !IsLoading() && Text() == Name();
    TComponent::SetName(name);
    if (named)
        SetText(name);
}

// Looks

void TControl::SetColor(TColor color) {
    if (color == Color_ && !ParentColor_)
        return;
    ParentColor_ = false;
    Color_ = color;
    Perform(CM_COLORCHANGED);
}

void TControl::SetParentColor(bool parentColor) {
    if (parentColor == ParentColor_)
        return;
    ParentColor_ = parentColor;
    Perform(CM_PARENTCOLORCHANGED);
}

void TControl::CMParentColorChanged(TMessage&) {
    if (!ParentColor_ || !Parent_ || Parent_->Color() == Color_)
        return;
    Color_ = Parent_->Color();
    Perform(CM_COLORCHANGED);
}

const TFont& TControl::CurrentFont() const {
    if (Font_ && (!ParentFont_ || !Parent_))
        return *Font_;
    if (Parent_)
        return Parent_->CurrentFont();
    static const Owned<TFont> standard = NewOwned<TFont>();
    return *standard;
}

TFont* TControl::Font() const {
    if (!Font_) {
        auto font = NewOwned<TFont>();
        font->Assign(&CurrentFont());
        font->OnChange = [this](QObject*) { const_cast<TControl*>(this)->FontEdited(); };
        Font_ = std::move(font);
    }
    return Font_.get();
}

void TControl::FontEdited() {
    ParentFont_ = false;
    Perform(CM_FONTCHANGED);
}

void TControl::SetFont(const TFont* font) {
    Font()->Assign(font);
}

void TControl::SetParentFont(bool parentFont) {
    if (parentFont == ParentFont_)
        return;
    if (!parentFont)
        Font(); // makes a copy of the parent's
    ParentFont_ = parentFont;
    if (parentFont)
        Perform(CM_PARENTFONTCHANGED);
}

void TControl::CMParentFontChanged(TMessage&) {
    if (!ParentFont_ || !Parent_)
        return;
    if (Font_) { // a caller of Font() may hold it
        const auto onChange = std::exchange(Font_->OnChange, nullptr);
        Font_->Assign(&Parent_->CurrentFont());
        Font_->OnChange = onChange;
    }
    Perform(CM_FONTCHANGED);
}

void TControl::SetBiDiMode(TBiDiMode mode) {
    ParentBiDiMode_ = false;
    if (std::exchange(BiDiMode_, mode) != mode)
        Perform(CM_BIDIMODECHANGED);
}

void TControl::SetParentBiDiMode(bool parentBiDiMode) {
    if (std::exchange(ParentBiDiMode_, parentBiDiMode) != parentBiDiMode && parentBiDiMode)
        Perform(CM_PARENTBIDIMODECHANGED);
}

void TControl::CMParentBiDiModeChanged(TMessage&) {
    if (!ParentBiDiMode_ || !Parent_ || Parent_->BiDiMode() == BiDiMode_)
        return;
    BiDiMode_ = Parent_->BiDiMode();
    Perform(CM_BIDIMODECHANGED);
}

TAlignment TTextDirection::Aligned(TAlignment alignment) const {
    return !IsMirrored || alignment == taCenter ? alignment
           : alignment == taLeftJustify         ? taRightJustify
                                                : taLeftJustify;
}

TRect TTextDirection::Placed(const TRect& part, const TRect& whole) const {
    return IsMirrored ? part.Moved(whole.Left + whole.Right - part.Left - part.Right, 0) : part;
}

quint32 TTextDirection::Flags(TAlignment alignment) const {
    constexpr quint32 flags[] = {DT_LEFT, DT_RIGHT, DT_CENTER};
    return flags[Aligned(alignment)] | (FromRight ? quint32(DT_RTLREADING) : 0);
}

void TControl::SetShowHint(bool showHint) {
    ParentShowHint_ = false;
    if (showHint == ShowHint_)
        return;
    ShowHint_ = showHint;
    Perform(CM_SHOWHINTCHANGED);
}

void TControl::SetParentShowHint(bool parentShowHint) {
    if (parentShowHint == ParentShowHint_)
        return;
    ParentShowHint_ = parentShowHint;
    if (parentShowHint)
        Perform(CM_PARENTSHOWHINTCHANGED);
}

void TControl::CMParentShowHintChanged(TMessage&) {
    if (!ParentShowHint_ || !Parent_ || Parent_->ShowHint() == ShowHint_)
        return;
    ShowHint_ = Parent_->ShowHint();
    Perform(CM_SHOWHINTCHANGED);
}

void TControl::SetCursor(TCursor cursor) {
    if (cursor == Cursor_)
        return;
    Cursor_ = cursor;
    Perform(CM_CURSORCHANGED);
}

void TControl::SetPopupMenu(TPopupMenu* menu) {
    if (menu)
        FreeNotification(menu);
    PopupMenu_ = menu;
}

// Painting

void TControl::InvalidateIn(TWinControl* parent) {
    if (!parent || !parent->HandleAllocated())
        return;
    const TRect bounds = BoundsRect();
    ::Invalidate(parent->Handle(), &bounds);
    parent->InvalidateSeenThrough(bounds);
}

void TControl::Invalidate() {
    if (Visible_)
        InvalidateIn(Parent_);
}

void TControl::Update() {
    if (Parent_)
        Parent_->Update();
}

void TControl::Repaint() {
    const DestroyGuard guard(this);
    Invalidate();
    if (!guard.Fired())
        Update();
}

// Messages

qintptr TControl::Perform(TMessage& message) {
    WndProc(message);
    return message.Result;
}

qintptr TControl::Perform(int msg, qint64 value, QObject* object) {
    return Perform({.Msg = msg, .Value = value, .Object = object});
}

void TControl::WndProc(TMessage& message) {
    switch (message.Msg) {
    case CM_COLORCHANGED:
        return CMColorChanged(message);
    case CM_FONTCHANGED:
        return CMFontChanged(message);
    case CM_BIDIMODECHANGED:
        return CMBiDiModeChanged(message);
    case CM_TEXTCHANGED:
        return CMTextChanged(message);
    case CM_ENABLEDCHANGED:
        return CMEnabledChanged(message);
    case CM_VISIBLECHANGED:
        return CMVisibleChanged(message);
    case CM_CURSORCHANGED:
        return CMCursorChanged(message);
    case CM_PARENTCOLORCHANGED:
        return CMParentColorChanged(message);
    case CM_PARENTFONTCHANGED:
        return CMParentFontChanged(message);
    case CM_PARENTBIDIMODECHANGED:
        return CMParentBiDiModeChanged(message);
    case CM_PARENTSHOWHINTCHANGED:
        return CMParentShowHintChanged(message);
    case CM_SHOWHINTCHANGED:
        return CMShowHintChanged(message);
    case CM_HINTSHOW:
        return CMHintShow(message);
    case CM_MOUSEENTER:
        return CMMouseEnter(message);
    case CM_MOUSELEAVE:
        return CMMouseLeave(message);
    case CM_HITTEST:
        return CMHitTest(message);
    case CM_DIALOGCHAR:
        return CMDialogChar(message);
    case WM_CONTEXTMENU:
        return WMContextMenu(message);
    case WM_CANCELMODE:
        return WMCancelMode(message);
    default:
        HandleMouse(message);
    }
}

void TControl::CMColorChanged(TMessage&) {
    Invalidate();
}

void TControl::CMFontChanged(TMessage&) {
    Invalidate();
}

void TControl::CMBiDiModeChanged(TMessage&) {
    Invalidate();
}

void TControl::CMTextChanged(TMessage&) {}

void TControl::CMEnabledChanged(TMessage&) {
    Invalidate();
    if (!Enabled() && MouseCapture())
        CancelCapture();
}

void TControl::CMVisibleChanged(TMessage&) {
    InvalidateIn(Parent_);
    if (Visible_)
        return;
    HideHintOf(this);
    if (MouseCapture())
        CancelCapture();
}

void TControl::CMCursorChanged(TMessage&) {
    UpdatePointerShape();
}

void TControl::CMShowHintChanged(TMessage&) {}

void TControl::CMHintShow(TMessage&) {}

void TControl::CMDialogChar(TMessage&) {}

void TControl::WMContextMenu(TMessage& message) {
    if (message.Result != 0)
        return;
    const bool fromKeyboard = message.Point == TPoint{-1, -1};
    const TPoint point = fromKeyboard ? message.Point : ScreenToClient(message.Point);
    if (!fromKeyboard && !ClientRect().Contains(point)) // a click beside it, while it holds the mouse
        return;
    bool handled = false;
    const DestroyGuard guard(this);
    DoContextPopup(point, handled);
    message.Result = handled;
    TPopupMenu* menu = guard.Fired() ? nullptr : PopupMenu();
    if (handled || !menu || !menu->AutoPopup)
        return;
    message.Result = 1;
    const TPoint place = fromKeyboard ? ClientToScreen({0, 0}) : message.Point;
    menu->PopupComponent = this;
    menu->Popup(place.X, place.Y);
}

void TControl::DoContextPopup(TPoint point, bool& handled) {
    OnContextPopup(this, point, handled);
}

// A form's text

void TControl::Loaded() {
    TComponent::Loaded();
    FollowDesignedParent();
    AdjustSize();
}

bool TControl::StoresProperty(const QByteArray& name) const {
    if (name == "Color")
        return !ParentColor_;
    if (name == "Font")
        return !ParentFont_;
    if (name == "BiDiMode")
        return !ParentBiDiMode_;
    if (name == "ShowHint")
        return !ParentShowHint_;
    return TComponent::StoresProperty(name);
}
