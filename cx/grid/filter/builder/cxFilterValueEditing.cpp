#include "cxFilterValueEditing.h"

#include "cxCustomFilterControl.h"

#include "Forms.h"

void AllowWildcards(TcxCustomEdit& edit, const TcxFilterCriteria& criteria, TcxConditionOperator op) {
    const auto* textEdit = qobject_cast<const TcxCustomTextEdit*>(&edit);
    if (!textEdit)
        return;
    QString& validChars = textEdit->CurrentTextProperties()->ValidChars;
    validChars = WithoutWildcards(validChars, criteria);
    if (IsLikeOperator(op))
        (validChars += criteria.PercentWildcard()) += criteria.UnderscoreWildcard();
}

QString WithoutWildcards(QString pattern, const TcxFilterCriteria& criteria) {
    return pattern.remove(criteria.PercentWildcard()).remove(criteria.UnderscoreWildcard());
}

// Opening

void TcxFilterValueEditing::Open() {
    Open([this](TcxCustomEdit& edit) { edit.ActivateInplace(Value_.Row->AsCondition()->Editing->EditData); });
}

void TcxFilterValueEditing::OpenByKey(QChar key) {
    Open([&](TcxCustomEdit& edit) {
        edit.ActivateInplaceByKey(key, Value_.Row->AsCondition()->Editing->EditData);
    });
}

void TcxFilterValueEditing::OpenByMouse(TShiftState shift, TPoint point) {
    Open([&](TcxCustomEdit& edit) {
        edit.ActivateInplaceByMouse(shift, point, Value_.Row->AsCondition()->Editing->EditData);
    });
}

void TcxFilterValueEditing::Open(const std::function<void(TcxCustomEdit&)>& activate) {
    const DestroyGuard gone(&Control_);
    Close(/*accept*/ true);
    if (gone.Fired() || Control_.FocusedPart().Part != fhpValue)
        return;
    Value_ = Control_.FocusedPart();
    Control_.FocusPart(Value_); // the user may have scrolled it away
    TcxFilterCondition& condition = *Value_.Row->AsCondition();
    Control_.FitEditing(condition);
    const QPointer<TcxCustomEdit> edit = Edits_.EditForPropertiesClass(
        ClassOf<TcxCustomEditProperties>::Of(condition.Editing->Properties.get()));
    Edit_ = edit;
    const auto step = [&](auto act) {
        if (!gone.Fired() && edit && Edit_ == edit)
            act();
    };
    try {
        step([&] { Prepare(*edit, condition, condition.Values[size_t(Value_.ValueIndex)]); });
        step([&] { edit->SetParent(&Control_); });
        step([&] { edit->SendToBack(); }); // behind the scroll bars
        step([&] { Place(); });
        step([&] { Listen(*edit); });
        step([&] { activate(*edit); });
    } catch (...) {
        if (!gone.Fired() && Edit_ == edit)
            Remove();
        throw;
    }
}

void TcxFilterValueEditing::Prepare(TcxCustomEdit& edit, const TcxFilterCondition& condition,
                                    const TcxFilterEditValue& value) {
    const TcxCustomFilterEditHelper& helper = *condition.Editing->Helper;
    const TcxCustomEditProperties& source = Control_.ItemProperties(condition.Item);
    TcxEditStyle& style = *edit.Style();
    style.LookAndFeel()->AttachMaster(Control_.LookAndFeel());
    style.SetFont(Control_.PartFont(ffValue));
    style.SetColor(clWindow);
    edit.WithoutEvents([&] {
        helper.InitializeFilterEdit(edit, source);
        Old_.PutInto(edit, source, helper, value);
        AllowWildcards(edit, Control_.Criteria(), condition.Operator);
    });
}

