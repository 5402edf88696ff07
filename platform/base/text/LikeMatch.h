#pragma once

#include <QString>

// `manyWildcard` stands for any number of characters, `oneWildcard` for one. Two or more of the former at the
// end stand for at least one character: "a%%" does not match "a".
bool LikeMatch(const QString& text, const QString& pattern, QChar manyWildcard, QChar oneWildcard);
