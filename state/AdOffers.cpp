#include "state/AdOffers.h"

#include "content/KnownETs.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PuzzleDates.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"
#include "state/Resources.h"
#include "state/Tuning.h"

namespace game {

namespace {

constexpr const char* turnsSinceVideoCounter =
    "rv_before_turn"; // name of the counter of turns since the last rewarded video
constexpr const char* coinVideosTodayFlag = "EOT_RV_DailyCount";

bool IsRvBeforeTurnOn(const LivePlayer& player) {
    return GetExperimentVariant(player, ExperimentNames::RvBeforeTurn) != 0;
}

} // namespace

const RvBeforeTurnOption* GetRvBeforeTurnTuning(const LivePlayer& player, Time now) {
    for (const RvBeforeTurnOption& option : Tuning(player).rv_before_turn().tuning_options())
        if (CheckRequirements(option.requirements(), player, now)) return &option;
    return nullptr;
}

int GetRVBoostLevel(const LivePlayer& player) {
    const auto cpm = FeatureHooks::GetCurrentRVCPM();
    if (!cpm || GetExperimentVariant(player, ExperimentNames::RvCpmRewardBoost01) < 1) return 0;
    return *cpm > 200 ? 3 : *cpm > 100 ? 2 : *cpm > 50 ? 1 : 0;
}

int GetITTBoostLevel(const LivePlayer& player) {
    const auto cpm = FeatureHooks::GetCurrentITTCPM();
    if (!cpm || GetExperimentVariant(player, ExperimentNames::IttCpmAggro01) < 1) return 0;
    return *cpm > 100 ? 3 : *cpm > 30 ? 2 : *cpm > 4 ? 0 : 1;
}

bool ShouldShowRvBeforeTurn(LivePlayer& player, Time now) {
    if (!IsRvBeforeTurnOn(player)) return false;
    if (const RvBeforeTurnOption* option = GetRvBeforeTurnTuning(player, now)) {
        const auto& days = player.record.rv_before_turn_per_day();
        const auto today = days.find(LocalDayNumber(now));
        const int shownToday = today == days.end() ? 0 : today->second;
        return shownToday < option->limit_per_day() &&
               player.Get<RandomManager>().RollExclusive(0, 100) < option->surface_chance_percent();
    }
    return GetCounterValue(player, turnsSinceVideoCounter) >= Tuning(player).rv_before_turn().trigger_amt();
}

bool CanWatchCoinVideo(const LivePlayer& player) {
    return GetFlag(player, coinVideosTodayFlag, 0) < Tuning(player).match_waiting_rv_daily_limit();
}

std::vector<PlayerCommand> CreateCoinVideoReward(const LivePlayer& player, int coins, const std::string& source) {
    return {CreateSetFlagCommand(coinVideosTodayFlag, std::max(0, GetFlag(player, coinVideosTodayFlag, 0)) + 1),
            CreateGrantResourceCommand(KnownETs::Coins, coins, source)};
}

void ResetRvBeforeTurnCounter(LivePlayer& player) { SetCounter(player, turnsSinceVideoCounter, 0); }
void IncRvBeforeTurnCounter(LivePlayer& player) {
    if (IsRvBeforeTurnOn(player)) IncrementCounter(player, turnsSinceVideoCounter);
}

} // namespace game
