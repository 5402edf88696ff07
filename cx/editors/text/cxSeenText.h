#pragma once

#include "Edits.h"

// A text as it was painted before its edit got the focus. The focused edit may show it differently: an amount
// without its currency, and aligned to the other side. Presses and drags go by what the user saw.
class TcxSeenText {
public:
    explicit TcxSeenText(const TCustomEdit& edit);

    bool IsSeenIn(const TCustomEdit& edit) const;
    int PlaceAt(int x, const QString& now) const;     // between characters
    int CharacterAt(int x, const QString& now) const; // under the mouse
    bool IsThereAt(int x, const QString& now) const;

private:
    std::optional<int> SeenAt(int x) const; // the character there; none: it is beside the text

    QString Text_;
    TAlignment Alignment_;
    int Left_;
    TTextRows Rows_; // one, from there
};
