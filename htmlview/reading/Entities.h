#pragma once

#include <QByteArray>

// The character that "&name;" stands for; 0 when there is none. Letter case counts.
char16_t FindEntity(const QByteArray& name);
inline constexpr int MaxEntityLength = 11;
