#include "cxGridEditing.h"

#include "Guards.h"
#include "Hooks.h"
#include "Input.h"
#include "Metrics.h"
#include "cxBlobEdit.h"
#include "cxDropDownEdit.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridSite.h"
#include "cxGridTyping.h"
#include "cxTimeEdit.h"
#include "cxValueTypes.h"
#include "cxVariants.h"

namespace {

constexpr int Parked = 30000; // out of sight, with focus and keys

// Scrolls the focused cell into view, so that the user sees what he types. False: the view has gone.
bool ShowFocusedCell(TcxCustomGridTableController& controller) {
    return WhileAlive(&controller.View(), [&] { controller.ScrollItemIntoView(controller.FocusedItem()); });
}

} // namespace

bool IsCommandKey(int key, TShiftState shift) {
    static constexpr int commands[] = {VK_TAB, VK_RETURN, VK_ESCAPE, VK_INSERT, VK_DELETE};
    static constexpr int ofTexts[] = {'A', 'C', 'V', 'X', 'Z'}; // with Ctrl
    const TShiftState modifiers = shift & (ssCtrl | ssAlt);     // both at once type characters
    if (key >= 'A' && key <= 'Z')
        return modifiers == ssAlt || (modifiers == ssCtrl && std::ranges::count(ofTexts, key) == 0);
    return (key >= VK_PRIOR && key <= VK_DOWN) || (key >= VK_F1 && key <= VK_F12) ||
           std::ranges::count(commands, key) > 0;
}

// Opening

bool TcxGridEditingController::ShowEdit() {
    return ShowFocusedCell(Controller_) && Open(Plainly_);
}

void TcxGridEditingController::ShowEditOf(TcxCustomGridTableItem* item) {
    WhileAlive(
        item, [&] { return MayEdit(item) && Controller_.PutFocusedItem(item) && HasKeys(); },
        [&] { OpenAllowed(item, Plainly_); });
}

void TcxGridEditingController::DropDown() {
    TcxCustomGridTableItem* item = Controller_.FocusedItem();
    const auto* properties = item ? item->PropertiesForRecord(Controller_.FocusedRecord()) : nullptr;
    if (!qobject_cast<const TcxCustomDropDownEditProperties*>(properties) || !ShowEdit())
        return;
    if (auto* edit = qobject_cast<TcxCustomDropDownEdit*>(Edit_))
        edit->ShowPopup();
}

bool TcxGridEditingController::ShowEditByKey(QChar key) {
    const bool isLost = TcxGridTyping::OfUser().HasLostRecordIn(Controller_.View());
    if (IsTyping() && (isLost || !Controller_.HasFocusedCells())) { // the record has gone
        Desktop().Beep();
        return false;
    }
    // The new record that awaited this letter has gone: the letter gets another new one.
    const auto beginNew = [&] { Controller_.AddNewRecord(/*append*/ false); };
    const auto closeAgain = [&] { Close(/*accept*/ false); }; // the letter opens it anew
    if (isLost && !WhileAlive(&Controller_.View(), beginNew, closeAgain))
        return false;
    return ShowFocusedCell(Controller_) &&
           Open([&](TcxCustomEdit& edit) { edit.ActivateInplaceByKey(key, DataOf(edit)); });
}

bool TcxGridEditingController::ShowEditByMouse(TShiftState shift, TPoint point) {
    return Open([&](TcxCustomEdit& edit) { edit.ActivateInplaceByMouse(shift, point, DataOf(edit)); });
}

// When the cell has moved away from the mouse, the release and the second press of a double click wouldn't
// reach the editor: it gets them from here.
void TcxGridEditingController::TakeRestOfClick(TShiftState shift, TPoint point) {
    const TPoint place = Controller_.View().Site()->ClientToScreen(point);
    if (place == GetCursorPos())
        return;
    RemoveHook(PressHook_);
    PressHook_ = SetHook(THookPoint::BeforeMouse, [=, this](HWND, const TMessage& message) {
        if (!IsMousePress(message.Msg))
            return false;
        RemoveHook(std::exchange(PressHook_, 0));
        if (!Edit_ || !IsSecondPress())
            return false;
        WhileAlive(
            &Controller_.View(), [&] { PassToEdit(WM_LBUTTONDOWN, message.Shift, place); },
            [&] { PassToEdit(WM_LBUTTONUP, message.Shift, place); });
        return true;
    });
    PassToEdit(WM_LBUTTONUP, shift, place);
}

