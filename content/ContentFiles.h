#pragma once

#include <string_view>

/// Names of the content files, in the folder for downloads and in the manifest.
namespace client::ContentFiles {

constexpr std::string_view ManifestFileName = "ContentManifest.proto.bin";
/// The content records; despite its name, the format is SolidFile, not ZIP.
constexpr std::string_view GameDataZipName = "GameData.zip";
constexpr std::string_view GameDataVersionFileName = "GameDataVersion.txt";
constexpr std::string_view GameDataManifestPath = "Data/GameData.bin";
/// Not a file, but an entry of the manifest. Its version identifies the schema of the records.
constexpr std::string_view SchemaManifestPath = "Data/Schema";

} // namespace client::ContentFiles
