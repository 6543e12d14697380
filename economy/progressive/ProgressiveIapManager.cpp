#include "economy/progressive/ProgressiveIapManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/progressive/ProgressiveChain.h"
#include "economy/progressive/ProgressiveHUDButton.h"
#include "economy/progressive/ProgressiveIAPDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "state/PuzzleDates.h"
#include "ui/places/HomeEntries.h"

namespace client {

void ProgressiveIapManager::Init() { GameState::Player->events.On(*this, &ProgressiveIapManager::OnPurchased); }

bool ProgressiveIapManager::IsOpen() {
    return GameState::Player && !game::GetNextProgressiveItems(*GameState::Player, GameTime::Now()).empty();
}

platform::Task<bool> ProgressiveIapManager::Remind() {
    constexpr const char* timer = "progressive_iap_prompt";
    constexpr auto cooldown = std::chrono::hours(12);
    if (!IsOpen() || game::CountStartedMatches(*GameState::Player) <= game::Newcomer::MatchesWithoutOffers)
        co_return false;
    const auto lastPrompt = game::TryGetTimerDateTime(*GameState::Player, timer);
    if (lastPrompt && !game::IsOver(*lastPrompt + cooldown, cooldown, GameTime::Now())) co_return false;
    WrapErrors(Enqueue(game::CreateSetTimerCommand(timer, GameTime::Now())));
    co_await ProgressiveIAPDialog::Display(true);
    co_return true;
}

void ProgressiveIapManager::OnPurchased(const game::ConsumablePurchasedModelEvent& event) {
    const auto& player = *GameState::Player;
    const auto next = game::GetNextProgressiveItems(player, GameTime::Now());
    const int nextProduct = next.empty() ? 0 : next[0]->iap_etid();
    if (nextProduct && game::GivesAsMuch(player, event.entity_template_id(), nextProduct))
        WrapErrors(Enqueue(game::CreateClaimNextProgressiveIapRewardsCommand()));
}

platform::DetachedTask<StepResult> ProgressiveIapManager::TakeNextStep(int productEtid) {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !IsOpen()) co_return StepResult();
    const game::LivePlayer& player = *GameState::Player;
    const game::ProgressiveIapItem step = *game::GetNextProgressiveItems(player, GameTime::Now())[0];
    const int stepNumber = game::GetProgressiveState(player, GameTime::Now())->index() + 1;
    const char* kind = step.iap_etid() ? "paid" : step.is_rv() ? "rv" : "free";
    std::vector<game::Grant> rewards;
    if (step.iap_etid())
        WrapErrors(Enqueue(game::CreateSetTimerCommand(game::ProgressivePurchaseTimer, GameTime::Now())));
    if (const int alternativesOffer = productEtid ? LTOBundleDialog::FindOfferWithAlternatives(productEtid) : 0) {
        if (!co_await LTOBundleDialog::Display(alternativesOffer)) co_return StepResult();
        const auto state = game::GetProgressiveState(player, GameTime::Now());
        // The player may have bought a smaller product, which does not cover this step.
        if (state && state->index() < stepNumber) co_return StepResult();
    } else if (step.iap_etid()) {
        const PurchaseResult purchase = co_await PurchaseProduct(productEtid, "progressive_iap");
        if (!purchase) co_return StepResult();
        rewards = purchase.Grants;
    } else {
        std::optional<game::PlayerCommandResult> claimed;
        if (step.is_rv()) {
            const auto watched = co_await game::FeatureHooks::WatchRewardedVideo(
                {"progressive_iap", "progressive_iap", "", 0, {game::CreateClaimNextProgressiveIapRewardsCommand()}});
            if (!watched || watched.Given.empty()) co_return StepResult();
            claimed = watched.Given[0];
        } else {
            claimed = co_await Enqueue(game::CreateClaimNextProgressiveIapRewardsCommand());
        }
        const auto& grants = claimed->generic_grants_command_result().grants();
        rewards.assign(grants.begin(), grants.end());
    }
    Stats::Count(StatsAction::endless_treasure_claim, {{StatsProp::type, kind}, {StatsProp::step, stepNumber}});
    co_return StepResult{true, std::move(rewards)};
}

void RegisterProgressiveOffer(Features& features) {
    game::AddProgressiveCommands(*features.commands);
    features.Manager(ServiceLocator::ProgressiveIap);
    features.Widget<ProgressiveStep>();
    features.Layout<ProgressiveIAPDialog>("UI/Dialogs/ProgressiveIAPDialog");
    HomeEntries::Get().AddEntry<ProgressiveHUDButton>(HomeReminder::ProgressiveOffer, "UI/LTO/ProgressiveHUDButton",
                                                      &ProgressiveIapManager::IsOpen);
    HomeEntries::Get().AddPrompt(HomePrompt::ProgressiveOffer,
                                 [](HomeArrival) { return ProgressiveIapManager::Remind(); });
}

} // namespace client
