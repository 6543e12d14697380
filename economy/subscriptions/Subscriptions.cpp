#include "economy/subscriptions/Subscriptions.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/subscriptions/SubscriptionSignupDialog.h"
#include "lobby/HomeEntries.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/SubscriberRewards.h"
#include "ui/Payment.h"

namespace game {

namespace {
const platform::Log logger("game.Subscriptions");
}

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
    const GrantResult given =
        ProcessGrants(scope.player, grants, scope.now, scope.Because(GrantContextType::Subscription));
    ApplySubscriberRewards(scope.player, due->GrantCount, scope.now);
    ClaimSubscriberRewardsResult answer;
    answer.mutable_grants()->Assign(given.AllGrants.begin(), given.AllGrants.end());
    return OkResult(std::move(answer));
}

void AddSubscriptionCommands(CommandTable& commands) { commands.Add<ClaimSubscriberRewardsCommand>(); }

} // namespace game

namespace client {

namespace {

const platform::Log logger("client.Subscriptions");

bool isGiving = false;

/// Gifts also come due while the player sits at home.
void LookForRewards() {
    static platform::Seconds last{0};
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (std::abs((now - last).count()) < 1) return;
    last = now;
    if (GameState::Player && game::CheckForSubscriberGrants(*GameState::Player, GameTime::Now()))
        HomeEntries::Get().promptIsDue();
}

bool IsSubscriptionOffered() {
    return GameState::Player && IsStoreLoaded() && !game::IsSubscriptionActive() &&
           (GetExperimentVariant("ftue_details") != 1 || Feature::IsUnlocked(game::KnownETs::InterstitialAdEtid));
}

} // namespace

platform::Task<bool> GiveSubscriberRewards() {
    const BusyScope busy(isGiving);
    if (!busy || !GameState::Player) co_return false;
    const auto due = game::CheckForSubscriberGrants(*GameState::Player, GameTime::Now());
    if (!due) co_return false;
    const auto claimed = co_await Enqueue(game::CreateClaimSubscriberRewardsCommand(due->GrantCount));
    const auto& grants = claimed.claim_subscriber_rewards_result().grants();
    if (grants.empty()) co_return false;
    co_await IAPCelebrationDialog::Display({grants.begin(), grants.end()});
    co_return true;
}

platform::Task<bool> BeginSubscriptionSignup(std::string forcedProduct) {
    if (!IsStoreLoaded()) {
        logger.Error("The store has no prices yet, so there is no subscription to offer");
        co_return false;
    }
    std::vector<std::string> names{"e_iap_subscription_18", "e_iap_subscription_19", "e_iap_subscription_20"};
    if (!forcedProduct.empty()) names = {forcedProduct};
    std::vector<int> products;
    for (const auto& name : names)
        if (const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name))
            if (ServiceLocator::IapManager->Find(record->entity_template_id()))
                products.push_back(record->entity_template_id());
    if (products.empty()) {
        logger.Error("Failed to get any purchasable subscriptions");
        co_return false;
    }
    if (!co_await SubscriptionSignupDialog::Display(std::move(products))) co_return false;
    co_await GiveSubscriberRewards();
    co_return true;
}

void RegisterSubscriptions(Features& features) {
    game::AddSubscriptionCommands(*features.commands);
    features.Widget<SubscriptionOption>();
    features.Layout<SubscriptionSignupDialog>("UI/Dialogs/SubscriptionSignupMultiDialog");
    features.At(Moment::EveryFrame, &LookForRewards);
    HomeEntries::Get().Button(HomeShortcut::Subscription, {.icon = "Art/Icons/AdFree",
                                                           .textKey = "home_subscription",
                                                           .open = [] { WrapErrors(BeginSubscriptionSignup()); },
                                                           .isWanted = &IsSubscriptionOffered});
    HomeEntries::Get().Prompt(HomePrompt::SubscriberGifts, [](HomeArrival) { return GiveSubscriberRewards(); });
}

} // namespace client
