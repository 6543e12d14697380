#pragma once

#include <string>
#include <string_view>

namespace client {

/// 32 uppercase hexadecimal digits over the text in ASCII; each character outside it counts as "?".
std::string CreateMD5(std::string_view text);
/// 32 uppercase hexadecimal digits over bytes as they are.
std::string CreateMD5OfBytes(std::string_view bytes);
/// 64 and 40 lowercase hexadecimal digits over the text in UTF-8.
std::string SHA256(std::string_view text);
std::string SHA1(std::string_view text);

} // namespace client
