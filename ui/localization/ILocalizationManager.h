#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/localization/TextLookup.h"

#include <filesystem>

namespace client {

/// Owns the game's texts and decides in which language the player reads them.
class ILocalizationManager : public platform::Object {
public:
    /// Before anything is downloaded: texts for the loading screen.
    virtual platform::Task<bool> EarlyInit(std::filesystem::path persistentDataPath) = 0;
    /// Once the player is known: settles the language and brings its texts up to date.
    virtual platform::Task<bool> Init() = 0;
    virtual bool IsFullyLoaded() const = 0;

    /// The fallback language is asked when there are no texts at all in the player's own.
    virtual std::string Localize(const TextRequest& request,
                                 std::optional<std::string_view> fallbackLocale = {}) const = 0;
    /// By language, in the order in which they are offered.
    virtual std::vector<std::pair<std::string, std::string>>
    LocalizeForAllLanguages(const TextRequest& request, std::optional<std::string_view> fallbackLocale = {}) const = 0;
    virtual bool HasKey(game::LocalizationSheet sheet, std::string_view key) const = 0;

    /// The languages that the player may choose. Needs a loaded player.
    virtual std::vector<std::string> GetSupportedLocales() const = 0;
    /// The texts in use, for tools that show them all.
    virtual const game::LocalizationSet* GetActiveLocSet() const = 0;
};

} // namespace client
