#pragma once

#include "cxEdit.h"
#include "cxEditOf.h"
#include "cxSeenText.h"
#include "cxTextEditViews.h"
#include "cxTextLookupData.h"
#include "cxTyping.h"
#include "cxVariants.h"

// The control of all editors that show text. While text can be typed an inner edit shows it, else the view
// info paints it.
//
//   cxTextEdit.cpp         text, selection, clipboard, look
//   cxTyping.cpp           what holds for all that is typed
//   cxTextCompletion.cpp   what the items do while the user types, and keys that step through them
//   cxNumberTyping.cpp     where only numbers go
class TcxCustomTextEdit : public TcxCustomEdit {
    Q_OBJECT
    Q_PROPERTY(bool BeepOnEnter MEMBER BeepOnEnter)

public:
    void Create(TComponent* owner) override;
    using TcxCustomEdit::Create;

    TcxCustomTextEditProperties* CurrentTextProperties() const {
        return static_cast<TcxCustomTextEditProperties*>(CurrentProperties());
    }

    QString Text() const override { return DisplayText(); }
    void SetText(const QString& text) override; // refused when it can't be a value
    bool BeepOnEnter = true;

    int SelStart() const;
    virtual void SetSelStart(int start);
    int SelLength() const;
    virtual void SetSelLength(int length);
    QString SelText() const { return DisplayText().mid(SelStart(), SelLength()); }
    virtual void InsertTextAtSelection(const QString& text); // by the user: as much as MaxLength allows
    virtual void DeleteSelection();

    QString DisplayText() const override; // what is shown, also while it is being typed
    TTextDirection TextDirection() const override;
    void ShowDisplayValue(const TVariant& displayValue) override;
    void SyncDisplayWithEditValue() override;
    bool TakeTypedValue() override;
    void SelectAllText() override;
    void CopySelection() override;
    void CutSelection() override;
    void PasteSelection() override;

    // What the inner edit hands on
    virtual void InnerTextChanged();
    void NoteSeenText() override;
    void ForgetSeenText() { SeenText_.reset(); }
    const TcxSeenText* SeenText() const; // as it was pressed; null if it looks the same now
    bool HasGoneAt(int x) const;         // what was pressed there isn't shown now, such as the time of a date
    void CutByUser();
    void PasteByUser();
    void DeleteByUser();
    void UndoByUser();
    virtual bool DropsChar(QChar character) const;                  // after the handlers have seen it
    virtual bool LeavesKeyToHost(int key, TShiftState shift) const; // when it changes nothing here
    int MostDecimals() const;                                       // that a number may have here
    bool KeepsDialogKey(int key, TShiftState shift) const; // that would else press a button of the form
    bool HandleContextMenu(TMessage message);              // with an event or a menu of its own
    using TcxCustomEdit::DblClick;
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;

protected:
    void Destroy() override;

    TWinControl* CreateInnerEdit() override;
    virtual std::unique_ptr<IcxTextEditLookupData> CreateLookupData();
    IcxTextEditLookupData& LookupData() const { return *LookupData_; }
    virtual TVariant LookupKeyToEditValue(const TVariant& key) const; // of an item
    TCustomEdit* InnerEdit() const { return static_cast<TCustomEdit*>(InnerControl()); }

    bool TryPutText(const QString& text); // false: it is refused
    // True while the edit itself changes the text, not the user or other code.
    bool IsShowingValue() const { return ShowingValue_; }
    virtual void UpdateEditValueFromText();
    virtual TVariant EditValueToText(bool isEditing) const;       // as it is shown
    TVariant TextOfEditValue() const;                             // also of one that isn't valid
    bool WheelSteps(TShiftState shift, TPoint screenPoint) const; // through values or items
    virtual bool UsesArrowKeysForLookup(bool forWheel) const {
        Q_UNUSED(forWheel)
        return false;
    }
    virtual bool TextCanBeTyped() const { return ShowsTextCursor() && !CurrentProperties()->ReadOnly(); }
    virtual void AcceptLookupSelection();
    bool CompleteAnew();                       // what is typed, from new items; false: nothing to complete
    void LookupItemChanged(bool posts = true); // by the user
    bool PostingFromLookup() const { return PostingFromLookup_; }
    template <class F>
    void TellingOfLookupItem(F change, bool posts = true);  // which may make another one current
    bool StepLookup(TcxLookupStep step, bool wrap = false); // false: the user may not choose another item

