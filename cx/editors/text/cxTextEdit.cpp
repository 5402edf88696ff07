#include "cxTextEdit.h"

#include "Desktop.h"
#include "Regional.h"
#include "Text.h"
#include "WholeCharacters.h"
#include "cxControlRoutines.h"
#include "cxInnerEdit.h"

void TcxCustomTextEdit::Create(TComponent* owner) {
    LookupData_ = CreateLookupData();
    LookupData_->OnSelectItem = [this] { AcceptLookupSelection(); };
    TcxCustomEdit::Create(owner);
    SetBounds(Left(), Top(), 121, 21);
    RegionalListener_ = AddRegionalListener({}, [this] { TakeTextOfOldRegion(); });
}

void TcxCustomTextEdit::Destroy() {
    RemoveRegionalListener(RegionalListener_);
    TcxCustomEdit::Destroy();
    LookupData_.reset();
}

std::unique_ptr<IcxTextEditLookupData> TcxCustomTextEdit::CreateLookupData() {
    return std::make_unique<TcxCustomTextEditLookupData>(*this);
}

TWinControl* TcxCustomTextEdit::CreateInnerEdit() {
    return New<TcxInnerEdit<TCustomEdit>>(this);
}

// Text and value

QString TcxCustomTextEdit::DisplayText() const {
    return InnerEdit() ? InnerEdit()->Text() : QString();
}

TTextDirection TcxCustomTextEdit::TextDirection() const {
    TTextDirection direction = TcxCustomEdit::TextDirection();
    if (direction.FromRight) // else nobody need look at the text
        direction.FromRight = !CurrentTextProperties()->IsReadFromLeft(DisplayText());
    return direction;
}

void TcxCustomTextEdit::SetText(const QString& text) {
    if (text != Text())
        TryPutText(text);
}

bool TcxCustomTextEdit::TryPutText(const QString& text) {
    const DestroyGuard guard(this);
    TVariant value = text;
    if (!CurrentTextProperties()->NormalizeEditValue(value, IsInEditingState()) ||
        (IsUserEditing() && !RequestEditing()))
        return false;
    SetDisplayText(value);
    if (guard.Fired())
        return false;
    if (IsUserEditing())
        SetModified(true); // the text may stay the same
    else
        SettleByCode();
    return true;
}

void TcxCustomTextEdit::SetDisplayText(const TVariant& displayValue) {
    const bool isShown = WhileAlive(
        this, [&] { ShowDisplayValue(displayValue); }, [&] { LookupData_->SyncCurrentWithText(); });
    if (isShown && !IsUserEditing()) // else the value follows when the user leaves the edit
        UpdateEditValueFromText();
}

void TcxCustomTextEdit::UpdateEditValueFromText() {
    const TVariant old = std::exchange(EditValue_, DisplayToEditValue(DisplayText()));
    if (!VariantsIdentical(old, EditValue_))
        FireEditValueChanged();
}

void TcxCustomTextEdit::ShowDisplayValue(const TVariant& displayValue) {
    const TcxHeldValue<bool> showing(this, ShowingValue_, true);
    const QString text = InnerEdit()->Fitting(VarToStr(displayValue));
    if (!IsUserEditing() || InnerEdit()->ReadOnly || text == DisplayText())
        return InnerEdit()->SetText(text);
    InnerEdit()->BeginUndoStep();
    InnerEdit()->Type(WithCaretBehind(text));
}

TVariant TcxCustomTextEdit::EditValueToText(bool isEditing) const {
    return CurrentTextProperties()->DisplayValueOf(EditValue_, isEditing);
}

TVariant TcxCustomTextEdit::TextOfEditValue() const {
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    const bool isEditing = IsInEditingState();
    if (isEditing && !properties.IsEditValueValid(EditValue_, isEditing))
        return properties.BlankEditValue();
    try {
        return EditValueToText(isEditing);
    } catch (const EConvertError&) {
        return QString();
    }
}

void TcxCustomTextEdit::SyncDisplayWithEditValue() {
    const TVariant shown = TextOfEditValue();
    WhileAlive(
        this, [&] { ShowDisplayValue(shown); }, [&] { LookupData_->SyncCurrentWithText(); },
        [&] { RepaintDisplayText(); });
}

// The text changes after the value.
void TcxCustomTextEdit::DoSetEditValue(const TVariant& value) {
    const TVariant old = EditValue_;
    const int step = UndoStep_;
    WhileAlive(
        this, [&] { TcxCustomEdit::DoSetEditValue(value); },
        [&] {
            if (UndoStep_ != step)
                UndoValue_ = old;
        });
}

