#include "match/lobby/MatchLimitW2EDialog.h"

#include "ads/videos/AdMediationManager.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/streaks/StreakCommands.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/AdRevenue.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"

namespace client {

using platform::Task;

bool IsMatchLimitW2EHit() {
    const GameMatchManager* matches = OnlineMatches();
    const auto maxMatches = ServiceLocator::Ads ? ServiceLocator::Ads->turnLimits.MaxFreeMatches() : std::nullopt;
    if (!maxMatches || !matches || !matches->Service().Me() || !game::FeatureHooks::IsRewardedVideoAvailable())
        return false;
    const game::Player& player = GameState::Player->record;
    if (game::AreAdsDisabled(player) || IsAdFree(player, GameTime::Now())) return false;
    const auto isUnfinished = [](const auto& entry) {
        return entry.second.has_save_state() && entry.second.status() != MatchStatus_Complete;
    };
    const int openMatches =
        matches->CountUnfinishedMatches() + int(std::ranges::count_if(player.practice_matches(), isUnfinished));
    return openMatches >= *maxMatches && openMatches < matches->Service().Me()->MatchLimit;
}

Task<bool> MatchLimitW2EDialog::Display() { return ShowForAnswer<bool>("UI/Dialogs/MatchLimitW2EDialog"); }

void MatchLimitW2EDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&MatchLimitW2EDialog::OnWatchClicked>();
}

void MatchLimitW2EDialog::Show() { Stats::Count(StatsAction::game_limit_prompt); }

Task<void> MatchLimitW2EDialog::Watch() {
    const ReentrancyGuard guard(isWatching);
    if (!guard) co_return;
    Stats::Count(StatsAction::game_limit_watch);
    game::RewardedVideoOffer video{"match-limit", "match-limit", "match-limit-bypass", 1};
    const auto limit = ServiceLocator::Ads->turnLimits.GetRewardedTurnVideoLimit(*GameState::Player, GameTime::Now());
    if (const auto& bucket = limit.BucketApplied)
        video.Reward = {game::CreateRechargeTurnsCommand(bucket->Recharge, bucket->DailyTurnsThreshold)};
    if (co_await game::FeatureHooks::WatchRewardedVideo(std::move(video))) CloseWith(true);
}

} // namespace client
