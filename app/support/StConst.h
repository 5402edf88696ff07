#pragma once

#include <QString>

// The numbered messages of the support components.
inline constexpr int stscFileOpen = 73;
inline constexpr int stscNoVerInfo = 100;
inline constexpr int stscVerInfoFail = 101;
inline constexpr int stscBadVerInfoKey = 134;

QString StMessage(int code);
