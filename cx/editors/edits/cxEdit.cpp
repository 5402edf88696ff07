#include "cxEdit.h"

#include "Hooks.h"
#include "Input.h"
#include "cxControlRoutines.h"
#include "cxControlScrollBar.h"

// The properties come first, as TcxContainer::Create asks them for the view info.
void TcxCustomEdit::Create(TComponent* owner) {
    Properties_.reset(EditPropertiesClass().New(this));
    if (!IsInplace_)
        Properties_->AttachDefaultValuesProvider(NoData_.get());
    DataBinding_ = IsInplace_ ? std::make_unique<TcxEditDataBinding>(*this) : CreateDataBinding();
    TcxContainer::Create(owner);
    if (TWinControl* inner = CreateInnerEdit()) {
        inner->SetParent(this);
        SetInnerControl(inner);
    }
    if (IsInplace_)
        SetWantedKeys(WantedKeys() | wkAll | wkArrows | wkChars | wkTab);
    Properties_->OnPropertiesChanged = [this](QObject*) { HandlePropertiesChange(); };
    HandlePropertiesChange();
    SetAutoSize(true);
}

void TcxCustomEdit::Create(TComponent* owner, bool isInplace) {
    IsInplace_ = isInplace;
    SetParentBiDiMode(!isInplace); // it looks like its cell
    Create(owner);
}

void TcxCustomEdit::BeforeDestruction() {
    RemoveHook(WindowHook_);
    if (RepositoryItem_)
        RepositoryItem_->RemoveListener(this);
    RepositoryItem_ = nullptr;
    TcxContainer::BeforeDestruction();
}

void TcxCustomEdit::Destroy() {
    TcxContainer::Destroy();
    DataBinding_.reset();
    NoData_.reset();
    Properties_.reset();
}

std::unique_ptr<TcxEditDataBinding> TcxCustomEdit::CreateDataBinding() {
    return std::make_unique<TcxEditDataBinding>(*this);
}

std::unique_ptr<TcxContainerViewInfo> TcxCustomEdit::CreateViewInfo() {
    return Properties_->NewViewInfo();
}

void TcxCustomEdit::Loaded() {
    WhileAlive(
        this, [&] { TcxContainer::Loaded(); }, [&] { HandlePropertiesChange(); });
}

void TcxCustomEdit::CreateHandle() {
    WhileAlive(
        this, [&] { TcxContainer::CreateHandle(); }, [&] { RepaintDisplayText(); });
}

// Properties

TcxCustomEditProperties* TcxCustomEdit::CurrentProperties() const {
    if (!RepositoryItem_)
        return Properties_.get();
    TcxCustomEditProperties* shared = RepositoryItem_->Properties();
    shared->AnswerFor(Properties_->DefaultValuesProvider());
    return shared;
}

void TcxCustomEdit::SetRepositoryItem(TcxEditRepositoryItem* item) {
    if (item == RepositoryItem_ || IsBeingFreed())
        return;
    if (item && !item->Properties()->metaObject()->inherits(EditPropertiesClass().MetaObject())) {
        static constexpr TcxResourceString text{u"The repository item is not acceptable"};
        throw EcxEditError(ResolveResourceString(text));
    }
    BeforeRepositoryItemChange();
    if (RepositoryItem_)
        RepositoryItem_->RemoveListener(this);
    RepositoryItem_ = item;
    if (item)
        item->AddListener(this);
    HandlePropertiesChange();
}

void TcxCustomEdit::ItemRemoved(TcxEditRepositoryItem&) {
    SetRepositoryItem(nullptr);
}

void TcxCustomEdit::PropertiesChanged(TcxEditRepositoryItem&) {
    HandlePropertiesChange();
}

void TcxCustomEdit::HandlePropertiesChange() {
    Flags_.Validated &= CurrentProperties()->FormatChanging; // new regional formats don't change the value
    WhileAlive(
        this, [&] { AdjustSize(); }, [&] { RefreshState(); },
        [&] { Invalidate(); }); // for what the view info doesn't know, such as pictures on buttons
}

void TcxCustomEdit::CMBiDiModeChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TcxContainer::CMBiDiModeChanged(message); }, [&] { RefreshState(); });
}

// Look

std::unique_ptr<TcxCustomEditViewData> TcxCustomEdit::NewEditViewData() const {
    std::unique_ptr<TcxCustomEditViewData> data = CurrentProperties()->NewViewData(*Style(), IsInplace_);
    PrepareViewData(*data);
    return data;
}