// The text stays as it is typed: the program saves "12." as 12, but the user may go on to 12.5.
bool TcxCustomTextEdit::TakeTypedValue() {
    if (!NeedsValidation())
        return true;
    const TcxShownText typed = Shown();
    const auto showText = [&] {
        if (DisplayText() != typed.Text)
            ShowDisplayValue(typed.Text);
    };
    bool taken = false;
    InAnyCase(
        this, [&] { taken = TcxCustomEdit::TakeTypedValue(); },
        [&] { WhileAlive(this, showText, [&] { Select(typed); }); });
    return taken;
}

// Before regional settings change: by the new ones the typed text might be another date or number.
void TcxCustomTextEdit::TakeTextOfOldRegion() {
    try {
        TakeTypedValue();
    } catch (const Exception&) { // the user can go on with the text
    }
}

void TcxCustomTextEdit::InnerTextChanged() {
    NoteUndoValue();
    const DestroyGuard guard(this);
    if (!InnerEditShown())
        RepaintDisplayText();
    if (guard.Fired())
        return;
    const TcxShownText typed = Shown();
    if (Focused() && (IsUserEditing() || !IsShowingValue()))
        SetModified(true);
    NotifyContentChange();
    if (!guard.Fired())
        ReturnCaretTo(typed);
}

// A handler may have corrected what is being typed, which puts the caret to the end.
void TcxCustomTextEdit::ReturnCaretTo(const TcxShownText& typed) {
    const QString text = InnerEdit()->Text();
    const int end = int(text.size());
    if (text == typed.Text || Shown() != TcxShownText{text, end, end})
        return;
    const bool isSameBefore = text.startsWith(typed.Text.left(typed.Caret));
    const int behind = int(typed.Text.size()) - typed.Caret;
    InnerEdit()->SetSelStart(isSameBefore ? typed.Caret : std::max(end - behind, 0));
}

void TcxCustomTextEdit::HandlePropertiesChange() {
    WhileAlive(
        this, [this] { ShowPropertiesInInnerEdit(); }, [this] { LookupData_->ItemsChanged(); },
        [this] { TcxCustomEdit::HandlePropertiesChange(); }, [this] { PlaceInnerControl(); },
        [this] { FitDisplayToProperties(); }, [this] { LookupData_->SyncCurrentWithText(); });
}

void TcxCustomTextEdit::ShowPropertiesInInnerEdit() {
    TCustomEdit* inner = InnerEdit();
    const TcxCustomTextEditProperties& properties = *CurrentTextProperties();
    inner->AutoSelect = properties.AutoSelect();
    inner->MaxLength = properties.MaxLength();
    inner->ReadOnly = properties.ReadOnly();
    AlignInnerEdit(properties.UseLeftAlignmentOnEditing() ? taLeftJustify : properties.Alignment()->Horz());
    inner->SetPasswordChar(properties.EchoMode() == eemPassword ? QChar('*') : QChar());
    inner->SetHideSelection(properties.HideSelection());
    inner->SetCharCase(properties.CharCase()); // changes the text
}

void TcxCustomTextEdit::AlignInnerEdit(TAlignment alignment) {
    InnerEdit()->SetAlignment(alignment);
    InnerEdit()->SetMargins(0, alignment == taRightJustify ? 2 : 1); // as where the text is painted
}

void TcxCustomTextEdit::FitDisplayToProperties() {
    if (!Modified())
        return SyncDisplayWithEditValue();
    TVariant typed = DisplayText();
    if (TakesOnlyItems(CurrentTextProperties()->TextEditingMode()) && // the item may have gone
        !CurrentTextProperties()->NormalizeEditValue(typed, IsInEditingState()))
        ShowDisplayValue(CurrentTextProperties()->BlankEditValue());
}

// Selection and clipboard

// Where text can't be typed, only the rest of a found item counts as selected.
bool TcxCustomTextEdit::HasSelection() const {
    const TcxTextEditingMode mode = CurrentTextProperties()->TextEditingMode();
    return mode != temNoCursor && (mode != temItem || IsCompletionSelected());
}

int TcxCustomTextEdit::SelStart() const {
    return HasSelection() ? InnerEdit()->SelStart() : 0;
}

int TcxCustomTextEdit::SelLength() const {
    return HasSelection() ? InnerEdit()->SelLength() : 0;
}

void TcxCustomTextEdit::SetSelStart(int start) {
    if (ShowsTextCursor())
        InnerEdit()->SetSelStart(start);
}

void TcxCustomTextEdit::ScrollToStart() {
    SetSelStart(0);
    if (InnerEdit())
        InnerEdit()->ScrollToStart();
}

void TcxCustomTextEdit::SetSelLength(int length) {
    if (ShowsTextCursor())
        InnerEdit()->SetSelLength(length);
}

void TcxCustomTextEdit::SelectAllText() {
    if (InnerEdit())
        InnerEdit()->SelectAll();
}

