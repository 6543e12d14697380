#pragma once

#include <string>

namespace client {

/// Switches to the app icon of a language; icons are named after the locale code.
void UpdateAppIconBasedOnLocale(const std::string& localeCode, const std::string& oldLocaleCode);
/// Switches to another app icon. Does nothing if the device already shows that icon, or if both names are equal.
void UpdateAppIconBasedOnIconName(const std::string& iconName, const std::string& oldIconName);

} // namespace client
