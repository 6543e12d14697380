#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "content/compiler/ContentCompiler.h"
#include "content/ContentFiles.h"

using namespace client;

namespace fs = std::filesystem;

static std::expected<void, std::string> AddTexts(game::AssetManifest& manifest, const std::string& version,
                                                 const fs::path& output) {
    for (const auto& table : fs::directory_iterator(output / "CompiledLocalization")) {
        const auto bytes = ReadAllText(table.path());
        if (!bytes) return std::unexpected(bytes.error());
        auto& details = (*manifest.mutable_contents())[fs::relative(table.path(), output)];
        details.set_version(VersionOf(version, *bytes));
        details.set_bytes(bytes->size());
    }
    return {};
}

static std::expected<void, std::string> Compile(const std::filesystem::path& sources, const std::filesystem::path& ids,
                                                const std::string& version, const std::filesystem::path& output) {
    const auto idTable = ContentIds::Read(ids);
    if (!idTable) return std::unexpected(idTable.error());
    auto contentSources = ReadContentSources(sources, *idTable);
    if (!contentSources) return std::unexpected(contentSources.error());
    const auto set = CompileContent(std::move(*contentSources), platform::UtcClock::now());
    if (!set) return std::unexpected(set.error());

    const std::string container = PackContent(*set);
    game::AssetManifest manifest;
    (*manifest.mutable_contents())[std::string(ContentFiles::SchemaManifestPath)].set_version(HashSchema());
    auto& details = (*manifest.mutable_contents())[std::string(ContentFiles::GameDataManifestPath)];
    details.set_version(VersionOf(version, *set));
    details.set_bytes(container.size());
    if (const auto added = AddTexts(manifest, version, output); !added) return added;
    std::map<std::string, std::string> versions;
    for (const auto& [asset, content] : manifest.contents()) versions[asset] = content.version();
    manifest.set_version(VersionOf(version, fmt::format("{}", versions)));
    const std::pair<std::string_view, std::string> files[] = {
        {ContentFiles::GameDataZipName, container},
        {ContentFiles::GameDataVersionFileName, details.version()},
        {ContentFiles::ManifestFileName, manifest.SerializeAsString()},
    };
    for (const auto& [name, contents] : files)
        if (const auto written = WriteAllText(output / name, contents); !written) return written;
    return {};
}

int main(int argc, char** argv) {
    if (argc != 5) {
        fmt::print(stderr, "contentcompiler SOURCES IDS VERSION OUTPUT\n");
        return 2;
    }
    const auto version = game::ParseApplicationVersion(argv[3]);
    const auto result =
        Compile(argv[1], argv[2], game::ToVersionString(version.value_or(game::ApplicationVersion())), argv[4]);
    if (result) return 0;
    fmt::print(stderr, "error: {}\n", result.error());
    return 1;
}
