#pragma once

#include "app/util/ApplicationVersion.h"
#include "platform/core/Task.h"

#include <filesystem>
#include <functional>

namespace client {

struct LoadManifestFileResult {
    bool succeeded = false;
    game::ApplicationVersion RequiredVersion;              // as the manifest says
    std::optional<game::ApplicationVersion> LoadedVersion; // what the device holds afterwards
};

/// Knows which version of every downloaded file this version of the game needs, and keeps those files on the device.
/// The network is used only where a version differs.
class ManifestManager : public platform::Object {
public:
    /// Finds the manifest that the game needs: on the device, among what came with the program, or on the content host.
    /// When that one cannot be had, the game goes on with what it has. Throws when it cannot be stored.
    platform::Task<bool> Init(game::GlobalConfiguration configuration, game::ApplicationVersion appVersion);

    const game::AssetManifestDetails* GetVersionDetails(std::string_view assetName) const;
    /// Empty for an unknown asset.
    std::string GetRequiredVersion(std::string_view assetName) const;
    std::string LoadedVersionString() const;
    const std::optional<game::ApplicationVersion>& LoadedVersion() const { return loadedVersion; }
    static std::filesystem::path ManifestDataPath();

    /// Why a file that has just arrived is of no use; nothing for a good one.
    using FindFault = std::function<std::optional<std::string>(const std::filesystem::path& file)>;
    /// Makes sure that a file is there in the version that the manifest names: as it is, or fetched anew. With `force`
    /// it is fetched in any case. What cannot be had or has a fault replaces nothing. Throws when it cannot be stored.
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

/// The manifest version for an application version: that of the highest version in the map which is not above ours.
game::ApplicationVersion DeriveRequiredVersion(const game::ApplicationConfiguration& configuration,
                                               const game::ApplicationVersion& appVersion);

} // namespace client
