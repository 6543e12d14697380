#pragma once

#include <string>
#include <string_view>

namespace client {

/// A text in which each character occurs only once, in the order of first appearance.
using CharacterSet = std::u32string;

/// Returns the characters of the game's own font.
CharacterSet GetDefaultChars();
/// Returns the characters of a text that are not in `known`.
CharacterSet GetDistinctChars(const CharacterSet& known, std::string_view text);
std::string SetToString(const CharacterSet& characters);

/// Returns all currency signs that are missing from the game's own font.
std::string GetCurrencyCharacterString();
/// Returns all characters that occur in crossword clues.
std::string GetClueCharacterString();

} // namespace client
