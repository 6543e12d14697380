#pragma once

namespace client {

/// Checks every level and the clue list of a folder, and writes what the game and its level service read into another:
/// the clue databases with their indices, a template per level, the list of all levels, and the levels themselves.
/// A word that has a picture, `icon_apple.svg` in `pictures`, gets it as one more clue.
/// Gives all that is wrong, each line naming the file and the word; then nothing was written.
std::vector<std::string> PackLevels(const std::filesystem::path& levels, const std::filesystem::path& pictures,
                                    const std::filesystem::path& content);

} // namespace client
