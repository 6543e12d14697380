#include "progression/reward_pass/RewardPassView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "progression/achievements/Goals.h"
#include "progression/reward_pass/RewardPassDialogs.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "state/ET.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Icons.h"
#include "ui/Payment.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/tabs/TabButton.h"

namespace client {

namespace {

constexpr const char *help = "UI/RewardPass/RewardPassHelpDialog", *helpFlag = "has_seen_reward_pass_help";

struct ChallengeData : ListCellData {
    int Etid = 0;
};
struct TierData : ListCellData {
    int Index = 0;
};

RewardPassManager& Pass() { return *ServiceLocator::RewardPass; }
const game::RewardPassComponent& Content() { return game::PassContent(*GameState::Player); }

} // namespace

// --- Challenges

void PassChallengeCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&PassChallengeCell::row, &PassChallengeCell::skipButton, &PassChallengeCell::skipCostText,
           &PassChallengeCell::OnSkipClicked>();
}

void PassChallengeCell::Refresh() {
    const auto* challenge = ET::Get(DataAs<ChallengeData>().Etid);
    if (!challenge) return;
    row->source = "reward_pass";
    row->Setup(*challenge);
    const auto track = game::TrackOf(*GameState::Player, *challenge, GameTime::Now());
    SafeSetActive(skipButton, !track.HasReward() && !track.IsComplete());
    SafeSetText(skipCostText, std::to_string(Content().skip_cost()));
}

void PassChallengeCell::OnSkipClicked() { WrapErrors(Pass().SkipChallenge(DataAs<ChallengeData>().Etid)); }

// --- Tiers

void PassTierCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    using Cell = PassTierCell;
    d.Bind<&Cell::normalItem, &Cell::premiumItem, &Cell::normalItemStateSwitch, &Cell::premiumItemStateSwitch,
           &Cell::tierStateSwitch, &Cell::tierNumberLabel, &Cell::progressText, &Cell::OnClaimClicked,
           &Cell::OnPremiumClicked>();
}

void PassTierCell::ShowReward(const platform::Ref<ShopBundleSingleItem>& item, const platform::Ref<StateSwitch>& look,
                              const std::optional<game::Grant>& grant, bool isClaimed, bool isWaiting) {
    SafeSetActive(item, grant.has_value());
    if (grant) item->Load(*grant, {});
    look->SetState(grant && isClaimed ? "claimed" : grant && isWaiting ? "claimable" : "normal");
}

void PassTierCell::Refresh() {
    const int tier = DataAs<TierData>().Index, current = Pass().GetCurrentTierIndex();
    const auto now = GameTime::Now();
    const auto& player = *GameState::Player;
    const auto& pass = Pass().GetState();
    const bool isReached = game::IsTierComplete(player, tier, now);
    ShowReward(normalItem, normalItemStateSwitch, game::NormalGrant(player, tier, now),
               tier <= pass.claimed_normal_tier_index(), isReached);
    ShowReward(premiumItem, premiumItemStateSwitch, game::PremiumGrant(player, tier, now),
               tier <= pass.claimed_premium_tier_index(), isReached);
    tierStateSwitch->SetState(isReached ? "prev" : tier == current ? "current" : "next");
    SafeSetText(tierNumberLabel, std::to_string(tier + 1));
    const int before = tier > 0 ? Content().tiers(tier - 1).amount() : 0;
    const bool isNext = !isReached && Pass().GetCurrencyAmount() >= before;
    SafeSetText(progressText, isNext ? fmt::format("{}/{}", Pass().GetCurrencyAmount() - before,
                                                   Content().tiers(tier).amount() - before)
                                     : "");
}

platform::Errand<void> PassTierCell::Claim(bool premium) {
    const int tier = DataAs<TierData>().Index;
    if (premium && !Pass().GetState().purchased_premium()) {
        co_await OfferRewardPass();
        co_return;
    }
    auto given = co_await Pass().ClaimTierRewards(tier, premium);
    if (!given.empty()) co_await IAPCelebrationDialog::Display(std::move(given), false);
}

// --- The page

void RewardPassView::Describe(platform::Description& d) {
    using View = RewardPassView;
    d.Bind<&View::list, &View::stateSwitch, &View::eventTimeLabel, &View::keysText, &View::tileRewardContainer,
           &View::tileIcon, &View::tileTierLabel, &View::OnHelpClicked, &View::OnActivateClicked>();
}

