#pragma once

#include <string_view>

/// Names of the content files, in the download folder and in the manifest.
namespace client::ContentFiles {

constexpr std::string_view ManifestFileName = "ContentManifest.proto.bin";
constexpr std::string_view GameDataZipName = "GameData.zip"; // despite its name a SolidFile, not an archive
constexpr std::string_view GameDataVersionFileName = "GameDataVersion.txt";
constexpr std::string_view GameDataManifestPath = "Data/GameData.bin";
constexpr std::string_view SchemaManifestPath =
    "Data/Schema"; // not a file: its version identifies the schema of the records

} // namespace client::ContentFiles
