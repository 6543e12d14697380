#include "ui/UntrustedText.h"

#include "app/util/StringUtils.h"
#include "platform/draw/Markup.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace client {

namespace {

/// Invisible characters that some emoji and scripts need, so they are not removed.
constexpr UChar32 joiner = 0x200D, nonJoiner = 0x200C;

bool IsHarmless(UChar32 c) {
    if (c == joiner || c == nonJoiner) return true;
    switch (u_charType(c)) {
    case U_CONTROL_CHAR:
    case U_FORMAT_CHAR:
    case U_LINE_SEPARATOR:
    case U_PARAGRAPH_SEPARATOR:
    case U_SURROGATE:
    case U_PRIVATE_USE_CHAR:
    case U_UNASSIGNED: return false;
    default: return true;
    }
}

} // namespace

std::string CleanUntrustedText(std::string_view text, int maxLength) {
    // Truncates very long texts first, to limit the work.
    text = text.substr(0, std::size_t(std::max(maxLength, 0)) * 8);
    const auto source = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), int(text.size())));
    icu::UnicodeString clean;
    for (int i = 0; i < source.length(); i = source.moveIndex32(i, 1)) {
        const UChar32 c = source.char32At(i);
        const UChar32 character = u_isWhitespace(c) ? UChar32(' ') : c;
        if (character == ' ' ? clean.isEmpty() : !IsHarmless(character)) continue;
        if (clean.length() + U16_LENGTH(character) > maxLength) break;
        clean.append(character);
    }
    std::string result;
    clean.trim().toUTF8String(result);
    return result;
}

std::string EscapeUntrustedText(std::string_view text, int maxLength) {
    return platform::Markup::Escape(CleanUntrustedText(text, maxLength));
}

std::string EscapeHtml(std::string text) {
    text = ReplaceAll(std::move(text), "&", "&amp;");
    text = ReplaceAll(std::move(text), "<", "&lt;");
    return ReplaceAll(std::move(text), ">", "&gt;");
}

bool IsAssetName(std::string_view name) {
    return !name.empty() && name.size() <= 64 && std::ranges::all_of(name, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
    });
}

} // namespace client
