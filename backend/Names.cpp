#include "backend/Names.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace backend {

std::string CleanName(std::string_view text) {
    const auto sent = icu::UnicodeString::fromUTF8({text.data(), int(text.size())});
    icu::UnicodeString kept;
    for (int at = 0; at < sent.length(); at = sent.moveIndex32(at, 1)) {
        const UChar32 letter = sent.char32At(at);
        constexpr std::uint32_t unseen = U_GC_CC_MASK | U_GC_CF_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK;
        if (!(U_GET_GC_MASK(letter) & unseen)) kept.append(letter);
    }
    std::string name;
    return kept.trim().toUTF8String(name);
}

int LengthOf(std::string_view text) { return icu::UnicodeString::fromUTF8({text.data(), int(text.size())}).length(); }

} // namespace backend
