#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/localization/TextLookup.h"

#include <filesystem>

namespace client {

/// Owns the game's texts and decides in which language the player reads them.
class ILocalizationManager : public platform::Object {
public:
    /// Called before anything is downloaded. Loads the texts for the loading screen.
    virtual platform::Task<bool> EarlyInit(std::filesystem::path persistentDataPath) = 0;
    /// Called when the player is known. Chooses the language and updates its texts.
    virtual platform::Task<bool> Init() = 0;
    virtual bool IsFullyLoaded() const = 0;

    /// Uses the fallback language if there are no texts at all in the player's own.
    virtual std::string Localize(const TextRequest& request,
                                 std::optional<std::string_view> fallbackLocale = {}) const = 0;
    /// Returns pairs of language and text, in the order of GetSupportedLocales.
    virtual std::vector<std::pair<std::string, std::string>>
    LocalizeForAllLanguages(const TextRequest& request, std::optional<std::string_view> fallbackLocale = {}) const = 0;
    virtual bool HasKey(game::LocalizationSheet sheet, std::string_view key) const = 0;

    /// Returns the languages that the player may choose. Needs a loaded player.
    virtual std::vector<std::string> GetSupportedLocales() const = 0;
    /// Returns the texts in use, for tools that show them all.
    virtual const game::LocalizationSet* GetActiveLocSet() const = 0;
};

} // namespace client
