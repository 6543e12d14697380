#pragma once

#include <array>
#include <expected>
#include <string>
#include <string_view>

namespace client {

/// Encrypts the player's local save with AES-256-CBC.
class CryptUtil {
public:
    CryptUtil(std::string_view passPhrase, std::string_view salt);

    /// Returns no bytes for an empty text.
    std::string Encrypt(std::string_view text) const;
    /// Fails for bytes that are damaged, truncated or encrypted with another pass phrase.
    std::expected<std::string, std::string> Decrypt(std::string_view bytes) const;

private:
    std::array<unsigned char, 32> key;
    std::array<unsigned char, 16> initVector;
};

} // namespace client
