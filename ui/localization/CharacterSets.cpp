#include "ui/localization/CharacterSets.h"

#include <unicode/unistr.h>

namespace client {

CharacterSet GetDefaultChars() {
    constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0x20, 0x7E},     {0xA0, 0xFF},     {0x2000, 0x200F}, {0x2012, 0x2022}, {0x2026, 0x2026}, {0x202A, 0x2030},
        {0x2032, 0x2034}, {0x2039, 0x203A}, {0x203C, 0x203C}, {0x203E, 0x203E}, {0x2044, 0x2044}, {0x205E, 0x205E},
        {0x206A, 0x206F}, {0x20AC, 0x20AC}, {0x2122, 0x2122}, {0x25A1, 0x25A1}, {0x0152, 0x0153}, {0x0158, 0x0159}};
    CharacterSet characters;
    for (const auto& [first, last] : ranges)
        for (char32_t c = first; c <= last; ++c) characters += c;
    return characters;
}

CharacterSet GetDistinctChars(const CharacterSet& known, std::string_view text) {
    const auto unicodeText = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), std::int32_t(text.size())));
    CharacterSet distinct;
    for (std::int32_t i = 0; i < unicodeText.length(); i = unicodeText.moveIndex32(i, 1))
        if (const char32_t c = unicodeText.char32At(i); !known.contains(c) && !distinct.contains(c)) distinct += c;
    return distinct;
}

std::string SetToString(const CharacterSet& characters) {
    std::string text;
    for (const char32_t c : characters) icu::UnicodeString(UChar32(c)).toUTF8String(text);
    return text;
}

std::string GetCurrencyCharacterString() {
    constexpr std::string_view signs =
        "؋ Ar ฿ B/. Br ruble ₿ Bs.S. ₵ ¢ c Ch. ₡ C$ D ден دج .د.ب د.ع د.أ د.ك .د дин د.ت د.م. د.إ Db $ peso ₫ ֏ Esc € "
        "ƒ Netherlands Antillean guilder (NAƒ) Ft FBu FCFA CFA F, Fr, fr FRw G gr ₲ h ₴ ₭ Kč kr kn Kz K ლ₾ L Le лв. E, "
        "L (sing.) lp ₺ M ₼ KM MT ₥ Nfk ₦ Nu. UM T$ MOP$ p ₱ pt £ LL P Q q R R$ ﷼ ر.ع. ر.ق ر.س ر.ي ៛ RM ₽ Rf. ₹ ₨ SRe "
        "Rp ₪ Tsh Ksh Sh.So. USh S/ SDR ৳ WS$ ₮ VT ₩ ¥￥ zł";
    return SetToString(GetDistinctChars(GetDefaultChars(), signs));
}

std::string GetClueCharacterString() {
    return "!\"#$%&'()+,-./0123456789:;=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[]^_abcdefghijklmnopqrstuvwxyz"
           "¬\u00AD°µÄÉÎÖ×ÜßàáâãäæçèéêëîïôõöùûüďœřΔΩδ–∞";
}

} // namespace client