void RewardPassView::OnFirstFrame() {
    list->Show<ChallengeData, PassChallengeCell>();
    list->Show<TierData, PassTierCell>();
    list->Init();
    HomeEntries::Get().changed.Add(*this, &RewardPassView::Reload);
    ClaimButton::ended.Add(*this, &RewardPassView::Reload);
    Reload();
    if (GameState::Player) WrapErrors(HowToPlayDialog::DisplayOnce(help, helpFlag));
}

void RewardPassView::OnEnabled() {
    if (list && list->GetNumberOfCells() > 0) Reload();
}

void RewardPassView::Reload() {
    if (!GameState::Player || !ServiceLocator::RewardPass || !node->IsActiveInTree() || ClaimButton::IsBusy()) return;
    ShowHeader();
    std::vector<int> challenges;
    for (const auto* challenge : Pass().GetActiveAchievements())
        if (!game::TrackOf(*GameState::Player, *challenge, GameTime::Now()).IsComplete())
            challenges.push_back(challenge->entity_template_id());
    if (list->GetNumberOfCells() > 0 && challenges == shownChallenges) return list->Refresh();
    shownChallenges = challenges;
    ListItems items;
    for (const int challenge : challenges) {
        items.push_back(std::make_shared<ChallengeData>());
        static_cast<ChallengeData&>(*items.back()).Etid = challenge;
    }
    for (int i = 0; i < Content().tiers_size(); ++i) {
        items.push_back(std::make_shared<TierData>());
        static_cast<TierData&>(*items.back()).Index = i;
    }
    list->Populate(std::move(items));
}

void RewardPassView::ShowHeader() {
    const auto& pass = Pass().GetState();
    stateSwitch->SetState(pass.purchased_premium() ? "premium" : "normal");
    SafeSetText(keysText, std::to_string(Pass().GetCurrencyAmount()));
    if (const auto* season = Pass().GetEventInstance())
        eventTimeLabel->Show(
            {.End = season->EndsOn, .TextKey = "duel_journey_time_left", .Format = &TimeLeftLabel::TwoParts});
    const auto tier = std::ranges::find_if(Content().tiers(), &game::RewardPassTier::grant_tile);
    const bool isFeatured =
        pass.tile_etid() != 0 && pass.tile_etid() == Content().tile_etid() && tier != Content().tiers().end();
    SafeSetActive(tileRewardContainer, isFeatured);
    if (!isFeatured) return;
    SetIcon(tileIcon, pass.tile_etid());
    SafeSetText(tileTierLabel, game::General, "reward_pass_tier",
                {{"tier", std::to_string(tier - Content().tiers().begin() + 1)}});
}

void RewardPassView::OnHelpClicked() { WrapErrors(HowToPlayDialog::Display(help)); }
void RewardPassView::OnActivateClicked() { WrapErrors(OfferRewardPass()); }

// --- At home

void RewardPassTabBadge::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &RewardPassTabBadge::Render);
    Render();
}

void RewardPassTabBadge::Render() {
    if (!GameState::Player || !ServiceLocator::RewardPass) return;
    const bool isActive = Pass().IsActive();
    node->Get<TabButton>()->SetBadge(
        false, isActive ? Pass().GetNumClaimableAchievements() + int(!Pass().UnclaimedRewards().empty()) : 0);
}

void RewardPassCarouselItem::Describe(platform::Description& d) {
    CarouselScrollerItem::Describe(d);
    d.Bind<&RewardPassCarouselItem::stateSwitch, &RewardPassCarouselItem::tierText, &RewardPassCarouselItem::OnClick>();
}

void RewardPassCarouselItem::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &RewardPassCarouselItem::Setup);
    Setup();
}

void RewardPassCarouselItem::Setup() {
    if (!GameState::Player || !ServiceLocator::RewardPass) return;
    stateSwitch->SetState(Pass().GetNumClaimableAchievements() > 0 || !Pass().UnclaimedRewards().empty() ? "claimable"
                                                                                                         : "default");
    SafeSetText(tierText, fmt::format("{}/{}", std::min(Pass().GetCurrentTierIndex(), Content().tiers_size()),
                                      Content().tiers_size()));
}

void RewardPassCarouselItem::OnClick() { HomeEntries::Get().tabIsWanted("REWARDPASS", "carousel"); }

} // namespace client
