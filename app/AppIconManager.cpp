#include "app/AppIconManager.h"

#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

namespace client {

namespace {

const platform::Log log("client.AppIconManager");

// Stands in for the device's own memory of the icon.
constexpr std::string_view shownIconKey = "AlternateIconName";

bool AlternateIconNameIsMeaningfullyDifferent(const std::string& oldIconName, const std::string& iconName) {
    log.Info("Checking if icons are meaningfully different, existing icon: {} new icon: {}", oldIconName, iconName);
    if (oldIconName != iconName) {
        log.Info("icons are meaningfully different");
        return true;
    }
    log.Info("icons are the same{}", iconName.empty() ? ", both empty" : "");
    return false;
}

} // namespace

void UpdateAppIconBasedOnLocale(const std::string& localeCode, const std::string& oldLocaleCode) {
    UpdateAppIconBasedOnIconName(localeCode, oldLocaleCode);
}

void UpdateAppIconBasedOnIconName(const std::string& iconName, const std::string& oldIconName) {
    auto& devices = platform::Devices::Get();
    const std::string shown = devices.store.preferences.GetString(shownIconKey);
    if (!AlternateIconNameIsMeaningfullyDifferent(shown, iconName) ||
        !AlternateIconNameIsMeaningfullyDifferent(oldIconName, iconName))
        return;
    devices.store.preferences.SetString(shownIconKey, iconName);
    devices.desk.Tell("SystemSheets.SetAlternateIcon", {{"name", iconName}});
}

} // namespace client
