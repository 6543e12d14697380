#include "platform/draw/Pictures.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"

namespace platform {
namespace {

const Log log("platform.Pictures");
using Found = std::expected<std::shared_ptr<const Texture>, std::string>;

std::unordered_map<std::string, std::shared_ptr<const Texture>> known, boxes;

Found Read(const std::string& name) {
    // A name may come from content or the network: it never leads out of the folder.
    if (name.empty() || name.front() == '/' || name.find("..") != name.npos)
        return std::unexpected(fmt::format("\"{}\" is no name of a picture", name));
    for (const char* ending : {".svg", ".png", ".jpg"}) {
        const auto file = AssetsFolder() / (name + ending);
        std::error_code error;
        if (!std::filesystem::is_regular_file(file, error)) continue;
        auto texture = Texture::Load(file);
        if (!texture) return std::unexpected(texture.error());
        return *texture;
    }
    return std::unexpected(fmt::format("{}: there is no such picture", (AssetsFolder() / name).string()));
}

} // namespace

Found FindPicture(const std::string& name) {
    if (const auto found = known.find(name); found != known.end()) return found->second;
    Found read = Read(name);
    if (read) known.emplace(name, *read);
    return read;
}

std::shared_ptr<const Texture> PictureOrBox(const std::string& name) {
    if (const auto found = boxes.find(name); found != boxes.end()) return found->second;
    const Found read = FindPicture(name);
    if (read) return *read;
    log.Error("{}", read.error());
    return boxes[name] = std::make_shared<Texture>(96, 96, Colour::FromBytes(0xA5, 0xAE, 0xBD));
}

bool ReadValue(std::string_view text, std::shared_ptr<const Texture>& texture) {
    texture = text.empty() ? nullptr : PictureOrBox(std::string(text));
    return true;
}

std::optional<Sprite> Sprite::Parse(std::string_view text) {
    return text.empty() ? Sprite() : Sprite(PictureOrBox(std::string(text)));
}

} // namespace platform
