#pragma once

#include "cxEditOf.h"
#include "cxMaskEditProperties.h"
#include "cxTextEdit.h"

// The control of all editors whose text an input mask may describe. The mask decides about each key before
// the inner edit does.
class TcxCustomMaskEdit : public TcxCustomTextEdit {
    Q_OBJECT

public:
    TcxCustomMaskEditProperties* CurrentMaskProperties() const {
        return static_cast<TcxCustomMaskEditProperties*>(CurrentProperties());
    }

    QString Text() const override; // without the parts of the mask that aren't stored
    void SetSelStart(int start) override;
    void SetSelLength(int length) override;
    void InsertTextAtSelection(const QString& text) override;
    void DeleteSelection() override;
    void ShowDisplayValue(const TVariant& displayValue) override;
    TVariant DisplayToEditValue(const TVariant& displayValue) const override;

    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;

protected:
    void HandlePropertiesChange() override;
    void FitDisplayToProperties() override;
    void SetDisplayText(const TVariant& displayValue) override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    void HandleKeyPress(QChar& key) override;
    void DoEnter() override;
    void DoExit() override;
    virtual bool TypeIntoMask(TcxMaskedText& shown, QChar character); // false: it fits nowhere

    // Free text begins as the mask has it, or with such a character.
    virtual bool BeginsFreeText(QChar character) const {
        Q_UNUSED(character)
        return false;
    }
    virtual bool LeavesMask(QChar character) const; // which doesn't fit
    bool IsTextFree() const;
    const QString& Typed() const { return Typing_.Keys; } // one after the other, before the key of now
    const TcxMaskedText& TypedOver() const { return Typing_.Before; }
    bool TypesOn() const { return !Typing_.Keys.isEmpty() && Typing_.Shown == Shown(); }
    void TakeBackKey(const TcxMaskedText& shown); // what the others make of the text before
    void EndTyping() { Typing_ = {}; }            // else it goes on when the same text comes back

private:
    TcxMaskEditCustomMode* Mask() const; // null also while the text is free
    bool ReadsFreeText() const { return CurrentMaskProperties()->ReadsFreeText(); }
    void RefuseKey();
    void HandleTypedChar(QChar character);
    bool TypeFromStart(TcxMaskedText& shown, QChar character);
    bool IsThere(QChar character) const;
    void TakeBackLastKey(QChar& backspace);
    TcxMaskedText Shown() const;
    void ShowMasked(TcxMaskedText changed);
    void Select(const TcxMaskedText& shown);
    void PlaceCaret(void (TcxMaskEditCustomMode::*place)(TcxMaskedText&));
    void FollowMouse();
    template <class F>
    bool ChangeByKey(F change);
    template <class F>
    void ChangeSelection(F change);
    void HandleMaskKey(int& key, TShiftState shift);

    bool Overwrites_ = false; // the character at the caret is selected

    // Keys that followed each other. They count until the text or the selection is another.
    struct TTyping {
        QString Keys;
        TcxMaskedText Before;
        TcxMaskedText Shown;
        std::vector<TcxMaskedText> Steps; // what was shown before each key

        bool ReplacesAll() const { return Before.SelLength() == Before.Text.size(); }
    };
    TTyping Typing_;
};

class TcxMaskEdit : public TcxEditOf<TcxCustomMaskEdit, TcxMaskEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxMaskEditProperties* Properties READ Properties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxMaskEdit() = default;
};
