#pragma once

#include <QString>

#include <algorithm>

// A text that is being edited: its selection, and the last change for undoing. A line break is CR LF, and the
// caret never stands within one.
class TEditText {
public:
    const QString& Text() const { return Text_; }
    int Length() const { return int(Text_.size()); }

    // The selection lies between anchor and caret; the caret is the end that moves.
    int Anchor() const { return Anchor_; }
    int Caret() const { return Caret_; }
    int SelStart() const { return std::min(Anchor_, Caret_); }
    int SelEnd() const { return std::max(Anchor_, Caret_); }
    int SelLength() const { return SelEnd() - SelStart(); }
    void Select(int anchor, int caret);
    int Next(int index) const; // where the caret can stand next to a place
    int Previous(int index) const;

    // The word that a place lies in, and where Ctrl moves the caret.
    struct TRange {
        int Start;
        int End;
    };
    TRange WordAt(int index) const;
    int NextWord(int index) const;
    int PreviousWord(int index) const;

    void SetText(const QString& text); // the caret goes to its end; nothing is left to undo

    // Puts a text in the place of the selection and the caret behind it. Changes that follow on one another
    // are undone together.
    enum class TUndo { Forget, Keep };
    void Replace(const QString& text, TUndo undo);

    bool CanUndo() const { return LastChange_.Inserted > 0 || !LastChange_.Removed.isEmpty(); }
    void Undo(); // undoing that again is the way back

private:
    struct TChange {
        int Start = 0;
        int Inserted = 0; // characters
        QString Removed;
        bool Open = false; // more may join
    };

    int OutOfBreak(int index) const;
    void Remember(int start, int end, int inserted);

    QString Text_;
    int Anchor_ = 0;
    int Caret_ = 0;
    TChange LastChange_;
};
