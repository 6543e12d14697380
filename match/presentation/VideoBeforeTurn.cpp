#include "match/presentation/VideoBeforeTurn.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/board/MatchTimer.h"
#include "match/records/MatchResult.h"
#include "match/turn/TurnCard.h"
#include "match/turn/TurnRecords.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/AdOffers.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/RandomManager.h"
#include "state/Tuning.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

namespace {

constexpr auto source = "before-turn-rv";

/// Returns the amount, increased if the loaded video brings more revenue.
int Boosted(int amount) {
    constexpr double factors[] = {1, 1, 1.5, 2};
    return int(std::nearbyint(amount * factors[game::GetRVBoostLevel(*GameState::Player)]));
}

} // namespace

void VideoBeforeTurn::Describe(platform::Description& d) {
    d.Bind<&VideoBeforeTurn::StartGameRvBtn, &VideoBeforeTurn::rewardIcon, &VideoBeforeTurn::timeRewardLabel,
           &VideoBeforeTurn::rewardLabel, &VideoBeforeTurn::OnStartTurnRvClicked>();
}

void VideoBeforeTurn::UpdateFromMatch() {
    if (std::exchange(phase, Model().Phase()) == phase) return;
    isShown = IsTurnCardDue(Model()) && GameState::Player && IsOffered();
    StartGameRvBtn->SetActive(isShown);
    if (isShown) ShowRvBeforeTurn();
}

bool VideoBeforeTurn::IsOffered() const {
    auto& player = *GameState::Player;
    const Match& match = Model().Match();
    const bool isJourney = IsDuelJourneyMatch(match);
    const bool hasFtueTweaks = GetExperimentVariant(ExperimentNames::FtueTweaks01) >= 1;
    if (match.IsPractice && !isJourney && !hasFtueTweaks) return false;
    if (hasFtueTweaks && game::TotalTurnsAndFTUETurns(player) < 1) return false;
    if (isJourney && GetExperimentVariant(ExperimentNames::RvBeforeTurnDj) == 0) return false;
    if (!match.IsDuelMatch() && game::ShouldShowRvBeforeTurn(player, GameTime::Now()) &&
        game::FeatureHooks::IsRewardedVideoAvailable())
        return true;
    return game::Tuning(player).rv_before_turn().always_show_high_cpm() &&
           GetExperimentVariant(ExperimentNames::RvBeforeTurn) > 0 && game::FeatureHooks::IsHighCpmVideoAvailable();
}

void VideoBeforeTurn::ShowRvBeforeTurn() {
    const auto& tuning = game::Tuning(*GameState::Player).rv_before_turn();
    matchTimeOverride = Boosted(tuning.match_time_reward());
    timeRewardLabel->SetText(Loc::alize(game::General, "matchview_startturnsplash_seconds",
                                        {{"seconds", std::to_string(matchTimeOverride)}}));
    const bool rewardCoins = GameState::Player->Get<game::RandomManager>().RollInclusive(0, 100) < 51;
    reward = rewardCoins ? game::MakeGrant(game::ResourceGrant, game::KnownETs::Coins, Boosted(tuning.coins_reward()))
                         : game::MakeGrant(game::ExpiringResourceGrant, game::KnownETs::PowerUpHint,
                                           Boosted(tuning.tl_hint_reward()), tuning.tl_hint_time());
    rewardLabel->SetText(AmountText(reward.grant_amount()));
    SetIcon(rewardIcon, reward.grant_subject_id());
    isAccepted = false;
}

platform::DetachedTask<void> VideoBeforeTurn::DoRvBeforeTurn() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !isShown) co_return;
    const game::Grant offered = reward;
    const bool isForCoins = offered.grant_subject_id() == game::KnownETs::Coins;
    const auto& tuning = game::Tuning(*GameState::Player).rv_before_turn();
    const auto watchedVideo = co_await game::FeatureHooks::WatchRewardedVideo(
        {.Reason = source,
         .Placement = source,
         .RewardedCurrency = isForCoins ? "coins" : "hint",
         // Analytics get the basic amount. The reward itself is larger for some players, see Boosted().
         .RewardedAmount = isForCoins ? tuning.coins_reward() : tuning.tl_hint_reward(),
         .Reward = {game::CreateRewardGrantsCommand({offered}, game::GrantContextType::RvBeforeTurn)}});
    if (!watchedVideo) co_return;
    WrapErrors(FlyUpText::Play(offered));
    if (!node || !isShown) co_return; // the offer has ended meanwhile, but the player keeps the reward
    isAccepted = true;
    Part<MatchTimer>().SetTime(matchTimeOverride);
    Model().Turn().StartTurnTimeOverride = matchTimeOverride;
    watched();
}

void VideoBeforeTurn::EndOffer() {
    if (!std::exchange(isShown, false)) return;
    auto properties = Part<TurnRecords>().GetMatchProperties();
    properties[StatsProp::accepted] = isAccepted;
    properties[StatsProp::reward_type] = std::string(reward.grant_type() == game::ResourceGrant ? "coins" : "hint");
    Stats::Count(StatsAction::view_rv_before_turn, std::move(properties));
}

} // namespace client
