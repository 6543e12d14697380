#include "backend/Publication.h"

namespace backend {

namespace {

constexpr std::string_view texts = "CompiledLocalization/";

} // namespace

Publication FindPublication(const std::filesystem::path& content) {
    Publication found;
    const auto file = content / "ContentManifest.proto.bin";
    std::ifstream stream(file, std::ios::binary);
    game::AssetManifest manifest;
    if (!stream || !manifest.ParseFromIstream(&stream))
        throw std::runtime_error(fmt::format("{} cannot be read", file.string()));
    found[fmt::format("/Manifests/prod/manifest-android-{}.bytes", manifest.version())] = file;
    for (const auto& [asset, details] : manifest.contents()) {
        const std::string_view name = std::string_view(asset).substr(asset.starts_with('/') ? 1 : 0);
        const std::string end = fmt::format("-{}-android.bin", details.version());
        if (name == "Data/GameData.bin")
            found["/Assets/prod/android/GameData" + end] = content / "GameData.zip";
        else if (name.starts_with(texts) && name.ends_with(".bin"))
            found[fmt::format("/Assets/prod/android/Localization/{}{}", name.substr(0, name.size() - 4), end)] =
                content / name;
    }
    return found;
}

} // namespace backend
