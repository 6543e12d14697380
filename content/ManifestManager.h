#pragma once

#include "app/util/ApplicationVersion.h"
#include "platform/core/Task.h"

#include <filesystem>
#include <functional>

namespace client {

struct LoadManifestFileResult {
    bool succeeded = false;
    game::ApplicationVersion RequiredVersion; // the file's version according to the manifest; 0.0.0 if unknown
    /// The version on the device after the call, as stated in the version file. None if there is no such file, or if
    /// the required version is unknown.
    std::optional<game::ApplicationVersion> LoadedVersion;
};

/// Loads the manifest, which lists the required version of each content file, and downloads these versions.
class ManifestManager : public platform::Object {
public:
    /// Loads the manifest that this version of the game needs, and downloads it if the device does not have it. If the
    /// download fails, loads the newest manifest on the device. Returns false if there is none. Throws if the manifest
    /// cannot be stored.
    platform::Task<bool> Init(game::GlobalConfiguration configuration, game::ApplicationVersion appVersion);

    const game::AssetManifestDetails* GetVersionDetails(std::string_view assetName) const;
    /// Returns the required version of an asset. Returns an empty string for an unknown asset.
    std::string GetRequiredVersion(std::string_view assetName) const;
    std::string LoadedVersionString() const;
    const std::optional<game::ApplicationVersion>& LoadedVersion() const { return loadedVersion; }
    static std::filesystem::path ManifestDataPath();

    /// Returns what is wrong with a downloaded file; none if it is valid.
    using FindFault = std::function<std::optional<std::string>(const std::filesystem::path& file)>;
    /// Downloads the version of a file that the manifest requires, unless the device already has it. If the download
    /// fails, the old file is kept. Throws if the new file cannot be stored.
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

/// Returns the manifest version that this version of the application requires. If the application version is not
/// listed, uses the entry of the next lower one, or else the default.
game::ApplicationVersion DeriveRequiredVersion(const game::ApplicationConfiguration& configuration,
                                               const game::ApplicationVersion& appVersion);

} // namespace client
