#pragma once

#include <QString>

// Whether the text fits the pattern with its wildcards for many characters and for one. At the end of a
// pattern, two or more of the former stand for at least one character.
bool LikeMatch(const QString& text, const QString& pattern, QChar manyWildcard, QChar oneWildcard);
