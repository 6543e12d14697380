#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The game uses the language codes of its translation service: "en-US", "es-419", "pt-BR", "fr", "zh-CN". Stores,
/// devices and the text engine have codes of their own. Mappings return unknown codes unchanged.

std::string MapOneSkyLocaleToIOSAppStoreLocale(std::string_view locale);
/// For the tool that fills in our store page, which uses the store's codes.
inline std::string MapOneSkyLocaleToJSXLocale(std::string_view locale) {
    return MapOneSkyLocaleToIOSAppStoreLocale(locale);
}
std::string MapIOSAppStoreLocaleToOneSkyLocale(std::string_view locale);
std::string MapOneSkyLocaleToGooglePlayStoreLocale(std::string_view locale);
std::string MapGooglePlayStoreLocaleToOneSkyLocale(std::string_view locale);
std::string MapGooglePlayStoreLocaleToIOSAppStoreLocale(std::string_view locale);
std::string MapIOSAppStoreLocaleToGooglePlayStoreLocale(std::string_view locale);
/// The platform is "ios" or "android".
std::string MapStoreLocaleToOneSkyLocale(std::string_view locale, std::string_view platform);
std::string MapOneSkyLocaleToEngineLocale(std::string_view locale);
/// Maps the device's language, region and identifier of both: "pt", "PT", "pt_PT" gives "pt-BR".
std::string MapDeviceLocaleToOneSkyLocale(std::string_view language, std::string_view region,
                                          std::string_view identifier);

/// Return the languages of our store pages.
std::vector<std::string_view> GetIOSAppStoreSupportedLocales();
inline std::vector<std::string_view> GetIOSAppStoreActiveMetadataLocales() { return GetIOSAppStoreSupportedLocales(); }
std::vector<std::string_view> GetGooglePlayStoreActiveMetadataLocales();

/// Return the names of a language's table: in the content manifest, and on the download server.
std::string GetManifestKey(std::string_view locale);
std::string GetManifestFileName(std::string_view locale, std::string_view build);

} // namespace client
