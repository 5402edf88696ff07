#pragma once

#include <QString>

#include <algorithm>
#include <optional>

// What an edit shows and what is selected of it. The caret is the end of the selection that moves.
struct TShownText {
    QString Text;
    int Anchor = 0;
    int Caret = 0;

    int SelStart() const { return std::min(Anchor, Caret); }
    int SelEnd() const { return std::max(Anchor, Caret); }
    int SelLength() const { return SelEnd() - SelStart(); }
    void MoveTo(int caret) { Anchor = Caret = caret; }
    void Insert(const QString& text) { // in the place of what is selected
        const int start = SelStart();
        Text.replace(start, SelLength(), text);
        MoveTo(start + int(text.size()));
    }
    bool operator==(const TShownText&) const = default;
};

// A text that is being edited, and how it was before the last step of the user. A line break is CR LF, and
// the caret stands between whole characters.
class TEditText {
public:
    const TShownText& Shown() const { return Shown_; }
    const QString& Text() const { return Shown_.Text; }
    int Length() const { return int(Text().size()); }
    int Caret() const { return Shown_.Caret; }
    void Select(int anchor, int caret);
    int Next(int index) const { return EndAt(index + 1); } // the caret's next place behind index
    int Previous(int index) const { return StartAt(index - 1); }

    // Lines consist of words, single characters between them, and runs of blanks or of punctuation.
    struct TRange {
        int Start;
        int End;
    };
    TRange WordAt(int index) const; // at a border, letters win over punctuation, and that over blanks
    int NextWord(int index) const;  // where Ctrl moves the caret
    int PreviousWord(int index) const;
    bool IsOneWord = false; // for a password, whose words must not show
    bool HasParts = false;  // numbers between separators, as in a date: each is a word

    void SetText(const QString& text); // the caret goes to its end; nothing is left to undo

    // Undo takes back all changes of the last step. A new step begins when the user replaces a selection, or
    // when he deletes after typing, except with Backspace.
    void Type(const TShownText& typed);
    void Replace(int start, int end, const QString& text); // the caret goes behind it
    void EraseBack(); // the character before the caret, or only its last accent
    void BeginStep() { StepStart_.reset(); }
    bool HasTyped() const { return StepStart_ && Shown_.SelStart() > *StepStart_; } // in this step

    bool CanUndo() const { return Before_.has_value(); }
    int Step() const { return Step_; } // the number of the last one
    void Undo();                       // a second call takes back the first
    void ForgetUndo();

private:
    TRange LineOf(int index) const; // with its break
    QStringView PartOf(TRange range) const {
        return QStringView(Text()).mid(range.Start, range.End - range.Start);
    }
    int StartAt(int index) const; // the nearest start of a character, at index or before
    int EndAt(int index) const;   // or at index or behind
    void GoOnWithStep();
    void Put(int start, int end, const QString& text);

    TShownText Shown_;
    std::optional<TShownText> Before_; // the text before the last step
    std::optional<int> StepStart_;     // the first place that this step has changed; none: the step has ended
    int Step_ = 0;
};
