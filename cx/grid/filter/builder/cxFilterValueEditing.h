#pragma once

#include "cxFilterFocus.h"
#include "cxInplaceEdits.h"

class TcxCustomFilterControl;

// The editor over a value of the filter builder, while it is open.
class TcxFilterValueEditing {
public:
    explicit TcxFilterValueEditing(TcxCustomFilterControl& control) : Control_(control) {}

    TcxCustomEdit* Edit() const { return Edit_; } // null: none is open
    bool HasFocus() const { return Edit_ && Edit_->Focused(); }

    // Over the focused value
    void Open();
    void OpenByKey(QChar key);
    void OpenByMouse(TShiftState shift, TPoint point);

    // Raises when its value can't be taken; then nothing is stored, and the editor stays open.
    void Close(bool accept);
    void Place(); // where its value is now

private:
    void Open(const std::function<void(TcxCustomEdit& edit)>& activate);
    void Prepare(TcxCustomEdit& edit, const TcxFilterCondition& condition, const TcxFilterEditValue& value);
    void Listen(TcxCustomEdit& edit);
    void HandleExit();
    void TakeValue();
    void Remove();
    void HandleKey(int& key, TShiftState shift);
    void HandleHostKey(int& key, TShiftState shift);
    void HandleTab(int& key, TShiftState shift);

    TcxCustomFilterControl& Control_;
    TcxInplaceEditList Edits_;
    QPointer<TcxCustomEdit> Edit_;
    TcxFilterHitInfo Value_; // that is being edited
    TcxFilterOldValue Old_;
    bool Closing_ = false;
};

// Lets the user type wildcards, but only into patterns.
void AllowWildcards(TcxCustomEdit& edit, const TcxFilterCriteria& criteria, TcxConditionOperator op);
// The pattern as a text for operators that know no wildcards.
QString WithoutWildcards(QString pattern, const TcxFilterCriteria& criteria);
