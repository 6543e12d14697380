#pragma once

#include <array>
#include <expected>
#include <string>
#include <string_view>

namespace client {

/// Enciphers the player's local save: AES-256-CBC over the text in UTF-16LE, key and start vector derived once from a
/// pass phrase and a salt. Equal texts give equal bytes, and any build with the same two values can read them.
class CryptUtil {
public:
    CryptUtil(std::string_view passPhrase, std::string_view salt);

    /// No bytes at all for an empty text.
    std::string Encrypt(std::string_view text) const;
    /// Fails for bytes that are damaged, cut short or from another pass phrase.
    std::expected<std::string, std::string> Decrypt(std::string_view bytes) const;

private:
    std::array<unsigned char, 32> key;
    std::array<unsigned char, 16> vector;
};

} // namespace client
