#pragma once

#include "Desktop.h"

TClipboardContent ReadClipboard();
QString ReadClipboardText();
void WriteClipboard(const TClipboardContent& content);
