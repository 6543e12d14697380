#pragma once

#include <string>
#include <string_view>

namespace client {

/// Returns the MD5 hash as 32 uppercase hexadecimal digits. The text is hashed as ASCII, with "?" for all other
/// characters.
std::string CreateMD5(std::string_view text);
/// Returns 32 uppercase hexadecimal digits.
std::string CreateMD5OfBytes(std::string_view bytes);
/// SHA256 returns 64 lowercase hexadecimal digits, SHA1 returns 40. The text is hashed as UTF-8.
std::string SHA256(std::string_view text);
std::string SHA1(std::string_view text);

} // namespace client
