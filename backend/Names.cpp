#include "backend/Names.h"

#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace backend {

namespace {

/// Returns the positions of rude words, in UTF-16 units. In a word such as "BadWord", also checks "Bad" and "Word".
std::vector<std::pair<int, int>> FindRudeWords(const icu::UnicodeString& text, const boost::json::object& rules) {
    std::vector<std::pair<int, int>> found;
    const boost::json::value* words = rules.if_contains("RudeWords");
    const auto check = [&](int from, int to) {
        std::string word;
        icu::UnicodeString(text, from, to - from).toLower(icu::Locale::getRoot()).toUTF8String(word);
        if (!word.empty() && std::ranges::find(words->as_array(), boost::json::value(word)) != words->as_array().end())
            found.emplace_back(from, to);
    };
    for (int at = 0; words && at < text.length();) {
        int end = at, partStart = at;
        for (bool isLowerCase = false; end < text.length() && u_isalpha(text.char32At(end));) {
            if (isLowerCase && u_isupper(text.char32At(end))) check(std::exchange(partStart, end), end);
            isLowerCase = u_islower(text.char32At(end));
            end = text.moveIndex32(end, 1);
        }
        check(partStart, end);
        if (partStart > at) check(at, end);
        at = end > at ? end : text.moveIndex32(at, 1);
    }
    return found;
}

} // namespace

bool IsRude(std::string_view text, const boost::json::object& rules) {
    return !FindRudeWords(icu::UnicodeString::fromUTF8({text.data(), int(text.size())}), rules).empty();
}

std::string Censor(std::string text, const boost::json::object& rules) {
    auto letters = icu::UnicodeString::fromUTF8(text);
    const auto words = FindRudeWords(letters, rules);
    if (words.empty()) return text;
    for (const auto& [from, to] : words)
        for (int at = from; at < to; ++at) letters.setCharAt(at, u'*');
    text.clear();
    return letters.toUTF8String(text);
}

std::string CleanName(std::string_view text) {
    const auto original = icu::UnicodeString::fromUTF8({text.data(), int(text.size())});
    icu::UnicodeString cleaned;
    for (int at = 0; at < original.length(); at = original.moveIndex32(at, 1)) {
        const UChar32 letter = original.char32At(at);
        constexpr std::uint32_t invisibleCategories = U_GC_CC_MASK | U_GC_CF_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK;
        if (!(U_GET_GC_MASK(letter) & invisibleCategories)) cleaned.append(letter);
    }
    std::string name;
    return cleaned.trim().toUTF8String(name);
}

std::string FoldCase(std::string_view text) {
    std::string folded;
    return icu::UnicodeString::fromUTF8({text.data(), int(text.size())}).foldCase().toUTF8String(folded);
}

int Utf16Length(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), int(text.size())}).length();
}

} // namespace backend
