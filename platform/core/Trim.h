#pragma once

#include <string_view>

namespace platform {

constexpr bool IsBlank(char c) { return std::string_view(" \t\r\n\v\f").contains(c); }

/// Removes white space at both ends.
constexpr std::string_view Trim(std::string_view text) {
    while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
    return text;
}

} // namespace platform
