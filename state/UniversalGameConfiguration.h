#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace client {

/// Settings from the service for prices, ads and the starting balance. They apply only to players in the experiment
/// "universal_game_configuration".
struct UniversalGameConfiguration {
    int UgcIttUnlockSeconds = 0;
    int UgcIttFrequencySeconds = 0;
    int UgcRvUnlockSeconds = 0;
    int UgcBannerUnlockSeconds = 0;
    int UgcHardCurrencyStartingValue = 0;
    int UgcPowerupCost1 = 0; // price of the power-up "swap", in coins
    int UgcPowerupCost2 = 0; // price of the power-up "hint", in coins
    int UgcPowerupCost3 = 0; // price of the power-up "time extension", in coins
    int UgcPowerupCost4 = 0; // price of the power-up "super swap", in coins
    std::string UGC_ExtendedConfig;

    /// Parses the settings. Logs an error and returns none if the text is not a JSON object.
    static std::optional<UniversalGameConfiguration> Parse(std::string_view rawConfig);
};

/// Provides the settings in UniversalGameConfiguration. If the remote configuration has a value of 1 or more for a key,
/// that value overrides the setting.
class UniversalGameConfigurationManager {
public:
    void Init(std::string_view rawConfig) { configuration = UniversalGameConfiguration::Parse(rawConfig); }

    /// Whether the settings apply to a player who has this variant of the experiment "universal_game_configuration".
    bool IsEnabledForVariant(int variant) const { return configuration && variant > 0; }

    // --- Call these only if IsEnabledForVariant returns true.
    int ITTUnlockSeconds() const;
    int ITTFrequencySeconds() const;
    int RVUnlockSeconds() const;
    int BannerUnlockSeconds() const;
    int HardCurrencyStartingValue() const;
    int PowerupCost1() const;
    int PowerupCost2() const;
    int PowerupCost3() const;
    int PowerupCost4() const;

private:
    int Value(int UniversalGameConfiguration::* field) const;

    std::optional<UniversalGameConfiguration> configuration;
};

} // namespace client
