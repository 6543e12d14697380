#pragma once

#include <string>
#include <string_view>

namespace client {

/// Convert between UTF-8, which all texts use, and UTF-16. Invalid input becomes U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

} // namespace client
