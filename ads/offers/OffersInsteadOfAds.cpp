// Offers that open instead of an ad, or after one.
#include "ads/offers/AdOfferDialog.h"
#include "ads/offers/AdOffers.h"
#include "ads/planner/InterstitialPlanner.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/subscriptions/SubscriptionDialogs.h"
#include "economy/subscriptions/Subscriptions.h"
#include "economy/subscriptions/SubscriptionSignupDialog.h"
#include "state/AdRevenue.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"

namespace client {

using platform::DetachedTask;
using platform::Task;
using Ad = std::shared_ptr<const InterstitialResult>;

namespace {

// --- Instead of an ad

constexpr const char *seeAd = "ad", *subscribe = "subscribe", *watchVideo = "rv";

AdChoice CreateVideoChoiceWithAdFreeTime() {
    const auto adFreeTime = game::MakeGrant(game::ExtendAdFreeGrant, 0, 3); // gives 3 minutes without ads
    return CreateVideoChoice("vip_ad_interstitial", {CreateCoinGrant(10), adFreeTime},
                             game::GrantContextType::VipAdInterstitialRV);
}

/// Returns the id of the bundle to offer; 0 to offer the subscription instead. Players in an experiment get the bundle
/// at every fourth call, if the store is loaded.
int ChooseNextVipBundle() {
    constexpr const char* seenCounter = "vip_interstitial_seen";
    constexpr int bundles[] = {0, KnownETs::VipIapBundleVariant1, KnownETs::VipIapBundleVariant2,
                               KnownETs::VipIapBundleVariant3};
    const int variant = GetExperimentVariant(ExperimentNames::VipIapBundle),
              seenCount = game::GetCounterValue(*GameState::Player, seenCounter);
    if (variant <= 0) return 0;
    const bool isDue = seenCount >= 3;
    WrapErrors(Enqueue(game::CreateSetCounterCommand(seenCounter, isDue ? 0 : seenCount + 1)));
    return isDue && variant < std::ssize(bundles) && IsStoreLoaded() ? bundles[variant] : 0;
}

/// Returns a choice that leads to the subscriptions. If the store is loaded, the button shows the monthly price.
AdChoice CreateSubscriptionLinkChoice() {
    AdChoice choice = CreateClosingChoice(subscribe, "ad_offer_subscribe", AdChoice::ButtonStyle::Secondary);
    if (IsStoreLoaded())
        choice.Caption =
            Loc::alize(game::General, "vip_offer_subscribe",
                       {{"price", SubscriptionDialogUtils::GetPromoText(GetOfferedSubscriptions().Monthly)}});
    return choice;
}

Task<std::string> OfferInsteadOfAd(std::vector<AdChoice> choices) {
    return AdOfferDialog::Display({.Title = Loc::alize(game::General, "vip_offer_title"),
                                   .Body = Loc::alize(game::General, "vip_offer_body"),
                                   .Choices = std::move(choices),
                                   .CloseButtonTiming = AdOffer::CloseButton::Never});
}

// --- After an ad

DetachedTask<bool> Subscribe(int productEtid) {
    const PurchaseResult purchase = co_await PurchaseSubscription(productEtid, "tired_of_ads");
    if (!purchase) {
        if (purchase.IsExplained) co_return false;
        co_await AlertDialog::Display(Loc::alize(game::General, "tired_of_ads_alert_title"),
                                      Loc::alize(game::General, "tired_of_ads_alert_body"), {}, true);
        co_return false;
    }
    co_await SubscriptionCelebrationSplash::Display(true);
    co_await GrantSubscriberRewards(true);
    co_return true;
}

AdChoice CreateSubscriptionChoice(int productEtid) {
    return {.Name = subscribe,
            .Caption = Loc::alize(game::General, "ad_offer_subscribe"),
            .Choose = [productEtid]() -> Task<bool> { return Subscribe(productEtid); }};
}

/// Returns a text such as "3 days free, then $2.99/week".
std::string GetWeeklyPriceText(int productEtid) {
    const auto* product = ET::Find<game::IAPComponent>(productEtid);
    const int freeDays = product ? product->free_promotion_duration_days() : 0;
    const std::string price = SubscriptionDialogUtils::GetPromoText(productEtid);
    if (freeDays < 1) return price;
    return Loc::alize(game::IAPLocalizationSheet, "vip_period_v1", {{"days", std::to_string(freeDays)}}) + " " + price;
}

/// Returns a text such as "3 days without ads for $2.99".
std::string GetAdFreeDaysText(int productEtid) {
    constexpr float minutesPerDay = 24 * 60;
    int minutes = 0;
    if (const auto* product = ET::Find<game::IAPComponent>(productEtid))
        for (const game::Grant& grant : product->grants())
            if (grant.grant_type() == game::ExtendAdFreeGrant) minutes = grant.grant_amount();
    return Loc::alize(game::General, "iap_price_days",
                      {{"price", ServiceLocator::IapManager->PriceText(productEtid)},
                       {"num", std::to_string(std::lrint(float(minutes) / minutesPerDay))}});
}

} // namespace

Task<bool> DisplayVipOffer(Ad ad) {
    const int bundle = ChooseNextVipBundle();
    std::vector<AdChoice> choices;
    if (game::FeatureHooks::IsRewardedVideoAvailable()) choices.push_back(CreateVideoChoiceWithAdFreeTime());
    if (bundle && GetExperimentVariant(ExperimentNames::VipAdInterstitial03) != 1)
        choices.push_back(CreateProductChoice(bundle, "vip_ad_interstitial"));
    else
        choices.push_back(CreateSubscriptionLinkChoice());
    choices.push_back(CreateClosingChoice(seeAd, "ad_offer_see_ad", AdChoice::ButtonStyle::Plain));
    std::string choice = co_await OfferInsteadOfAd(std::move(choices));
    if (choice == subscribe && !co_await BeginSubscriptionSignup())
        choice = seeAd; // a player who decides not to subscribe sees the ad
    if (!choice.empty())
        Stats::Count(StatsAction::view_vip_popup,
                     {{StatsProp::choice, choice},
                      {StatsProp::variant, GetExperimentVariant(ExperimentNames::VipAdInterstitial02)}});
    if (choice == seeAd) co_await DisplayPlanned(*ad);
    co_return choice == watchVideo || choice == subscribe;
}

Task<bool> DisplayVipRvOffer(Ad ad) {
    std::vector<AdChoice> choices;
    if (game::FeatureHooks::IsRewardedVideoAvailable()) choices.push_back(CreateVideoChoiceWithAdFreeTime());
    choices.push_back(CreateClosingChoice("interstitial", "ad_offer_see_ad", AdChoice::ButtonStyle::Plain));
    const std::string choice = co_await OfferInsteadOfAd(std::move(choices));
    if (!choice.empty()) Stats::Count(StatsAction::view_vip_rv_popup, {{StatsProp::choice, choice}});
    if (choice == "interstitial") co_await DisplayPlanned(*ad);
    co_return choice == watchVideo;
}

Task<bool> DisplayTiredOfAds() {
    const auto subscriptions = GetOfferedSubscriptions();
    AdOffer offer{.Title = Loc::alize(game::General, "tired_of_ads_title"), .Body = {}, .Choices = {}};
    switch (GetExperimentVariant(ExperimentNames::TiredOfAds)) {
    case 1:
        offer.Body = Loc::alize(game::General, "tired_of_ads_month",
                                {{"price", SubscriptionDialogUtils::GetPromoText(subscriptions.Monthly)}});
        offer.Choices = {CreateSubscriptionChoice(subscriptions.Monthly)};
        break;
    case 2:
        offer.Body = GetAdFreeDaysText(KnownETs::IapTiredOfAds);
        offer.Choices = {CreateProductChoice(KnownETs::IapTiredOfAds, "tired_of_ads")};
        break;
    case 3:
        offer.Body = GetWeeklyPriceText(subscriptions.Weekly);
        offer.Choices = {CreateSubscriptionChoice(subscriptions.Weekly)};
        break;
    default: co_return false;
    }
    offer.Picture = "Art/Icons/AdFree";
    // A pending purchase may complete meanwhile.
    offer.IsOver = [] { return !game::SeesAds(*GameState::Player, GameTime::Now()); };
    co_await AdOfferDialog::Display(std::move(offer));
    co_return true;
}

} // namespace client
