#include "ads/offers/AdOfferDialog.h"
#include "ads/offers/AdOffers.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/LootTables.h"
#include "ui/Loc.h"
#include "ui/places/AdPacing.h"

namespace client {

using platform::Task;

namespace {

/// Returns up to two rewards, one for each button. The reward from a loot table is drawn here, so that the player
/// receives exactly what the button shows.
std::vector<game::Grant> GetRewards(int offerEtid) {
    std::vector<game::Grant> rewards;
    if (const auto* list = ET::Find<game::GrantListComponent>(offerEtid))
        rewards.assign(list->grants().begin(), list->grants().end());
    if (const auto* table = ET::Find<game::LootTableComponent>(offerEtid); table && rewards.empty()) {
        const auto drawnRewards = game::ProcessLootTable(*GameState::Player, *table, GameTime::Now());
        rewards = drawnRewards.ResourceGrants.empty() ? drawnRewards.OtherGrants : drawnRewards.ResourceGrants;
        rewards.resize(std::min<std::size_t>(rewards.size(), 1));
    }
    rewards.resize(std::min<std::size_t>(rewards.size(), 2));
    return rewards;
}

} // namespace

Task<bool> DisplayRVOffer(int variant) {
    constexpr struct {
        int offer, product;
    } offers[] = {{game::KnownETs::RVOffer01, 0},
                  {game::KnownETs::RVOffer02, game::KnownETs::BasicCoinBundle},
                  {game::KnownETs::RVOffer03, 0},
                  {game::KnownETs::RVOffer04, 0},
                  {game::KnownETs::RVOffer05, 0}};
    if (variant < 1 || variant > std::ssize(offers)) co_return false;
    const auto& [offer, product] = offers[variant - 1];
    std::vector<AdChoice> choices;
    const bool isForSale = product && IsStoreLoaded();
    if (isForSale) {
        AdChoice& purchase = choices.emplace_back(CreateProductChoice(product, "RVOffer"));
        purchase.Rewards = game::GetFlattenedAndOtherGrants(purchase.Rewards);
    }
    for (int number = 0; const game::Grant& reward : GetRewards(offer)) {
        choices.push_back(CreateVideoChoice("RVOffer", {reward}, game::GrantContextType::Roulette));
        choices.back().Name = fmt::format("rv{}", ++number);
    }
    if (choices.empty()) co_return false;
    const bool hasSeveralChoices = choices.size() > 1;
    WrapErrors(Enqueue(game::CreateIncrementRVPresentationCommand()));
    Stats::Count(StatsAction::view_high_cpm_rv, {{StatsProp::type, fmt::format("RVOffer0{}", variant)}});
    const std::string choice = co_await AdOfferDialog::Display(
        {.Title = Loc::alize(game::General, isForSale ? "rv_offer_more_title" : "rv_offer_title"),
         .Body = !hasSeveralChoices ? "" : Loc::alize(game::General, isForSale ? "rv_offer_more" : "rv_offer_choose"),
         .Choices = std::move(choices),
         .Picture = fmt::format("Art/Ladder/Gift{}", std::min(variant, 4)),
         .Layout = AdOfferDialog::Gifts,
         .CloseButtonTiming = AdOffer::CloseButton::Later});
    co_return !choice.empty();
}

static platform::DetachedTask<bool> WatchVideoForGift() {
    game::RewardedVideoOffer video{"w2e_prompt", "w2e_prompt"};
    video.Reward = {game::CreateClaimW2EPromptReward(true)};
    co_return bool(co_await game::FeatureHooks::WatchRewardedVideo(std::move(video)));
}

Task<bool> DisplayW2EPrompt() {
    const auto* prompt = ET::Find<game::W2EPromptTuning>(game::KnownETs::FeatureTeams);
    if (!prompt || !prompt->has_grant() || !ShouldShow(game::KnownETs::FeatureTeams)) co_return false;
    PlayClip("DailyPuzzleCollect");
    const std::string choice =
        co_await AdOfferDialog::Display({.Title = Loc::alize(game::General, "rv_offer_title"),
                                         .Body = {},
                                         .Choices = {{.Name = "rv",
                                                      .Caption = Loc::alize(game::General, "ad_offer_watch"),
                                                      .Choose = []() -> Task<bool> { return WatchVideoForGift(); },
                                                      .Rewards = {prompt->grant()}}},
                                         .IsSystemDialog = false});
    if (choice.empty()) WrapErrors(Enqueue(game::CreateClaimW2EPromptReward(false)));
    co_return !choice.empty();
}

} // namespace client
