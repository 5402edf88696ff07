#pragma once

#include "BorderedControls.h"
#include "EditText.h"
#include "TextRows.h"
#include "WholeCharacters.h"

#include <functional>

namespace Edits {
Q_NAMESPACE

enum TEditCharCase { ecNormal, ecUpperCase, ecLowerCase };
Q_ENUM_NS(TEditCharCase)
} // namespace Edits
using namespace Edits;

QString InCase(const QString& text, TEditCharCase charCase); // as the user's language has it

// An edit with one row or many. Keys, the context menu and code cut, copy, paste, clear and set the text by
// the same virtual functions.
class TCustomEdit : public TBorderedControl {
    Q_OBJECT
    Q_PROPERTY(ControlTypes::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(Edits::TEditCharCase CharCase READ CharCase WRITE SetCharCase)
    Q_PROPERTY(bool HideSelection READ HideSelection WRITE SetHideSelection)
    Q_PROPERTY(int MaxLength MEMBER MaxLength)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    void Create(TComponent* owner) override;

    QString Text() const override { return Content_.Text(); }
    void SetText(const QString& text) override; // by code: the caret goes to its end

    // Positions count characters. Where words that are read from left and from right meet, a caret can stand
    // behind the character before it or before the next one.
    const TShownText& Shown() const { return Content_.Shown(); }
    int SelStart() const { return Shown().SelStart(); }
    void SetSelStart(int start) { Select(start, start); }
    int SelLength() const { return Shown().SelLength(); }
    void SetSelLength(int length) { Select(SelStart(), SelStart() + length); }
    int Caret() const { return Content_.Caret(); }
    void Select(int anchor, int caret, bool isBeforeNext = false);
    void SelectAll() { Select(0, Content_.Length()); }
    QString SelText() const { return Text().mid(SelStart(), SelLength()); }
    virtual void SetSelText(const QString& text); // replaces the selection

    virtual QString Fitting(const QString& text) const; // the text as this edit can hold it

    // As the user does it: not while it is read-only.
    void Insert(const QString& text);   // in the place of the selection
    void Type(const TShownText& typed); // changes text and selection to this
    void BeginUndoStep() { Content_.BeginStep(); }
    bool HasTypedInStep() const { return Content_.HasTyped(); }
    int UndoStep() const { return Content_.Step(); }
    void ForgetUndo() { Content_.ForgetUndo(); }
    virtual void ClearSelection();
    virtual void CutToClipboard();
    virtual void CopyToClipboard();
    virtual void PasteFromClipboard();
    virtual void Undo();
    bool CanUndo() const { return Content_.CanUndo(); }
    virtual void Clear() { SetText({}); }
    bool Modified = false; // by the user, since the text was set

    virtual int CharFromPos(TPoint point) const; // the place between two characters that is nearest
    TPoint PosFromChar(int index, bool isBeforeNext = false) const;
    const TTextRows& OwnRows() const; // of the text alone
    int RowLeft(int row) const;
    void ScrollToStart(int topRow = 0);
    TRect TextRect() const; // where text is seen
    void SetMargins(int left, int right);

    TAlignment Alignment() const { return Alignment_; }
    void SetAlignment(TAlignment alignment);
    TEditCharCase CharCase() const { return CharCase_; }
    void SetCharCase(TEditCharCase charCase);
    bool HideSelection() const { return HideSelection_; } // while it has no focus
    void SetHideSelection(bool hide);
    QChar PasswordChar() const { return PasswordChar_; } // shown for every character
    void SetPasswordChar(QChar character);
    void SetHasParts(bool has) { Content_.HasParts = has; } // as a date: a double click selects one

    bool AutoSelect = true; // all is selected when the focus comes, except by mouse
    int MaxLength = 0;      // limits typing and pasting, not code; 0: no limit
    bool ReadOnly = false;

    TNotifyEvent OnChange; // at once after each real change

protected:
    virtual void Change();

    // What an edit with many rows does differently.
    virtual QString FittingPaste(const QString& text) const;
    virtual TRowFormat RowFormat() const;
    virtual void TypeControlCharacter(QChar character, TShiftState shift);
    virtual void HandleKey(int key, TShiftState shift); // after the handlers of the key

    const TTextRows& Rows() const; // as they are seen, with what is being composed
    int TopRow() const { return TopRow_; }
    int ScrollX() const { return ScrollX_; } // from where reading begins
    int RowsSeen() const;
    void ScrollTo(int x, int topRow); // as far as there is text
    void ScrollToCaret();
    int ReadPlaceOf(int index, bool isBeforeNext) const; // from where reading begins, as ScrollX

    void ViewChanged() override;
    void CMEnter(TMessage& message) override;
    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;
    void WMKeyDown(TMessage& message) override;
    void WMChar(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMImeComposition(TMessage& message) override;
    void WMImeRequest(TMessage& message) override;
    void WMImeSelect(TMessage& message) override;
    void WMContextMenu(TMessage& message) override;
    void WMSize(TMessage& message) override;
    void CMFontChanged(TMessage& message) override;
    void CMBiDiModeChanged(TMessage& message) override;

private:
    void ChangeContent(bool byUser, const std::function<void()>& change);
    void ChangeByUser(const std::function<void()>& change); // unless it is read-only
    void EraseSelection();
    void EraseTo(int index); // from the caret; or the selection
    void EraseBack(bool word);

    void SelectByUser(int anchor, int caret, bool isBeforeNext = false);
    void SelectNear(int x, int anchor, int caret);
    void MoveCaret(int index, bool select, bool isBeforeNext = false);
    void MoveToRow(int row, int x, bool select);
    void MoveSideways(bool toRight, bool byWord, bool select);
    void LeaveSelection(bool toRight);
    void MoveByRows(int rows, bool select);
    void SelectTo(int index, int x);

    int SeenCaret() const;
    TPoint CaretPos() const { return PosFromChar(SeenCaret(), CaretIsBeforeNext_); }
    struct TMarked { // characters that look different
        int Start = 0;
        int End = 0;
        bool Highlighted = false;
        bool Underlined = false;
    };
    std::vector<TMarked> SeenMarks() const;
    void KeepScrolled(); // when size or looks change
    void PaintRow(int row, int top);

    TEditText Content_;
    mutable TTextRows OwnRows_; // laid out when OwnRows() is called
    mutable bool OwnRowsOutdated_ = true;
    struct TComposed {
        QString Text;
        int Caret = 0;
        int Marked = 0; // from Caret to the other end of the part that is being converted
    };
    TComposed Composed_;         // by an input method: seen in the place of the selection, but not typed yet
    mutable TTextRows SeenRows_; // Rows() while there is a composed text
    mutable bool SeenRowsOutdated_ = false;
    int ScrollX_ = 0;
    int TopRow_ = 0;
    int LeftMargin_ = 1;
    int RightMargin_ = 1;
    std::optional<int> WantedX_; // the caret's, while it moves up and down past shorter rows
    bool CaretIsBeforeNext_ = false;
    enum class TSelecting { No, Characters, Words } Selecting_ = TSelecting::No; // with the mouse
    TEditText::TRange Pressed_{}; // a word, or a place between two characters
    TTypedCharacter Typed_;

    TAlignment Alignment_ = taLeftJustify;
    TEditCharCase CharCase_ = ecNormal;
    bool HideSelection_ = true;
    QChar PasswordChar_;
};

class TEdit : public TCustomEdit {
    Q_OBJECT
    Q_PROPERTY(QChar PasswordChar READ PasswordChar WRITE SetPasswordChar)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TEdit() = default;
};
