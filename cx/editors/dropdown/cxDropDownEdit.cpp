#include "cxDropDownEdit.h"

#include "MessageQueue.h"
#include "Text.h"
#include "cxDropDownEditViews.h"

// The look of what drops down

void TcxEditPopupControlLookAndFeel::Create(TcxCustomDropDownEdit* edit) {
    Edit_ = edit;
    TcxLookAndFeel::Create(edit);
}

TcxLookAndFeelKind TcxEditPopupControlLookAndFeel::ResolveKind() const {
    static constexpr TcxLookAndFeelKind byButton[] = {lfStandard, lfStandard, lfFlat,
                                                      lfFlat,     lfFlat,     lfUltraFlat};
    if (Edit_->IsInplace())
        return Edit_->Style()->LookAndFeel()->Kind();
    const auto& buttons = Edit_->EditViewInfo().Buttons;
    return buttons.empty() ? lfStandard : byButton[buttons.front().Style];
}

bool TcxEditPopupControlLookAndFeel::ResolveNativeStyle() const {
    return Edit_->EditViewInfo().ThemeUsed;
}

void TcxEditPopupControlLookAndFeel::Refresh() {
    TcxLookAndFeelValues changed;
    changed.setFlag(lfvKind, ResolveKind() != Kind());
    changed.setFlag(lfvNativeStyle, ResolveNativeStyle() != NativeStyle());
    MasterChanged(*this, changed);
}

// Life

void TcxCustomDropDownEdit::Create(TComponent* owner) {
    TcxCustomMaskEdit::Create(owner);
    PopupLookAndFeel_ = NewOwned<TcxEditPopupControlLookAndFeel>(this);
    if (IsDesigning())
        return;
    PopupWindow_ = CreatePopupWindow();
    PopupWindow_->SetTakesFocus(CurrentDropDownProperties()->PopupCapturesFocus());
    PopupWindow_->SetFollowTopmost(!IsInplace());
    PopupWindow_->OnCloseQuery = [this](QObject*, bool& canClose) {
        CurrentDropDownProperties()->OnCloseQuery(this, canClose);
    };
    PopupWindow_->OnShown = [this](QObject*) { HandlePopupShown(); };
}

void TcxCustomDropDownEdit::BeforeDestruction() {
    TcxCustomMaskEdit::BeforeDestruction();
    if (PopupWindow_)
        PopupWindow_->ClosePopupWindow();
}

void TcxCustomDropDownEdit::Destroy() {
    PopupWindow_.reset();
    TcxCustomMaskEdit::Destroy();
    PopupLookAndFeel_.reset();
}

void TcxCustomDropDownEdit::HandlePropertiesChange() {
    if (PopupWindow_ && !CurrentDropDownProperties()->PopupSizeable())
        PopupWindow_->ResizedByUser = false;
    if (WhileAlive(this, [&] { TcxCustomMaskEdit::HandlePropertiesChange(); }) && PopupShown())
        PopupWindow_->Arrange();
}

void TcxCustomDropDownEdit::CMBiDiModeChanged(TMessage& message) {
    const auto tellWindow = [this] {
        if (PopupWindow_)
            PopupWindow_->SetBiDiMode(BiDiMode());
    };
    WhileAlive(
        this, [&] { TcxCustomMaskEdit::CMBiDiModeChanged(message); }, tellWindow);
}

// Opening

bool TcxCustomDropDownEdit::PopupShown() const {
    return PopupWindow_ && PopupWindow_->IsPoppedUp();
}

void TcxCustomDropDownEdit::ShowPopup() {
    if (!PopupWindow_ || PopupShown() || PopupWindow_->PopupRequested())
        return;
    const DestroyGuard guard(this);
    PreparePopup();
    if (guard.Fired() || !CanDropDown() || !CanBeUsed())
        return;
    PopupWindow_->SetTakesFocus(CurrentDropDownProperties()->PopupCapturesFocus());
    BeforePopup_ = State();
    PopupWindow_->PostPopupRequest(PopupFocusControl());
}

// A value that the program sets while the list is open is the one that Esc restores.
void TcxCustomDropDownEdit::KeepValueForEscape() {
    TcxCustomMaskEdit::KeepValueForEscape();
    BeforePopup_ = State();
}

void TcxCustomDropDownEdit::PreparePopup() {
    CurrentDropDownProperties()->OnInitPopup(this);
}

