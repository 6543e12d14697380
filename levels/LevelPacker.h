#pragma once

namespace client {

/// Checks all levels and clues in the folder `levels`, and writes the files for the game and its level service into
/// `content`: the clue databases with their indices, a template for each level, the list of all levels, and the levels
/// themselves. A picture such as `icon_apple.svg` in `pictures` becomes an additional clue of its word. Returns the
/// errors. If there are any, nothing is written.
std::vector<std::string> PackLevels(const std::filesystem::path& levels, const std::filesystem::path& pictures,
                                    const std::filesystem::path& content);

} // namespace client