void TcxGridEditingController::TakeDrag(TPoint from, TPoint to) {
    if (!qobject_cast<TcxCustomTextEdit*>(Edit_.data()))
        return;
    const auto pass = [this](int message, TPoint point) {
        PassToEdit(message, ssLeft, Controller_.View().Site()->ClientToScreen(point));
    };
    WhileAlive(
        &Controller_.View(), [&] { pass(WM_LBUTTONDOWN, from); }, [&] { pass(WM_MOUSEMOVE, to); },
        [&] { pass(WM_LBUTTONUP, to); });
}

void TcxGridEditingController::PassToEdit(int message, TShiftState shift, TPoint place) {
    const bool isPress = message == WM_LBUTTONDOWN, isRelease = message == WM_LBUTTONUP;
    TWinControl* pressed = FindControl(isPress ? WindowFromPoint(place) : GetCapture());
    if (Edit_ && Edit_->ContainsControl(pressed))
        pressed->Perform({.Msg = message,
                          .Point = pressed->ScreenToClient(place),
                          .Shift = isRelease ? shift & ~TShiftState(ssLeft) : shift});
}

void TcxGridEditingController::ShowEditLater() {
    Waiting_ = NewOwned<TTimer>(nullptr);
    Waiting_->SetInterval(Metrics().DoubleClickTime);
    Waiting_->OnTimer = [this](QObject*) {
        StopWaiting();
        ShowEdit();
    };
}

void TcxGridEditingController::ShowEditAlways() {
    const TcxCustomGridTableView& view = Controller_.View();
    if (view.OptionsBehavior()->AlwaysShowEditor && !Controller_.KeepsStill() &&
        !TcxGridTyping::OfUser().IsIn(view))
        Open(Plainly_);
}

bool TcxGridEditingController::HasKeys() const {
    const TcxGridSite* site = Controller_.View().Site();
    return site && site->IsFocusedNow();
}

bool TcxGridEditingController::MayEdit(TcxCustomGridTableItem* item) {
    TcxCustomGridTableView& view = Controller_.View();
    if (!item || !item->EditingAllowed())
        return false;
    bool allow = true;
    return WhileAlive(item, [&] { view.OnEditing(&view, item, allow); }) && allow && item->EditingAllowed();
}

bool TcxGridEditingController::Open(const TActivate& activate) {
    TcxCustomGridTableItem* item = Controller_.FocusedItem();
    return Edit_ || (HasKeys() && MayEdit(item) && OpenAllowed(item, activate));
}

bool TcxGridEditingController::OpenAllowed(TcxCustomGridTableItem* item, const TActivate& activate) {
    if (Edit_) // opened by a handler, or as the item got the focus
        return true;
    TcxCustomGridTableView& view = Controller_.View();
    const DestroyGuard gone(&view);
    const TcxCustomGridRecord record = Controller_.FocusedRecord();
    TcxCustomEditProperties* properties = item->PropertiesForRecord(record);
    if (!properties || !item->Focused()) // a handler has moved the focus
        return false;
    Edit_ = Edits_.EditForProperties(properties);
    Item_ = item;
    RecordId_ = Controller_.FocusedRecordId();
    try {
        return WhileOpen([&] { view.ApplyTabStop(); }, [&] { Prepare(*Edit_, record); },
                         [&] { Edit_->SetParent(view.Site()); }, [&] { Place(); },
                         [&] { Controller_.RepaintFocusedCell(item); }, // it loses its frame
                         [&] { LoadValue(); }, [&] { Listen(*Edit_); },
                         [&] { view.OnInitEdit(&view, item, Edit_); }, [&] { activate(*Edit_); });
    } catch (...) {
        if (!gone.Fired())
            Close(/*accept*/ false);
        throw;
    }
}

// Each step may close the editor, or open another one.
template <class... TStep>
bool TcxGridEditingController::WhileOpen(TStep... steps) {
    const TcxCustomEdit* edit = Edit_;
    const DestroyGuard gone(&Controller_.View());
    return ((steps(), !gone.Fired() && Edit_ == edit && Item_) && ...);
}

