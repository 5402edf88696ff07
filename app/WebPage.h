#pragma once

#include <QString>

// The public page that lists the poker hands: behind the menu item, the about box and the log's first line.
inline const QString& WebPage() {
    static const QString address = QStringLiteral("https://en.wikipedia.org/wiki/List_of_poker_hands");
    return address;
}
