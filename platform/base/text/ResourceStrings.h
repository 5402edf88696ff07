#pragma once

#include <QString>

// A text that the user reads. All go through ResolveResourceString, so that they can be replaced.
struct TcxResourceString {
    const char16_t* Text;
};
QString ResolveResourceString(const QString& text);
QString ResolveResourceString(const TcxResourceString& text);
void ReplaceResourceString(const QString& text, const QString& replacement); // wherever the user reads it
