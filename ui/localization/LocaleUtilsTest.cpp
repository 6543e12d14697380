#include "ui/localization/LocaleUtils.h"

#include "ui/localization/CharacterSets.h"
#include "ui/localization/LanguageNames.h"

#include <gtest/gtest.h>

namespace client {

TEST(LocaleUtilsTest, MapsBetweenTheCodesOfStoresAndOurs) {
    const struct {
        std::string (*map)(std::string_view);
        const char *from, *to;
    } cases[] = {
        {MapIOSAppStoreLocaleToOneSkyLocale, "en-AU", "en-US"},
        {MapIOSAppStoreLocaleToOneSkyLocale, "pt-PT", "pt-BR"},
        {MapIOSAppStoreLocaleToOneSkyLocale, "fr-CA", "fr-CA"},
        {MapOneSkyLocaleToIOSAppStoreLocale, "es-419", "es-MX"},
        {MapGooglePlayStoreLocaleToOneSkyLocale, "iw-IL", "he"},
        {MapGooglePlayStoreLocaleToOneSkyLocale, "EN-us", "EN-us"},
        {MapOneSkyLocaleToGooglePlayStoreLocale, "he", "iw-IL"},
        {MapGooglePlayStoreLocaleToIOSAppStoreLocale, "hi-IN", "hi"},
        {MapIOSAppStoreLocaleToGooglePlayStoreLocale, "hi", "hi-IN"},
        {MapIOSAppStoreLocaleToGooglePlayStoreLocale, "zh-Hans", "zh-CN"},
        {MapOneSkyLocaleToEngineLocale, "es-419", "es"},
        {MapOneSkyLocaleToEngineLocale, "zh-CN", "zh-CN"},
    };
    for (const auto& c : cases) EXPECT_EQ(c.map(c.from), c.to) << c.from;
    EXPECT_EQ(MapStoreLocaleToOneSkyLocale("es-MX", "ios"), "es-419");
    EXPECT_EQ(MapStoreLocaleToOneSkyLocale("es-MX", "android"), "es-MX");
}

TEST(LocaleUtilsTest, FindsTheLanguageOfADevice) {
    const struct {
        const char *language, *region, *identifier, *locale;
    } cases[] = {{"zh", "HK", "zh_HK", "zh-TW"}, {"zh", "SG", "zh_SG", "zh-CN"}, {"zh", "", "zh", "zh-CN"},
                 {"en", "GB", "en_GB", "en-US"}, {"pt", "PT", "pt_PT", "pt-BR"}, {"ko", "KR", "ko_KR", "ko"},
                 {"nl", "BE", "nl_BE", "nl-BE"}};
    for (const auto& c : cases)
        EXPECT_EQ(MapDeviceLocaleToOneSkyLocale(c.language, c.region, c.identifier), c.locale) << c.identifier;
}

TEST(LanguageNamesTest, ReturnsNativeNames) {
    const std::pair<const char*, const char*> names[] = {
        {"es-419", "Español"}, {"ru", "Русский"}, {"zh-CN", "简体中文"}, {"de-AT", "Deutsch (Österreich)"},
        {"pt", "pt"},          {"zu", "IsiZulu"}, {"EN-US", "EN-US"},    {"zh-Hans-MO", "Simplified Chinese"},
        {"", "Europanto"}};
    for (const auto& [code, name] : names) EXPECT_EQ(GetLocaleNameInNativeLanguage(code), name);
    EXPECT_EQ(GetOneSkyLocaleNameInNativeLanguage("es-419"), "Español (Latinoamérica)");
}

TEST(CharacterSetsTest, ListCharactersThatFontsNeed) {
    const CharacterSet known = GetDefaultChars();
    EXPECT_EQ(known.size(), 254u);
    EXPECT_EQ(GetDistinctChars({}, GetCurrencyCharacterString()).size(), 49u);
    EXPECT_EQ(GetDistinctChars({}, GetClueCharacterString()).size(), 124u);
    EXPECT_EQ(GetDistinctChars(known, GetClueCharacterString()), U"ďΔΩδ∞");
}

} // namespace client
