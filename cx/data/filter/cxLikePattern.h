#pragma once

#include <QString>

// Whether the text fits the pattern with its wildcards for many characters and for one. At the end of a
// pattern, two or more of the former stand for at least one character.
bool LikeMatch(const QString& text, const QString& pattern, QChar manyWildcard, QChar oneWildcard);

void CollapseDoubledWildcards(QString& text, QChar wildcard);

// Takes one wildcard off each end and says where there was one.
enum class TcxLikeShape { Plain, BeginsWith, EndsWith, Contains };
TcxLikeShape LikePatternShape(QString& text, QChar wildcard);
