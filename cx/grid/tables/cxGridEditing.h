#pragma once

#include "Hooks.h"
#include "Regional.h"
#include "Timers.h"
#include "cxGridTableItem.h"
#include "cxInplaceEdits.h"

class TcxCustomGridTableController;

// Whether the key moves the focus or gives a command, and so ends the text that the user is typing
// (cxGridTyping.h). Letters don't, nor the keys for the clipboard, nor Shift, Ctrl and Alt by themselves.
bool IsCommandKey(int key, TShiftState shift);

// Shows one editor over the focused cell, and brings its value into the record.
class TcxGridEditingController {
public:
    explicit TcxGridEditingController(TcxCustomGridTableController& controller) : Controller_(controller) {}
    ~TcxGridEditingController() {
        RemoveRegionalListener(RegionalListener_);
        RemoveHook(PressHook_);
    }

    TcxCustomGridTableItem* EditingItem() const { return Item_; }
    TcxCustomEdit* Edit() const { return Edit_; }
    bool HasFocus() const { return Edit_ && Edit_->Focused(); }

    // Open the editor of the focused cell, if the view has the keyboard focus. False: it isn't open, or the
    // view has gone.
    bool ShowEdit();
    void ShowEditOf(TcxCustomGridTableItem* item); // which gets the focus, if it may be edited
    void DropDown();                               // the list of the cell's choices
    bool ShowEditByKey(QChar key);
    bool ShowEditByMouse(TShiftState shift, TPoint point);
    void TakeRestOfClick(TShiftState shift, TPoint point); // the clicked cell has moved away from the mouse
    void TakeDrag(TPoint from, TPoint to); // that began over the cell's text, before this was open
    void ShowEditLater();                  // unless a second click comes in time
    void ShowEditAlways();                 // if the view has AlwaysShowEditor
    void StopWaiting() { Waiting_.reset(); }

    void Discard();             // all editors, before the site is freed that contains them
    bool Close(bool accept);    // false: the text can't be taken, or the view has gone
    void PostValue();           // into the record; raises when the text can't be taken
    bool HasNewValue() const;   // that the record hasn't got yet
    bool IsInItsRecord() const; // also after that has moved to another row
    bool IsBeingTyped() const { return Edit_ && Edit_->Edited(); }
    void ReloadValue(); // unless the user is changing it

    // What the user types belongs to one record (cxGridTyping.h), also when the program moves the focus away
    // and back meanwhile, or the record is deleted elsewhere.
    void LeaveRecord();  // the focus has gone to another record
    void TakeUpRecord(); // the focus is back: the user types on where he was
    void RecordRenumbered(qint64 old, qint64 now);
    void RecordSeen();     // if it is new, the user's next letter is for it
    bool IsTyping() const; // he has begun, and may go on, also while no editor is open
    void RefuseTyping();   // the record has gone
    void EndTyping();      // the user has done something else

    void Place(); // where its cell is now; out of sight when that isn't shown

private:
    using TActivate = std::function<void(TcxCustomEdit& edit)>;

    bool HasKeys() const;
    bool MayEdit(TcxCustomGridTableItem* item); // asks OnEditing
    bool Open(const TActivate& activate);
    bool OpenAllowed(TcxCustomGridTableItem* item, const TActivate& activate);
    template <class... TStep>
    bool WhileOpen(TStep... steps); // false: it was closed, or the view has gone
    void Prepare(TcxCustomEdit& edit, const TcxCustomGridRecord& record);
    std::shared_ptr<TcxCustomEditData>& DataOf(const TcxCustomEdit& edit) const;
    void PassToEdit(int message, TShiftState shift, TPoint place); // a mouse message
    void Listen(TcxCustomEdit& edit);
    void LoadValue();
    void TakeValue();
    void PutValue();
    void BeginTyping();
    void PutForNow();
    void TakeBackForNow();

    void Remove();
    void HandleKey(int& key, TShiftState shift);
    bool HasTextBehindCaret() const;
    void HandleEnter(TShiftState shift);

    TcxCustomGridTableController& Controller_;
    const TActivate Plainly_ = [this](TcxCustomEdit& edit) { edit.ActivateInplace(DataOf(edit)); };
    TcxInplaceEditList Edits_;
    QPointer<TcxCustomEdit> Edit_;
    QPointer<TcxCustomGridTableItem> Item_;
    qint64 RecordId_ = 0; // of the record to which it belongs
    TVariant Known_;      // the record's value that the editor shows, or has put there
    std::vector<std::function<void()>> TakeBack_; // undoes what PutForNow has written, for Esc
    int PressHook_ = 0;                           // while the pressed cell isn't beneath the mouse
    Owned<TTimer> Waiting_;                       // for a second click
    bool Closing_ = false;
    bool Writing_ = false; // into the record, or about to: notices from the data don't reload the editor
    const int RegionalListener_ = AddRegionalListener({}, [this] { PutForNow(); });
};
