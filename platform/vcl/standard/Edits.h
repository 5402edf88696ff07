#pragma once

#include "WinControls.h"

namespace Edits {
Q_NAMESPACE

enum TEditCharCase { ecNormal, ecUpperCase, ecLowerCase };
Q_ENUM_NS(TEditCharCase)
enum TEditBorderStyle { bsNone, bsSingle };
Q_ENUM_NS(TEditBorderStyle)
} // namespace Edits

// Text to type. Cutting, copying, pasting, clearing, reading and setting the text are virtual and shared by
// keys, menu and code.
class TCustomEdit : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(Edits::TEditBorderStyle BorderStyle READ BorderStyle WRITE SetBorderStyle)
    Q_PROPERTY(Edits::TEditCharCase CharCase READ CharCase WRITE SetCharCase)
    Q_PROPERTY(bool HideSelection READ HideSelection WRITE SetHideSelection)
    Q_PROPERTY(int MaxLength MEMBER MaxLength)
    Q_PROPERTY(QChar PasswordChar READ PasswordChar WRITE SetPasswordChar)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    TCustomEdit();

    QString Text() const override;
    void SetText(const QString& text) override;

    int SelStart() const;
    void SetSelStart(int start);
    int SelLength() const;
    void SetSelLength(int length);
    QString SelText() const;
    void SetSelText(const QString& text); // replaces the selection
    void SelectAll();
    void ClearSelection();
    virtual void Clear();
    virtual void CutToClipboard();
    virtual void CopyToClipboard();
    virtual void PasteFromClipboard();
    virtual void Undo();
    bool CanUndo() const;
    bool Modified = false;

    int CharFromPos(TPoint point) const;
    TPoint PosFromChar(int index) const;
    void SetMargins(int left, int right);

    TAlignment Alignment() const { return Alignment_; }
    void SetAlignment(TAlignment alignment);
    Edits::TEditBorderStyle BorderStyle() const { return BorderStyle_; }
    void SetBorderStyle(Edits::TEditBorderStyle style);
    Edits::TEditCharCase CharCase() const { return CharCase_; }
    void SetCharCase(Edits::TEditCharCase charCase);
    bool HideSelection() const { return HideSelection_; }
    void SetHideSelection(bool hide);
    QChar PasswordChar() const { return PasswordChar_; }
    void SetPasswordChar(QChar character);

    bool AutoSelect = true; // all is selected when the focus comes by key
    int MaxLength = 0;      // limits typing and pasting, not code; 0: no limit
    bool ReadOnly = false;

    TNotifyEvent OnChange; // at once after each real change

protected:
    virtual void Change();

private:
    TAlignment Alignment_ = taLeftJustify;
    Edits::TEditBorderStyle BorderStyle_ = Edits::bsSingle;
    Edits::TEditCharCase CharCase_ = Edits::ecNormal;
    bool HideSelection_ = true;
    QChar PasswordChar_;
};

class TEdit : public TCustomEdit {
    Q_OBJECT

public:
    Q_INVOKABLE TEdit();
};
