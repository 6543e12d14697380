#include "ui/localization/LocaleUtils.h"

#include "app/Environment.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"

namespace client {

namespace {

struct Pair {
    std::string_view from, to;
};

constexpr Pair oneSkyToIOS[] = {{"zh-CN", "zh-Hans"}, {"zh-TW", "zh-Hant"}, {"fr", "fr-FR"}, {"de", "de-DE"},
                                {"ar", "ar-SA"},      {"es-419", "es-MX"},  {"hi-IN", "hi"}};

constexpr Pair iosToOneSky[] = {{"zh-Hans", "zh-CN"}, {"zh-Hant", "zh-TW"}, {"fr-FR", "fr"},     {"de-DE", "de"},
                                {"ar-SA", "ar"},      {"es-MX", "es-419"},  {"es-ES", "es-419"}, {"pt-BR", "pt-BR"},
                                {"pt-PT", "pt-BR"},   {"hi", "hi-IN"},      {"en-US", "en-US"},  {"en-GB", "en-US"},
                                {"en-CA", "en-US"},   {"en-AU", "en-US"}};

constexpr Pair googlePlayToOneSky[] = {
    {"be", "be-BY"}, {"bn-BD", "bn"}, {"cs-CZ", "cs"}, {"da-DK", "da"}, {"de-DE", "de"}, {"el-GR", "el"},
    {"et", "et-EE"}, {"fi-FI", "fi"}, {"fr-FR", "fr"}, {"hi-IN", "hi"}, {"hu-HU", "hu"}, {"hy-AM", "hy"},
    {"it-IT", "it"}, {"iw-IL", "he"}, {"ja-JP", "ja"}, {"ka-GE", "ka"}, {"ko-KR", "ko"}, {"ky-KG", "ky"},
    {"lo-LA", "lo"}, {"lt", "lt-LT"}, {"lv", "lv-LV"}, {"mr-IN", "mr"}, {"my-MM", "my"}, {"nl-NL", "nl"},
    {"no-NO", "no"}, {"pl-PL", "pl"}, {"ru-RU", "ru"}, {"si-LK", "si"}, {"sl", "sl-SI"}, {"sr", "sr-RS"},
    {"sv-SE", "sv"}, {"sw", "sw-KE"}, {"tr-TR", "tr"}};

std::string Map(std::span<const Pair> table, std::string_view code, std::string_view Pair::* key = &Pair::from,
                std::string_view Pair::* value = &Pair::to) {
    const auto entry = std::ranges::find(table, code, key);
    return std::string(entry == table.end() ? code : (*entry).*value);
}

} // namespace

std::string MapOneSkyLocaleToIOSAppStoreLocale(std::string_view locale) { return Map(oneSkyToIOS, locale); }
std::string MapIOSAppStoreLocaleToOneSkyLocale(std::string_view locale) { return Map(iosToOneSky, locale); }
std::string MapGooglePlayStoreLocaleToOneSkyLocale(std::string_view locale) { return Map(googlePlayToOneSky, locale); }
std::string MapOneSkyLocaleToGooglePlayStoreLocale(std::string_view locale) {
    return Map(googlePlayToOneSky, locale, &Pair::to, &Pair::from);
}
std::string MapGooglePlayStoreLocaleToIOSAppStoreLocale(std::string_view locale) {
    return MapOneSkyLocaleToIOSAppStoreLocale(MapGooglePlayStoreLocaleToOneSkyLocale(locale));
}
std::string MapIOSAppStoreLocaleToGooglePlayStoreLocale(std::string_view locale) {
    return MapOneSkyLocaleToGooglePlayStoreLocale(MapIOSAppStoreLocaleToOneSkyLocale(locale));
}
std::string MapStoreLocaleToOneSkyLocale(std::string_view locale, std::string_view platform) {
    if (platform == "ios") return MapIOSAppStoreLocaleToOneSkyLocale(locale);
    if (platform == "android") return MapGooglePlayStoreLocaleToOneSkyLocale(locale);
    return std::string(locale);
}

std::string MapOneSkyLocaleToEngineLocale(std::string_view locale) {
    constexpr Pair table[] = {{"es-419", "es"}, {"en-US", "en"}};
    return Map(table, locale);
}

std::string MapDeviceLocaleToOneSkyLocale(std::string_view language, std::string_view region,
                                          std::string_view identifier) {
    constexpr Pair oneForAllRegions[] = {{"en", "en-US"}, {"es", "es-419"}, {"pt", "pt-BR"}, {"fr", "fr"}, {"de", "de"},
                                         {"it", "it"},    {"ja", "ja"},     {"ko", "ko"},    {"ru", "ru"}};
    constexpr std::string_view traditionalRegions[] = {"TW", "HK", "MO"};

    if (language == "zh") return Contains(traditionalRegions, region) ? "zh-TW" : "zh-CN";
    const auto* entry = std::ranges::find(oneForAllRegions, language, &Pair::from);
    if (entry != std::end(oneForAllRegions)) return std::string(entry->to);
    return ReplaceAll(std::string(identifier), "_", "-");
}

std::vector<std::string_view> GetIOSAppStoreSupportedLocales() {
    return {"ar-SA", "ca",    "zh-Hans", "zh-Hant", "hr",    "cs",    "da", "nl-NL", "en-AU", "en-CA",
            "en-GB", "en-US", "fi",      "fr-CA",   "fr-FR", "de-DE", "el", "he",    "hi",    "hu",
            "id",    "it",    "ja",      "ko",      "ms",    "no",    "pl", "pt-BR", "pt-PT", "ro",
            "ru",    "sk",    "es-MX",   "es-ES",   "sv",    "th",    "tr", "uk",    "vi"};
}

std::vector<std::string_view> GetGooglePlayStoreActiveMetadataLocales() {
    return {"de-DE", "en-US", "es-ES", "fr-FR", "iw-IL", "hi-IN", "it-IT", "ja-JP", "ko-KR",
            "my-MM", "nl-NL", "pt-BR", "pt-PT", "ru-RU", "sv-SE", "tr-TR", "zh-HK"};
}

std::string GetManifestKey(std::string_view locale) { return fmt::format("Localization-{}.bin", locale); }
std::string GetManifestFileName(std::string_view locale, std::string_view build) {
    return fmt::format("Localization-{}-{}-{}.bin", locale, build, Environment::GetNonEditorPlatform());
}

} // namespace client
