#pragma once

#include "LikeMatch.h"

void CollapseDoubledWildcards(QString& text, QChar wildcard);

// Takes one wildcard off each end and says where there was one.
enum class TcxLikeShape { Plain, BeginsWith, EndsWith, Contains };
TcxLikeShape LikePatternShape(QString& text, QChar wildcard);
