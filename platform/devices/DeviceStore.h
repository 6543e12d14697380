#pragma once

#include "platform/core/Files.h"
#include "platform/devices/DeviceDesk.h"
#include "platform/devices/Preferences.h"

#include <filesystem>
#include <optional>
#include <string>

namespace platform {

/// Where everything is that the device keeps for the game.
struct DeviceFolders {
    std::filesystem::path profile; ///< what this device writes; a folder each for two games on one machine
    std::filesystem::path packed = AssetsFolder(); ///< what came with the game
};

class DeviceStore {
public:
    DeviceStore(DeviceDesk& desk, DeviceFolders folders);

    Preferences preferences;
    /// What other software on the device reads and writes too, such as the player's answers about privacy.
    Preferences sharedPreferences;

    /// Where the game keeps its own files. Throws when the program was started without one.
    const std::filesystem::path& Folder() const;
    bool HasFolder() const { return !folders.profile.empty(); }

    /// The whole of a text or picture that came with the game.
    std::optional<std::string> ReadPacked(std::string_view name) const;
    /// Bytes that must still be fetched before a large asset, such as a font, can be loaded.
    Task<DeviceAnswer<std::int64_t>> DownloadSize(std::string_view asset) const;

private:
    DeviceDesk& desk;
    DeviceFolders folders;
};

} // namespace platform
