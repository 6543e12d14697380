#include "state/UniversalGameConfiguration.h"

#include "app/ServiceLocator.h"
#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "state/RemoteConfigurationManager.h"

namespace client {

namespace {

using Configuration = UniversalGameConfiguration;

/// Keys of the settings. The remote configuration uses the same keys to override them.
constexpr std::pair<std::string_view, int Configuration::*> keys[] = {
    {"UGC_IttUnlockSeconds", &Configuration::UgcIttUnlockSeconds},
    {"UGC_IttFrequencySeconds", &Configuration::UgcIttFrequencySeconds},
    {"UGC_RvUnlockSeconds", &Configuration::UgcRvUnlockSeconds},
    {"UGC_BannerUnlockSeconds", &Configuration::UgcBannerUnlockSeconds},
    {"UGC_HardCurrencyStartingValue", &Configuration::UgcHardCurrencyStartingValue},
    {"UGC_Powerup1Cost", &Configuration::UgcPowerupCost1},
    {"UGC_Powerup2Cost", &Configuration::UgcPowerupCost2},
    {"UGC_Powerup3Cost", &Configuration::UgcPowerupCost3},
    {"UGC_Powerup4Cost", &Configuration::UgcPowerupCost4},
};

} // namespace

std::optional<UniversalGameConfiguration> UniversalGameConfiguration::Parse(std::string_view rawConfig) {
    const auto dictionary = ParseJsonObject(rawConfig);
    if (!dictionary) {
        logger.Error("Failed to parse UGC - empty");
        return {};
    }
    UniversalGameConfiguration configuration;
    for (const auto& [key, field] : keys) configuration.*field = SafeGetInt(*dictionary, key);
    configuration.UGC_ExtendedConfig = SafeGetString(*dictionary, "UGC_ExtendedConfig");
    return configuration;
}

int UniversalGameConfigurationManager::Value(int Configuration::* field) const {
    const auto* key = std::ranges::find(keys, field, [](const auto& entry) { return entry.second; });
    const auto& remote = ServiceLocator::RemoteConfiguration;
    const int value = remote ? remote->GetInt(key->first) : 0;
    return value >= 1 ? value : configuration.value().*field;
}

int UniversalGameConfigurationManager::ITTUnlockSeconds() const { return Value(&Configuration::UgcIttUnlockSeconds); }
int UniversalGameConfigurationManager::ITTFrequencySeconds() const {
    return Value(&Configuration::UgcIttFrequencySeconds);
}
int UniversalGameConfigurationManager::RVUnlockSeconds() const { return Value(&Configuration::UgcRvUnlockSeconds); }
int UniversalGameConfigurationManager::BannerUnlockSeconds() const {
    return Value(&Configuration::UgcBannerUnlockSeconds);
}
int UniversalGameConfigurationManager::HardCurrencyStartingValue() const {
    return Value(&Configuration::UgcHardCurrencyStartingValue);
}
int UniversalGameConfigurationManager::PowerupCost1() const { return Value(&Configuration::UgcPowerupCost1); }
int UniversalGameConfigurationManager::PowerupCost2() const { return Value(&Configuration::UgcPowerupCost2); }
int UniversalGameConfigurationManager::PowerupCost3() const { return Value(&Configuration::UgcPowerupCost3); }
int UniversalGameConfigurationManager::PowerupCost4() const { return Value(&Configuration::UgcPowerupCost4); }

} // namespace client
