#include "modes/wordgraph/Bytes.h"

namespace client {

std::string_view ByteReader::ReadBytes(std::size_t count) {
    if (count > bytes.size()) {
        isBroken = true;
        bytes = {};
        return {};
    }
    const std::string_view taken = bytes.substr(0, count);
    bytes.remove_prefix(count);
    return taken;
}

int ByteReader::ReadCount(std::size_t minBytes) {
    const auto count = Read<std::int32_t>();
    if (count <= 0) return 0;
    if (std::size_t(count) <= bytes.size() / minBytes) return count;
    isBroken = true;
    return 0;
}

char16_t ByteReader::ReadLetter() {
    if (bytes.empty()) {
        isBroken = true;
        return 0;
    }
    return TakeFirstLetter(bytes);
}

char16_t TakeFirstLetter(std::string_view& text) {
    constexpr char16_t noLetter = 0xFFFD;
    const auto leadByte = static_cast<unsigned char>(text.front());
    const std::size_t length = leadByte < 0x80   ? 1
                               : leadByte < 0xC0 ? 0
                               : leadByte < 0xE0 ? 2
                               : leadByte < 0xF0 ? 3
                                                 : 4;
    if (length == 1) {
        text.remove_prefix(1);
        return leadByte;
    }
    unsigned letter = leadByte & (length == 2 ? 0x1F : 0x0F);
    std::size_t bytesRead = 1;
    for (; bytesRead < std::min(length, text.size()) && (text[bytesRead] & 0xC0) == 0x80; ++bytesRead)
        letter = letter << 6 | (text[bytesRead] & 0x3F);
    text.remove_prefix(bytesRead);
    return bytesRead == length && length < 4 ? char16_t(letter) : noLetter;
}

void AppendLetter(std::string& text, char16_t letter) {
    if (letter < 0x80) {
        text += char(letter);
        return;
    }
    if (letter < 0x800)
        text += char(0xC0 | letter >> 6);
    else {
        text += char(0xE0 | letter >> 12);
        text += char(0x80 | (letter >> 6 & 0x3F));
    }
    text += char(0x80 | (letter & 0x3F));
}

void ByteWriter::PutLetter(char16_t letter) { AppendLetter(bytes, letter); }

void ReadPayload(ByteReader& reader, std::string& payload) {
    std::uint32_t length = 0;
    for (int shift = 0; shift < 32; shift += 7) {
        const auto byte = reader.Read<std::uint8_t>();
        length |= std::uint32_t(byte & 0x7F) << shift;
        if (byte < 0x80) break;
    }
    payload = reader.ReadBytes(length);
}

void WritePayload(ByteWriter& writer, const std::string& payload) {
    auto length = std::uint32_t(payload.size());
    for (; length >= 0x80; length >>= 7) writer.Put(std::uint8_t(length | 0x80));
    writer.Put(std::uint8_t(length));
    writer.bytes += payload;
}

} // namespace client
