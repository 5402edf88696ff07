#pragma once

#include "Guards.h"
#include "cxContainer.h"
#include "cxEditDefaults.h"
#include "cxEditRepository.h"
#include "cxEditViewData.h"

using TcxEditEditingEvent = TEvent<QObject*, bool&>;

// What a host keeps for a cell from one activation of its edit to the next, in the kinds that remember more
// than the value.
class TcxCustomEditData {
public:
    virtual ~TcxCustomEditData() = default;
};

// Binds an edit that stands alone to its data. This class has no data: the value stays in the edit.
class TcxEditDataBinding {
public:
    explicit TcxEditDataBinding(TcxCustomEdit& edit) : Edit_(edit) {}
    virtual ~TcxEditDataBinding() = default;

    virtual bool AllowsEditing() { return true; } // asks the data to be edited
    virtual void UpdateDisplayValue();
    virtual void StoreValue(const TVariant& value) { Q_UNUSED(value) }

protected:
    TcxCustomEdit& Edit_;
};

// The control of every kind of editors: it holds a value, shows it as its properties say, and takes what the
// user makes of it. It stands alone on a form, or in place over a cell of its host.
//
//   cxEdit.cpp           creation, properties, look, buttons
//   cxEditValue.cpp      value, events, validation, posting
//   cxEditKeys.cpp       keys and focus
//   cxInplaceEdits.cpp   editing in place
class TcxCustomEdit : public TcxContainer, public IcxEditRepositoryItemListener {
    Q_OBJECT
    Q_PROPERTY(TcxEditStyle* Style READ Style WRITE SetStyle)
    Q_PROPERTY(TNotifyEvent PropertiesEvents MEMBER PropertiesEvents)
    Q_PROPERTY(TcxEditRepositoryItem* RepositoryItem READ RepositoryItem WRITE SetRepositoryItem)
    Q_PROPERTY(TcxEditEditingEvent OnEditing MEMBER OnEditing)
    Q_PROPERTY(TNotifyEvent OnFocusChanged MEMBER OnFocusSwitched)
    Q_PROPERTY(TNotifyEvent OnMouseEnter MEMBER OnMouseEnter)
    Q_PROPERTY(TNotifyEvent OnMouseLeave MEMBER OnMouseLeave)

public:
    void Create(TComponent* owner) override;
    void Create(TComponent* owner, bool isInplace);
    void Loaded() override;

    bool IsInplace() const { return IsInplace_; }
    TcxEditStyle* Style() const { return static_cast<TcxEditStyle*>(TcxContainer::Style()); }
    TcxCustomEditViewInfo& EditViewInfo() const { return static_cast<TcxCustomEditViewInfo&>(ViewInfo()); }

    // Properties: the own ones, or those of a repository
    virtual ClassOf<TcxCustomEditProperties> EditPropertiesClass() const = 0;
    TcxCustomEditProperties* OwnProperties() const { return Properties_.get(); }
    TcxCustomEditProperties* CurrentProperties() const;
    TcxEditRepositoryItem* RepositoryItem() const { return RepositoryItem_; }
    void SetRepositoryItem(TcxEditRepositoryItem* item); // EcxEditError for one of another kind
    void ItemRemoved(TcxEditRepositoryItem& item) override;
    void PropertiesChanged(TcxEditRepositoryItem& item) override;

    // The value. Null: empty. Code sets it. The edit shows it, takes what the user makes of it, and posts
    // that to the data or the host.
    virtual TVariant EditValue() const { return EditValue_; }
    // Esc returns to it, unless it is set within AsUserChange().
    void SetEditValue(const TVariant& value);  // never calls Click()
    void TakeEditValue(const TVariant& value); // may call Click(), as when a box is checked
    virtual void ClearValue() { SetEditValue(TVariant::Null()); }
    bool IsClearKey(int key, TShiftState shift) const;
    bool Modified() const { return Flags_.Modified; } // by the user, since the focus came or it was saved
    bool Edited() const { return Flags_.Edited; }     // the same, though it may be saved or taken back by now
    void SetModified(bool modified);
    bool NeedsValidation() const { return Flags_.Modified && !Flags_.Validated; }
    virtual bool TakeDisplayValue(); // what was typed; raises, or answers false, when it isn't valid
    virtual bool TakeTypedValue();   // the same, while the user types on
    bool HasValueToPost() const { return Flags_.Modified && !InDesignMode(); }
    virtual void PostEditValue();
    void PostValidValue(); // if there is a new one; raises when what is shown isn't valid
    bool PostInput() override;
    bool RequestEditing(); // may the user begin to change it?
    bool RequestTyping();  // also by writing?
    void Click() override;
    void SetAutoSize(bool autoSize) override; // in place it fills its cell
    bool Focused() const override { return DialogOpen_ || TcxContainer::Focused(); }

