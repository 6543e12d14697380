#pragma once

#include <string>
#include <string_view>

namespace client {

/// A text in which each character occurs only once.
using CharacterSet = std::u32string;

/// Returns the characters of the game's own font.
CharacterSet GetDefaultChars();
/// Returns the characters of a text that are not in `known`.
CharacterSet GetDistinctChars(const CharacterSet& known, std::string_view text);
std::string SetToString(const CharacterSet& characters);

/// Returns the characters of currency signs that are missing from the game's own font.
std::string GetCurrencyCharacterString();
/// Returns a fixed list of characters that crossword clues may contain.
std::string GetClueCharacterString();

} // namespace client
