#pragma once

#include <QString>

// A text that the user reads. Each is one object, so that a table of replacements knows it by its address.
struct TcxResourceString {
    const char16_t* Text;
};
QString ResolveResourceString(const TcxResourceString& text);
void ReplaceResourceString(const TcxResourceString& text, const QString& replacement);
