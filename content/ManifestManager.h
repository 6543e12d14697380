#pragma once

#include "app/util/ApplicationVersion.h"
#include "platform/core/Task.h"

#include <filesystem>
#include <functional>

namespace client {

struct LoadManifestFileResult {
    bool succeeded = false;
    game::ApplicationVersion RequiredVersion;              // version that the manifest names
    std::optional<game::ApplicationVersion> LoadedVersion; // version that the device has afterwards
};

/// Knows which version of every downloaded file this version of the game needs, and keeps those files on the device.
/// The network is used only where a version differs.
class ManifestManager : public platform::Object {
public:
    /// Loads the manifest that the game needs: from the device, the packed content or the content host. If it is
    /// unavailable, the game uses the one that it has. Throws if it cannot be stored.
    platform::Task<bool> Init(game::GlobalConfiguration configuration, game::ApplicationVersion appVersion);

    const game::AssetManifestDetails* GetVersionDetails(std::string_view assetName) const;
    /// Returns an empty string for an unknown asset.
    std::string GetRequiredVersion(std::string_view assetName) const;
    std::string LoadedVersionString() const;
    const std::optional<game::ApplicationVersion>& LoadedVersion() const { return loadedVersion; }
    static std::filesystem::path ManifestDataPath();

    /// Returns what is wrong with a file that was just downloaded; none if it is valid.
    using FindFault = std::function<std::optional<std::string>(const std::filesystem::path& file)>;
    /// Downloads a file, unless the device has it in the version that the manifest names. `force` downloads it in any
    /// case. A failed or invalid download does not replace the old file. Throws if the file cannot be stored.
    static platform::Task<LoadManifestFileResult>
    LoadFileDefinedInManifest(std::string assetName, std::filesystem::path versionFile, std::filesystem::path dataFile,
                              std::function<std::string(const game::ApplicationVersion&)> urlFor, bool force = false,
                              FindFault findFault = {});

private:
    platform::Task<bool> Download(std::string url, game::ApplicationVersion requiredVersion);
    void PrepareManifest(const game::AssetManifest& manifest);

    std::map<std::string, game::AssetManifestDetails, std::less<>> loadedDetails;
    std::optional<game::ApplicationVersion> loadedVersion;
};

/// Returns the manifest version for an application version: that of the highest version in the map which is not above
/// it.
game::ApplicationVersion DeriveRequiredVersion(const game::ApplicationConfiguration& configuration,
                                               const game::ApplicationVersion& appVersion);

} // namespace client
