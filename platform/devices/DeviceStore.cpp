#include "platform/devices/DeviceStore.h"

#include "platform/core/Files.h"

namespace platform {

namespace {
std::filesystem::path FileIn(const std::filesystem::path& folder, const char* name) {
    return folder.empty() ? folder : folder / name;
}
} // namespace

DeviceStore::DeviceStore(DeviceBridge& bridge, DeviceFolders folders)
    : preferences(FileIn(folders.profile, "Preferences.json")),
      sharedPreferences(FileIn(folders.profile, "SharedPreferences.json")), bridge(bridge),
      folders(std::move(folders)) {}

const std::filesystem::path& DeviceStore::Folder() const {
    if (folders.profile.empty()) throw std::logic_error("the game was started without a profile folder");
    return folders.profile;
}

std::optional<std::string> DeviceStore::ReadInstalledFile(std::string_view name) const {
    const auto path = PathInside(folders.installed, name);
    auto contents = path ? ReadFile(*path) : std::unexpected(std::string());
    return contents ? std::optional(std::move(*contents)) : std::nullopt;
}

Task<DeviceResult<std::int64_t>> DeviceStore::DownloadSize(std::string_view asset) const {
    return bridge.Ask<std::int64_t>("DeviceStore.DownloadSize", {{"asset", asset}}, 0);
}

} // namespace platform
