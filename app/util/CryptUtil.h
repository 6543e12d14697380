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

    /// Encrypts the text. Returns no bytes if the text is empty.
    std::string Encrypt(std::string_view text) const;
    /// Returns the decrypted text, or an error if the bytes are damaged or were encrypted with another pass phrase. The
    /// bytes contain no checksum, so some damage is not detected.
    std::expected<std::string, std::string> Decrypt(std::string_view bytes) const;

private:
    std::array<unsigned char, 32> key;
    std::array<unsigned char, 16> initVector;
};

} // namespace client
