#include "CommaList.h"

#include <charconv>
#include <cstdint>
#include <limits>
#include <string_view>

std::vector<std::string> SplitCommaList(const std::string& text) {
    std::vector<std::string> items(1);
    for (char c : text) {
        if (c == ',')
            items.emplace_back();
        else
            items.back() += c;
    }
    return items;
}

// Removes the prefix from the text when it begins with it.
static bool TakePrefix(std::string_view& text, std::string_view prefix) {
    if (!text.starts_with(prefix))
        return false;
    text.remove_prefix(prefix.size());
    return true;
}

int NumberOr(const std::string& text, int defaultValue) {
    std::string_view rest = text;
    while (TakePrefix(rest, " ")) {
    }
    const bool negative = TakePrefix(rest, "-");
    if (!negative)
        TakePrefix(rest, "+");
    const bool hexadecimal = TakePrefix(rest, "$") || TakePrefix(rest, "0x") || TakePrefix(rest, "0X");

    std::uint32_t magnitude = 0;
    const char* end = rest.data() + rest.size();
    const auto [stop, error] = std::from_chars(rest.data(), end, magnitude, hexadecimal ? 16 : 10);
    if (error != std::errc() || stop != end)
        return defaultValue;

    // All 32 bits can be written in hexadecimal: $FFFFFFFF is -1.
    const std::uint32_t largest = std::numeric_limits<std::int32_t>::max();
    if (!hexadecimal && magnitude > largest + negative)
        return defaultValue;
    return static_cast<std::int32_t>(negative ? 0 - magnitude : magnitude);
}
