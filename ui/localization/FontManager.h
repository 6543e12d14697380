#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"

#include <string>
#include <string_view>

namespace client {

/// Adds a fallback font for languages with letters that the game's own font lacks.
class FontManager : public platform::Object {
public:
    /// Installs the font for the language if it is already on the device. Returns false if the installation fails.
    /// Called before the first screen.
    platform::Task<bool> EarlyInit(std::string locale);
    /// Installs the font for the player's language, if the language needs one. Returns false if the font cannot be
    /// loaded.
    platform::Task<bool> Init(std::string locale);

    /// Returns the folder of the font for a language. Returns an empty text for a language that needs no font of its
    /// own.
    static std::string MapOneSkyLocaleToFontFolderName(std::string_view locale);
    static std::string GetStaticFontAssetPath(std::string_view locale);

private:
    static platform::Task<bool> NeedsToDownloadFonts(std::string locale);
    static platform::Task<bool> IsFontAssetDownloaded(std::string path);
    /// Makes the text engine use the font for the language, if the language needs one. Returns false if the font cannot
    /// be loaded.
    static bool OnSetLocale(std::string_view locale);
};

} // namespace client
