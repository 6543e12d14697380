#pragma once

#include "app/util/GameFile.h"

/// The files in the folder of saves. A player's current save is ID.bytes; the player's other files have that name and a
/// second extension.
namespace client::SaveFiles {

inline constexpr std::string_view //
    game = ".bytes",              // the current save
    previous = ".previous",       // its backup: the save that the last start found
    damaged = ".damaged",         // a save that could not be read
    cloud = ".cloud",             // text: the saves that the service is known to hold or to have held
    left = ".left",               // gains of abandoned saves, until the current one has them
    other = ".other",             // another save of the player; the next ones are .other2, .other3 and so on
    otherOfOldVersions = ".now";

/// Holds the id of the player who was last created on this device.
inline constexpr const char* lastCreated = "active_player.txt";

inline std::filesystem::path SavePathOf(const std::filesystem::path& folder, std::int64_t player) {
    return folder / fmt::format("{}{}", player, game);
}

/// Whether there is a save or its backup. There is only a backup if a start was interrupted.
inline bool HasSaveOf(const std::filesystem::path& folder, std::int64_t player) {
    const std::string path = SavePathOf(folder, player).string();
    return ExistsWithLength(path) || ExistsWithLength(fmt::format("{}{}", path, previous));
}

} // namespace client::SaveFiles
