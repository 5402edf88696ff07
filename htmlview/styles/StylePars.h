#pragma once

#include <QString>

#include <functional>

class TProperties;
class TStyleList;

// Gives the next character; EndOfStyles when there is none.
inline constexpr char16_t EndOfStyles = 26;
using TStyleSource = std::function<char16_t()>;

// Reads rules up to the end or a "<", which is the answer. Addresses in url() become absolute with the base,
// unless that is empty.
char16_t ReadStyleSheet(TStyleList& sheet, char16_t first, const TStyleSource& source, const QString& base);

void ReadStyleAttribute(const QString& text, TProperties& properties);
