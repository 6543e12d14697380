#include "ads/offers/AdOffers.h"

#include "ads/offers/AdOfferDialog.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/Purchases.h"
#include "state/Requirements.h"
#include "ui/Features.h"
#include "ui/places/AdPacing.h"
#include "ui/places/PlannedPrompts.h"

namespace game {

PlayerCommand CreateIncrementRVPresentationCommand() { return Command(IncrementRVPresentationCommand()); }
PlayerCommand CreateAdFreeBundleViewedCommand() { return Command(AdFreeBundleViewedCommand()); }
PlayerCommand CreateClaimW2EPromptReward(bool didAccept) {
    ClaimW2EPromptReward payload;
    payload.set_didclaim(didAccept);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const IncrementRVPresentationCommand&, CommandScope& scope) {
    Player& player = scope.player.record;
    player.set_rv_presentation_offset(player.rv_presentation_offset() + 1);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const AdFreeBundleViewedCommand&, CommandScope& scope) {
    scope.player.record.set_turns_since_ad_free_prompt_bundle(0);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ClaimW2EPromptReward& command, CommandScope& scope) {
    if (command.didclaim()) {
        constexpr auto longAgo = platform::Seconds(1e9);
        const auto* prompt = FindComponent<W2EPromptTuning>(scope.player, KnownETs::FeatureTeams);
        if (!prompt || !ShouldShow(scope.player, KnownETs::FeatureTeams, scope.now, longAgo)) {
            logger.Error("Player couldn't be granted rewards successfully - they claimed too soon");
            return ErrorResult("Couldn't process ad rewards");
        }
        GrantResult grantResult;
        ProcessGrant(scope.player, prompt->grant(), scope.now, scope.CreateContext(GrantContextType::W2E), grantResult);
    }
    auto& presentation = (*scope.player.record.mutable_forced_presentations())[KnownETs::FeatureTeams];
    presentation.set_levels_since_last_forced_interstitial(0);
    *presentation.mutable_last_forced_interstitial() = ToTimestamp(scope.player.commandTime);
    return OkResult();
}

void AddAdOfferCommands(CommandTable& commands) {
    commands.Add<IncrementRVPresentationCommand>(SavePolicy::Deferred);
    commands.Add<AdFreeBundleViewedCommand>(SavePolicy::Deferred);
    commands.Add<ClaimW2EPromptReward>();
}

} // namespace game

namespace client {

using game::FeatureHooks;

namespace {

bool HasFeature(int etid) { return bool(game::CheckFeature(*GameState::Player, etid, GameTime::Now())); }
bool IsLobbyContext(const std::string& context) {
    return context == InterstitialContext::BackToLobby || context == InterstitialContext::LobbyAuto;
}
bool HasPaid() { return game::IsPayer(*GameState::Player) || game::IsSubscriber(*GameState::Player); }

/// Whether the player has bought a "low coins" deal in the last 8 hours.
bool HasRecentlyBoughtDeal() {
    constexpr auto cooldown = std::chrono::hours(8);
    const auto lastPurchase = game::TryGetTimerDateTime(*GameState::Player, "LOW_COINS_ACCEPT_TIMESTAMP");
    return lastPurchase && GameTime::Now() - *lastPurchase < cooldown;
}

void AddLowCoinsPrompts(PlannedPrompts& prompts) {
    prompts.Add(KnownETs::LowCoinsNonPayerDialog, {.isAvailable =
                                                       [](const std::string& context) {
                                                           return IsLobbyContext(context) && !HasPaid() &&
                                                                  FeatureHooks::IsRewardedVideoAvailable() &&
                                                                  HasFeature(KnownETs::LowCoinsNonPayerDialog);
                                                       },
                                                   .show = &DisplayLowCoinsVideo});
    for (const int etid : {KnownETs::LowCoinsPayerDialog, KnownETs::FeaturePerfectDeal02})
        prompts.Add(etid, {.isAvailable =
                               [etid](const std::string& context) {
                                   const bool isPerfect = GetExperimentVariant(ExperimentNames::PerfectDeal02) > 0;
                                   return IsLobbyContext(context) && HasPaid() && IsStoreLoaded() &&
                                          isPerfect == (etid == KnownETs::FeaturePerfectDeal02) &&
                                          !(isPerfect && HasRecentlyBoughtDeal()) && HasFeature(etid);
                               },
                           .show = [etid] { return DisplayLowCoins(etid); }});
}

/// Returns the number of the video offer to show; 0 for none.
int ChooseRVOffer() {
    constexpr int offerCount = 5;
    if (GetExperimentVariant(ExperimentNames::HighCpmUiCycle) > 0)
        return GameState::Player->record.rv_presentation_offset() % offerCount + 1;
    const int payerVariant = GetExperimentVariant(ExperimentNames::HighCpmRvUiPayerBonus);
    return payerVariant > 0 ? payerVariant : GetExperimentVariant(ExperimentNames::HighCpmRvUi);
}

} // namespace

void RegisterAdOffers(Features& features) {
    game::AddAdOfferCommands(*features.commands);
    features.Widget<AdChoiceView>();
    features.Layout<AdOfferDialog>("UI/Dialogs/AdOfferDialog");
    features.Layout<AdOfferDialog>(AdOfferDialog::Gifts);
    PlannedPrompts& prompts = PlannedPrompts::Get();
    AddLowCoinsPrompts(prompts);
    prompts.Add(KnownETs::FeatureHighCpmRVUI, {.isAvailable =
                                                   [](auto&) {
                                                       return FeatureHooks::IsHighCpmVideoAvailable() &&
                                                              ChooseRVOffer() > 0 &&
                                                              HasFeature(KnownETs::FeatureHighCpmRVUI);
                                                   },
                                               .show = [] { return DisplayRVOffer(ChooseRVOffer()); },
                                               .after = AfterPrompt::More});
    prompts.Add(KnownETs::FeatureAdFreeBundle,
                {.isAvailable = [](auto&) { return IsStoreLoaded() && IsAdFreeBundleForSale(); },
                 .show = &DisplayAdFreeBundle});
    prompts.Add(KnownETs::FeatureAdFreeTimeUpPrompt, {.isAvailable = [](auto&) { return CanDisplayAdFreeTimeUp(); },
                                                      .show = &DisplayAdFreeTimeUp,
                                                      .after = AfterPrompt::Unrecorded});
    // These prompts open only together with an ad, or instead of it.
    prompts.Add(KnownETs::VipAdInterstitialFeature,
                {.show = [](auto& planned) { return DisplayVipOffer(planned.Nested); }, .after = AfterPrompt::Nothing});
    prompts.Add(
        KnownETs::VipAdInterstitialRvFeature,
        {.show = [](auto& planned) { return DisplayVipRvOffer(planned.Nested); }, .after = AfterPrompt::Nothing});
    prompts.Add(KnownETs::FeatureTiredOfAds, {.show = &DisplayTiredOfAds, .after = AfterPrompt::Nothing});
}

} // namespace client
