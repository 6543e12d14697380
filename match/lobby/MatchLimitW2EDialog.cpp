#include "match/lobby/MatchLimitW2EDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Json.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/streaks/StreakCommands.h"
#include "state/AdRevenue.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Payment.h"

namespace client {

using platform::Task;

namespace {

/// How much the player may play before he watches a video, as the makers have set it for all.
struct TurnLimits {
    bool isForMatches = false, isForTurns = false;
    int mostMatches = 10'000;
    struct Bucket {
        int Tenure = 0; // days of play
        int DailyTurnsThreshold = 0, Recharge = 0;
    };
    std::vector<Bucket> buckets;
};

TurnLimits ReadLimits() {
    const auto ads = ParseJsonObject(GameState::RawAdConfiguration.empty() ? "{}" : GameState::RawAdConfiguration);
    const json::object* game = ads ? SafeGetDict(*ads, "GameSpecific") : nullptr;
    if (!game) return {};
    TurnLimits limits{.isForMatches = SafeGetBool(*game, "RewardedVideoMaxMatchesEnabled"),
                      .isForTurns = SafeGetBool(*game, "RewardedVideoTurnLimitsEnabled"),
                      .mostMatches = SafeGetInt(*game, "RewardedVideoMaxMatches", 10'000)};
    const json::array* buckets = SafeGetList(*game, "RewardedVideoTurnLimits");
    for (const json::value& entry : buckets ? *buckets : json::array())
        if (entry.is_object() && SafeGetInt(entry.get_object(), "Tenure", -1) >= 0)
            limits.buckets.push_back({SafeGetInt(entry.get_object(), "Tenure"),
                                      SafeGetInt(entry.get_object(), "DailyTurnsThreshold"),
                                      SafeGetInt(entry.get_object(), "Recharge")});
    return limits;
}

/// The last one that the player has stayed long enough for.
std::optional<TurnLimits::Bucket> FindBucket() {
    const TurnLimits limits = ReadLimits();
    std::optional<TurnLimits::Bucket> found;
    for (const auto& bucket : limits.buckets)
        if (limits.isForTurns && bucket.Tenure <= GameState::Player->record.dau_count()) found = bucket;
    return found;
}

} // namespace

bool IsMatchLimitW2EHit() {
    const TurnLimits limits = ReadLimits();
    const GameMatchManager* matches = OnlineMatches();
    if (!limits.isForMatches || !matches || !game::FeatureHooks::IsRewardedVideoAvailable()) return false;
    const game::Player& player = GameState::Player->record;
    if (game::AreAdsDisabled(player) ||
        (player.has_ad_free_date() && game::ToTime(player.ad_free_date()) > GameTime::Now()))
        return false;
    const auto isOpen = [](const auto& entry) {
        return entry.second.has_save_state() && entry.second.status() != MatchStatus_Complete;
    };
    const int open = matches->CountActive() + int(std::ranges::count_if(player.practice_matches(), isOpen));
    return open >= limits.mostMatches && open < matches->Service().Me()->MatchLimit;
}

Task<bool> MatchLimitW2EDialog::Display() {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/MatchLimitW2EDialog";
    return ShowForAnswer(std::move(parameters));
}

void MatchLimitW2EDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&MatchLimitW2EDialog::OnWatchClicked>();
}

void MatchLimitW2EDialog::Show() { Stats::Count(StatsAction::game_limit_prompt); }

Task<void> MatchLimitW2EDialog::Watch() {
    const BusyScope busy(isWatching);
    if (!busy) co_return;
    Stats::Count(StatsAction::game_limit_watch);
    game::RewardedVideoOffer video{"match-limit", "match-limit", "match-limit-bypass", 1};
    if (const auto bucket = FindBucket())
        video.Reward = {game::CreateRechargeTurnsCommand(bucket->Recharge, bucket->DailyTurnsThreshold)};
    if (co_await game::FeatureHooks::WatchRewardedVideo(std::move(video))) CloseWith(true);
}

} // namespace client
