#pragma once

#include <string>
#include <string_view>

namespace client {

/// Our texts are UTF-8; what counts or stores UTF-16 units converts here. Broken input becomes U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

} // namespace client
