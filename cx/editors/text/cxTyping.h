#pragma once

#include "EditText.h"
#include "Variant.h"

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
    bool KeepsRest = false; // single characters were erased before, and those beside them are meant to stay

    bool ReplacesAll() const { return Found.SelLength() == Found.Text.size(); }
    TcxWriting OverAll() const { return {{Found.Text, 0, int(Found.Text.size())}, Keys, IsPasted}; }
    TcxWriting With(const QString& keys) const { return {Found, keys, IsPasted, IsClicked, KeepsRest}; }
};

// What the user types into an edit until something else happens there: the text before the first key, and
// what each key has made of it. Backspace goes back one step, and Undo to the first.
struct TcxTyping {
    struct TStep {
        QString Keys = {};       // all that were accepted so far
        TcxShownText Shown = {}; // what they have made of the text
        QString Refused = {};    // keys that were refused since
        quint32 RefusedAt = 0;   // when the last one was
        QChar DecimalKey = {};   // that was typed for the region's decimal separator
    };
    std::vector<TStep> Steps;
    TVariant Value = {}; // of the edit before the first key

    // What the user has done just before the first key, if it matters to the keys
    std::optional<TcxShownText> BeforeErasing = {}; // what he has erased is selected here
    bool KeepsRest = false;                         // he has erased it character by character
    std::optional<int> ClickedPlace = {};           // between two characters

    // The text into which the keys go. They replace its selection, which may be erased by now.
    const TcxShownText& Found() const { return BeforeErasing ? *BeforeErasing : Steps.front().Shown; }
    const TStep& Last() const { return Steps.back(); }
    const QString& Keys() const { return Last().Keys; }
    QString RefusedDigits() const { // for which there was no room
        return QString(Last().Refused).removeIf([](QChar key) { return !key.isDigit(); });
    }
};
