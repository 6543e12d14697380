#include "economy/subscriptions/Subscriptions.h"

#include "ads/offers/AdsFreeHUDButton.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticPrompts.h"
#include "economy/due_rewards/DueRewards.h"
#include "economy/offers/OfferCarouselItem.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/subscriptions/SubscriptionDialogs.h"
#include "economy/subscriptions/SubscriptionShopItem.h"
#include "economy/subscriptions/SubscriptionSignupDialog.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "services/reporting/AdjustManager.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/Requirements.h"
#include "state/SubscriberRewards.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/Reminders.h"

namespace game {

PlayerCommand CreateClaimSubscriberRewardsCommand(int cycleCount) {
    ClaimSubscriberRewardsCommand payload;
    payload.set_cycle_count(cycleCount);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimSubscriberRewardsCommand& command, CommandScope& scope) {
    const auto due = CheckForSubscriberGrants(scope.player, scope.now);
    if (!due) {
        logger.Error("No subscriber rewards are due");
        return OkResult();
    }
    if (command.cycle_count() > due->GrantCount)
        logger.Error("{} cycles were claimed, {} are due", command.cycle_count(), due->GrantCount);
    GrantList grants;
    grants.Assign(due->Grants.begin(), due->Grants.end());
    const GrantResult grantResult =
        ProcessGrants(scope.player, grants, scope.now, scope.CreateContext(GrantContextType::Subscription));
    ApplySubscriberRewards(scope.player, due->GrantCount, scope.now);
    ClaimSubscriberRewardsResult result;
    result.mutable_grants()->Assign(grantResult.AllGrants.begin(), grantResult.AllGrants.end());
    return OkResult(std::move(result));
}

void AddSubscriptionCommands(CommandTable& commands) { commands.Add<ClaimSubscriberRewardsCommand>(); }

} // namespace game