// Copying and pasting concern the whole text where none can be typed.
void TcxCustomTextEdit::SelectForClipboard() {
    if (!TakesNoText(CurrentTextProperties()->TextEditingMode()))
        return;
    SelectAllText();
    RepaintDisplayText();
}

void TcxCustomTextEdit::CopySelection() {
    SelectForClipboard();
    InnerEdit()->TCustomEdit::CopyToClipboard();
}

void TcxCustomTextEdit::CutSelection() {
    if (CurrentTextProperties()->EchoMode() == eemPassword)
        return;
    CopySelection();
    DeleteSelection();
}

// What the user leaves of a number or time need not be one yet.
void TcxCustomTextEdit::DeleteSelection() {
    if (IsUserEditing() && !TakesOnlyItems(CurrentTextProperties()->TextEditingMode())) {
        if (RequestEditing())
            InnerEdit()->TCustomEdit::ClearSelection();
        return;
    }
    TcxShownText rest = Shown();
    rest.Insert({});
    if (rest != Shown() && TryPutText(rest.Text))
        SetSelStart(rest.Caret);
}

void TcxCustomTextEdit::PasteSelection() {
    PasteText(SplitAtLineBreaks(Desktop().ClipboardText()).first());
}

void TcxCustomTextEdit::InsertTextAtSelection(const QString& text) {
    SelectForClipboard();
    TcxShownText changed = Shown();
    const int kept = int(changed.Text.size()) - changed.SelLength();
    const bool isTyped = IsUserEditing() && !TakesOnlyItems(CurrentTextProperties()->TextEditingMode());
    const int maxLength = isTyped ? CurrentTextProperties()->MaxLength() : 0;
    const QString fitting = maxLength > 0 ? CutText(text, std::max(maxLength - kept, 0)) : text;
    changed.Insert(fitting);
    const DestroyGuard guard(this);
    const bool taken = !fitting.isEmpty() && TryPutText(changed.Text);
    if (guard.Fired())
        return;
    if (taken)
        SetSelStart(changed.Caret);
    if (IsUserEditing() && !text.isEmpty() && (!taken || fitting != text))
        Desktop().Beep();
}

void TcxCustomTextEdit::CutByUser() {
    if (CurrentProperties()->ReadOnly())
        CopySelection();
    else if (TextCanBeTyped())
        AsUserChange([this] { CutSelection(); });
}

void TcxCustomTextEdit::PasteByUser() {
    InnerEdit()->BeginUndoStep();
    if (TextCanBeTyped())
        AsUserChange([this] { PasteSelection(); });
}

void TcxCustomTextEdit::DeleteByUser() {
    if (TextCanBeTyped())
        AsUserChange([this] { DeleteSelection(); });
}

// Keys

bool TcxCustomTextEdit::ShowsTextCursor() const {
    return CurrentTextProperties()->TextEditingMode() != temNoCursor;
}

bool TcxCustomTextEdit::IsEditingKey(int key, TShiftState) const {
    return key == VK_BACK || key == VK_DELETE;
}

bool TcxCustomTextEdit::IsEditingChar(QChar character) const {
    constexpr QChar cut(24), paste(22);
    return character >= ' ' || character == CharOf(VK_BACK) || character == cut || character == paste;
}

// Where only items go, the list decides.
bool TcxCustomTextEdit::IsValidChar(QChar character) const {
    return TakesOnlyItems(CurrentTextProperties()->TextEditingMode()) ||
           CurrentTextProperties()->NumberDecimals() || TcxCustomEdit::IsValidChar(character) ||
           CurrentTextProperties()->ValidChars.contains(character);
}

bool TcxCustomTextEdit::DropsChar(QChar character) const {
    return (character == '\r' && (IsInplace() || !BeepOnEnter)) ||
           (character == CharOf(VK_ESCAPE) && IsInplace());
}

bool TcxCustomTextEdit::LeavesKeyToHost(int, TShiftState) const {
    return true;
}

// A text that can't be typed has no menu for texts either, which would cut and delete it.
bool TcxCustomTextEdit::HandleContextMenu(TMessage message) {
    const bool hasTextMenu = InnerEditShown();
    TControl::WMContextMenu(message);
    return message.Result != 0 || !hasTextMenu;
}

// It moves on by the Tab key itself, so that handlers hear of the key. Ctrl+Tab turns a page around it.
bool TcxCustomTextEdit::KeepsDialogKey(int key, TShiftState shift) const {
    return key == VK_TAB ? !shift.testFlag(ssCtrl) : IsInplace() || PopupShown();
}

// Look

bool TcxCustomTextEdit::InnerEditShown() const {
    if (!InnerEdit() || TakesNoText(CurrentTextProperties()->TextEditingMode()) || InDesignMode())
        return false;
    return HasActiveFocus() || CurrentTextProperties()->Alignment()->Horz() == taLeftJustify;
}

