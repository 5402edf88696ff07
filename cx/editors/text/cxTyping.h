#pragma once

#include "EditText.h"

#include <vector>

using TcxShownText = TShownText;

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
    TcxWriting OverAll() const { return {{Found.Text, 0, int(Found.Text.size())}, Keys, IsPasted}; }
    TcxWriting With(const QString& keys) const { return {Found, keys, IsPasted, IsClicked}; }
};

// What the user types into an edit until something else happens there. An edit that makes more of a key than
// its letter does so in TypeKey, from the last step; each key that it takes is another one. Backspace goes
// back one step, and undoing to the first, whatever the edit has made of them.
struct TcxTyping {
    struct TStep {
        QString Keys = {}; // that count so far
        TcxShownText Shown = {};
        QString Refused = {};  // since then
        quint32 RefusedAt = 0; // the last one
    };
    std::vector<TStep> Steps; // before the first key, and after each one
    TcxShownText Now;         // as the last step, but without what was typed over once no key is left
    std::optional<int> ClickedPlace = {}; // nearest to the mouse, where a click has begun it
    std::optional<TcxShownText> Gap = {}; // what was erased before, selected in the text as it was

    const TcxShownText& Found() const { return Gap ? *Gap : Steps.front().Shown; }
    const TStep& Last() const { return Steps.back(); }
    const QString& Keys() const { return Last().Keys; }
    QString RefusedDigits() const { // for which there was no room
        return QString(Last().Refused).removeIf([](QChar key) { return !key.isDigit(); });
    }
};
