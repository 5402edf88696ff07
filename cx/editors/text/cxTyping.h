#pragma once

#include <QString>

#include <algorithm>
#include <optional>
#include <vector>

// What an edit shows and what is selected of it. The caret is the end of the selection that moves.
struct TcxShownText {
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
    bool operator==(const TcxShownText&) const = default;
};
inline TcxShownText WithCaretBehind(const QString& text) {
    return {text, int(text.size()), int(text.size())};
}

// What the user writes where he has found a text: with all his keys since then, or by pasting.
struct TcxWriting {
    TcxShownText Found;
    QString Keys;
    bool IsPasted = false;
    bool IsClicked = false; // he begins where he has clicked

    bool ReplacesAll() const { return Found.SelLength() == Found.Text.size(); }
};

// What the user types into an edit until something else happens there. An edit that makes more of a key than
// its letter does so in TypeKey, from the last step; each key that it takes is another one. Backspace goes
// back one step, and undoing to the first, whatever the edit has made of them.
struct TcxTyping {
    struct TStep {
        QString Keys = {}; // that count so far
        TcxShownText Shown = {};
        QString Refused = {}; // digits since then, for which an amount had no room
    };
    std::vector<TStep> Steps; // before the first key, and after each one
    TcxShownText Now;         // as the last step, but without what was typed over once no key is left
    std::optional<int> ClickedPlace = {}; // nearest to the mouse, where a click has begun it

    const TcxShownText& Before() const { return Steps.front().Shown; }
    const TStep& Last() const { return Steps.back(); }
    const QString& Keys() const { return Last().Keys; }
};