    void HoldChangeEvents() { ++EventHolds_; }
    void ReleaseChangeEvents(bool firePending);
    template <class F>
    void WithEventsHeld(F change); // they come once at the end
    template <class F>
    void WithoutEvents(F change);
    bool ChangeEventsHeld() const { return EventHolds_ > 0; }

    // The text, for the kinds that have one
    virtual QString DisplayText() const { return {}; }
    virtual void ShowDisplayValue(const TVariant& displayValue) { Q_UNUSED(displayValue) }
    virtual void SyncDisplayWithEditValue() {}
    virtual TVariant DisplayToEditValue(const TVariant& displayValue) const { return displayValue; }
    virtual void SelectAllText() {}
    virtual void CopySelection() {}
    virtual void CutSelection() {}
    virtual void PasteSelection() {}
    virtual bool PopupShown() const { return false; }
    virtual bool IsInEditingState() const { return Focused() && !Leaving_; }

    // In place
    void ShowCellValue(const TVariant& value); // is no change, not even while the user makes one
    virtual void ActivateInplace(std::shared_ptr<TcxCustomEditData>& editData);
    void ActivateInplaceByKey(QChar key, std::shared_ptr<TcxCustomEditData>& editData);
    virtual void ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                        std::shared_ptr<TcxCustomEditData>& editData);
    bool TakeSecondClick();                          // the first one has begun the editing
    virtual bool DeactivateInplace();                // raises, or answers false, when the text isn't valid
    TKeyEvent OnHostKeyDown;                         // keys that the edit has no use for
    void HandKeyToHost(int& key, TShiftState shift); // which may move to another cell
    TNotifyEvent OnPostEditValue;

    TcxEditEditingEvent OnEditing; // may the user change it?
    TNotifyEvent OnOtherWindow; // the user has gone to another of this program, which may show the same data
    TNotifyEvent PropertiesEvents; // only a place where forms keep the events of the properties

    TcxContainerStyleValues UnstoredStyleValues() const override {
        return svButtonStyle | svButtonTransparency | svPopupBorderStyle;
    }
    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    using TcxContainer::KeyUp;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void FocusSwitched() override;

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    // What a kind makes
    virtual TWinControl* CreateInnerEdit() { return nullptr; }
    virtual std::unique_ptr<TcxEditDataBinding> CreateDataBinding(); // of one that stands alone

    // What it does differently
    virtual void HandlePropertiesChange();
    virtual void SetDisplayText(const TVariant& displayValue) { Q_UNUSED(displayValue) }
    virtual void TakeCheckedText(const TVariant& displayValue) { SetDisplayText(displayValue); }
    virtual void RepaintDisplayText() {}
    virtual bool InnerEditShown() const { return false; }
    virtual bool ShowsTextCursor() const { return true; }
    virtual void BeforeRepositoryItemChange() {}
    virtual bool TextCapable() const { return false; }
    virtual bool IsEditingKey(int key, TShiftState shift) const;
    virtual bool KeepsKey(int key, TShiftState shift) const { return IsButtonClickKey(key, shift); }
    virtual bool IsEditingChar(QChar character) const;
    virtual bool IsValidChar(QChar character) const;
    virtual bool ResendsActivationChar(QChar character) const;
    virtual void HandleKeyDown(int& key, TShiftState shift);
    void CMBiDiModeChanged(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    virtual void HandleKeyPress(QChar& key) { FilterTypedChar(key); }
    virtual void ButtonPressed(int index) { Q_UNUSED(index) }
    virtual void PrepareViewData(TcxCustomEditViewData& data) const;
    virtual TcxEditLimits MeasureConstraints() const { return {1, Width()}; }
    virtual void ScrollToStart() {}                           // where the text of a cell is painted from
    virtual void NoteSeenText() {}                            // before a press gives it the focus
    virtual void PutCaretAt(TPoint place) { Q_UNUSED(place) } // of the inner control
    bool PassPress(TWinControl* target, TMessage press); // `target` may just appear; false: this has gone

    // For the kinds
    std::unique_ptr<TcxCustomEditViewData> NewEditViewData() const;
    virtual void DoSetEditValue(const TVariant& value);
    void ShowChosenValue(const TVariant& value); // that the user may choose. Never calls Click()
    void SettleByCode();                         // after code has set the value
    virtual void KeepValueForEscape() { EnterValue_ = EditValue(); }
    const TVariant& EnterValue() const { return EnterValue_; } // that Esc gives back
    void RevertToValue(const TVariant& value);
    bool EditingAllowed() const { return CurrentProperties()->CanEditValue(); }
    bool IsButtonClickKey(int key, TShiftState shift) const;
    void NotifyContentChange();
    void FireEditValueChanged();
    bool FilterTypedChar(QChar& character);
    virtual void FireButtonClick(int index);
    template <class F>
    void AsUserChange(F change) { // which asks for permission and sets Modified
        const TcxHeldValue<bool> user(this, UserEditing_, true);
        change();
    }
    template <class TDialog>
    bool RunDialog(TDialog& dialog);                         // false: cancelled, or the edit has gone
    void ConfirmNewValue(const std::function<void()>& tell); // which can't set another value
    bool IsUserEditing() const { return UserEditing_; }
    bool HasActiveFocus() const;

    struct TFlags {
        bool Edited = false;
        bool Modified = false;
        bool Validated = false; // what is shown has been checked
    };
    TFlags Flags_;
    TVariant EditValue_ = TVariant::Null();

    Owned<TcxContainerStyle> CreateStyle() override { return NewOwned<TcxEditStyle>(this); }
    std::unique_ptr<TcxContainerViewInfo> CreateViewInfo() override;
    bool RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                          bool mouseInside) override;
    TRect GetVisibleBounds() const override { return EditViewInfo().VisibleBounds(); }
    void AfterStyleChange(TcxContainerStyle* style) override;
    void AfterFontChange() override;
    bool CanAutoSize(int& width, int& height) override;
    bool CanResize(int& width, int& height) override;
    bool KeepsTabKey() const override { return true; }
    void CreateHandle() override;
    void DblClick() override;
    void DoEnter() override;
    void DoExit() override;

