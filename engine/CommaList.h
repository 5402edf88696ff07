#pragma once

#include <string>
#include <vector>

// Split at commas and nothing else: blanks and quotes belong to the items.
std::vector<std::string> SplitCommaList(const std::string& text);

// The number that the text holds: blanks, a sign, then decimal or, after "$" or "0x", hexadecimal digits.
// The default when there is anything else or the number exceeds 32 bits.
int NumberOr(const std::string& text, int defaultValue);
