#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace client {

/// The game uses the language codes of its translation service: "en-US", "es-419", "pt-BR", "fr", "zh-CN". App stores,
/// devices and the text engine use other codes. These functions convert between them and return unknown codes
/// unchanged.

std::string MapOneSkyLocaleToIOSAppStoreLocale(std::string_view locale);
/// Returns the language code for the tool that fills in the App Store page. The tool uses the App Store's codes.
inline std::string MapOneSkyLocaleToJSXLocale(std::string_view locale) {
    return MapOneSkyLocaleToIOSAppStoreLocale(locale);
}
std::string MapIOSAppStoreLocaleToOneSkyLocale(std::string_view locale);
std::string MapOneSkyLocaleToGooglePlayStoreLocale(std::string_view locale);
std::string MapGooglePlayStoreLocaleToOneSkyLocale(std::string_view locale);
std::string MapGooglePlayStoreLocaleToIOSAppStoreLocale(std::string_view locale);
std::string MapIOSAppStoreLocaleToGooglePlayStoreLocale(std::string_view locale);
/// Converts a language code of an app store into the game's own. `platform` is "ios" or "android".
std::string MapStoreLocaleToOneSkyLocale(std::string_view locale, std::string_view platform);
std::string MapOneSkyLocaleToEngineLocale(std::string_view locale);
/// Returns the game's code for a device's language. The arguments are the language, the region, and the identifier that
/// combines both: "pt", "PT", "pt_PT" gives "pt-BR".
std::string MapDeviceLocaleToOneSkyLocale(std::string_view language, std::string_view region,
                                          std::string_view identifier);

/// The following functions return the languages of the game's pages in the App Store and in Google Play.
std::vector<std::string_view> GetIOSAppStoreSupportedLocales();
inline std::vector<std::string_view> GetIOSAppStoreActiveMetadataLocales() { return GetIOSAppStoreSupportedLocales(); }
std::vector<std::string_view> GetGooglePlayStoreActiveMetadataLocales();

/// The texts of each language are in one file. GetManifestKey returns the file's name in the content manifest,
/// GetManifestFileName its name on the download server.
std::string GetManifestKey(std::string_view locale);
std::string GetManifestFileName(std::string_view locale, std::string_view build);

} // namespace client
