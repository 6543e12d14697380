#include "content/PackedContent.h"

#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "content/ContentFiles.h"
#include "platform/core/Files.h"

namespace client {

namespace {

std::optional<game::ApplicationVersion> ReadManifestVersion(const std::filesystem::path& manifestFile) {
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
    const auto version = ReadManifestVersion(packed / ContentFiles::ManifestFileName);
    if (!version || !IsExactly(*version, requiredVersion)) return {};
    for (const auto name :
         {ContentFiles::GameDataZipName, ContentFiles::GameDataVersionFileName, ContentFiles::ManifestFileName}) {
        const auto contents = ReadAllText(packed / name);
        if (!contents) return std::unexpected(contents.error());
        if (ReadAllText(persistent / name) == contents) continue;
        // The version file is deleted first and written after the data, so that it never describes other data.
        std::error_code error;
        if (name == ContentFiles::GameDataZipName)
            std::filesystem::remove(persistent / ContentFiles::GameDataVersionFileName, error);
        if (const auto written = WriteAllText(persistent / name, *contents); !written) return written;
    }
    return {};
}

} // namespace client