    // What the user types
    int CharacterAt(int x) const; // under the mouse, as it is or was seen
    const TcxShownText& Shown() const { return InnerEdit()->Shown(); }
    void Select(const TcxShownText& shown);
    void ShowTyped(TcxShownText typed);
    virtual bool ReadsKeys() const;                 // else the inner edit takes them
    virtual bool TypeKey(QChar key, QString& keys); // and adds it to `keys`; false: refused
    void NoteRefusedKey(QChar key);
    virtual bool CompletesText() const;           // from items
    virtual int CaretLength() const { return 0; } // of the selection that shows the caret
    virtual void EraseBack(QChar& backspace);     // where no key can be taken back
    bool TypesOn() const;                         // text and caret are still as the last key has left them
    TcxTyping Typing_;

    void DoSetEditValue(const TVariant& value) override;
    void HandlePropertiesChange() override;
    virtual void FitDisplayToProperties();
    virtual void PasteText(const QString& text);
    virtual void BeepAtNumber() const; // at a text that can't be one
    void SetDisplayText(const TVariant& displayValue) override;
    void TakeCheckedText(const TVariant& displayValue) override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    void HandleKeyPress(QChar& key) override;
    void RepaintDisplayText() override;
    void ScrollToStart() override;
    void PutCaretAt(TPoint place) override { SetSelStart(InnerEdit()->CharFromPos(place)); }
    void WMLButtonDown(TMessage& message) override;
    bool InnerEditShown() const override;
    bool ShowsTextCursor() const override;
    bool TextCapable() const override { return true; }
    bool IsEditingKey(int key, TShiftState shift) const override;
    bool IsEditingChar(QChar character) const override;
    bool IsValidChar(QChar character) const override;
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    TcxEditLimits MeasureConstraints() const override { return {1, -1}; }
    void DoExit() override;
    void PlaceInnerControl() override;

private:
    void TakeTextOfOldRegion();
    void ReturnCaretTo(const TcxShownText& typed);
    void ShowPropertiesInInnerEdit();
    void AlignInnerEdit(TAlignment alignment);
    void ShowOrHideInnerEdit();
    bool HasSelection() const;
    void SelectForClipboard();

    bool TakesNumberKey(QChar& key);
    TcxShownText NumberBefore(QChar key) const;
    bool TypeNumber(const QString& character);
    bool MayBeginWord() const;
    bool TypeItem(const QString& character, QString& keys);
    bool IsTooLong(const QString& text) const;
    void BeginTyping();
    void AddKey(QChar key, QChar typed);
    void TakeBackKey(QChar& backspace);
    template <class F>
    void TakingBack(F change);
    void NoteUndoValue();
    bool ReturnTo(const TVariant& value); // false: the text isn't that of the value
    void PostFromLookup();
    void PutStep(const TcxTyping::TStep& step);
    bool IsCompletionSelected() const;
    QString TypedText() const;
    std::optional<QString> Locate(const QString& text);
    bool LocateTyped(const QString& text);
    bool StepThroughItems(int& key, TShiftState shift);

    int UndoStep_ = 0;                    // of the inner edit, and
    TVariant UndoValue_;                  // the value before it
    std::optional<TcxSeenText> SeenText_; // until the mouse is pressed again
    int RegionalListener_ = 0;
    TTypedCharacter Typed_;
    bool ShowingValue_ = false;
    bool PostingFromLookup_ = false;
    std::unique_ptr<IcxTextEditLookupData> LookupData_;
};

template <class F>
void TcxCustomTextEdit::TellingOfLookupItem(F change, bool posts) {
    const TVariant old = LookupData_->CurrentKey();
    if (WhileAlive(this, change) && Modified() && !VariantsCompareEqual(LookupData_->CurrentKey(), old))
        LookupItemChanged(posts);
}

class TcxTextEdit : public TcxEditOf<TcxCustomTextEdit, TcxTextEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxTextEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxTextEdit() = default;

    void SetProperties(const TcxTextEditProperties* properties) {
        if (!RepositoryItem())
            OwnProperties()->Assign(properties);
    }
};
