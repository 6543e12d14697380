#pragma once

#include <string_view>

/// How content is kept in the folder of downloaded files, and called in the manifest.
namespace client::ContentFiles {

constexpr std::string_view ManifestFileName = "ContentManifest.proto.bin";
constexpr std::string_view GameDataZipName = "GameData.zip"; // the container, not an archive
constexpr std::string_view GameDataVersionFileName = "GameDataVersion.txt";
constexpr std::string_view GameDataManifestPath = "Data/GameData.bin";
constexpr std::string_view SchemaManifestPath =
    "Data/Schema"; // no file: its version says which members records may have

} // namespace client::ContentFiles
