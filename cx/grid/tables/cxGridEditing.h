#pragma once

#include "cxGridTableItem.h"
#include "cxInplaceEdits.h"

class TcxCustomGridTableController;

// Shows one editor over the focused cell, and brings its value into the record.
class TcxGridEditingController {
public:
    explicit TcxGridEditingController(TcxCustomGridTableController& controller) : Controller_(controller) {}

    TcxCustomGridTableItem* EditingItem() const { return Item_; }
    TcxCustomEdit* Edit() const { return Edit_; }
    bool HasFocus() const { return Edit_ && Edit_->Focused(); }

    // For the focused cell. False: it isn't open, or the view has gone.
    bool ShowEdit();
    bool ShowEditByKey(QChar key);
    bool ShowEditByMouse(TShiftState shift, TPoint point);
    bool Close(bool accept); // false: the text can't be taken, or the view has gone
    void PostValue();        // into the record
    void Place();            // where its cell is now; out of sight when that isn't shown

private:
    bool Open(const std::function<void(TcxCustomEdit& edit)>& activate);
    void HandleKey(int& key, TShiftState shift);
    void HandleHostKey(int& key, TShiftState shift);

    TcxCustomGridTableController& Controller_;
    TcxInplaceEditList Edits_;
    QPointer<TcxCustomEdit> Edit_;
    QPointer<TcxCustomGridTableItem> Item_;
    std::shared_ptr<TcxCustomEditData> EditData_;
    bool Closing_ = false;
};
