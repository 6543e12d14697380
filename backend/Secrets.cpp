#include "backend/Secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace backend {

namespace {

constexpr std::size_t saltSize = 16;

const unsigned char* Raw(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string Digest(std::string_view text, const EVP_MD* kind) {
    std::string digest(std::size_t(EVP_MD_get_size(kind)), '\0');
    EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, kind, nullptr);
    return digest;
}

std::string Scrypt(std::string_view password, std::string_view salt) {
    constexpr std::uint64_t cost = 1 << 14, blockSize = 8, lanes = 1, memory = 32 << 20;
    std::string hash(32, '\0');
    if (EVP_PBE_scrypt(password.data(), password.size(), Raw(salt), salt.size(), cost, blockSize, lanes, memory,
                       reinterpret_cast<unsigned char*>(hash.data()), hash.size()) != 1)
        throw std::runtime_error("cannot hash a password");
    return hash;
}

} // namespace

std::string RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(count)) != 1)
        throw std::runtime_error("cannot generate random numbers");
    return bytes;
}

std::string ToHex(std::string_view bytes) {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const unsigned char byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::string NewKey() { return ToHex(RandomBytes(16)); }

std::string Sha256(std::string_view text) {
    static const EVP_MD* const kind = EVP_MD_fetch(nullptr, "SHA256", nullptr);
    return Digest(text, kind);
}

std::string Md5(std::string_view text) {
    std::string digest = ToHex(Digest(text, EVP_md5()));
    for (char& digit : digest) digit = char(std::toupper(digit));
    return digest;
}

bool AreEqual(std::string_view left, std::string_view right) {
    return left.size() == right.size() && CRYPTO_memcmp(left.data(), right.data(), left.size()) == 0;
}

std::string Signer::Sign(std::string_view text) const {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), key.data(), int(key.size()), Raw(text), text.size(), digest, &size);
    return ToHex({reinterpret_cast<const char*>(digest), size});
}

std::string HashPassword(std::string_view password) {
    const std::string salt = RandomBytes(saltSize);
    return salt + Scrypt(password, salt);
}

bool PasswordMatches(std::string_view password, std::string_view hash) {
    if (hash.size() <= saltSize) return false;
    return AreEqual(Scrypt(password, hash.substr(0, saltSize)), hash.substr(saltSize));
}

} // namespace backend
