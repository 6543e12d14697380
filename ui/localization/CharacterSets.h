#pragma once

#include <string>
#include <string_view>

namespace client {

/// Characters that our fonts must have, for tools that create or check fonts. Each occurs once, in the order of first
/// appearance.
using CharacterSet = std::u32string;

/// Returns the characters of the game's own font.
CharacterSet GetDefaultChars();
/// Returns the characters of a text that are not in `known`.
CharacterSet GetDistinctChars(const CharacterSet& known, std::string_view text);
std::string SetToString(const CharacterSet& characters);

/// Returns the world's currency signs that the game's own font lacks.
std::string GetCurrencyCharacterString();
/// Returns all characters that clues use.
std::string GetClueCharacterString();

} // namespace client
