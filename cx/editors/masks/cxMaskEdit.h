#pragma once

#include "cxEditOf.h"
#include "cxMaskEditProperties.h"
#include "cxTextEdit.h"

// The control of all editors whose text an input mask may describe. The mask decides about each key before
// the inner edit does.
//
//   cxMaskEdit.cpp     text, selection, clipboard, mouse, keys that move and delete
//   cxMaskTyping.cpp   what is typed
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
    bool ReadsKeys() const override;
    bool TypeKey(QChar key, QString& keys) override;
    bool CompletesText() const override;
    TcxShownText WithoutLastKey(const TcxShownText& before) const override;
    int CaretLength() const override { return Overwrites_; }
    void EraseBack(QChar& backspace) override;
    void PutCaretAt(TPoint place) override;
    void DoEnter() override;

    // What is typed into a date or time that was there before, its edit knows better than a mask.
    virtual bool KnowsParts() const { return false; }
    virtual std::optional<TcxShownText> TypeParts(const QString& keys, bool showsSlips) const {
        Q_UNUSED(keys)
        Q_UNUSED(showsSlips) // else nothing comes of what such a part can't be
        return std::nullopt;
    }

    // Free text begins as the mask has it, or with such a character.
    virtual bool BeginsFreeText(QChar character) const {
        Q_UNUSED(character)
        return false;
    }
    virtual bool LeavesMask(QChar character) const; // which doesn't fit
    virtual TcxShownText OutsideMask(const QString& keys) const;
    bool PastePart(const QString& text, bool isWhole); // of a date or time; false: it belongs elsewhere
    bool IsTextFree() const;

private:
    TcxMaskEditCustomMode* FollowedMask() const; // null also while the text is free
    bool ReadsFreeText() const { return CurrentMaskProperties()->ReadsFreeText(); }
    bool IsFree(const TcxShownText& shown) const;
    std::optional<TcxShownText> TypedOn(QChar character);
    TcxShownText ShownToReplace() const;
    std::optional<TcxShownText> TypedPart(const QString& text);
    void RefuseKey();
    bool TypeIntoMask(TcxShownText& shown, QChar character); // false: it fits nowhere
    bool TypeOverSelection(TcxShownText& shown, const QString& keys) const;
    bool TypeFromStart(TcxShownText& shown, QChar character);
    bool StepOverSeparator(TcxShownText& shown, QChar character) const; // false: there is none
    void PlaceCaret(void (TcxMaskEditCustomMode::*place)(TcxShownText&));
    void FollowMouse(int x);
    void TypeFromClick(int x);
    template <class F>
    bool ChangeByKey(F change);
    void ShowChanged(const TcxShownText& changed);
    template <class F>
    void Erase(F erase);
    void HandleMaskKey(int& key, TShiftState shift);
    void HandleDeleteKey(int& key, TShiftState shift);
    void PrepareSelecting(int& key, bool far);

    bool Overwrites_ = false; // the character at the caret is selected
};

class TcxMaskEdit : public TcxEditOf<TcxCustomMaskEdit, TcxMaskEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxMaskEditProperties* Properties READ Properties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxMaskEdit() = default;
};
