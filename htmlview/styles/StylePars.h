#pragma once

#include <QString>

class TProperties;
class TStyleList;

// Addresses in url() become absolute with the base, unless that is empty.
void ReadStyleSheet(TStyleList& sheet, const QString& text, const QString& base);

void ReadStyleAttribute(const QString& text, TProperties& properties);
