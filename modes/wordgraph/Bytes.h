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

/// A 128-bit decimal number. The first three elements hold the integer value without sign, lowest bits first. The last
/// element holds the scale and the sign.
using Decimal = std::array<std::uint32_t, 4>;

/// Reads little-endian numbers and UTF-8 letters from a buffer, from its beginning to its end. Reading past the end
/// returns 0, and IsBroken() then returns true.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : bytes(bytes) {}

    bool IsBroken() const { return isBroken; }
    std::size_t BytesLeft() const { return bytes.size(); }

    template <class Number> Number Read() {
        Number number{};
        const std::string_view taken = ReadBytes(sizeof(Number));
        if (!taken.empty()) std::memcpy(&number, taken.data(), sizeof(Number));
        return number;
    }
    std::string_view ReadBytes(std::size_t count);
    /// Reads a letter encoded in UTF-8, and returns it as one UTF-16 code unit.
    char16_t ReadLetter();
    /// Reads a number in the range 0 to `valueCount` - 1. It is stored in one byte if `valueCount` is at most 256, else
    /// in two.
    int ReadSmall(int valueCount) { return valueCount <= 256 ? Read<std::uint8_t>() : Read<std::uint16_t>(); }
    /// Reads the number of elements in a list. `minBytes` is the minimum size of an element. If the rest of the buffer
    /// is too short for the list, returns 0, and IsBroken() then returns true.
    int ReadCount(std::size_t minBytes = 1);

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
    void PutSmall(std::size_t number, std::size_t valueCount) {
        valueCount <= 256 ? Put(std::uint8_t(number)) : Put(std::uint16_t(number));
    }
};
static_assert(std::endian::native == std::endian::little);

/// Removes the first letter from a UTF-8 text, which must not be empty, and returns it. Returns U+FFFD for invalid
/// UTF-8, and for a character that needs two UTF-16 code units.
char16_t TakeFirstLetter(std::string_view& text);
void AppendLetter(std::string& text, char16_t letter);

// --- Serialization of payloads. To use another payload type, overload ReadPayload and WritePayload for it.

template <class T>
concept PlainPayload = std::is_arithmetic_v<T> || std::is_same_v<T, Decimal>;

template <PlainPayload T> void ReadPayload(ByteReader& reader, T& payload) {
    if constexpr (std::is_same_v<T, bool>)
        payload = reader.Read<std::uint8_t>() != 0;
    else if constexpr (std::is_same_v<T, char16_t>)
        payload = reader.ReadLetter();
    else
        payload = reader.Read<T>();
}
template <PlainPayload T> void WritePayload(ByteWriter& writer, const T& payload) {
    if constexpr (std::is_same_v<T, char16_t>)
        writer.PutLetter(payload);
    else
        writer.Put(payload);
}
void ReadPayload(ByteReader& reader, std::string& payload);
void WritePayload(ByteWriter& writer, const std::string& payload);

} // namespace client
