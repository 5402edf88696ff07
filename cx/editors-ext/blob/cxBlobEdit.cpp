#include "cxBlobEdit.h"

#include "cxBlobEditViews.h"

// The editors in the window

template <class TEditor>
void TcxBlobPopupEditor<TEditor>::Create(TcxCustomBlobEdit* blobEdit) {
    BlobEdit_ = blobEdit;
    TEditor::Create(nullptr);
    this->Style()->SetBorderStyle(ebsNone);
}

template <class TEditor>
void TcxBlobPopupEditor<TEditor>::KeyDown(int& key, TShiftState shift) {
    bool enterCloses = true;
    if constexpr (std::is_same_v<TEditor, TcxMemo>)
        enterCloses = !this->Properties()->WantReturns();
    if (!BlobEdit_->ClosePopupForKey(key, shift, enterCloses))
        return TEditor::KeyDown(key, shift);
    key = 0;
}

// Life

void TcxCustomBlobEdit::Create(TComponent* owner) {
    TcxCustomPopupEdit::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption)); // else its Name would be the value
}

void TcxCustomBlobEdit::Destroy() {
    TcxCustomPopupEdit::Destroy();
    Memo_.reset();
    Image_.reset();
}

// Value and look

QString TcxCustomBlobEdit::DisplayText() const {
    return Properties()->BlobEditKind() == bekMemo && VarIsStr(EditValue()) ? EditValue().ToText()
                                                                            : QString();
}

QString TcxCustomBlobEdit::Text() const {
    return PopupShown() && EditsMemo() ? Memo_->Text() : DisplayText();
}

// While the user is typing, the text comes into his window, and he takes or cancels all of it.
void TcxCustomBlobEdit::SetText(const QString& text) {
    if (Properties()->BlobEditKind() != bekMemo)
        return;
    const bool isTyping = PopupShown() && EditsMemo() && !Memo_->Properties()->ReadOnly();
    if (isTyping)
        WhileAlive(
            this, [&] { Memo_->SetText(text); }, [&] { Memo_->SetModified(true); });
    else
        WhileAlive(
            this, [&] { SetEditValue(text); },
            [&] {
                if (PopupShown())
                    FillPopupEditor();
            });
}

void TcxCustomBlobEdit::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomPopupEdit::PrepareViewData(data);
    static_cast<TcxBlobEditViewData&>(data).ControlValue = &EditValue_;
}

void TcxCustomBlobEdit::HandlePropertiesChange() {
    const DestroyGuard guard(this);
    TcxCustomPopupEdit::HandlePropertiesChange();
    if (!guard.Fired() && Image_ && PopupShown())
        Image_->Properties()->SetGraphicClass(Properties()->PictureGraphicClass());
}

void TcxCustomBlobEdit::AfterStyleChange(TcxContainerStyle* style) {
    const DestroyGuard guard(this);
    TcxCustomPopupEdit::AfterStyleChange(style);
    if (!guard.Fired() && PopupShown())
        DressPopupEditor();
}

// What drops down

Owned<TcxCustomEditPopupWindow> TcxCustomBlobEdit::CreatePopupWindow() {
    return NewOwned<TcxBlobEditPopupWindow>(this);
}

// The editor is a new one each time: nothing is selected or can be undone from the time before.
void TcxCustomBlobEdit::PreparePopup() {
    const TcxBlobEditKind kind = Properties()->BlobEditKind();
    Memo_ = kind == bekMemo ? NewOwned<TcxPopupMemo>(this) : nullptr;
    Image_ = kind == bekPict ? NewOwned<TcxPopupImage>(this) : nullptr;
    PopupEditor_ = Memo_ ? static_cast<TcxCustomEdit*>(Memo_.get()) : Image_.get();
    WhileAlive(
        this, [this] { FillPopupEditor(); }, [this] { TcxCustomPopupEdit::PreparePopup(); });
}

void TcxCustomBlobEdit::FillPopupEditor() {
    TcxCustomEdit* editor = PopupEditor_;
    if (!editor)
        return;
    editor->OwnProperties()->OnChange = nullptr;
    if (EditsMemo())
        Properties()->ConfigureMemo(*Memo_->Properties());
    else
        Properties()->ConfigureImage(*Image_->Properties());
    editor->SetEditValue(EditValue());
    DressPopupEditor();
    // A memo puts the record into editing, so that saving the record also takes the typed text.
    editor->OnEditing = [this](QObject*, bool& allowed) {
        allowed = EditsMemo() ? RequestEditing() : EditingAllowed();
    };
    editor->OwnProperties()->OnChange = [this](QObject*) { Window().AllowOK(true); };
}

