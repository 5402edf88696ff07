#pragma once

#include "cxEditOf.h"
#include "cxMaskEditProperties.h"
#include "cxTextEdit.h"

// The control of all editors whose text an input mask may describe. The mask decides about each key before
// the inner edit does.
//
//   cxMaskEdit.cpp     text, selection, clipboard, mouse, keys that move and delete
//   cxMaskTyping.cpp   what is typed or pasted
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

    bool DropsChar(QChar character) const override;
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
    int CaretLength() const override { return Overwrites_; }
    void EraseBack(QChar& backspace) override;
    void PutCaretAt(TPoint place) override;

    bool IsTextFree() const; // it leaves the mask, but may be read all the same, such as a date

private:
    TcxMaskEditCustomMode* FollowedMask() const; // null also while the text is free
    bool IsErasing() const { return TypesOn() && Typing_.BeforeErasing && Typing_.Keys().isEmpty(); }
    bool ReadsFreeText() const { return CurrentMaskProperties()->ReadsFreeText(); }
    TcxWriting Writing(const QString& keys, bool isPasted) const;
    std::optional<TcxShownText> Written(const QString& keys, bool isPasted) const;
    void RefuseKey();
    void PlaceCaret(void (TcxMaskEditCustomMode::*place)(TcxShownText&));
    void FollowMouse(int x);
    void TypeFromClick(int x);
    void ShowChanged(const TcxShownText& changed);
    template <class F>
    void Erase(TcxShownText gap, bool keepsRest, F erase);
    void EraseNext(bool isBack, bool isFar);
    void HandleMaskKey(int& key, TShiftState shift);
    void HandleDeleteKey(int& key, TShiftState shift);
    void PrepareSelecting(int& key, bool isBack, bool far);

    bool Overwrites_ = false; // the character at the caret is selected
};

class TcxMaskEdit : public TcxEditOf<TcxCustomMaskEdit, TcxMaskEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxMaskEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxMaskEdit() = default;
};
