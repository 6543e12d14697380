#include "platform/core/Colour.h"

namespace platform {

std::optional<Colour> Colour::Parse(std::string_view text) {
    static const std::map<std::string_view, Colour> names = {
        {"white", white},
        {"black", black},
        {"clear", transparent},
        {"transparent", transparent},
        {"red", {1, 0, 0, 1}},
        {"green", {0, 1, 0, 1}},
        {"blue", {0, 0, 1, 1}},
        {"yellow", {1, 1, 0, 1}},
        {"orange", FromBytes(255, 128, 0)},
        {"purple", FromBytes(160, 32, 240)},
        {"grey", {.5f, .5f, .5f, 1}},
    };
    if (const auto named = names.find(text); named != names.end()) return named->second;
    if (!text.starts_with('#')) return std::nullopt;

    text.remove_prefix(1);
    const bool isShort = text.size() == 3 || text.size() == 4;
    if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
    const size_t digitsPerChannel = isShort ? 1 : 2;
    int bytes[4] = {255, 255, 255, 255};
    for (size_t i = 0; i * digitsPerChannel < text.size(); ++i) {
        const char* first = text.data() + i * digitsPerChannel;
        unsigned value = 0; // unsigned: from_chars then rejects a minus sign
        const auto [end, error] = std::from_chars(first, first + digitsPerChannel, value, 16);
        if (error != std::errc() || end != first + digitsPerChannel) return std::nullopt;
        bytes[i] = static_cast<int>(isShort ? value * 17 : value);
    }
    return FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

std::string Colour::ToHex() const {
    const auto byte = [](float channel) { return std::lround(std::clamp(channel, 0.f, 1.f) * 255); };
    return fmt::format("{:02X}{:02X}{:02X}", byte(r), byte(g), byte(b));
}

} // namespace platform
