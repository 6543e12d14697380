#pragma once

#include "levels/CrosswordLevel.h"

namespace client {

/// Boards as we write, read and compare them, `data/levels/easy.txt`: the id, then the grid row by row, with a dot for
/// each cell that holds clues. A blank line ends a board. Every run of two letters or more is a word; those that run
/// right are numbered first. What is wrong with a board, FindLevelFaults says.
std::vector<CrosswordLevel> ReadBoards(std::string_view text);
std::string WriteBoards(const std::vector<CrosswordLevel>& boards);

/// The words of each theme, a line each: `animals: ant ape …`
std::map<std::string, std::set<std::string>> ReadThemes(const std::filesystem::path& levels);

/// All boards of `data/levels` by their file, "easy" or "themed/easy". The id of a themed one begins with its theme.
std::map<std::string, std::vector<CrosswordLevel>> ReadAllBoards(const std::filesystem::path& levels);

/// The text of a file that has to be there.
std::string ReadSource(const std::filesystem::path& file);

} // namespace client
