#pragma once

#include <QString>

#include <algorithm>
#include <vector>

// What an edit shows and what is selected of it. The caret is the end of the selection that moves.
struct TcxMaskedText {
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
    bool operator==(const TcxMaskedText&) const = default;
};

// What the user types into an edit until something else happens there.
struct TcxTyping {
    struct TStep {
        QString Keys; // that count so far
        TcxMaskedText Shown;
    };
    TcxMaskedText Before;
    std::vector<TStep> Steps; // before the first key, and after each one

    const QString& Keys() const { return Steps.back().Keys; }
    bool ReplacesAll() const { return Before.SelLength() == Before.Text.size(); }
};