void TcxCustomDropDownEdit::DisplayPopup() {
    static constexpr TcxPopupAlignment alignments[] = {palStart, palEnd, palCenter};
    const TcxCustomDropDownEditProperties& properties = *CurrentDropDownProperties();
    const TcxCustomEditViewInfo& edit = EditViewInfo();
    TcxCustomEditPopupWindow& window = *PopupWindow_;
    TcxCustomEditPopupWindowViewInfo& info = window.ViewInfo();
    window.OwnerParent = Parent();
    window.OwnerBounds = edit.VisibleBounds().Moved(Left(), Top());
    if (edit.ShadowShown) // the window casts one, too
        window.OwnerBounds.Right += ContainerShadowDepth;
    window.Placement.HorzAlign = alignments[properties.PopupAlignment()];
    window.FitsContent = properties.PopupAutoSize;
    window.MinSize = {properties.PopupMinWidth(), properties.PopupMinHeight()};
    window.StoredSize = {properties.PopupWidth(), properties.PopupHeight()};
    if (CellData_)
        window.StoredSize = CellData_->Size.value_or(window.StoredSize);
    info.PopupBorderStyle = edit.PopupBorderStyle;
    info.ThemeUsed = edit.ThemeUsed;
    info.ShadowShown = edit.ShadowShown;
    info.ClientEdge = properties.PopupClientEdge();
    info.Sizeable = properties.PopupSizeable();
    info.SysPanelStyle = properties.PopupSysPanelStyle();
    info.CloseButton = Style()->PopupCloseButton();
    info.CloseButtonPainter = PopupLookAndFeel_->ActivePainterClass();
    if (properties.HasDropDownList())
        LookupData().OpenList(&window);
}

void TcxCustomDropDownEdit::HandlePopupShown() {
    WhileAlive(
        this, [&] { RepaintDisplayText(); }, [&] { CurrentDropDownProperties()->OnPopup(this); });
}

// Closing

void TcxCustomDropDownEdit::ClosePopup(bool accept) {
    if (!PopupShown())
        return;
    const auto take = [&] {
        if (accept)
            WithEventsHeld([this] { AcceptPopup(); });
    };
    InAnyCase(this, take, [&] { PopupWindow_->ClosePopupWindow(); }); // also when the value is refused
}

bool TcxCustomDropDownEdit::HasNewContent() const {
    return DisplayText() != BeforePopup_.Text || !VariantsIdentical(EditValue(), BeforePopup_.Value);
}

void TcxCustomDropDownEdit::CancelPopup() {
    Typing_ = {}; // the next letter begins a word
    const TBeforePopup before = BeforePopup_;
    const auto isAtNamesake = [&] { // another item with the text from before
        return !VariantsIdentical(LookupData().CurrentKey(), before.Item) &&
               LookupData().ItemTextAtKey(before.Item) == before.Text;
    };
    const auto leaveNamesake = [&] {
        if (isAtNamesake())
            LookupData().SelectKey(before.Item);
    };
    const DestroyGuard guard(this);
    if (HasNewContent() || isAtNamesake())
        WithEventsHeld([&] {
            WhileAlive(
                this, [&] { RevertToValue(before.Value); }, [&] { ShowDisplayValue(before.Text); },
                leaveNamesake, [&] { SetModified(before.Modified); });
        });
    if (!guard.Fired())
        CloseByUser(/*accept*/ false);
}

void TcxCustomDropDownEdit::AcceptPopup() {
    const auto takeItem = [&] {
        if (CurrentDropDownProperties()->HasDropDownList()) // else nobody has chosen one here
            TellingOfLookupItem([&] { LookupData().AcceptListSelection(); }, /*posts*/ false);
    };
    WhileAlive(this, takeItem, [&] { PostFromPopup(); });
}

void TcxCustomDropDownEdit::PostFromPopup() {
    if (CurrentProperties()->ImmediatePost)
        PostValidValue();
}

// What the handler makes of the user's choice counts as the user's, too. A cell saves nothing else.
void TcxCustomDropDownEdit::HandlePopupClosed() {
    const auto tell = [&] { CurrentDropDownProperties()->OnCloseUp(this); };
    WhileAlive(
        this, [&] { KeepPopupSize(); }, [&] { LookupData().CloseList(); }, [&] { RepaintDisplayText(); },
        [&] { IsInplace() || Modified() || HasNewContent() ? AsUserChange(tell) : tell(); },
        [&] {
            if (CurrentDropDownProperties()->EditsValueInPopup() && HasNewContent())
                PostFromPopup();
        });
}

