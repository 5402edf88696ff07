#pragma once

#include <string>

// Plain text as HTML that shows it.
std::string EscapeHtml(const std::string& text);
