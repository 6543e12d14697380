#include "app/AppIconManager.h"

#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"

namespace client {

namespace {

bool AlternateIconNameIsMeaningfullyDifferent(const std::string& oldIconName, const std::string& iconName) {
    logger.Info("Checking if icons are meaningfully different, existing icon: {} new icon: {}", oldIconName, iconName);
    if (oldIconName != iconName) {
        logger.Info("icons are meaningfully different");
        return true;
    }
    logger.Info("icons are the same{}", iconName.empty() ? ", both empty" : "");
    return false;
}

} // namespace

void UpdateAppIconBasedOnLocale(const std::string& localeCode, const std::string& oldLocaleCode) {
    UpdateAppIconBasedOnIconName(localeCode, oldLocaleCode);
}

void UpdateAppIconBasedOnIconName(const std::string& iconName, const std::string& oldIconName) {
    auto& systemServices = platform::Devices::Get().systemServices;
    if (AlternateIconNameIsMeaningfullyDifferent(systemServices.AlternateIcon(), iconName) &&
        AlternateIconNameIsMeaningfullyDifferent(oldIconName, iconName))
        systemServices.SetAlternateIcon(iconName);
}

} // namespace client
