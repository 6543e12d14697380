#pragma once

#include "app/util/ApplicationVersion.h"
#include "platform/core/Task.h"

#include <filesystem>
#include <functional>

namespace client {

struct LoadManifestFileResult {
    bool succeeded = false;
    game::ApplicationVersion RequiredVersion; // the version that the manifest requires
    /// The version on the device after the call, as stated in the version file; none if there is no such file.
    std::optional<game::ApplicationVersion> LoadedVersion;
};

/// Finds out which version of each downloaded file this version of the game needs, and keeps these files up to date on
/// the device. Files are downloaded only if the version on the device is different.
class ManifestManager : public platform::Object {
public:
    /// Loads the manifest that this version of the game needs: from the device, from the packed content, or from the
    /// content server. If the download fails, uses the manifest on the device or the packed one, whichever has the
    /// newer content. Returns false if neither exists. Throws if the manifest cannot be stored.
    platform::Task<bool> Init(game::GlobalConfiguration configuration, game::ApplicationVersion appVersion);

    const game::AssetManifestDetails* GetVersionDetails(std::string_view assetName) const;
    /// Returns the required version of an asset. Returns an empty string for an unknown asset.
    std::string GetRequiredVersion(std::string_view assetName) const;
    std::string LoadedVersionString() const;
    const std::optional<game::ApplicationVersion>& LoadedVersion() const { return loadedVersion; }
    static std::filesystem::path ManifestDataPath();

    /// A function that checks a file that was just downloaded. Returns a description of the fault, or none if the file
    /// is valid.
    using FindFault = std::function<std::optional<std::string>(const std::filesystem::path& file)>;
    /// Downloads a file, unless the device already has the version that the manifest requires. With `force`, downloads
    /// it in any case. If the download fails or is invalid, the old file is kept. Throws if the file cannot be stored.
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

/// Returns the version of the manifest that an application version has to use. The configuration maps application
/// versions to manifest versions. If the application version is not listed, the next lower one applies; if there is
/// none, the default version.
game::ApplicationVersion DeriveRequiredVersion(const game::ApplicationConfiguration& configuration,
                                               const game::ApplicationVersion& appVersion);

} // namespace client
