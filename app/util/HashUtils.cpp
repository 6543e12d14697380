#include "app/util/HashUtils.h"

#include "app/util/Unicode.h"

#include <openssl/evp.h>

namespace client {

namespace {

std::string Digest(const EVP_MD* algorithm, std::string_view bytes, const char* digits) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), &size, algorithm, nullptr))
        throw std::runtime_error("OpenSSL does not provide this digest");
    std::string text;
    for (const unsigned char byte : std::span(digest).first(size)) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

constexpr const char* uppercaseDigits = "0123456789ABCDEF";
constexpr const char* lowercaseDigits = "0123456789abcdef";

} // namespace

std::string CreateMD5(std::string_view text) {
    std::string ascii;
    for (const char16_t unit : ToUtf16(text)) ascii += unit < 0x80 ? char(unit) : '?';
    return CreateMD5OfBytes(ascii);
}

std::string CreateMD5OfBytes(std::string_view bytes) { return Digest(EVP_md5(), bytes, uppercaseDigits); }
std::string SHA256(std::string_view text) { return Digest(EVP_sha256(), text, lowercaseDigits); }
std::string SHA1(std::string_view text) { return Digest(EVP_sha1(), text, lowercaseDigits); }

} // namespace client
