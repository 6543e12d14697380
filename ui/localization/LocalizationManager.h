#pragma once

#include "ui/localization/ILocalizationManager.h"
#include "ui/localization/LocalizationConfiguration.h"
#include "ui/localization/PackedTexts.h"

namespace client {

/// Provides the texts of the player's language: from the downloaded file, or else from the texts that are packed with
/// the game.
class LocalizationManager : public ILocalizationManager {
public:
    platform::Task<bool> EarlyInit(std::filesystem::path persistentDataPath) override;
    platform::Task<bool> Init() override;
    bool IsFullyLoaded() const override { return isFullyLoaded; }

    std::string Localize(const TextRequest& request,
                         std::optional<std::string_view> fallbackLocale = {}) const override;
    std::vector<std::pair<std::string, std::string>>
    LocalizeForAllLanguages(const TextRequest& request,
                            std::optional<std::string_view> fallbackLocale = {}) const override;
    bool HasKey(game::LocalizationSheet sheet, std::string_view key) const override;

    std::vector<std::string> GetSupportedLocales() const override;
    const game::LocalizationSet* GetActiveLocSet() const override;
    virtual std::string GetLocale() const;

protected:
    /// The texts that are packed with the game. Used for texts that were not downloaded.
    std::optional<LocalizationPackage> FullPackage;
    bool isFullyLoaded = false;

private:
    FoundText LocalizeInLocale(std::string_view locale, const TextRequest& request,
                               std::optional<std::string_view> fallbackLocale) const;
    void SetLocalePreferenceIfNotSet();
    /// Reads the downloaded texts of a language. Returns an error if the file does not exist or is invalid.
    std::expected<game::LocalizationSet, std::string> GetLocSetFromCache(const std::string& locale) const;
    std::filesystem::path GetDataFilePath(const std::string& locale) const;
    std::filesystem::path GetVersionFilePath(const std::string& locale) const;
    static std::string GenerateUrlPathFromVersion(const game::ApplicationVersion& requiredVersion,
                                                  const std::string& locale);

    std::filesystem::path binPath;
    /// The device's language, used for the first loading screen until the game's language is decided.
    std::string firstLocale;
    LocalizationConfiguration Configuration;
    std::optional<game::LocalizationSet> LoadedLocSet; // latest texts of the player's language, downloaded or packed
};

/// Provides the texts that are packed with the game, in one language. The game uses it until its LocalizationManager is
/// ready, and for single texts in other languages.
class EditorLocalizationManager final : public LocalizationManager {
public:
    /// Uses English if no texts for `locale` are packed with the game.
    explicit EditorLocalizationManager(const std::string& locale = "en-US");
    std::string GetLocale() const override { return locale; }
    const game::LocalizationSet& AllStrings() const { return *FullPackage->Find(locale); }

private:
    std::string locale;
};

} // namespace client
