#pragma once

#include "app/util/GameFile.h"

/// Names of the files in the folder for saves. A player's current save is ID.bytes. The player's other files add an
/// extension to that name, such as ID.bytes.previous.
namespace client::SaveFiles {

inline constexpr std::string_view // the extensions
    currentSave = ".bytes",
    previous = ".previous", // the backup: the save with which the game last started
    damaged = ".damaged",   // a save that could not be read
    cloud = ".cloud",       // a text file that lists the saves which the cloud has or may have
    left = ".left",         // gains of abandoned saves, such as purchases, until they are added to the current save
    other = ".other",       // another save of the player; the next ones are .other2, .other3 and so on
    otherOfOldVersions = ".now";

/// A file that contains the id of the player who was last created on this device.
inline constexpr const char* lastCreatedPlayer = "active_player.txt";

inline std::filesystem::path SavePathOf(const std::filesystem::path& folder, std::int64_t player) {
    return folder / fmt::format("{}{}", player, currentSave);
}

/// Whether the player has a save or a backup of one. If the game was interrupted while it started, there may be only a
/// backup.
inline bool HasSaveOf(const std::filesystem::path& folder, std::int64_t player) {
    const std::string path = SavePathOf(folder, player).string();
    return ExistsWithLength(path) || ExistsWithLength(fmt::format("{}{}", path, previous));
}

} // namespace client::SaveFiles