void TcxCustomEdit::PrepareViewData(TcxCustomEditViewData& data) const {
    data.Enabled = Enabled();
    data.Focused = Focused();
    data.InDesignMode = InDesignMode();
    data.IsEditing = IsInEditingState();
    data.AutoSize = AutoSize();
    data.Direction = TextDirection();
    data.HScrollBarHeight = HScrollBar() && HScrollBar()->Visible() ? HScrollBar()->Height() : 0;
    data.VScrollBarWidth = VScrollBar() && VScrollBar()->Visible() ? VScrollBar()->Width() : 0;
}

bool TcxCustomEdit::RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                                     bool isMouseEvent) {
    if (!MouseCapture())
        PressedButton_ = -1;
    const std::unique_ptr<TcxCustomEditViewInfo> old = EditViewInfo().Clone();
    TcxCustomEditViewInfo& info = EditViewInfo();
    const DestroyGuard guard(this);
    NewEditViewData()->ComputeViewInfo(DrawingCanvas(), GetControlLocalRect(this), info,
                                       {mouse, button, shift, isMouseEvent, MouseCapture(), PressedButton_});
    if (guard.Fired())
        return false;
    const QRegion changed = info.ChangedArea(*old);
    for (const QRect& rect : changed)
        InvalidateControlRect(this, TRect::From(rect), ErasesBackground());

    if (!changed.isEmpty()) {
        PlaceInnerControl();
        if (!guard.Fired())
            ApplyInnerControlLook();
        if (!guard.Fired())
            SetContainerWindowRegion(Handle(), info.ShadowShown, info.ThemeUsed || IsInplace_,
                                     info.FrameRect());
    }
    if (!guard.Fired() && isMouseEvent)
        HandleViewStateChange(*old);
    return !changed.isEmpty();
}

void TcxCustomEdit::AfterStyleChange(TcxContainerStyle* style) {
    WhileAlive(
        this, [&] { TcxContainer::AfterStyleChange(style); }, [&] { AdjustSize(); });
}

void TcxCustomEdit::AfterFontChange() {
    WhileAlive(
        this, [&] { TcxContainer::AfterFontChange(); },
        [&] { ApplyInnerControlLook(); }, // which has a font of its own in links and disabled edits
        [&] { AdjustSize(); });
}

void TcxCustomEdit::SetAutoSize(bool autoSize) {
    TcxContainer::SetAutoSize(autoSize && !IsInplace_);
}

bool TcxCustomEdit::CanAutoSize(int&, int& height) {
    height = NewEditViewData()->MeasureEdit(DrawingCanvas(), EditValue_, MeasureConstraints()).Height;
    return true;
}

bool TcxCustomEdit::CanResize(int& width, int& height) {
    const DestroyGuard guard(this);
    const bool accepted = TcxContainer::CanResize(width, height);
    if (!guard.Fired() && AutoSize())
        CanAutoSize(width, height);
    return accepted;
}

// Buttons. A click is a press and a release over the same one.

void TcxCustomEdit::HandleViewStateChange(const TcxCustomEditViewInfo& old) {
    const TcxCustomEditViewInfo& now = EditViewInfo();
    if (old.PressedButton < 0 && now.PressedButton >= 0)
        ButtonPressed(now.PressedButton);
    else if (old.PressedButton >= 0 && now.HotButton == old.PressedButton)
        ClickButton(now.HotButton);
}

// What a handler chooses for a cell is the user's choice, which the host saves.
void TcxCustomEdit::ClickButton(int index) {
    const auto click = [&] { FireButtonClick(index); };
    IsInplace_ ? AsUserChange(click) : click();
}

void TcxCustomEdit::FireButtonClick(int index) {
    CurrentProperties()->OnButtonClick(this, index);
}

void TcxCustomEdit::ClickDefaultButton() {
    const auto& buttons = EditViewInfo().Buttons;
    const auto found = std::ranges::find(buttons, true, &TcxEditButtonViewInfo::Default);
    if (found != buttons.end())
        ClickButton(found->ButtonIndex);
}

// Buttons that only appear while a cell is edited come with the first of two clicks. The second click is for
// the text, like the first.
void TcxCustomEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const bool isSecond = TakeSecondClick();
    const bool isOnNewButton =
        Style()->ButtonTransparency() == ebtHideInactive && EditViewInfo().ButtonAt({x, y}) >= 0;
    if (isSecond && isOnNewButton)
        return SelectAllText();
    const DestroyGuard guard(this);
    if (isSecond)
        DblClick();
    if (!guard.Fired())
        TcxContainer::MouseDown(button, shift, x, y);
    if (!guard.Fired())
        PressedButton_ = EditViewInfo().PressedButton;
}

// On a button a double click is just a second click.
void TcxCustomEdit::DblClick() {
    if (EditViewInfo().ButtonAt(ScreenToClient(GetCursorPos())) < 0)
        TcxContainer::DblClick();
    else
        Click();
}

void TcxCustomEdit::Click() {
    if (!SettingValue_)
        TcxContainer::Click();
}
