#pragma once

#include "Hooks.h"
#include "Regional.h"
#include "Timers.h"
#include "cxGridTableItem.h"
#include "cxInplaceEdits.h"

class TcxCustomGridTableController;

// Whether the key moves the user on or gives a command, and so ends what he is typing. Letters don't, nor the
// keys for the clipboard, nor Shift, Ctrl and Alt by themselves.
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

    // For the focused cell, while the view has the keys. False: it isn't open, or the view has gone.
    bool ShowEdit();
    void DropDown(); // what the cell chooses from
    bool ShowEditByKey(QChar key);
    bool ShowEditByMouse(TShiftState shift, TPoint point);
    void TakeRestOfClick(TShiftState shift, TPoint point); // whose cell has moved away from the mouse
    void TakeDrag(TPoint from, TPoint to);                 // over the text of the cell, before this was open
    void ShowEditLater();                                  // unless a second click comes in time
    void ShowEditAlways();                                 // where the view wants one over each focused cell
    void StopWaiting() { Waiting_.reset(); }

    void Discard();             // all editors, before the site dies, in which they are
    bool Close(bool accept);    // false: the text can't be taken, or the view has gone
    void PostValue();           // into the record; raises when the text can't be taken
    bool HasNewValue() const;   // that the record hasn't got yet
    bool IsInItsRecord() const; // also where that has got another row
    bool IsBeingTyped() const { return Edit_ && Edit_->Edited(); }
    void ReloadValue(); // unless the user is changing it

    // What the user types belongs to one record (cxGridWord.h), though others may lead the focus away and
    // back again, or take the record away.
    void LeaveRecord();  // the focus is elsewhere now
    void TakeUpRecord(); // it is back: he types on where he was
    void RecordRenumbered(qint64 old, qint64 now);
    void RecordSeen(); // a new one gets what he types next
    bool IsInWord() const;
    void RefuseRestOfWord(); // as its record has gone
    void EndWord();          // he has done something else

    void Place(); // where its cell is now; out of sight when that isn't shown

private:
    bool Open(const std::function<void(TcxCustomEdit& edit)>& activate);
    bool MayEdit(TcxCustomGridTableItem* item);
    template <class... TStep>
    bool WhileOpen(TStep... steps); // false: it was closed, or the view has gone
    void Prepare(TcxCustomEdit& edit, const TcxCustomGridRecord& record);
    void PassToEdit(int message, TShiftState shift, TPoint place); // of the mouse
    void Listen(TcxCustomEdit& edit);
    void LoadValue();
    void PutValue();
    void BeginWord();
    void PutForNow();
    void TakeBackForNow();

    void Remove();
    void HandleKey(int& key, TShiftState shift);
    bool HasTextBehindCaret() const;
    void HandleEnter(TShiftState shift);

    TcxCustomGridTableController& Controller_;
    TcxInplaceEditList Edits_;
    QPointer<TcxCustomEdit> Edit_;
    QPointer<TcxCustomGridTableItem> Item_;
    qint64 RecordId_ = 0; // of the record to which it belongs
    TVariant Known_;      // the record's value that the editor shows, or has put there
    std::vector<std::function<void()>> TakeBack_; // what PutForNow has put there, for Esc
    int PressHook_ = 0;                           // while the pressed cell isn't beneath the mouse
    Owned<TTimer> Waiting_;                       // for a second click
    bool Closing_ = false;
    bool Writing_ = false; // into the record, or about to: what the data tell meanwhile isn't news for it
    const int RegionalListener_ = AddRegionalListener({}, [this] { PutForNow(); });
};
