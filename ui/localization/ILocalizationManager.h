#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "ui/localization/TextLookup.h"

#include <filesystem>

namespace client {

/// Loads the game's texts and chooses the language in which the player reads them.
class ILocalizationManager : public platform::Object {
public:
    /// Called at start-up, before anything is downloaded. Loads the texts for the loading screen.
    virtual platform::Task<bool> EarlyInit(std::filesystem::path persistentDataPath) = 0;
    /// Called when the player's record is loaded. Chooses the language and updates its texts.
    virtual platform::Task<bool> Init() = 0;
    virtual bool IsFullyLoaded() const = 0;

    /// Returns the text in the player's language. While no texts are loaded for this language, uses `fallbackLocale`
    /// instead.
    virtual std::string Localize(const TextRequest& request,
                                 std::optional<std::string_view> fallbackLocale = {}) const = 0;
    /// Returns the text in each language as pairs of language and text, in the order of GetSupportedLocales.
    virtual std::vector<std::pair<std::string, std::string>>
    LocalizeForAllLanguages(const TextRequest& request, std::optional<std::string_view> fallbackLocale = {}) const = 0;
    virtual bool HasKey(game::LocalizationSheet sheet, std::string_view key) const = 0;

    /// Returns the languages that the player may choose. Until the player's record is loaded, this is only English.
    virtual std::vector<std::string> GetSupportedLocales() const = 0;
    /// Returns the texts in use, for tools that show them all; null if there are none.
    virtual const game::LocalizationSet* GetActiveLocSet() const = 0;
};

} // namespace client