// Makes the editor look like its cell.
void TcxGridEditingController::Prepare(TcxCustomEdit& edit, const TcxCustomGridRecord& record) {
    TcxCustomGridTableView& view = Controller_.View();
    const DestroyGuard gone(&edit);
    const bool showsButtons = Item_->ShowsEditButtons(record.ShowsFocused());
    const TcxViewParams params = view.Styles()->DataCellAttributes(record, Item_, TcxGridCellSelection::None);
    if (gone.Fired())
        return;
    TcxEditStyle& style = *edit.Style();
    style.LookAndFeel()->AttachMaster(view.Grid()->LookAndFeel());
    style.SetFont(params.Font);
    style.SetColor(params.Color);
    style.Font()->SetColor(params.TextColor);
    style.SetButtonTransparency(showsButtons ? ebtNone : ebtHideInactive);
}

std::shared_ptr<TcxCustomEditData>& TcxGridEditingController::DataOf(const TcxCustomEdit& edit) const {
    return Item_->EditData[edit.metaObject()];
}

void TcxGridEditingController::LoadValue() {
    const QPointer<TcxCustomEdit> edit = Edit_;
    TakeBack_.clear();
    Known_ = Item_->FocusedRecordValue();
    edit->ShowCellValue(Known_);
}

// The column's own handlers come first: the edit has copies of them.
void TcxGridEditingController::Listen(TcxCustomEdit& edit) {
    const auto tellAfter = [this](TNotifyEvent& event, TcxGridTableItemEvent TcxCustomGridTableView::*told) {
        event = [this, own = event, told](QObject* sender) {
            TcxCustomGridTableView& view = Controller_.View();
            WhileAlive(
                &view, [&] { own(sender); },
                [&] {
                    if (Item_)
                        (view.*told)(&view, Item_);
                });
        };
    };
    tellAfter(edit.OwnProperties()->OnChange, &TcxCustomGridTableView::OnEditChanged);
    tellAfter(edit.OwnProperties()->OnEditValueChanged, &TcxCustomGridTableView::OnEditValueChanged);
    edit.OnEditing = [this](QObject*, bool& allow) {
        BeginTyping();
        TcxCustomGridTableView& view = Controller_.View();
        const auto ask = [&] {
            const TcxHeldValue<bool> writing(&view, Writing_, true);
            allow = false;
            allow = Item_ && view.DataController()->Editing().CanEditItem(Item_->Index());
        };
        const auto showAnew = [&] {
            if (!allow)
                ReloadValue();
        };
        WhileAlive(
            &view, [&] { InAnyCase(&view, ask, showAnew); }, [&] { view.ReevaluateNavigators(); });
    };
    edit.OnKeyDown = [this](QObject*, int& key, TShiftState shift) { HandleKey(key, shift); };
    edit.OnHostKeyDown = [this](QObject*, int& key, TShiftState shift) {
        if (Controller_.IsGridKeyWhileEditing(key))
            Controller_.HandleKeyDown(key, shift);
    };
    edit.OnPostEditValue = [this](QObject*) { TakeValue(); };
    edit.OnExit = [this](QObject*) {
        if (Edit_) // else it was closed already
            Controller_.Leave(TcxGridLeave::Cell);
    };
    edit.OnOtherWindow = [this](QObject*) { PutForNow(); };
    edit.OnFocusSwitched = [this](QObject*) {
        if (TcxGridSite* site = Controller_.View().Site())
            site->FocusSwitched();
    };
}

void TcxGridEditingController::Place() {
    if (!Edit_)
        return;
    const auto layout = Controller_.View().Layout();
    const TcxGridItemPlace* item = layout ? layout->PlaceOf(Item_) : nullptr;
    const TcxGridRowPlace* row = item ? layout->PlaceOfRow(Controller_.FocusedRecord().RowIndex()) : nullptr;
    const TRect bounds = row ? layout->EditorBounds(*row, *item) : TRect();
    const TRect room = row ? layout->CellRoom(*row, *item) : TRect();
    if (!room.Contains(bounds.TopLeft()))
        Edit_->SetLeft(Parked);
    else
        Edit_->SetBoundsRect(bounds.Intersected(room));
}

// Typing, and its record

void TcxGridEditingController::LeaveRecord() {
    WhileAlive(
        &Controller_.View(), [&] { Controller_.Leave(TcxGridLeave::Gone); },
        [&] { TcxGridTyping::OfUser().FocusLeftRecord(Controller_.View()); });
}