void TcxCustomBlobEdit::DressPopupEditor() {
    TcxCustomEdit* editor = PopupEditor_;
    if (!editor)
        return;
    editor->Style()->LookAndFeel()->AttachMaster(PopupLookAndFeel());
    editor->Style()->SetFont(Style()->Font());
    editor->Style()->SetColor(Style()->Color());
}

void TcxCustomBlobEdit::DisplayPopup() {
    const DestroyGuard guard(this);
    TcxCustomPopupEdit::DisplayPopup();
    if (guard.Fired())
        return;
    Window().FitsContent = EditsPicture() && Properties()->PictureAutoSize;
    Window().PrepareButtons(*Style()->Font(), PopupLookAndFeel(), Properties()->ReadOnly());
    Window().AllowOK(PopupEditor_ && PopupEditor_->Edited());
}

// On the side of the edit that has more room.
static TSize RoomBeside(const TRect& edit) {
    const TRect area = GetMonitorWorkArea(edit.TopLeft());
    return {area.Width(), std::max(edit.Top - area.Top, area.Bottom - edit.Bottom)};
}

// With room for the frame that the image editor may get. A picture larger than the screen is shown smaller.
TSize TcxCustomBlobEdit::PopupContentSize() {
    constexpr int frame = 4;
    if (!Window().FitsContent)
        return TcxCustomPopupEdit::PopupContentSize();
    const TSize picture{Image_->Picture()->Width(), Image_->Picture()->Height()};
    const TSize room = RoomBeside(Window().OwnerScreenBounds());
    const TInsets border = Window().ViewInfo().BorderExtents();
    const TRect largest{0, 0, room.Width - border.Left - border.Right - frame,
                        room.Height - border.Top - border.Bottom - frame};
    const bool fits = picture.Width <= largest.Width() && picture.Height <= largest.Height();
    const TSize shown = fits ? picture : FitRectProportionally(largest, picture).Size();
    return {shown.Width + frame, shown.Height + frame};
}

bool TcxCustomBlobEdit::TakesTypedChar() {
    if (!EditsMemo() || Memo_->Properties()->ReadOnly())
        return false;
    if (Properties()->MemoAutoReplace && !Memo_->Edited()) // a word may come all at once
        Memo_->SelectAllText();
    return true;
}

bool TcxCustomBlobEdit::ClosePopupForKey(int key, TShiftState shift, bool enterCloses) {
    const bool alt = shift.testFlag(ssAlt);
    const bool closes = key == VK_ESCAPE || (alt ? key == VK_UP || key == VK_DOWN : key == VK_F4);
    const bool accepts = key == VK_RETURN && (enterCloses || shift.testFlag(ssCtrl));
    if (!PopupShown() || (!closes && !accepts))
        return false;
    const bool keeps = accepts || (Properties()->AlwaysSaveData && key != VK_ESCAPE);
    Window().CloseWith(keeps ? mrOk : mrCancel);
    return true;
}

// The content is taken before OnCloseUp, whose handler may open the window again, leave the edit or raise.
void TcxCustomBlobEdit::HandlePopupClosed() {
    WithEventsHeld([this] {
        InAnyCase(
            this, [this] { TakePopupContent(); }, [this] { TcxCustomPopupEdit::HandlePopupClosed(); });
    });
}

void TcxCustomBlobEdit::TakeTypedText() {
    if (PopupShown() && EditsMemo() && Properties()->AlwaysSaveData)
        TakeContent();
}

// False: there is nothing new, or the edit has gone.
bool TcxCustomBlobEdit::TakeContent() {
    if (!PopupEditor_ || !PopupEditor_->Edited() || !RequestEditing())
        return false;
    const TVariant value = EditsMemo() ? TVariant(Memo_->Text()) : Image_->EditValue();
    return WhileAlive(this, [&] { ShowChosenValue(value); });
}

void TcxCustomBlobEdit::TakePopupContent() {
    const int answer = Window().ModalResult;
    const bool keeps = answer == mrOk || (answer != mrCancel && Properties()->AlwaysSaveData);
    const DestroyGuard guard(this);
    if (!keeps || !TakeContent())
        return;
    if (EditsPicture())
        ConfirmNewValue([this] { Properties()->OnAssignPicture(this, Image_->Picture()); });
    if (!guard.Fired() && Properties()->ImmediatePost)
        PostValidValue();
}
