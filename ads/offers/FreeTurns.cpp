// When the player has used up the day's free turns, offers more turns for a video.
#include "ads/network/TurnLimit.h"
#include "ads/offers/AdOfferDialog.h"
#include "ads/offers/AdOffers.h"
#include "ads/videos/AdMediationManager.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "match/streaks/StreakCommands.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

platform::DetachedTask<bool> WatchVideoForTurns(TurnLimitBucket bucket) {
    game::RewardedVideoOffer video{"turn-count-expired", "turn-count-expired", "extra-turns", bucket.Recharge};
    video.Reward = {game::CreateRechargeTurnsCommand(bucket.Recharge, bucket.DailyTurnsThreshold)};
    co_return bool(co_await game::FeatureHooks::WatchRewardedVideo(std::move(video)));
}

std::string GetOfferText(const TurnLimitResult& limit) {
    const TurnLimitBucket& bucket = *limit.BucketApplied;
    std::string text = limit.ShowTurnCount ? Loc::alize(game::General, "free_turns_body_count",
                                                        {{"count", std::to_string(bucket.Recharge)}})
                                           : Loc::alize(game::General, "free_turns_body");
    if (!GameConstants::IsReleaseBuild)
        text += fmt::format("\n{} Days Tenure, {} Threshold, {} Recharge", bucket.Tenure, bucket.DailyTurnsThreshold,
                            bucket.Recharge);
    return text;
}

} // namespace

Task<bool> OfferFreeTurnsIfNeeded() {
    GameState::DidSeeTurnExpired = false;
    if (!GameState::Player || !ServiceLocator::Ads) co_return true;
    const auto limit = ServiceLocator::Ads->turnLimits.GetRewardedTurnVideoLimit(*GameState::Player, GameTime::Now());
    if (!limit.ViewRequired) co_return true;
    // Makes the game schedule a notification for when the player has free turns again.
    GameState::DidSeeTurnExpired = true;
    const TurnLimitBucket bucket = *limit.BucketApplied;
    const std::string choice = co_await AdOfferDialog::Display(
        {.Title = Loc::alize(game::General, "free_turns_title"),
         .Body = GetOfferText(limit),
         .Choices = {{.Name = "rv",
                      .Caption = Loc::alize(game::General, "watch_video"),
                      .Choose = [bucket]() -> Task<bool> { return WatchVideoForTurns(bucket); }}},
         .Picture = "Art/Prizes/Cinema",
         .End = limit.ResetTime,
         .EndTextKey = "free_turns_back_in",
         .IsSystemDialog = false});
    if (choice.empty()) co_return false;
    if (choice == AdOfferDialog::EndedResult) WrapErrors(Enqueue(game::CreateResetTurnsCommand()));
    GameState::DidSeeTurnExpired = false;
    co_return true;
}

} // namespace client
