#include "platform/draw/Pictures.h"

#include "platform/core/Log.h"
#include "platform/scene/Assets.h"

namespace platform {
namespace {

std::map<std::filesystem::path, std::shared_ptr<const Texture>> loadedPictures;
std::map<std::string, std::shared_ptr<const Texture>> placeholders;

} // namespace

std::expected<std::shared_ptr<const Texture>, std::string> FindPicture(const std::string& name) {
    const auto file = Assets::Get().Find(name, {".svg", ".png", ".jpg"});
    if (!file) return std::unexpected(fmt::format("picture {} not found", name));
    auto& texture = loadedPictures[*file];
    if (!texture) {
        auto read = Texture::Load(*file);
        if (!read) return std::unexpected(read.error());
        texture = *read;
    }
    return texture;
}

std::shared_ptr<const Texture> PictureOrPlaceholder(const std::string& name) {
    const auto found = FindPicture(name);
    if (found) return *found;
    auto& placeholder = placeholders[name];
    const bool wasReported = placeholder != nullptr;
    if (!ReportLayoutProblem(found.error()) && !wasReported) logger.Error("{}", found.error());
    if (!placeholder) placeholder = std::make_shared<Texture>(96, 96, Colour::FromBytes(0xA5, 0xAE, 0xBD));
    return placeholder;
}

void DropUnusedPictures() {
    std::erase_if(loadedPictures, [](const auto& picture) { return picture.second.use_count() <= 1; });
}

bool ReadValue(std::string_view text, std::shared_ptr<const Texture>& texture) {
    texture = text.empty() ? nullptr : PictureOrPlaceholder(std::string(text));
    return true;
}

std::optional<Sprite> Sprite::Parse(std::string_view text) {
    return text.empty() ? Sprite() : Sprite(PictureOrPlaceholder(std::string(text)));
}

} // namespace platform
