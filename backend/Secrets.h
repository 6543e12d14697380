#pragma once

#include <string>
#include <string_view>

namespace backend {

std::string RandomBytes(std::size_t count);
std::string ToHex(std::string_view bytes);
/// Returns a new random id of 32 hexadecimal digits.
std::string NewKey();
std::string Sha256(std::string_view text);
/// Returns the MD5 hash as 32 upper-case hexadecimal digits. Clients sign requests with it. This detects damaged
/// requests, but gives no security.
std::string Md5(std::string_view text);
/// Compares in constant time, so that the duration reveals nothing about a secret.
bool AreEqual(std::string_view left, std::string_view right);

/// Signs texts that clients send back, so that they cannot be forged.
class Signer {
public:
    explicit Signer(std::string key) : key(std::move(key)) {}
    std::string Sign(std::string_view text) const;
    bool IsSigned(std::string_view text, std::string_view signature) const { return AreEqual(Sign(text), signature); }
    const std::string& Key() const { return key; }

private:
    std::string key;
};

/// Returns a random salt, followed by the scrypt hash of the password.
std::string HashPassword(std::string_view password);
bool PasswordMatches(std::string_view password, std::string_view hash);

} // namespace backend
