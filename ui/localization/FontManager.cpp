#include "ui/localization/FontManager.h"

#include "app/util/GameFile.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/draw/TextLayout.h"

namespace client {

using platform::Task;

namespace {

const platform::Log logger("client.FontManager");

constexpr std::pair<std::string_view, std::string_view> localeCodesToFolderNames[] = {
    {"zh-CN", "SimplifiedChinese"},
    {"zh-TW", "TraditionalChinese"},
    {"ja", "Japanese"},
    {"ko", "Korean"},
    {"ru", "Russian"},
};

/// A font asset names the family that the text engine is to use.
std::filesystem::path FileOf(const std::string& assetPath) { return platform::AssetsFolder() / assetPath; }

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

bool FontManager::NeedsToDownloadFonts(std::string_view locale) {
    const std::string path = GetStaticFontAssetPath(locale);
    return !path.empty() && !ExistsWithLength(FileOf(path));
}

Task<bool> FontManager::EarlyInit(std::string locale) { co_return NeedsToDownloadFonts(locale) || OnSetLocale(locale); }
Task<bool> FontManager::Init(std::string locale) { co_return OnSetLocale(locale); }

bool FontManager::OnSetLocale(std::string_view locale) {
    const std::string path = GetStaticFontAssetPath(locale);
    if (path.empty()) return true;
    const auto contents = ReadAllText(FileOf(path));
    const std::string family(Trim(contents.value_or("")));
    if (family.empty()) {
        logger.Error("Failed to load font, we may fail to show characters or fail to load the game: {}",
                     contents ? "loaded font was null" : contents.error());
        return false;
    }
    platform::AddFallbackFont(family);
    return true;
}

} // namespace client
