#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"

#include <string>
#include <string_view>

namespace client {

/// Some languages need letters that the game's own font lacks. Their fonts are assets of their own; the one of the
/// player's language helps out in every text.
class FontManager : public platform::Object {
public:
    /// Before the first screen: installs the font if it is on the device already.
    platform::Task<bool> EarlyInit(std::string locale);
    /// Once the language is settled. False when there is a font but it cannot be loaded.
    platform::Task<bool> Init(std::string locale);

    /// Empty for a language that needs no font of its own.
    static std::string MapOneSkyLocaleToFontFolderName(std::string_view locale);
    static std::string GetStaticFontAssetPath(std::string_view locale);

private:
    static platform::Task<bool> NeedsToDownloadFonts(std::string locale);
    static platform::Task<bool> IsFontAssetDownloaded(std::string path);
    static bool OnSetLocale(std::string_view locale);
};

} // namespace client
