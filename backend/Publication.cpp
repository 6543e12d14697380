#include "backend/Publication.h"

#include "backend/Secrets.h"

namespace backend {

namespace {

constexpr std::string_view texts = "CompiledLocalization/";

std::string ReadAll(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error(fmt::format("{} cannot be read", path.string()));
    return std::string(std::istreambuf_iterator<char>(file), {});
}

/// The build's own version, with a last number that follows from the bytes. Games load again what has another one than
/// they know.
std::string VersionOf(std::string_view built, std::string_view bytes) {
    std::uint32_t number = 0;
    for (const char byte : Sha256(bytes).substr(0, 4)) number = number << 8 | static_cast<unsigned char>(byte);
    constexpr std::uint32_t least = 1000, most = 1'000'000'000; // no shorter ones: those have zeros before them
    return fmt::format("{}{}", built.substr(0, built.rfind('.') + 1), least + number % (most - least));
}

} // namespace

Publication ReadPublication(const std::filesystem::path& content) {
    const auto file = content / "ContentManifest.proto.bin";
    game::AssetManifest manifest;
    if (!manifest.ParseFromString(ReadAll(file)))
        throw std::runtime_error(fmt::format("{} is no manifest", file.string()));
    Publication publication;
    const std::string built = manifest.version();
    std::map<std::string, std::string> versions;
    for (auto& [asset, details] : *manifest.mutable_contents()) {
        const std::string_view name = std::string_view(asset).substr(asset.starts_with('/') ? 1 : 0);
        const bool isText = name.starts_with(texts) && name.ends_with(".bin");
        if (!isText && name != "Data/GameData.bin") continue;
        std::string bytes = ReadAll(content / (isText ? name : "GameData.zip"));
        details.set_version(VersionOf(built, bytes));
        versions[asset] = details.version();
        const std::string_view path = isText ? name.substr(0, name.size() - 4) : "GameData";
        publication.files[fmt::format("/Assets/prod/android/{}{}-{}-android.bin", isText ? "Localization/" : "", path,
                                      details.version())] = std::move(bytes);
    }
    publication.version = VersionOf(built, fmt::format("{}", versions));
    manifest.set_version(publication.version);
    publication.files[fmt::format("/Manifests/prod/manifest-android-{}.bytes", publication.version)] =
        manifest.SerializeAsString();
    return publication;
}

} // namespace backend
