#pragma once

#include <QString>

#include <algorithm>

// A text that is being edited: its selection, and the last change for undoing. A line break is CR LF, and the
// caret stands between whole characters.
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
    int Next(int index) const { return EndAt(index + 1); } // where the caret can stand next to a place
    int Previous(int index) const { return StartAt(index - 1); }

    // Lines consist of words, single characters between them, and runs of blanks or of punctuation.
    struct TRange {
        int Start;
        int End;
    };
    TRange WordAt(int index) const; // between two of them the one that tells more
    int NextWord(int index) const;  // where Ctrl moves the caret
    int PreviousWord(int index) const;
    bool IsOneWord = false; // which tells nothing about a password
    bool HasParts = false;  // numbers between separators, as in a date: each is a word

    void SetText(const QString& text); // the caret goes to its end; nothing is left to undo

    // Puts a text in the place of the selection and the caret behind it. Changes that follow on one another
    // are undone together, unless a new step begins.
    enum class TUndo { Forget, Keep };
    void Replace(const QString& text, TUndo undo);
    void TypeDifference(const QString& text); // so that the text is this one
    void EraseBack(); // what was typed before the caret: a character, or only its last sign
    void BeginStep() { LastChange_.Open = false; }

    bool CanUndo() const { return LastChange_.Inserted > 0 || !LastChange_.Removed.isEmpty(); }
    void Undo(); // undoing that again is the way back
    void ForgetUndo() { LastChange_ = {}; }

private:
    struct TChange {
        int Start = 0;
        int Inserted = 0; // characters
        QString Removed;
        bool Open = false; // more may join
    };

    TRange LineOf(int index) const; // with its break
    QStringView PartOf(TRange range) const {
        return QStringView(Text_).mid(range.Start, range.End - range.Start);
    }
    int StartAt(int index) const; // where a character begins: there or before
    int EndAt(int index) const;   // or there or behind
    void Replace(int start, int end, const QString& text, TUndo undo);
    void Remember(int start, int end, int inserted);

    QString Text_;
    int Anchor_ = 0;
    int Caret_ = 0;
    TChange LastChange_;
};
