#include "progression/reward_pass/RewardPassTiers.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "progression/reward_pass/RewardPassDialogs.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Ref;

namespace {

struct TierData : ListCellData {
    int Index = 0;
};

/// Returns the index of the first tier that is not reached yet. If all are reached, returns the last one.
int FindNextTier() {
    int next = 0;
    while (next + 1 < Pass().GetContent().tiers_size() &&
           game::IsTierComplete(*GameState::Player, next, GameTime::Now()))
        ++next;
    return next;
}

} // namespace

// --- The cell of a tier

void RewardPassRewardItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    using Cell = RewardPassRewardItem;
    d.Bind<&Cell::normalItem, &Cell::premiumItem, &Cell::normalItemStateSwitch, &Cell::premiumItemStateSwitch,
           &Cell::tierStateSwitch, &Cell::tierNumberLabel, &Cell::progressText, &Cell::progressContainer,
           &Cell::progressBar, &Cell::premiumLock, &Cell::rays, &Cell::tierRectT, &Cell::OnClaimClicked,
           &Cell::OnPremiumClicked>();
}

int RewardPassRewardItem::Tier() const { return DataAs<TierData>().Index; }

void RewardPassRewardItem::ShowReward(bool premium, const std::optional<game::Grant>& grant, int claimed) {
    const auto& item = premium ? premiumItem : normalItem;
    SafeSetActive(item, grant.has_value());
    if (grant) item->Load(*grant, {});
    const bool isReached = game::IsTierComplete(*GameState::Player, Tier(), GameTime::Now());
    const bool needsPass = premium && !Pass().GetState().purchased_premium();
    (premium ? premiumItemStateSwitch : normalItemStateSwitch)
        ->SetState(!grant              ? "normal"
                   : Tier() <= claimed ? "claimed"
                   : !isReached        ? "normal"
                   : needsPass         ? "needsPass"
                                       : "claimable");
}

void RewardPassRewardItem::Refresh() {
    const int tier = Tier(), next = FindNextTier(), keys = Pass().GetCurrencyAmount();
    const auto now = GameTime::Now();
    const auto& pass = Pass().GetState();
    const bool isReached = game::IsTierComplete(*GameState::Player, tier, now);
    ShowReward(false, game::NormalGrant(*GameState::Player, tier, now), pass.claimed_normal_tier_index());
    ShowReward(true, game::PremiumGrant(*GameState::Player, tier, now), pass.claimed_premium_tier_index());
    SafeSetActive(premiumLock, !pass.purchased_premium() && !isReached);
    tierStateSwitch->SetState(isReached ? "prev" : tier == next ? "current" : "next");
    SafeSetText(tierNumberLabel, std::to_string(tier + 1));

    const int previousTierKeys = tier > 0 ? Pass().GetContent().tiers(tier - 1).amount() : 0;
    fromKeysAmt = keys - previousTierKeys;
    toKeysAmt = Pass().GetContent().tiers(tier).amount() - previousTierKeys;
    SafeSetActive(progressContainer, !isReached && tier == next);
    SafeSetText(progressText, fmt::format("{}/{}", fromKeysAmt, toKeysAmt));
    SafeSetFill(progressBar,
                isReached ? 1.f : std::clamp(float(fromKeysAmt) / float(std::max(1, toKeysAmt)), 0.f, 1.f));
}

void RewardPassRewardItem::AnimateKeyInc(int keyAmount) {
    if (std::exchange(firstKeyArrived, true)) return;
    const int keys = std::min(fromKeysAmt + keyAmount, toKeysAmt);
    SafeSetText(progressText, fmt::format("{}/{}", keys, toKeysAmt));
    FillTo(*progressBar, float(keys) / float(std::max(1, toKeysAmt)), {400ms});
    rays->opacity = 0;
    FadeTo(*rays, 1, {800ms}).OnComplete([this] { FadeTo(*rays, 0, {800ms}); });
    PunchScale(*tierRectT, {.5f, .5f, 0}, 1200ms, {.vibrations = 4, .elasticity = 0});
}

platform::DetachedTask<void> RewardPassRewardItem::Claim(bool premium) {
    const int tier = Tier();
    if (premium && !Pass().GetState().purchased_premium()) {
        co_await OfferRewardPass();
        co_return;
    }
    const Ref<RewardPassScroller> scroller = node->GetUpwards<RewardPassScroller>();
    static bool isClaiming = false;
    const ReentrancyGuard guard(isClaiming);
    const auto& stateSwitch = premium ? premiumItemStateSwitch : normalItemStateSwitch;
    if (!guard || stateSwitch->State() != "claimable") co_return;
    auto grants = co_await Pass().ClaimTierRewards(tier, premium);
    if (!grants.empty()) co_await IAPCelebrationDialog::Display(std::move(grants), false);
    co_await RemindOfRewardPass();
    if (scroller) scroller->ScrollToCurrent(500ms);
}

// --- The list

void RewardPassScroller::Describe(platform::Description& d) { d.Bind<&RewardPassScroller::list>(); }

void RewardPassScroller::Init() { list->Init(); }

void RewardPassScroller::ReloadData() {
    ListItems items;
    for (int i = 0; i < Pass().GetContent().tiers_size(); ++i) {
        items.push_back(std::make_shared<TierData>());
        static_cast<TierData&>(*items.back()).Index = i;
    }
    shownTierCount = int(items.size());
    nextTier = FindNextTier();
    list->Populate(std::move(items));
    node->Root().LayoutNow(); // without this layout pass, the new list would have no size yet
    JumpTo(Pass().GetCurrentTierIndex(), 0s);
}

void RewardPassScroller::Refresh() {
    if (shownTierCount != Pass().GetContent().tiers_size()) return ReloadData();
    nextTier = FindNextTier();
    list->Refresh();
}

void RewardPassScroller::JumpTo(int tier, platform::Seconds duration) {
    if (Pass().GetContent().tiers_size() == 0) return;
    list->Scroller->JumpToDataIndex(std::min(tier, Pass().GetContent().tiers_size() - 1),
                                    {.scrollerOffset = .5f, .timing = {duration, platform::Ease::InOutCubic}});
}

void RewardPassScroller::ScrollToCurrent(platform::Seconds duration) { JumpTo(Pass().GetCurrentTierIndex(), duration); }
void RewardPassScroller::ScrollToNext(platform::Seconds duration) { JumpTo(nextTier, duration); }

RewardPassRewardItem* RewardPassScroller::GetCurrentRewardItem() const {
    return dynamic_cast<RewardPassRewardItem*>(list->GetCellViewAtDataIndex(nextTier));
}

} // namespace client