private:
    bool ClearByKey(int& key, TShiftState shift);
    void HandleTabKey(int& key, TShiftState shift);
    void HandleViewStateChange(const TcxCustomEditViewInfo& old);
    bool AskForEditing();
    void ClickButton(int index);
    void ClickDefaultButton();
    void Fire(const TNotifyEvent& event, bool& pending);
    void Tell(const TNotifyEvent& event, bool isOfUser);
    void ReportValidationError(const QString& text);
    void StoreInData();
    bool ReplaceValue(const TVariant& value); // false: it was refused, or the edit has gone
    void ShowRefusedValue(const TVariant& displayValue);
    void AwaitOtherWindow();

    Owned<TcxCustomEditProperties> Properties_;
    TcxEditRepositoryItem* RepositoryItem_ = nullptr;
    Owned<TcxCustomEditDefaultValuesProvider> NoData_ = NewOwned<TcxCustomEditDefaultValuesProvider>(nullptr);
    std::unique_ptr<TcxEditDataBinding> DataBinding_;
    bool IsInplace_ = false;

    TVariant EnterValue_;        // for Esc
    bool UserEditing_ = false;   // the change comes from the user
    bool TellingOfUser_ = false; // a handler is hearing of the user's change
    bool ValueLocked_ = false;   // while permission is asked
    bool SettingValue_ = false;  // Click() does nothing meanwhile
    bool Leaving_ = false;       // its focus is about to go
    bool DialogOpen_ = false;    // a dialog of its own has the focus for it
    bool ReturningAfterError_ = false;
    bool SeenFocused_ = false;
    int WindowHook_ = 0; // until another window, or this one again, is active

    int EventHolds_ = 0;
    bool ChangePending_ = false;
    bool ValueChangePending_ = false;
    bool PendingOfUser_ = false; // the user made one of these changes

    int PressedButton_ = -1;    // while the mouse is held
    bool BegunByPress_ = false; // the next press may be the second of a double click
};

class EcxEditError : public Exception {
public:
    using Exception::Exception;
};

template <class F>
void TcxCustomEdit::WithEventsHeld(F change) {
    HoldChangeEvents();
    InAnyCase(this, change, [this] { ReleaseChangeEvents(/*firePending*/ true); });
}

template <class F>
void TcxCustomEdit::WithoutEvents(F change) {
    HoldChangeEvents();
    InAnyCase(this, change, [this] { ReleaseChangeEvents(/*firePending*/ false); });
}

template <class TDialog>
bool TcxCustomEdit::RunDialog(TDialog& dialog) {
    const DestroyGuard guard(this);
    bool accepted = false;
    {
        const TcxHeldValue<bool> open(this, DialogOpen_, true);
        accepted = dialog.Execute();
    }
    if (!guard.Fired())
        FocusSwitched(); // the focus may not have come back
    return !guard.Fired() && accepted;
}
