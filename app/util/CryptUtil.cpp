#include "app/util/CryptUtil.h"

#include "app/util/Unicode.h"

#include <openssl/evp.h>

namespace client {

namespace {

constexpr int keyDerivationRounds = 1000;
constexpr size_t blockSize = 16;

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

unsigned char* Bytes(void* data) { return static_cast<unsigned char*>(data); }
const unsigned char* Bytes(const void* data) { return static_cast<const unsigned char*>(data); }

} // namespace

CryptUtil::CryptUtil(std::string_view passPhrase, std::string_view salt) {
    std::array<unsigned char, 48> derived;
    if (!PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), int(passPhrase.size()), Bytes(salt.data()), int(salt.size()),
                                keyDerivationRounds, int(derived.size()), derived.data()))
        throw std::runtime_error("cannot derive the encryption key for saves");
    std::copy_n(derived.begin(), key.size(), key.begin());
    std::copy_n(derived.begin() + key.size(), initVector.size(), initVector.begin());
}

std::string CryptUtil::Encrypt(std::string_view text) const {
    static_assert(std::endian::native == std::endian::little, "the text is encrypted as little-endian UTF-16");
    if (text.empty()) return {};
    const std::u16string utf16Text = ToUtf16(text);
    const int plainSize = int(utf16Text.size() * sizeof(char16_t));
    std::string result(plainSize + blockSize, '\0');
    int written = 0, last = 0;
    const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    if (!EVP_EncryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, key.data(), initVector.data()) ||
        !EVP_EncryptUpdate(context.get(), Bytes(result.data()), &written, Bytes(utf16Text.data()), plainSize) ||
        !EVP_EncryptFinal_ex(context.get(), Bytes(result.data()) + written, &last))
        throw std::runtime_error("cannot encrypt the save");
    result.resize(written + last);
    return result;
}

std::expected<std::string, std::string> CryptUtil::Decrypt(std::string_view bytes) const {
    if (bytes.empty()) return std::string();
    if (bytes.size() % blockSize != 0) return std::unexpected("the size is not a multiple of the cipher's block size");
    std::u16string utf16Text(bytes.size() / sizeof(char16_t) + blockSize, u'\0');
    int written = 0, last = 0;
    const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    if (!EVP_DecryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, key.data(), initVector.data()) ||
        !EVP_DecryptUpdate(context.get(), Bytes(utf16Text.data()), &written, Bytes(bytes.data()), int(bytes.size())) ||
        !EVP_DecryptFinal_ex(context.get(), Bytes(utf16Text.data()) + written, &last))
        return std::unexpected("damaged, or encrypted with another pass phrase");
    const size_t size = written + last;
    if (size % sizeof(char16_t) != 0) return std::unexpected("incomplete UTF-16 character at the end");
    utf16Text.resize(size / sizeof(char16_t));
    return ToUtf8(utf16Text);
}

} // namespace client