void TcxCustomTextEdit::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomEdit::PrepareViewData(data);
    auto& text = static_cast<TcxCustomTextEditViewData&>(data);
    text.InnerEditVisible = InnerEditShown();
    text.PopupShown = PopupShown();
}

void TcxCustomTextEdit::RepaintDisplayText() {
    if (!HandleAllocated() || IsContainerDestroying())
        return;
    auto& info = static_cast<TcxCustomTextEditViewInfo&>(EditViewInfo());
    const std::unique_ptr<TcxCustomEditViewData> data = NewEditViewData();
    if (CurrentTextProperties()->TextEditingMode() == temItem && CurrentTextProperties()->IncrementalSearch())
        static_cast<TcxCustomTextEditViewData&>(*data).Selection = {SelStart(), SelLength()};
    static_cast<TcxCustomTextEditViewData&>(*data).ShowDisplayText(DrawingCanvas(), DisplayText(), info);
    info.InnerEditVisible = InnerEditShown();
    ShowOrHideInnerEdit();
    if (!info.InnerEditVisible)
        InvalidateControlRect(this, info.AreaRect);
}

// The inner edit keeps the focus and gets the keys even while it is hidden.
void TcxCustomTextEdit::ShowOrHideInnerEdit() {
    if (!InnerEdit() || !InnerEdit()->HandleAllocated())
        return;
    const std::optional<QRegion> region = InnerEditShown() ? std::nullopt : std::optional(QRegion());
    if (region != WindowRegion(InnerEdit()->Handle()))
        SetWindowRegion(InnerEdit()->Handle(), region);
}

// The inner edit lies where the text is painted while it is hidden.
void TcxCustomTextEdit::PlaceInnerControl() {
    if (!InnerEdit() || !HandleAllocated())
        return;
    const TRect client = EditViewInfo().InnerRect;
    const TRect text = static_cast<const TcxCustomTextEditViewInfo&>(EditViewInfo()).TextRect;
    const int height = DrawingCanvas().MeasureFontHeight(*Style()->Font());
    const TcxEditVertAlignment alignment = CurrentProperties()->Alignment()->Vert();
    const int room = std::max(text.Height() - height, 0);
    const int top = text.Top + (alignment == taTopJustify ? 0 : alignment == taVCenter ? room / 2 : room);
    const TRect bounds{client.Left + 1, top, std::max(client.Right, client.Left + 1),
                       std::max(client.Bottom - 1, top)};
    const DestroyGuard guard(this);
    if (InnerEdit()->BoundsRect() != bounds)
        InnerEdit()->SetBoundsRect(bounds);
    if (!guard.Fired())
        ShowOrHideInnerEdit();
}

// Mouse

// A press on the text that is painted without the focus goes to the inner edit.
void TcxCustomTextEdit::WMLButtonDown(TMessage& message) {
    const bool isForInner = !IsInplace() && !TakesNoText(CurrentTextProperties()->TextEditingMode()) &&
                            CanFocus() && InnerEdit()->BoundsRect().Contains(message.Point);
    if (!isForInner)
        return TcxCustomEdit::WMLButtonDown(message);
    TMessage press = message;
    press.Point = message.Point - InnerEdit()->BoundsRect().TopLeft();
    PassPress(InnerEdit(), press);
}

// Notes where each character stands, so that a press hits the one that was seen although the focus moves the
// text. Long texts fill the edit and don't move.
void TcxCustomTextEdit::NoteSeenText() {
    constexpr int longest = 100;
    SeenText_.reset();
    if (!InnerEdit() || InnerEdit()->Text().size() > longest)
        return;
    const TAlignment editing = InnerEdit()->Alignment();
    if (!InnerEditShown())
        AlignInnerEdit(CurrentTextProperties()->Alignment()->Horz());
    SeenText_.emplace(*InnerEdit());
    AlignInnerEdit(editing);
}

int TcxCustomTextEdit::CharacterAt(int x) const {
    const int inside = x - InnerEdit()->Left();
    if (const TcxSeenText* seen = SeenText())
        return seen->CharacterAt(inside, InnerEdit()->Text());
    const int place = InnerEdit()->CharFromPos({inside, 0});
    return place > 0 && InnerEdit()->PosFromChar(place).X > inside ? place - 1 : place;
}

const TcxSeenText* TcxCustomTextEdit::SeenText() const {
    return SeenText_ && !SeenText_->IsSeenIn(*InnerEdit()) ? &*SeenText_ : nullptr;
}

bool TcxCustomTextEdit::HasGoneAt(int x) const {
    const TcxSeenText* seen = SeenText();
    return seen && !seen->IsThereAt(x - InnerEdit()->Left(), InnerEdit()->Text());
}
