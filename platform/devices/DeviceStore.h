#pragma once

#include "platform/core/Files.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/Preferences.h"

#include <filesystem>
#include <optional>
#include <string>

namespace platform {

/// The game's folders on the device.
struct DeviceFolders {
    std::filesystem::path profile; ///< data that the game writes; each running copy of the game needs its own folder
    std::filesystem::path installed = AssetsFolder(); ///< files that were installed with the game
};

class DeviceStore {
public:
    DeviceStore(DeviceBridge& bridge, DeviceFolders folders);

    Preferences preferences;
    /// Values that other software on the device also reads, such as the player's privacy consent.
    Preferences sharedPreferences;

    /// Returns the folder for the data that the game writes. Throws if the program was started without one.
    const std::filesystem::path& Folder() const;
    bool HasFolder() const { return !folders.profile.empty(); }

    /// Reads a whole text or picture that was installed with the game.
    std::optional<std::string> ReadInstalledFile(std::string_view name) const;
    /// Returns how many bytes must still be downloaded before a large asset, such as a font, can be loaded.
    Task<DeviceResult<std::int64_t>> DownloadSize(std::string_view asset) const;

private:
    DeviceBridge& bridge;
    DeviceFolders folders;
};

} // namespace platform
