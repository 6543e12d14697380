#include "levels/RudeWords.h"

#include "RudeWordList.h" // generated from the words that the players' service refuses in names

#include <unicode/locid.h>
#include <unicode/unistr.h>

namespace game {

bool ContainsRudeWord(std::string_view row) {
    std::string letters;
    icu::UnicodeString::fromUTF8({row.data(), int(row.size())}).toLower(icu::Locale::getRoot()).toUTF8String(letters);
    return std::ranges::any_of(rudeWords, [&](std::string_view word) { return letters.contains(word); });
}

} // namespace game
