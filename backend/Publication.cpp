#include "backend/Publication.h"

namespace backend {

namespace {

constexpr std::string_view textFolder = "CompiledLocalization/";

std::string ReadAll(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error(fmt::format("cannot read {}", path.string()));
    return std::string(std::istreambuf_iterator<char>(file), {});
}

} // namespace

Publication ReadPublication(const std::filesystem::path& content) {
    const auto file = content / "ContentManifest.proto.bin";
    game::AssetManifest manifest;
    if (!manifest.ParseFromString(ReadAll(file)))
        throw std::runtime_error(fmt::format("{} is not a valid manifest", file.string()));
    Publication publication;
    publication.version = manifest.version();
    for (const auto& [asset, details] : manifest.contents()) {
        const std::string_view name = std::string_view(asset).substr(asset.starts_with('/') ? 1 : 0);
        const bool isText = name.starts_with(textFolder) && name.ends_with(".bin");
        if (!isText && name != "Data/GameData.bin") continue;
        const std::string_view path = isText ? name.substr(0, name.size() - 4) : "GameData";
        publication.files[fmt::format("/Assets/prod/android/{}{}-{}-android.bin", isText ? "Localization/" : "", path,
                                      details.version())] = ReadAll(content / (isText ? name : "GameData.zip"));
    }
    publication.files[fmt::format("/Manifests/prod/manifest-android-{}.bytes", publication.version)] =
        manifest.SerializeAsString();
    return publication;
}

} // namespace backend
