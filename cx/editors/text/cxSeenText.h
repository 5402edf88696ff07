#pragma once

#include "Edits.h"

// A text as it was seen before its edit got the focus, which may show it in another form: an amount without
// its signs, and at the other side. What the user presses and drags over is what he sees there.
class TcxSeenText {
public:
    explicit TcxSeenText(const TCustomEdit& edit);

    bool IsSeenIn(const TCustomEdit& edit) const;
    int PlaceAt(int x, const QString& now) const;     // between characters
    int CharacterAt(int x, const QString& now) const; // under the mouse
    bool IsThereAt(int x, const QString& now) const;

private:
    QString Text_;
    TAlignment Alignment_;
    std::vector<int> Places_; // where each character begins, and the last one ends
};
