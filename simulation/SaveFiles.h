#pragma once

#include "app/util/GameFile.h"

/// All kinds of files in the folder of saves. A player's game is ID.bytes; whatever else is his has that name and one
/// more ending.
namespace client::SaveFiles {

inline constexpr std::string_view //
    game = ".bytes",              // the game that he goes on with
    previous = ".previous",       // the same as the last start found it, to fall back on
    damaged = ".damaged",         // what a start could not read
    cloud = ".cloud",             // lines of text: which saves the service holds and has held, as far as is known here
    left = ".left",               // what he cannot earn again, until the game that goes on has it
    other = ".other",             // another game of his; the next ones are .other2, .other3 and so on
    otherOfOldPrograms = ".now";

/// The id of the player who was created last on this device.
inline constexpr const char* lastCreated = "active_player.txt";

inline std::filesystem::path GameOf(const std::filesystem::path& folder, std::int64_t player) {
    return folder / fmt::format("{}{}", player, game);
}

/// Also where only the one before the last is there: the start that put it aside was cut off.
inline bool HasGameOf(const std::filesystem::path& folder, std::int64_t player) {
    const std::string path = GameOf(folder, player).string();
    return ExistsWithLength(path) || ExistsWithLength(fmt::format("{}{}", path, previous));
}

} // namespace client::SaveFiles
