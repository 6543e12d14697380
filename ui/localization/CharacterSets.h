#pragma once

#include <string>
#include <string_view>

namespace client {

/// Which characters our fonts must have, for those who make or check a font. Each character once, in the order in which
/// it first appeared.
using CharacterSet = std::u32string;

/// What the game's own font has.
CharacterSet GetDefaultChars();
/// The characters of a text that are not known yet.
CharacterSet GetDistinctChars(const CharacterSet& known, std::string_view text);
std::string SetToString(const CharacterSet& characters);

/// The signs of the world's currencies, less those that the game's own font has.
std::string GetCurrencyCharacterString();
/// Everything that clues are written with.
std::string GetClueCharacterString();

} // namespace client
