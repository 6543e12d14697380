#pragma once

#include "ui/localization/ILocalizationManager.h"
#include "ui/localization/LocalizationConfiguration.h"
#include "ui/localization/PackedTexts.h"

namespace client {

/// Serves the table of the player's language, and the English texts that came with the app as a last resort.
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
    std::optional<LocalizationPackage> FullPackage;
    bool isFullyLoaded = false;

private:
    FoundText LocalizeInLocale(std::string_view locale, const TextRequest& request,
                               std::optional<std::string_view> fallbackLocale) const;
    void SetLocalePreferenceIfNotSet();
    /// Fails when there is no such file, or when it holds something else.
    std::expected<game::LocalizationSet, std::string> GetLocSetFromCache(const std::string& locale) const;
    std::filesystem::path GetDataFilePath(const std::string& locale) const;
    std::filesystem::path GetVersionFilePath(const std::string& locale) const;
    static std::string GenerateUrlPathFromVersion(const game::ApplicationVersion& requiredVersion,
                                                  const std::string& locale);

    std::filesystem::path binPath;
    std::string firstLocale; // the phone's: of the very first loading screen, before a language is chosen
    LocalizationConfiguration Configuration;
    std::optional<game::LocalizationSet> LoadedLocSet;
};

/// All texts that came with the app, in one language: for tools and tests, and until the game has started.
class EditorLocalizationManager final : public LocalizationManager {
public:
    /// English if there is nothing in that language.
    explicit EditorLocalizationManager(const std::string& locale = "en-US");
    std::string GetLocale() const override { return locale; }
    const game::LocalizationSet& AllStrings() const { return *FullPackage->Find(locale); }

private:
    std::string locale;
};

} // namespace client
