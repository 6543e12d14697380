#include "content/PackedContent.h"

#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "content/ContentFiles.h"
#include "platform/core/Files.h"

namespace client {

namespace {

std::optional<game::ApplicationVersion> VersionOf(const std::filesystem::path& manifestFile) {
    game::AssetManifest manifest;
    const auto bytes = ReadAllText(manifestFile);
    if (!bytes || bytes->empty() || !manifest.ParseFromString(*bytes)) return std::nullopt;
    return game::ParseApplicationVersion(manifest.version());
}

} // namespace

std::filesystem::path PackedContentFolder() { return platform::AssetsFolder().parent_path() / "content"; }

std::expected<void, std::string> InstallPackedContent(const std::filesystem::path& packed,
                                                      const std::filesystem::path& persistent,
                                                      const game::ApplicationVersion& requiredVersion) {
    const auto version = VersionOf(packed / ContentFiles::ManifestFileName);
    if (!version || !IsExactly(*version, requiredVersion)) return {};
    // The manifest comes last: while it is missing, the next start does all of this again.
    for (const auto name :
         {ContentFiles::GameDataZipName, ContentFiles::GameDataVersionFileName, ContentFiles::ManifestFileName}) {
        const auto contents = ReadAllText(packed / name);
        if (!contents) return {}; // the rest has to be downloaded after all
        if (ReadAllText(persistent / name) == contents) continue;
        if (const auto written = WriteAllText(persistent / name, *contents); !written) return written;
    }
    return {};
}

} // namespace client
