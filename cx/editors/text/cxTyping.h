#pragma once

#include "EditText.h"

#include <vector>

using TcxShownText = TShownText;

inline TcxShownText WithCaretBehind(const QString& text) {
    return {text, int(text.size()), int(text.size())};
}

// What the user writes into the text `Found`: all keys that were typed since, or a pasted text.
struct TcxWriting {
    TcxShownText Found;
    QString Keys;
    bool IsPasted = false;
    bool IsClicked = false; // typing began where the user has clicked

    bool ReplacesAll() const { return Found.SelLength() == Found.Text.size(); }
    TcxWriting OverAll() const { return {{Found.Text, 0, int(Found.Text.size())}, Keys, IsPasted}; }
    TcxWriting With(const QString& keys) const { return {Found, keys, IsPasted, IsClicked}; }
};

// What the user types into an edit until something else happens there. An edit that makes more of a key than
// its letter does so in TypeKey, from the last step; each key that it accepts adds a step. Backspace goes
// back one step, and Undo to the first, whatever the edit has made of the keys.
struct TcxTyping {
    struct TStep {
        QString Keys = {}; // that count so far
        TcxShownText Shown = {};
        QString Refused = {};  // keys that were refused since
        quint32 RefusedAt = 0; // when the last one was
    };
    std::vector<TStep> Steps;             // before the first key, and after each one
    TcxShownText Now;                     // what is shown after the last step
    std::optional<int> ClickedPlace = {}; // nearest to the click, if one began the typing
    std::optional<TcxShownText> Gap = {}; // what was erased before, selected in the text as it was

    const TcxShownText& Found() const { return Gap ? *Gap : Steps.front().Shown; }
    const TStep& Last() const { return Steps.back(); }
    const QString& Keys() const { return Last().Keys; }
    QString RefusedDigits() const { // for which there was no room
        return QString(Last().Refused).removeIf([](QChar key) { return !key.isDigit(); });
    }
};