void TcxCustomDropDownEdit::KeepPopupSize() {
    TcxCustomDropDownEditProperties& properties = *CurrentDropDownProperties();
    if (!properties.PopupSizeable() || !PopupWindow_->ResizedByUser)
        return;
    const TSize size = PopupWindow_->BoundsRect().Size();
    if (CellData_) {
        CellData_->Size = size;
    } else {
        properties.SetPopupWidth(size.Width);
        properties.SetPopupHeight(size.Height);
    }
}

void TcxCustomDropDownEdit::DoExit() {
    const DestroyGuard guard(this);
    if (PopupWindow_)
        PopupWindow_->CancelPopupRequest();
    ClosePopup(/*accept*/ false);
    if (!guard.Fired())
        TcxCustomMaskEdit::DoExit();
}

// Keys

void TcxCustomDropDownEdit::HandleKeyDown(int& key, TShiftState shift) {
    const bool alt = shift.testFlag(ssAlt);
    const DestroyGuard guard(this);
    if (alt ? key == VK_UP || key == VK_DOWN : key == VK_F4) {
        key = 0;
        return PopupShown() ? ClosePopup(/*accept*/ true) : ShowPopup();
    }
    if (PopupShown() && !alt) {
        if (key == VK_TAB && !shift.testFlag(ssCtrl))
            CloseByUser(/*accept*/ true);
        else if (key == VK_RETURN && IsInplace()) {
            CloseByUser(/*accept*/ true);
            return guard.Fired() ? void() : KeyDown(key, shift); // the cell gets it, too
        } else if ((key == VK_RETURN || key == VK_ESCAPE) && CloseByKey(key))
            key = 0;
    }
    if (!guard.Fired() && key != 0)
        TcxCustomMaskEdit::HandleKeyDown(key, shift);
}

void TcxCustomDropDownEdit::CloseByUser(bool accept) {
    AsUserChange([&] { ClosePopup(accept); });
}

// True: the key has done its work. False for Enter when the text is no item, and is still to be taken.
bool TcxCustomDropDownEdit::CloseByKey(int key) {
    const bool accept = key == VK_RETURN;
    if (!WhileAlive(this, [&] { accept ? CloseByUser(accept) : CancelPopup(); }))
        return true;
    DropCharacters(); // the text would beep at them
    if (!accept)
        ReleaseCapture(); // the button that has opened it may still be held
    return !accept || LookupData().HasItemText(DisplayText());
}

// A window that takes the focus gets the key that opens it. In a cell it may have been opened just before.
void TcxCustomDropDownEdit::HandleKeyPress(QChar& key) {
    const bool mayOpen = CurrentDropDownProperties()->ImmediateDropDown && !PopupShown();
    const auto keepErasedText = [&] { // Backspace may have changed the text before this key
        if (!LookupData().HasItemText(BeforePopup_.Text))
            BeforePopup_.Text = VarToStr(TextOfEditValue());
    };
    if (mayOpen && key >= ' ' &&
        !WhileAlive(
            this, [&] { ShowPopup(); }, keepErasedText))
        return;
    const bool isForWindow = mayOpen && CurrentDropDownProperties()->PopupCapturesFocus() &&
                             PopupWindow_->PopupRequested() && IsEditingChar(key) && PopupFocusControl();
    if (!isForWindow)
        return TcxCustomMaskEdit::HandleKeyPress(key);
    PopupWindow_->PostTypedChar(key);
    key = QChar();
}

// Keys that close the list of a cell would end its editing too, if the host saw them.
bool TcxCustomDropDownEdit::KeepsKey(int key, TShiftState shift) const {
    return (IsInplace() && PopupShown() && (key < VK_SPACE || shift & (ssAlt | ssCtrl))) ||
           TcxCustomMaskEdit::KeepsKey(key, shift);
}

// In a cell, Up and Down move to the next cell while the list is closed.
bool TcxCustomDropDownEdit::UsesArrowKeysForLookup(bool forWheel) const {
    return !IsInplace() || PopupShown() || forWheel;
}

