#include "ads/videos/RewardedVideo.h"

#include "ads/network/AdRecords.h"
#include "ads/videos/AdBreakLoadingScreen.h"
#include "ads/videos/AdCoverScope.h"
#include "ads/videos/AdMediationManager.h"
#include "ads/videos/AdPlateDialog.h"
#include "app/Environment.h"
#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "simulation/VideoReward.h"
#include "state/AdOffers.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/PuzzleDates.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/Payment.h"

namespace game {

PlayerCommand CreateLogRewardedVideoSeenCommand(std::string source) {
    LogRewardedVideoSeenCommand payload;
    payload.set_source(std::move(source));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const LogRewardedVideoSeenCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    if (player.has_player_history())
        player.mutable_player_history()->set_rvs_seen(player.player_history().rvs_seen() + 1);
    ResetRvBeforeTurnCounter(scope.player);
    if (command.source() == "before-turn-rv") {
        auto& days = *player.mutable_rv_before_turn_per_day();
        const int today = LocalDayNumber(scope.now);
        const int videosToday = days.contains(today) ? days.at(today) : 0;
        days.clear();
        days[today] = videosToday + 1;
    }
    *player.mutable_ads_last_rv_timestamp() = ToTimestamp(scope.now);
    return OkResult();
}

void AddVideoCommands(CommandTable& commands) { commands.Add<LogRewardedVideoSeenCommand>(SavePolicy::Deferred); }

} // namespace game

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

/// In test environments, shows a dialog instead of the video. The tester chooses there whether the video succeeds.
DetachedTask<VideoAdDisplayResult> SimulateVideo(AdDisplayRequest request, std::string reason) {
    Trace::LogOnce("Showed Simulated Rewarded " + reason);
    const int watchedCount = game::GetFlag(*GameState::Player, game::Flag_WatchedRV, 0);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(game::Flag_WatchedRV, watchedCount + 1)));
    const bool wasWatched = co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, "Simulated Reward Video",
                                                            std::move(reason), "Claim Reward", "Cancel", true);
    VideoAdDisplayResult result{
        .ShownSuccessfully = true, .FinishedSuccessfully = true, .ShouldReward = wasWatched, .ViewId = request.ViewId};
    if (wasWatched) result.Given = (co_await GiveVideoReward({.Reward = std::move(request.Reward)})).Given;
    co_return result;
}

void TraceOutcome(const VideoAdDisplayResult& result) {
    const char* description = result.ShouldReward        ? "Successfully"
                              : result.DidTimeOut        ? "Unsuccessfully - Timed out"
                              : result.ShownSuccessfully ? "Unsuccessfully - But ad was shown"
                                                         : nullptr;
    if (description) Trace::Log(fmt::format("Finished Rewarded Ad {}", description));
}

void LogOutcome(StatsProps properties, const VideoAdDisplayResult& result) {
    AddProperties(properties, result);
    if (result.FinishedSuccessfully) {
        properties[StatsProp::faux_itt_rv] = result.IsRvFauxItt && !result.IsRvFauxIttHighCPM;
        properties[StatsProp::faux_itt_hcpm_rv] = result.IsRvFauxIttHighCPM;
    }
    Stats::Count(result.FinishedSuccessfully ? StatsAction::rewarded_impression : StatsAction::rewarded_failed,
                 std::move(properties));
}

} // namespace

DetachedTask<game::WatchedVideo> WatchRewardedVideo(game::RewardedVideoOffer offer) {
    const auto ads = ServiceLocator::Ads;
    const PaymentScope paymentScope;
    // Ignores a double tap, and a tap while another ad is shown.
    if (!paymentScope || !ads || ads->IsBusy()) co_return game::WatchedVideo();
    Trace::LogOnce("Displayed Rewarded Video");
    AdDisplayRequest request{.Trigger = offer.Placement, .Reward = std::move(offer.Reward)};
    StatsProps properties{{StatsProp::placement, offer.Placement},
                          {StatsProp::ad_id, request.ViewId},
                          {StatsProp::prompt_reason, offer.Reason}};
    if (!offer.RewardedCurrency.empty()) properties[StatsProp::reward_type] = offer.RewardedCurrency;
    if (offer.RewardedAmount > 0) properties[StatsProp::reward_count] = offer.RewardedAmount;
    Stats::Count(StatsAction::rewarded_attempt_to_show, properties);
    WrapErrors(Enqueue(game::CreateLogRewardedVideoSeenCommand(offer.Placement)));

    VideoAdDisplayResult result;
    if (Environment::Current && Environment::Current->DoSimulatedAds()) {
        result = co_await SimulateVideo(std::move(request), std::move(offer.Reason));
    } else {
        const AdCoverScope coverScope;
        result = co_await ads->DisplayRewardedVideo(std::move(request));
        TraceOutcome(result);
    }
    LogOutcome(std::move(properties), result);
    if (result.ShouldReward)
        WrapErrors(game::FeatureHooks::ScoreAchievements(game::WatchRV, {}));
    else if (!result.ShownSuccessfully)
        WrapErrors(AlertDialog::DisplayFailure(Loc::alize(game::General, "ad_failed_title"),
                                               Loc::alize(game::General, "ad_failed_body"), {}, true));
    co_return game::WatchedVideo{result.ShouldReward, std::move(result.Given)};
}

void RegisterVideos(Features& features) {
    game::AddVideoCommands(*features.commands);
    game::AddAdRecordCommands(*features.commands);
    features.At(LifecycleEvent::EveryFrame, [] {
        if (ServiceLocator::Ads) ServiceLocator::Ads->Update();
    });
    features.Layout<AdPlateDialog>("UI/Dialogs/AdPlateDialog");
    features.Layout<AdBreakLoadingScreen>(AdBreakLoadingScreen::Asset);
    game::FeatureHooks::IsRewardedVideoAvailable = [] {
        return ServiceLocator::Ads && ServiceLocator::Ads->IsRewardedVideoAvailable();
    };
    game::FeatureHooks::IsHighCpmVideoAvailable = [] {
        return ServiceLocator::Ads && ServiceLocator::Ads->IsHighCPMRewardedAdSlotReady();
    };
    game::FeatureHooks::IsHighlyActive = [] {
        const auto& ads = ServiceLocator::Ads;
        return ads && GameState::Player &&
               ads->frequency.GetProgressionLevel(GameState::Player->record) == PlayLevel::High;
    };
    game::FeatureHooks::IsInterstitialReady = [] {
        return ServiceLocator::Ads && ServiceLocator::Ads->IsInterstitialReady();
    };
    game::FeatureHooks::GetCurrentRVCPM = [] {
        return ServiceLocator::Ads ? ServiceLocator::Ads->GetCurrentRVCPM() : game::FeatureHooks::Cpm();
    };
    game::FeatureHooks::GetCurrentITTCPM = [] {
        return ServiceLocator::Ads ? ServiceLocator::Ads->GetCurrentITTCPM() : game::FeatureHooks::Cpm();
    };
    game::FeatureHooks::WatchRewardedVideo = [](game::RewardedVideoOffer offer) -> Task<game::WatchedVideo> {
        co_return co_await WatchRewardedVideo(std::move(offer));
    };
}

} // namespace client
