// Time without ads: decides which players can buy it, and opens a prompt when it has ended.
#include "ads/offers/AdOffers.h"
#include "analytics/Stats.h"
#include "app/Environment.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/offers/OfferDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/subscriptions/Subscriptions.h"
#include "platform/devices/Devices.h"
#include "services/reporting/AdjustManager.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/Purchases.h"
#include "state/Requirements.h"

namespace client {

using platform::Task;

int GetAdFreeBundle() {
    switch (GetExperimentVariant(ExperimentNames::AdFreeBundle01)) {
    case 1: return KnownETs::AdFreeBundleVariant1;
    case 2: return KnownETs::AdFreeBundleVariant2;
    default: return KnownETs::AdFreeBundleVariant3;
    }
}

bool IsAdFreeBundleForSale() {
    const game::LivePlayer& player = *GameState::Player;
    const bool isHighRevenuePlayer = game::HasEverLoadedHighCPM(player) && Environment::Current->IsProduction();
    return !isHighRevenuePlayer && game::GetTotalLifetimeSpendCents(player) <= 0 && !game::IsSubscriber(player) &&
           game::CheckFeature(player, KnownETs::FeatureAdFreeBundle, GameTime::Now());
}

Task<bool> DisplayAdFreeBundle() {
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("see_offer");
    return OfferDialog::Display(GetAdFreeBundle(), Offers::AdFree, "planner");
}

bool CanDisplayAdFreeTimeUp() {
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    if (!Feature::IsUnlocked(KnownETs::FeatureAdFreeTimeUpPrompt) || game::AreAdsDisabled(player) ||
        IsAdFree(player, now) || !IsStoreLoaded())
        return false;
    // Ad-free time sets the flag to 1, and the first prompt after it sets the flag to 2. For 24 hours from then on, the
    // prompt may be shown again.
    const int promptState = game::GetFlag(player, game::Flag_AdFreePrompt, -1);
    const auto promptEnd = game::TryGetTimerDateTime(player, "ad_free_prompt_over");
    return promptState > 0 && !(promptState == 2 && promptEnd && now > *promptEnd);
}

/// Returns which kind of ad-free time has ended, for analytics: time that the player bought, or a subscription.
static std::string GetEndedAdFreeType(const game::Player& player) {
    const auto end = player.has_ad_free_date() ? game::ToTime(player.ad_free_date()) : platform::EarliestTime;
    const bool isSubscription =
        std::ranges::any_of(platform::Devices::Get().products.Subscriptions(),
                            [end](const auto& subscription) { return subscription.endsAt > end; });
    return isSubscription ? "subscription_ended" : "iap_no_ads_ended";
}

Task<bool> DisplayAdFreeTimeUp() {
    if (game::GetFlag(*GameState::Player, game::Flag_AdFreePrompt, 0) == 1)
        WrapErrors(EnqueueTogether(
            {game::CreateSetTimerCommand("ad_free_prompt_over", GameTime::Now() + std::chrono::hours(24)),
             game::CreateSetFlagCommand(game::Flag_AdFreePrompt, 2)}));
    const std::string endedType = GetEndedAdFreeType(*GameState::Player);
    const bool isSubscription = GetExperimentVariant(ExperimentNames::AdFreeTimeUp) == 2;
    bool isBought = false;
    if (isSubscription)
        isBought = co_await BeginSubscriptionSignup();
    else
        isBought = co_await OfferDialog::Display(KnownETs::IapAdFreeTimeUpBundle, Offers::AdFreeTimeUp);
    Stats::Count(StatsAction::view_extend_no_ads_bundle,
                 {{StatsProp::type, std::string(isSubscription ? "subscription" : "bundle")},
                  {StatsProp::accepted, isBought},
                  {StatsProp::trigger, endedType}});
    co_return isBought;
}

} // namespace client