void TcxGridEditingController::TakeUpRecord() {
    const TcxGridTyping typing = TcxGridTyping::OfUser();
    if (Edit_ || !typing.HasBegunIn(Controller_.View(), Controller_.FocusedRecordId()) || !ShowEdit())
        return;
    BeginTyping();
    if (auto* text = qobject_cast<TcxCustomTextEdit*>(Edit_.data())) {
        text->SetSelStart(typing.SelStart);
        text->SetSelLength(typing.SelLength);
    }
}

void TcxGridEditingController::RecordRenumbered(qint64 old, qint64 now) {
    if (RecordId_ == old)
        RecordId_ = now;
    TcxGridTyping::OfUser().RecordRenumbered(Controller_.View(), old, now);
}

void TcxGridEditingController::RecordSeen() {
    const bool hasKeys = Controller_.View().Site()->IsFocusedNow(); // else the user types elsewhere
    if (hasKeys && Controller_.IsInEmptyNew())
        TcxGridTyping::OfUser().Await(Controller_.View(), Controller_.FocusedRecordId());
}

void TcxGridEditingController::BeginTyping() {
    TcxGridTyping::OfUser().Begin(Controller_.View(), RecordId_);
}

void TcxGridEditingController::EndTyping() {
    TcxGridTyping::OfUser().EndIn(Controller_.View());
}

bool TcxGridEditingController::IsTyping() const {
    return TcxGridTyping::OfUser().HasBegunIn(Controller_.View());
}

void TcxGridEditingController::RefuseTyping() {
    TcxGridTyping::OfUser().Begin(Controller_.View(), std::nullopt);
}

// The value

// A value that the user has entered is new even if the record has the same one.
bool TcxGridEditingController::HasNewValue() const {
    return Edit_ && Edit_->Modified();
}

void TcxGridEditingController::ReloadValue() {
    if (!Edit_ || Writing_)
        return;
    const TcxCustomDataController& data = *Controller_.View().DataController();
    const int record = data.CurrentRecordIndex();
    if (record >= 0 && data.ProviderFocusedRecord() != record)
        return; // the dataset is at another record: the focus is about to follow
    if (!IsInItsRecord())
        return LeaveRecord();
    const bool isEditing = data.Editing().InEditState();
    if (!isEditing) // it was saved, or cancelled
        TakeBack_.clear();
    if (HasNewValue() ? isEditing : VariantsIdentical(Known_, Item_->FocusedRecordValue()))
        return;
    WhileOpen([&] { LoadValue(); }, [&] { Edit_->SelectAllText(); });
}

bool TcxGridEditingController::IsInItsRecord() const {
    return Edit_ && Controller_.HasFocusedCells() && RecordId_ == Controller_.FocusedRecordId();
}

void TcxGridEditingController::PostValue() {
    auto* blob = qobject_cast<TcxCustomBlobEdit*>(Edit_.data());
    if (Writing_ || (blob && !WhileOpen([&] { blob->TakeTypedText(); })) || !HasNewValue())
        return;
    TakeValue();
}

// It may also be the old one, which Esc has brought back.
void TcxGridEditingController::TakeValue() {
    if (!Edit_ || Writing_) // a handler may have left the cell
        return;
    WhileOpen(
        [&] {
            if (!Edit_->TakeTypedValue())
                throw EAbort();
        },
        [&] { PutValue(); },
        [&] {
            Edit_->SetModified(false); // the next letter asks again whether it may be edited
            Known_ = Item_->FocusedRecordValue();
        });
}

void TcxGridEditingController::PutValue() {
    const TcxHeldValue<bool> writing(&Controller_.View(), Writing_, true); // saving calls PostValue again
    const TcxValueType* type = Item_->DataBinding()->ValueTypeClass();
    TVariant value = Edit_->EditValue();
    const bool isOfColumn = !type || type->ConvertValue(value);
    const bool isTime = qobject_cast<const TcxTimeEdit*>(Edit_.data());
    bool fits = false;
    const bool stays = WhileOpen([&] {
        try {
            fits = Item_->PutEditedValue(Item_->InFormOfColumn(Edit_->EditValue(), isTime));
        } catch (const EVariantError&) {
            if (isOfColumn)
                throw; // a handler has raised it
        }
    });
    if (stays && !fits)
        throw EConvertError(
            Item_->EffectiveProperties()->ValidationErrorText(TcxCustomEditProperties::veInvalid));
}

