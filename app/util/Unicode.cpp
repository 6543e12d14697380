#include "app/util/Unicode.h"

#include <unicode/ustring.h>

namespace client {

constexpr UChar32 replacementCharacter = 0xFFFD;

std::u16string ToUtf16(std::string_view text) {
    std::u16string result(text.size(), u'\0'); // UTF-16 has at most one unit per byte of UTF-8
    std::int32_t length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strFromUTF8WithSub(result.data(), std::int32_t(result.size()), &length, text.data(), std::int32_t(text.size()),
                         replacementCharacter, nullptr, &status);
    result.resize(length);
    return result;
}

std::string ToUtf8(std::u16string_view text) {
    std::string result(text.size() * 3, '\0');
    std::int32_t length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strToUTF8WithSub(result.data(), std::int32_t(result.size()), &length, text.data(), std::int32_t(text.size()),
                       replacementCharacter, nullptr, &status);
    result.resize(length);
    return result;
}

} // namespace client