void TcxCustomDropDownEdit::PasteSelection() {
    if (!IsUserEditing())
        return TcxCustomMaskEdit::PasteSelection();
    const TBeforePopup before = State();
    const auto paste = [&] { TellingOfLookupItem([&] { TcxCustomMaskEdit::PasteSelection(); }); };
    const auto hasPasted = [&] { return DisplayText() != before.Text && !PopupShown(); };
    if (WhileAlive(this, paste, hasPasted) && CurrentDropDownProperties()->ImmediateDropDown &&
        WhileAlive(this, [&] { ShowPopup(); }))
        BeforePopup_ = before; // Esc also takes back the paste
}

// Mouse. A press that has closed the window doesn't open it again.

void TcxCustomDropDownEdit::ButtonPressed(int index) {
    const DestroyGuard guard(this);
    TcxCustomMaskEdit::ButtonPressed(index);
    if (guard.Fired() || !PopupWindow_ || PopupWindow_->ClosedByClick)
        return;
    if (index == CurrentDropDownProperties()->DropDownButtonIndex())
        ShowPopup();
}

void TcxCustomDropDownEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const bool isOnText = button == mbLeft && EditViewInfo().InnerRect.Contains({x, y});
    if (isOnText)
        Typing_ = {}; // the next letter begins a word
    const DestroyGuard guard(this);
    TcxCustomMaskEdit::MouseDown(button, shift, x, y);
    if (guard.Fired() || !PopupWindow_ || std::exchange(PopupWindow_->ClosedByClick, false))
        return;
    if (isOnText && CurrentDropDownProperties()->DropsDownOnClick() && !ActivatingByMouse_ && Focused())
        ShowPopup();
}

bool TcxCustomDropDownEdit::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    if (TcxCustomMaskEdit::DoMouseWheel(shift, delta, screenPoint) || guard.Fired())
        return true;
    TWinControl* list = PopupShown() ? LookupData().ListBox() : nullptr;
    if (!list)
        return false;
    list->Perform({.Msg = WM_MOUSEWHEEL, .Point = screenPoint, .Shift = shift, .Delta = delta});
    return true;
}

// In place

void TcxCustomDropDownEdit::ActivateInplace(std::shared_ptr<TcxCustomEditData>& editData) {
    if (!editData)
        editData = std::make_shared<TcxCustomDropDownEditData>();
    CellData_ = std::static_pointer_cast<TcxCustomDropDownEditData>(editData);
    if (!CurrentDropDownProperties()->PopupSizeable())
        CellData_->Size.reset();
    if (!WhileAlive(this, [&] { TcxCustomMaskEdit::ActivateInplace(editData); }) || !PopupWindow_)
        return;
    PopupWindow_->ResizedByUser = CellData_->Size.has_value();
    if (CurrentDropDownProperties()->ImmediatePopup)
        ShowPopup();
}

void TcxCustomDropDownEdit::ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                                   std::shared_ptr<TcxCustomEditData>& editData) {
    const TcxHeldValue<bool> activating(this, ActivatingByMouse_, true);
    TcxCustomMaskEdit::ActivateInplaceByMouse(shift, point, editData);
}

bool TcxCustomDropDownEdit::DeactivateInplace() {
    const DestroyGuard guard(this);
    if (PopupWindow_)
        PopupWindow_->CancelPopupRequest();
    ClosePopup(/*accept*/ false);
    return !guard.Fired() && TcxCustomMaskEdit::DeactivateInplace();
}

// Look

void TcxCustomDropDownEdit::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomMaskEdit::PrepareViewData(data);
    auto& dropDown = static_cast<TcxCustomDropDownEditViewData&>(data);
    dropDown.SearchShown = CurrentTextProperties()->IncrementalSearch() && SelLength() > 0;
    dropDown.ClosedByClick = PopupWindow_ && PopupWindow_->ClosedByClick;
}

void TcxCustomDropDownEdit::RepaintDisplayText() {
    WhileAlive(
        this, [&] { RefreshState(); }, [&] { TcxCustomMaskEdit::RepaintDisplayText(); });
}

bool TcxCustomDropDownEdit::RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                                             bool isMouseEvent) {
    const DestroyGuard guard(this);
    const bool changed = TcxCustomMaskEdit::RecalcAndRepaint(mouse, button, shift, isMouseEvent);
    if (!guard.Fired() && PopupLookAndFeel_)
        PopupLookAndFeel_->Refresh();
    return changed;
}

void TcxCustomDropDownEdit::CMHintShow(TMessage& message) {
    message.Result = PopupShown();
}