void TcxFilterValueEditing::Listen(TcxCustomEdit& edit) {
    edit.OnKeyDown = [this](QObject*, int& key, TShiftState shift) { HandleKey(key, shift); };
    edit.OnHostKeyDown = [this](QObject*, int& key, TShiftState shift) { HandleHostKey(key, shift); };
    edit.OnExit = [this](QObject*) { HandleExit(); };
    edit.OnFocusSwitched = [this](QObject*) { Control_.FocusSwitched(); };
}

void TcxFilterValueEditing::Place() {
    if (Edit_)
        Edit_->SetBoundsRect(Control_.ViewInfo().PartRect(Value_));
}

// Closing

void TcxFilterValueEditing::Close(bool accept) {
    if (!Edit_ || Closing_)
        return;
    const DestroyGuard gone(&Control_);
    {
        const TcxHeldValue<bool> closing(&Control_, Closing_, true);
        if (accept && Control_.EditingFitsItem(*Value_.Row->AsCondition()))
            TakeValue();
        else
            Edit_->SetModified(false); // else leaving it checks its text
        if (!gone.Fired())
            Remove();
    }
    if (!gone.Fired())
        Control_.LayoutChanged();
}

void TcxFilterValueEditing::HandleExit() {
    const DestroyGuard gone(&Control_);
    try {
        Close(/*accept*/ true);
    } catch (const Exception&) {
        if (gone.Fired() || Control_.CanFocus())
            throw;
        Close(/*accept*/ false); // the user can't correct the value any more
    }
}

void TcxFilterValueEditing::TakeValue() {
    const DestroyGuard gone(&Control_);
    if (!Edit_->DeactivateInplace() || gone.Fired())
        throw EAbort();
    TcxFilterCondition& condition = *Value_.Row->AsCondition();
    const TcxConditionEditing& editing = *condition.Editing;
    TcxFilterEditValue value =
        Old_.ReadFrom(*Edit_, Control_.ItemProperties(condition.Item), *editing.Helper);
    CheckFilterValue(*Edit_, value.Value, condition.Operator, editing.ValueType, *editing.Helper);
    condition.Values[size_t(Value_.ValueIndex)] = value;
}

void TcxFilterValueEditing::Remove() {
    const QPointer<TcxCustomEdit> edit = std::exchange(Edit_, nullptr);
    WhileAlive(
        &Control_,
        [&] {
            if (edit)
                ReturnFocusToHost(*edit, &Control_);
        },
        [&] {
            if (edit)
                edit->SetParent(nullptr);
        });
}

// Keys

void TcxFilterValueEditing::HandleKey(int& key, TShiftState shift) {
    if (!Edit_ || Edit_->PopupShown())
        return;
    switch (key) {
    case VK_RETURN:
    case VK_ESCAPE: {
        const bool accept = std::exchange(key, 0) == VK_RETURN;
        WhileAlive(
            &Control_, [&] { Close(accept); },
            [&] { Control_.FocusPart(Control_.FocusedPart()); }); // may have been scrolled away
        return;
    }
    case VK_TAB:
        return HandleTab(key, shift);
    case VK_DELETE:
        if ((shift & (ssShift | ssAlt | ssCtrl)) != ssCtrl)
            return;
        key = 0;
        WhileAlive(
            &Control_, [&] { Close(/*accept*/ false); }, [&] { Control_.RemoveValueOrRow(); });
        return;
    }
}

// Keys that the editor itself doesn't handle, also those that its open list has used.
void TcxFilterValueEditing::HandleHostKey(int& key, TShiftState shift) {
    if (!Edit_)
        return;
    if (key == VK_TAB)
        return HandleTab(key, shift);
    if (key != VK_UP && key != VK_DOWN)
        return;
    WhileAlive(
        &Control_, [&] { Close(/*accept*/ true); }, [&] { Control_.HandleKey(key, shift); });
    key = 0;
}

void TcxFilterValueEditing::HandleTab(int& key, TShiftState shift) {
    key = 0;
    WhileAlive(
        &Control_, [&] { Close(/*accept*/ true); }, [&] { Control_.HandleTab(shift); });
}
