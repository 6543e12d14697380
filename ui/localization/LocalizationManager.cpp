#include "ui/localization/LocalizationManager.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/Lists.h"
#include "app/util/LocalText.h"
#include "app/util/StringUtils.h"
#include "content/KnownETs.h"
#include "content/ManifestManager.h"
#include "content/PackedContent.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "state/Requirements.h"
#include "state/Tuning.h"
#include "ui/localization/LocaleUtils.h"

namespace client {

using platform::Task;

namespace {

constexpr std::string_view DefaultLocale = "en-US";

/// Whether the settings in the game's content allow the language for this player.
bool PassesTuning(const std::string& locale) {
    const auto& player = GameState::Player;
    return !player || std::ranges::all_of(game::Tuning(*player).locale_tuning(), [&](const game::LocaleTuning& tuning) {
        return tuning.locale() != locale || game::CheckRequirements(tuning.requirements(), *player, GameTime::Now());
    });
}

std::string DeviceLocale() {
    const platform::DeviceFacts device = platform::Devices::Get().host.Facts();
    return MapDeviceLocaleToOneSkyLocale(device.Language(), device.Region(), device.locale);
}

/// Returns the texts that are packed with the game; none if they are the same as those in use.
std::optional<LocalizationPackage> PackedTextsIfDifferent(const std::filesystem::path& inUse,
                                                          const std::string& locale) {
    std::optional<LocalizationPackage> packedTexts;
    if (ReadAllText(inUse) != ReadAllText(PackedContentFolder() / "CompiledLocalization" / GetManifestKey(locale)))
        AddPackedTable(packedTexts.emplace(), locale);
    return packedTexts;
}

/// Returns a text of the sheet "General"; only its key if there is no localization manager.
std::string GeneralText(std::string_view key, const Substitutions& substitutions) {
    const std::vector<std::pair<std::string_view, std::string>> values(substitutions.begin(), substitutions.end());
    const auto& texts = ServiceLocator::LocalizationManager;
    return texts ? texts->Localize({.sheet = game::General, .key = key, .values = values}) : std::string(key);
}

} // namespace

Task<bool> LocalizationManager::EarlyInit(std::filesystem::path persistentDataPath) {
    binPath = std::move(persistentDataPath);
    const auto settings = ReadAllText(platform::AssetsFolder() / "localization_settings.json");
    if (!settings) throw std::runtime_error(settings.error());
    Configuration = LocalizationConfiguration::Parse(*settings);
    SetLocalTextSource(GeneralText);
    PlayerPreferencesManager::SetEngineLocale(GetLocale());
    logger.Info("Early Initializing localization!");
    if (auto cached = GetLocSetFromCache(GetLocale())) {
        LoadedLocSet = std::move(*cached);
        FullPackage = PackedTextsIfDifferent(GetDataFilePath(GetLocale()), GetLocale());
    } else {
        constexpr game::LocalizationSheet loadingScreen[] = {game::System, game::Embedded};
        FullPackage = GetLocPackageFromBakedFiles(loadingScreen);
        const auto& preferences = ServiceLocator::Preferences;
        if (preferences && !preferences->HasLocaleSet()) firstLocale = DeviceLocale();
        AddPackedTable(*FullPackage, firstLocale.empty() ? GetLocale() : firstLocale);
    }
    co_return true;
}

Task<bool> LocalizationManager::Init() {
    logger.Info("Initializing localization!");
    SetLocalePreferenceIfNotSet();
    const std::string locale = GetLocale();
    const std::string asset = "CompiledLocalization/" + GetManifestKey(locale);
    InstallPackedTable(asset, GetVersionFilePath(locale), GetDataFilePath(locale));
    const auto table = co_await ManifestManager::LoadFileDefinedInManifest(
        asset, GetVersionFilePath(locale), GetDataFilePath(locale),
        [locale](const game::ApplicationVersion& version) { return GenerateUrlPathFromVersion(version, locale); });
    auto texts = table.succeeded ? GetLocSetFromCache(locale) : std::unexpected(std::string());
    if (texts) {
        LoadedLocSet = std::move(*texts);
        if (auto packedTexts = PackedTextsIfDifferent(GetDataFilePath(locale), locale))
            FullPackage = std::move(packedTexts);
    } else {
        // Deletes the version file of an invalid download, so that the next start downloads the texts again.
        std::error_code error;
        if (table.succeeded) std::filesystem::remove(GetVersionFilePath(locale), error);
        logger.Error("Failed to load loc data file, loading baked loc as a fallback, seems likely the game won't be "
                     "translated properly in this case");
        FullPackage = GetLocPackageFromBakedFiles();
        AddPackedTable(*FullPackage, locale);
    }
    isFullyLoaded = true;
    co_return true;
}

std::string LocalizationManager::GetLocale() const { return ChosenLocale(); }

void LocalizationManager::SetLocalePreferenceIfNotSet() {
    const auto& preferences = ServiceLocator::Preferences;
    if (!preferences) return;
    const auto locales = GetSupportedLocales();
    const auto isSupported = [&](const std::string& locale) { return Contains(locales, locale); };
    if (preferences->HasLocaleSet() && !isSupported(preferences->Locale())) preferences->SetLocale("");
    if (preferences->HasLocaleSet()) return;
    if (const std::string deviceLocale = DeviceLocale(); isSupported(deviceLocale))
        preferences->SetLocale(deviceLocale);
}

std::vector<std::string> LocalizationManager::GetSupportedLocales() const {
    std::vector<std::string> locales;
    const auto& player = GameState::Player;
    if (player && game::CheckFeature(*player, KnownETs::FeatureLocalization, GameTime::Now()))
        locales = Configuration.SupportedLocs;
    if (!Contains(locales, DefaultLocale)) locales.insert(locales.begin(), std::string(DefaultLocale));
    std::erase_if(locales, [](const std::string& locale) { return !PassesTuning(locale); });
    return locales;
}

const game::LocalizationSet* LocalizationManager::GetActiveLocSet() const {
    if (LoadedLocSet) return &*LoadedLocSet;
    return FullPackage ? FullPackage->Find(GetLocale()) : nullptr;
}

// --- Looking up texts

std::string LocalizationManager::Localize(const TextRequest& request,
                                          std::optional<std::string_view> fallbackLocale) const {
    const bool isFirstScreen = !isFullyLoaded && FullPackage && FullPackage->Find(firstLocale);
    const std::string locale = isFirstScreen ? firstLocale : GetLocale();
    if (!fallbackLocale && request.sheet == game::System && locale != DefaultLocale) fallbackLocale = DefaultLocale;
    return LocalizeInLocale(locale, request, fallbackLocale).text;
}

std::vector<std::pair<std::string, std::string>>
LocalizationManager::LocalizeForAllLanguages(const TextRequest& request,
                                             std::optional<std::string_view> fallbackLocale) const {
    std::vector<std::pair<std::string, std::string>> texts;
    for (const std::string& locale : GetSupportedLocales())
        texts.emplace_back(locale, LocalizeInLocale(locale, request, fallbackLocale).text);
    return texts;
}

bool LocalizationManager::HasKey(game::LocalizationSheet sheet, std::string_view key) const {
    const TextRequest request{.sheet = sheet, .key = key, .suppressErrors = true};
    return LocalizeInLocale(GetLocale(), request, DefaultLocale).wasTranslated;
}

FoundText LocalizationManager::LocalizeInLocale(std::string_view locale, const TextRequest& request,
                                                std::optional<std::string_view> fallbackLocale) const {
    const auto* packed = FullPackage ? FullPackage->Find(locale) : nullptr;
    if (LoadedLocSet && LoadedLocSet->locale() == locale) {
        TextRequest loadedRequest = request;
        loadedRequest.suppressErrors |= packed != nullptr;
        FoundText found = client::Localize(*LoadedLocSet, loadedRequest);
        if (found.wasTranslated || !packed) return found;
    }
    if (packed) return client::Localize(*packed, request);
    if (fallbackLocale && *fallbackLocale != locale) {
        request.LogError("", fmt::format(" in locale: {}, trying fallback locale: {}", locale, *fallbackLocale));
        return {LocalizeInLocale(*fallbackLocale, request, {}).text};
    }
    const std::string fallbackDescription = request.fallback
                                                ? fmt::format("using hardcoded string fallback: {}", *request.fallback)
                                                : "returning sheet:key";
    request.LogError("", fmt::format(" in locale: {}, {}", locale, fallbackDescription));
    return {request.Fallback()};
}

// --- The downloaded file with the language's texts

std::filesystem::path LocalizationManager::GetDataFilePath(const std::string& locale) const {
    return binPath / fmt::format("LocData-{}.bin", locale);
}
std::filesystem::path LocalizationManager::GetVersionFilePath(const std::string& locale) const {
    return binPath / fmt::format("LocDataVersion-{}.txt", locale);
}

std::string LocalizationManager::GenerateUrlPathFromVersion(const game::ApplicationVersion& requiredVersion,
                                                            const std::string& locale) {
    if (!Environment::Current) throw std::runtime_error("no environment to load texts from");
    const std::string file = GetManifestFileName(locale, game::ToVersionString(requiredVersion));
    return UriCombine({Environment::Current->AssetPath(), "Localization", "CompiledLocalization", file});
}

std::expected<game::LocalizationSet, std::string>
LocalizationManager::GetLocSetFromCache(const std::string& locale) const {
    const auto path = GetDataFilePath(locale);
    if (!std::filesystem::exists(path)) return std::unexpected(path.string() + "did not exist");
    const auto bytes = ReadAllText(path);
    if (!bytes) return std::unexpected(bytes.error());
    game::LocalizationSet set;
    if (!set.ParseFromString(*bytes) || set.locale() != locale)
        return std::unexpected(path.string() + " holds no texts in this language");
    return set;
}

// --- For tools and tests

EditorLocalizationManager::EditorLocalizationManager(const std::string& locale) {
    FullPackage = GetLocPackageFromBakedFiles();
    AddPackedTable(*FullPackage, locale);
    this->locale = FullPackage->Find(locale) ? locale : DefaultLocale;
    isFullyLoaded = true;
}

} // namespace client