// Writes what is typed so far into the record, before the user looks at the record in another window, or
// another region is set. A text that isn't valid yet waits in the editor.
void TcxGridEditingController::PutForNow() {
    if (!HasNewValue())
        return;
    TcxCustomGridTableView& view = Controller_.View();
    const DestroyGuard gone(&view);
    try {
        const auto put = [this] { PostValue(); };
        const auto takeBack = view.DataController()->Editing().PutForNow(Item_->Index(), put);
        if (takeBack && !gone.Fired())
            TakeBack_.push_back(takeBack);
    } catch (const Exception&) {
    }
}

void TcxGridEditingController::TakeBackForNow() {
    TcxCustomGridTableView& view = Controller_.View();
    const DestroyGuard gone(&view);
    auto steps = std::exchange(TakeBack_, {});
    for (; !gone.Fired() && !steps.empty(); steps.pop_back())
        steps.back()();
}

// Closing

bool TcxGridEditingController::Close(bool accept) {
    StopWaiting();
    if (!Edit_ || (Closing_ && accept))
        return true;
    TcxCustomGridTableView& view = Controller_.View();
    const TcxHeldValue<bool> closing(&view, Closing_, true);
    if (!accept)
        Edit_->SetModified(false); // else leaving it checks its text
    else if (!WhileAlive(
                 &view, [&] { return Edit_->DeactivateInplace(); },
                 [&] { view.DataController()->Editing().FinishEditing(); }))
        return false;
    return WhileAlive(&view, [&] { Remove(); });
}

void TcxGridEditingController::Discard() {
    StopWaiting();
    Edit_ = nullptr;
    Item_ = nullptr;
    Edits_ = {};
}

void TcxGridEditingController::Remove() {
    TcxCustomGridTableView& view = Controller_.View();
    const QPointer<TcxCustomEdit> edit = std::exchange(Edit_, nullptr);
    if (const auto* text = qobject_cast<const TcxCustomTextEdit*>(edit.data()))
        TcxGridTyping::OfUser().SelStart = text->SelStart(),
        TcxGridTyping::OfUser().SelLength = text->SelLength();
    Controller_.RepaintFocusedCell(std::exchange(Item_, nullptr));
    view.ApplyTabStop();
    TcxControl* host = view.Site();
    if (!view.IsGridFocusedView()) // the program has moved the focus to another view
        host = view.Grid();
    if (edit)
        WhileAlive(
            edit, [&] { ReturnFocusToHost(*edit, host); }, [&] { edit->SetParent(nullptr); },
            [&] { Edits_.ReturnListItems(*edit); });
}

// Keys

void TcxGridEditingController::HandleKey(int& key, TShiftState shift) {
    BeginTyping();
    if (!ShowFocusedCell(Controller_))
        return;
    switch (key) {
    case VK_RETURN:
        key = 0;
        return HandleEnter(shift);
    case VK_ESCAPE: // without a change the grid gets it, too
        if (HasNewValue() || !TakeBack_.empty())
            key = 0;
        EndTyping();
        WhileAlive(
            &Controller_.View(), [&] { TakeBackForNow(); }, [&] { Close(/*accept*/ false); },
            [&] { ShowEditAlways(); });
        return;
    case VK_DELETE:
        if (shift.testFlag(ssCtrl) && !HasTextBehindCaret() && !(Edit_ && Edit_->IsClearKey(key, shift)))
            Controller_.HandleKeyDown(key, shift);
        return;
    }
}

// Whether Ctrl+Delete deletes a word. It is the grid's key at the end of the text, and while all of it is
// selected, as when the cell was only focused.
bool TcxGridEditingController::HasTextBehindCaret() const {
    const auto* edit = qobject_cast<const TcxCustomTextEdit*>(Edit_.data());
    const int length = edit ? int(edit->DisplayText().size()) : 0;
    return edit && edit->SelStart() < length && edit->SelLength() < length;
}

void TcxGridEditingController::HandleEnter(TShiftState shift) {
    const bool goesOn = Controller_.View().OptionsBehavior()->GoToNextCellOnEnter;
    WhileAlive(
        &Controller_.View(), [&] { return Controller_.Leave(TcxGridLeave::Cell); },
        [&] {
            if (goesOn && !(shift & (ssCtrl | ssAlt)))
                Controller_.AdvanceFocusedCell(/*forward*/ !shift.testFlag(ssShift));
        },
        [&] { goesOn ? void(ShowEdit()) : ShowEditAlways(); });
}
