#include "ads/ladder/AdLadderDialog.h"
#include "ads/offers/AdOffers.h"
#include "ads/offers/TrackingPrompts.h"
#include "ads/planner/InterstitialPlanner.h"
#include "ads/videos/AdPlateDialog.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "lobby/home/LobbyScene.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {

namespace {

using PlannedAd = std::shared_ptr<const InterstitialResult>;

/// Uses up the player's free turns and starts a match, which opens the offer of more turns.
platform::Task<void> ShowFreeTurnsOffer() {
    GameState::Player->record.set_rv_daily_turns(99);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).PlayNewMatch("sample");
}

using Variants = std::map<std::string, int>;
/// Returns a function that assigns the sample's player to these variants of experiments.
auto WithExperiments(Variants variants) {
    return [variants](game::LivePlayer& player) {
        for (const auto& [name, variant] : variants) (*player.record.mutable_experiment_overrides())[name] = variant;
    };
}
void SetClaimedSteps(game::LivePlayer& player, int steps) {
    auto& state = (*player.record.mutable_ad_ladders())[KnownETs::FeatureW2ELadder];
    *state.mutable_begin_claim_time() = game::ToTimestamp(platform::UtcClock::now() - std::chrono::hours(3));
    state.set_current_tier(steps);
}
auto OpenLadder(const char* layout) {
    return [layout] { return AdLadderDialog::Display(KnownETs::FeatureW2ELadder, layout); };
}
const PlannedAd sampleAd = std::make_shared<const InterstitialResult>();

const Samples adSamples(
    "ads",
    {{"AdPlateDialog", [] { return AdPlateDialog::Display(true); }},
     {"AdPlateDialogBreak", [] { return AdPlateDialog::Display(false); }},
     {"AdLadderDialog", OpenLadder(AdLadderDialog::ListLayout), [](auto& player) { SetClaimedSteps(player, 2); }},
     {"AdLadderDialogNew", OpenLadder(AdLadderDialog::ListLayout)},
     {"ShopAdLadderDialog", OpenLadder(AdLadderDialog::GiftLayout), [](auto& player) { SetClaimedSteps(player, 2); }},
     {"ShopAdLadderDialogDone", OpenLadder(AdLadderDialog::GiftLayout),
      [](auto& player) { SetClaimedSteps(player, 5); }},
     {"LowCoinsVideo", &DisplayLowCoinsVideo},
     {"LowCoinsPackage", [] { return DisplayLowCoins(KnownETs::LowCoinsPayerDialog); }},
     {"RVOffer01", [] { return DisplayRVOffer(1); }},
     {"RVOffer02", [] { return DisplayRVOffer(2); }},
     {"W2EPrompt", &DisplayW2EPrompt},
     {"VipOffer", [] { return DisplayVipOffer(sampleAd); }},
     {"VipRvOffer", [] { return DisplayVipRvOffer(sampleAd); }},
     {"TiredOfAds", &DisplayTiredOfAds, WithExperiments({{"tired_of_ads", 1}})},
     {"TiredOfAdsProduct", &DisplayTiredOfAds, WithExperiments({{"tired_of_ads", 2}})},
     {"FreeTurns", &ShowFreeTurnsOffer, WithExperiments({{"turns_rv", 3}})},
     {"TrackingPrompt", [] { return DoAttPrompt("sample"); }},
     {"TrackingReminder", &DisplayAttReminder, WithExperiments({{"feature_incentivized_idfa", 1}})},
     {"AdFreeBundle", &DisplayAdFreeBundle},
     {"AdFreeTimeUp", &DisplayAdFreeTimeUp}});

} // namespace

} // namespace client
