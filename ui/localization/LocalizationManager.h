#pragma once

#include "ui/localization/ILocalizationManager.h"
#include "ui/localization/LocalizationConfiguration.h"
#include "ui/localization/PackedTexts.h"

namespace client {

/// Serves the texts of the player's language, with the packed English texts as a fallback.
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
    /// Fails if the file does not exist or is invalid.
    std::expected<game::LocalizationSet, std::string> GetLocSetFromCache(const std::string& locale) const;
    std::filesystem::path GetDataFilePath(const std::string& locale) const;
    std::filesystem::path GetVersionFilePath(const std::string& locale) const;
    static std::string GenerateUrlPathFromVersion(const game::ApplicationVersion& requiredVersion,
                                                  const std::string& locale);

    std::filesystem::path binPath;
    std::string firstLocale; // language of the device, for the first loading screen before one is chosen
    LocalizationConfiguration Configuration;
    std::optional<game::LocalizationSet> LoadedLocSet;
};

/// All packed texts in one language: for tools and tests, and until the game has started.
class EditorLocalizationManager final : public LocalizationManager {
public:
    /// Uses English if there are no texts in that language.
    explicit EditorLocalizationManager(const std::string& locale = "en-US");
    std::string GetLocale() const override { return locale; }
    const game::LocalizationSet& AllStrings() const { return *FullPackage->Find(locale); }

private:
    std::string locale;
};

} // namespace client
