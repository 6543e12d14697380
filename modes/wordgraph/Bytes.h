#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace client {

/// A decimal number of 128 bits: three words of magnitude, the lowest first, and one for scale and sign.
using Decimal = std::array<std::uint32_t, 4>;

/// Takes numbers and letters off the front of a file; the lowest byte comes first. Behind its end everything is 0, and
/// the reader is broken from then on.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : bytes(bytes) {}

    bool IsBroken() const { return isBroken; }
    std::size_t Left() const { return bytes.size(); }

    template <class Number> Number Take() {
        Number number{};
        const std::string_view taken = TakeBytes(sizeof(Number));
        if (!taken.empty()) std::memcpy(&number, taken.data(), sizeof(Number));
        return number;
    }
    std::string_view TakeBytes(std::size_t count);
    /// One 16-bit letter, written in UTF-8.
    char16_t TakeLetter();
    /// A number below `values`, in a byte where one holds them all.
    int TakeSmall(int values) { return values <= 256 ? Take<std::uint8_t>() : Take<std::uint16_t>(); }
    /// How many elements follow, each of so many bytes at least: never more than the file can hold.
    int TakeCount(std::size_t leastBytes = 1);

private:
    std::string_view bytes;
    bool isBroken = false;
};

class ByteWriter {
public:
    std::string bytes;

    template <class Number> void Put(Number number) {
        bytes.append(reinterpret_cast<const char*>(&number), sizeof(Number));
    }
    void PutInt(std::size_t number) { Put(std::int32_t(number)); }
    void PutLetter(char16_t letter);
    void PutSmall(std::size_t number, std::size_t values) {
        values <= 256 ? Put(std::uint8_t(number)) : Put(std::uint16_t(number));
    }
};
static_assert(std::endian::native == std::endian::little);

/// The next letter of a text in UTF-8, which is taken off its front. What takes two 16-bit units is no letter.
char16_t NextLetter(std::string_view& text);
void AppendLetter(std::string& text, char16_t letter);

// --- What can be stored with a word. Other types bring functions of these names.

template <class T>
concept PlainPayload = std::is_arithmetic_v<T> || std::is_same_v<T, Decimal>;

template <PlainPayload T> void ReadPayload(ByteReader& from, T& payload) {
    if constexpr (std::is_same_v<T, bool>)
        payload = from.Take<std::uint8_t>() != 0;
    else if constexpr (std::is_same_v<T, char16_t>)
        payload = from.TakeLetter();
    else
        payload = from.Take<T>();
}
template <PlainPayload T> void WritePayload(ByteWriter& to, const T& payload) {
    if constexpr (std::is_same_v<T, char16_t>)
        to.PutLetter(payload);
    else
        to.Put(payload);
}
void ReadPayload(ByteReader& from, std::string& payload);
void WritePayload(ByteWriter& to, const std::string& payload);

} // namespace client
