#include "state/experiments/StableExperiments.h"

#include "app/ExperimentNames.h"
#include "platform/core/Log.h"
#include "platform/core/Time.h"

namespace game {

namespace {

using namespace std::chrono_literals;
namespace Names = ExperimentNames;

struct StableExperimentSettings {
    std::string_view ExperimentName;
    int Variant;
    Time LiveDate = EarliestTime;
};

constexpr StableExperimentSettings knownExperiments[] = {
    {Names::TestExperiment, 1, platform::StartOf(2020y / 11 / 15)},
    {Names::ConsentManagementPlatform, 1},
    {Names::OptimizeVideoAdsCpm01, 1},
    {Names::ApsRequestBanner, 1},
    {Names::VipAdInterstitial, 2},
    {Names::StarterPackPresentation01, 1},
    {Names::CoinEconomy01, 1},
    {Names::Ftue, 3, platform::StartOf(2022y / 2 / 3)},
    {Names::VipAdInterstitialFrequency, 1},
    {Names::LevelCreatorService, 1},
    {Names::GameAdBar, 1},
    {Names::FeatureLeagues, 1},
    {Names::ActiveMatch, 1},
    {Names::DtcPowerUps, 1},
    {Names::FeatureAchievements, 1},
    {Names::FeatureLeagueBooster, 1},
    {Names::FeatureSoloMode, 1},
    {Names::HighCpmGameboardRv, 1},
    {Names::HighCpmRouletteRv, 1},
    {Names::HighCpmRvs, 1},
    {Names::InviteFriends, 1},
    {Names::KeepStreak, 1},
    {Names::KeepStreakRv, 1},
    {Names::LtPowerup, 1},
    {Names::SecondChance, 1},
    {Names::SecondChanceRv, 1},
    {Names::SoloEvent, 1},
    {Names::DailyGoals, 2},
};

} // namespace

std::optional<int> StableVariant(const Player& player, std::string_view experimentName) {
    const auto* known = std::ranges::find(knownExperiments, experimentName, &StableExperimentSettings::ExperimentName);
    if (known == std::end(knownExperiments)) return std::nullopt;
    if (!player.has_install_date()) {
        logger.Error("Asked for a stable experiment but player had no install date");
        return std::nullopt;
    }
    if (known->LiveDate > ToTime(player.install_date())) return std::nullopt;
    return known->Variant;
}

} // namespace game
