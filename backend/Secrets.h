#pragma once

#include <string>
#include <string_view>

namespace backend {

std::string RandomBytes(std::size_t count);
std::string ToHex(std::string_view bytes);
/// A new random id of 32 hexadecimal digits.
std::string NewKey();
std::string Sha256(std::string_view text);
/// As clients write it when they sign: 32 capital digits. It finds broken texts and proves nothing.
std::string Md5(std::string_view text);
/// Takes as long for a wrong text as for the right one.
bool AreEqual(std::string_view left, std::string_view right);

/// Signs texts that come back from outside, so that nobody else can make them.
class Signer {
public:
    explicit Signer(std::string key) : key(std::move(key)) {}
    std::string Sign(std::string_view text) const;
    bool IsSigned(std::string_view text, std::string_view signature) const { return AreEqual(Sign(text), signature); }
    const std::string& Key() const { return key; }

private:
    std::string key;
};

/// A slow hash with its own salt in front.
std::string HashPassword(std::string_view password);
bool IsPassword(std::string_view password, std::string_view hash);

} // namespace backend
