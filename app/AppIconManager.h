#pragma once

#include <string>

namespace client {

/// Switches to the app's icon for a language; icons are named by its code.
void UpdateAppIconBasedOnLocale(const std::string& localeCode, const std::string& oldLocaleCode);
/// Does nothing when the device shows that icon already, or when nothing has changed.
void UpdateAppIconBasedOnIconName(const std::string& iconName, const std::string& oldIconName);

} // namespace client
