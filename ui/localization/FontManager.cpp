#include "ui/localization/FontManager.h"

#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/draw/TextLayout.h"

namespace client {

using platform::Task;

namespace {

constexpr std::pair<std::string_view, std::string_view> localeCodesToFolderNames[] = {
    {"zh-CN", "SimplifiedChinese"},
    {"zh-TW", "TraditionalChinese"},
    {"ja", "Japanese"},
    {"ko", "Korean"},
    {"ru", "Russian"},
};

} // namespace

std::string FontManager::MapOneSkyLocaleToFontFolderName(std::string_view locale) {
    for (const auto& [code, folder] : localeCodesToFolderNames)
        if (code == locale) return std::string(folder);
    logger.Debug("Couldn't find appropriate font folder for {}, returning empty string", locale);
    return {};
}

std::string FontManager::GetStaticFontAssetPath(std::string_view locale) {
    const std::string folder = MapOneSkyLocaleToFontFolderName(locale);
    return folder.empty() ? folder : UriCombine({"Art/UI/Fonts/LanguageFonts", folder, "Static.asset"});
}

Task<bool> FontManager::IsFontAssetDownloaded(std::string path) {
    const auto bytesLeft = co_await platform::Devices::Get().store.DownloadSize(path);
    if (bytesLeft) co_return *bytesLeft < 1;
    logger.Error("The download state of {} is undetermined, presuming that it is not downloaded", path);
    co_return false;
}

Task<bool> FontManager::NeedsToDownloadFonts(std::string locale) {
    const std::string path = GetStaticFontAssetPath(locale);
    co_return !path.empty() && !co_await IsFontAssetDownloaded(path);
}

Task<bool> FontManager::EarlyInit(std::string locale) {
    co_return co_await NeedsToDownloadFonts(locale) || OnSetLocale(locale);
}
Task<bool> FontManager::Init(std::string locale) { co_return OnSetLocale(locale); }

bool FontManager::OnSetLocale(std::string_view locale) {
    const std::string path = GetStaticFontAssetPath(locale);
    if (path.empty()) return true;
    // The font asset contains only the name of a font family.
    const auto contents = platform::Devices::Get().store.ReadInstalledFile(path);
    const std::string family(Trim(contents.value_or("")));
    if (family.empty()) {
        logger.Error("Failed to load font, we may fail to show characters or fail to load the game: {}",
                     contents ? "loaded font was null" : "there is no " + path);
        return false;
    }
    platform::AddFallbackFont(family);
    return true;
}

} // namespace client
