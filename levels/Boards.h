#pragma once

#include "levels/CrosswordLevel.h"

namespace client {

/// Reads boards in the format of `data/levels/easy.txt`: the id, then the grid row by row, with a dot for each clue
/// cell. A blank line ends a board. Each run of two or more letters is a word; across words are numbered first. Use
/// FindLevelFaults to check the boards.
std::vector<CrosswordLevel> ReadBoards(std::string_view text);
std::string WriteBoards(const std::vector<CrosswordLevel>& boards);

/// Reads the words of each theme. The file has one line for each theme: `animals: ant ape …`
std::map<std::string, std::set<std::string>> ReadThemes(const std::filesystem::path& levels);

/// Reads all boards of `data/levels`. The keys are names of files, such as "easy" or "themed/easy". The id of a themed
/// board begins with its theme.
std::map<std::string, std::vector<CrosswordLevel>> ReadAllBoards(const std::filesystem::path& levels);

/// Returns the text of a file. Throws if it cannot be read.
std::string ReadSource(const std::filesystem::path& file);

} // namespace client