namespace client {

namespace {

bool isClaimingRewards = false;

void UpdateSubscriber() {
    static platform::Seconds lastCheck{0};
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (std::abs((now - lastCheck).count()) < 1) return;
    lastCheck = now;
    if (!GameState::Player) return;
    const game::LivePlayer& player = *GameState::Player;
    if (game::CheckForSubscriberGrants(player, GameTime::Now())) HomeEntries::Get().promptBecameDue();
    if (game::StoredAdFreeMinutes(player) > 0 && IsStoreLoaded() && !game::IsSubscriber(player))
        WrapErrors(EnqueueTogether(game::CreateStartStoredAdFreeTimeCommands(player)));
}

bool ShouldShowAdFreeButton() {
    if (!GameState::Player || !IsStoreLoaded() || !Feature::IsUnlocked(game::KnownETs::InterstitialAdEtid))
        return false;
    // Hides the button while the card on the home screen offers the same subscription, unless the player is already
    // free of ads.
    return CurrentOfferCard() != OfferCard::Subscription || IsAdFree(*GameState::Player, GameTime::Now());
}

} // namespace

OfferedSubscriptions GetOfferedSubscriptions() {
    constexpr struct {
        int variant, weekly, monthly, annual, multiplier;
    } offers[] = {{1, 21, 22, 23, 5}, {2, 18, 19, 20, 3}, {3, 15, 24, 25, 7}, {4, 18, 19, 23, 3}, {6, 27, 19, 20, 3}},
      defaultOffer{0, 18, 19, 20, 7};
    const int variant = GetExperimentVariant(ExperimentNames::SubscriptionOfferVariant01);
    const auto* offer = std::ranges::find(offers, variant, [](const auto& o) { return o.variant; });
    if (offer == std::end(offers)) offer = &defaultOffer;
    const auto find = [](int number) {
        const std::string name = fmt::format("e_iap_subscription_{}", number);
        const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
        return record ? record->entity_template_id() : 0;
    };
    return {find(offer->weekly), find(offer->monthly), find(offer->annual), offer->multiplier};
}

/// Grants the subscriber rewards that are due, and returns them.
static platform::DetachedTask<std::vector<game::Grant>> ClaimSubscriberRewards() {
    const ReentrancyGuard guard(isClaimingRewards);
    if (!guard || !GameState::Player) co_return std::vector<game::Grant>();
    const auto due = game::CheckForSubscriberGrants(*GameState::Player, GameTime::Now());
    if (!due) co_return std::vector<game::Grant>();
    const auto claimed = co_await Enqueue(game::CreateClaimSubscriberRewardsCommand(due->GrantCount));
    const auto& grants = claimed.claim_subscriber_rewards_result().grants();
    co_return std::vector<game::Grant>(grants.begin(), grants.end());
}

std::optional<ActiveSubscription> FindActiveSubscription() {
    std::optional<ActiveSubscription> subscription;
    for (const auto& [product, endsAt] : platform::Devices::Get().products.Subscriptions())
        if (endsAt > GameTime::Now() && (!subscription || endsAt > subscription->EndsAt))
            subscription = {ServiceLocator::IapManager ? ServiceLocator::IapManager->EtidOf(product) : 0, endsAt};
    return subscription && subscription->Etid ? subscription : std::nullopt;
}

platform::Task<bool> GrantSubscriberRewards(bool isSystemDialog) {
    auto grants = co_await ClaimSubscriberRewards();
    if (grants.empty()) co_return false;
    co_await IAPCelebrationDialog::Display(std::move(grants), isSystemDialog, IAPCelebrationDialog::SubscriberRewards);
    co_return true;
}

static std::vector<DueReward> FindSubscriberRewards() {
    std::vector<DueReward> due;
    if (game::CheckForSubscriberGrants(*GameState::Player, GameTime::Now()))
        due.push_back({"Art/Icons/Star", Loc::alize("subscriber_rewards_title"), &ClaimSubscriberRewards,
                       [] { return GrantSubscriberRewards(); }});
    return due;
}

namespace {

/// Shows the offer. If the player subscribes, shows a celebration and grants the first rewards.
platform::Task<bool> ShowSubscriptionOffer(SubscriptionLook look, std::vector<int> products, std::string banner = {}) {
    std::erase_if(products, [](int etid) { return !ServiceLocator::IapManager->Find(etid); });
    if (products.empty()) {
        logger.Error("Failed to get any purchasable subscriptions");
        co_return false;
    }
    if (!co_await SubscriptionSignupDialog::Display(look, std::move(products), std::move(banner))) co_return false;
    co_await SubscriptionCelebrationSplash::Display(look.IsSystemDialog);
    co_await GrantSubscriberRewards(look.IsSystemDialog);
    co_return true;
}

bool CanSubscribe() {
    if (!IsStoreLoaded()) {
        logger.Error("IAP Manager hasn't completed loading, don't show subscription sign up flow");
        return false;
    }
    return !game::IsSubscriber(GameState::Player->record); // a subscriber must not buy a second subscription
}

} // namespace

platform::Task<bool> BeginSubscriptionSignup(std::string forcedProduct) {
    if (!CanSubscribe()) co_return false;
    if (!forcedProduct.empty()) {
        const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(forcedProduct);
        co_return co_await ShowSubscriptionOffer(SubscriptionLooks::Slim, {record ? record->entity_template_id() : 0});
    }
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("subscription_pop");
    const auto [weekly, monthly, annual, multiplier] = GetOfferedSubscriptions();
    const bool hasFrames = GetExperimentVariant(ExperimentNames::PremiumFrames) > 0;
    co_return co_await ShowSubscriptionOffer(
        hasFrames ? SubscriptionLooks::MultiWithFrames : SubscriptionLooks::Multi, {weekly, monthly, annual},
        Loc::alize(game::General, "subscriber_banner_multiplier", {{"multiplier", std::to_string(multiplier)}}));
}

platform::Task<bool> SubscribeOnTap(std::string forcedProduct) {
    if (IsStoreLoaded()) co_return co_await BeginSubscriptionSignup(std::move(forcedProduct));
    co_await ShowStoreUnavailable();
    co_return false;
}

platform::Task<void> SubscribeAtHome() {
    if (co_await SubscribeOnTap() && GetExperimentVariant(ExperimentNames::PremiumFrames) > 0)
        ShowCosmeticInventoryView("subscriber_rewards_dialog", "PREMIUM");
}

platform::Task<bool> OfferRenewal(int productEtid) {
    if (!CanSubscribe()) co_return false;
    co_return co_await ShowSubscriptionOffer(SubscriptionLooks::Renewal, {productEtid});
}

/// Schedules notifications for the next four rewards, but none for rewards after the end of the subscription.
static void ScheduleRewardReminders(const ScheduleReminder& schedule) {
    const game::LivePlayer& player = *GameState::Player;
    if (!game::IsSubscriber(player.record) || !player.record.has_subscriber_rewards()) return;
    const std::chrono::seconds period(game::GetSubscriberRewardGrantFrequencySeconds(player));
    const platform::Time last = game::ToTime(player.record.subscriber_rewards().last_reward_date());
    const auto subscription = FindActiveSubscription();
    for (int cycle = 1; cycle <= 4 && period.count() > 0; ++cycle)
        if (const auto at = last + cycle * period; !subscription || at < subscription->EndsAt)
            schedule(at, "", Loc::alize(game::Notifications, "subscriber_rewards"));
}

/// Whether the prompt `featureEtid` should offer a subscription now. There is one prompt for former subscribers, and
/// one for players who have never subscribed.
static bool ShouldShowSignup(int featureEtid) {
    const bool isRenewal = featureEtid == game::KnownETs::FeatureSubscriptionsRenewalInterstitial;
    return IsStoreLoaded() && !game::IsSubscriber(*GameState::Player) &&
           isRenewal == !platform::Devices::Get().products.Subscriptions().empty() &&
           game::CheckFeature(*GameState::Player, featureEtid, GameTime::Now());
}

void RegisterSubscriptions(Features& features) {
    game::AddSubscriptionCommands(*features.commands);
    features.Widget<SubscriptionOption>();
    for (const auto* look : SubscriptionLooks::All) features.Layout<SubscriptionSignupDialog>(look->Layout);
    features.Layout<SubscriptionCelebrationSplash>("UI/Dialogs/SubscriptionCelebrationSplash");
    features.Layout<SubscriptionInformationDialog>("UI/Dialogs/SubscriptionInformationDialog");
    for (const char* item : {"UI/Shop/ShopItems/ShopSubscriptionBannerFull", "UI/Shop/ShopItems/SubscriptionUpsell",
                             "UI/Shop/ShopItems/SubscriptionAndShopWheelCombo"})
        features.Layout<SubscriptionShopItem>(item);
    features.At(LifecycleEvent::EveryFrame, &UpdateSubscriber);
    HomeEntries::Get().AddEntry<AdsFreeHUDButton>(HomeShortcut::Subscription, "UI/Lobby/AdsFreeHUDButton",
                                                  &ShouldShowAdFreeButton);
    LocalNotifManager::Get().Add({"subscriber_rewards", "new", &ScheduleRewardReminders});
    AddDueRewards(HomePrompt::SubscriberGifts, &FindSubscriberRewards);
    PlannedPrompts& prompts = PlannedPrompts::Get();
    prompts.Add(
        game::KnownETs::SubscriberGrantList,
        {.isAvailable =
             [](auto&) { return game::CheckForSubscriberGrants(*GameState::Player, GameTime::Now()).has_value(); },
         .show = [] { return GrantSubscriberRewards(true); },
         .isRateLimited = false,
         .after = AfterPrompt::More});
    for (const int etid :
         {game::KnownETs::FeatureSubscriptionsRenewalInterstitial, game::KnownETs::FeatureSubscriptionsInterstitial})
        prompts.Add(etid, {.isAvailable = [etid](auto&) { return ShouldShowSignup(etid); },
                           .show = [] { return BeginSubscriptionSignup(); },
                           .after = AfterPrompt::Unrecorded});
}

} // namespace client
