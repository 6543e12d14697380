#pragma once

#include "levels/CrosswordLevel.h"

namespace client {

/// Reads boards in the format of `data/levels/easy.txt`. Use FindLevelFaults to check them.
std::vector<CrosswordLevel> ReadBoards(std::string_view text);
std::string WriteBoards(const std::vector<CrosswordLevel>& boards);

/// Reads the words of each theme from `themes.txt` in this folder. The file has one line for each theme: `animals: ant
/// ape …`
std::map<std::string, std::set<std::string>> ReadThemes(const std::filesystem::path& levels);

/// Reads all boards. The keys are the names of their files, such as "easy" or "themed/easy".
std::map<std::string, std::vector<CrosswordLevel>> ReadAllBoards(const std::filesystem::path& levels);

/// Returns the text of a file. Throws if it cannot be read.
std::string ReadSource(const std::filesystem::path& file);

} // namespace client
