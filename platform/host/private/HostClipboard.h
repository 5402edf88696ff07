#pragma once

#include "Desktop.h"

TClipboardContent ReadClipboard();
void WriteClipboard(const TClipboardContent& content);
