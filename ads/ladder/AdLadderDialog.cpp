#include "ads/ladder/AdLadderDialog.h"

#include "ads/ladder/AdLadder.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/reporting/AdjustManager.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

namespace {

struct Params : AnswerDialogParams<bool> {
    int LadderEtid = 0;
};

game::AdLadderStep GetCurrentStep(int etid) { return game::GetAdLadderStep(*GameState::Player, etid, GameTime::Now()); }

/// Plays an animation for each resource and for ad-free time, one after the other. Leaves out other grants.
void AnimateGrants(const std::vector<game::Grant>& grants) {
    FlyUpText::Delay delay{0};
    for (const game::Grant& grant : grants) {
        const bool isAdFree = grant.grant_type() == game::ExtendAdFreeGrant;
        if (!isAdFree && grant.grant_type() != game::ResourceGrant) continue;
        const int etid = isAdFree ? game::KnownETs::AdFreeResource : grant.grant_subject_id();
        WrapErrors(FlyUpText::Play(etid, grant.grant_amount(), delay));
        delay += std::chrono::milliseconds(500);
    }
}

/// Returns a video offer with its names for analytics. `isGift` is true if the dialog shows only one gift instead of
/// the whole ladder; the names then differ.
game::RewardedVideoOffer DescribeVideo(int tier, bool isGift) {
    const std::string reason = fmt::format("W2E Tier {}", tier);
    if (isGift) return {reason, fmt::format("whale_rv_{}", tier)};
    return {reason, "ad_ladder", "W2ELadder", tier};
}

bool isClaiming = false;

} // namespace

platform::DetachedTask<std::vector<game::Grant>> ClaimLadderStep(int etid, bool isGift) {
    const ReentrancyGuard guard(isClaiming);
    const auto step = GetCurrentStep(etid);
    if (!guard || !step.Next) co_return std::vector<game::Grant>();
    std::vector claimCommands{game::CreateClaimAdLadderRewardCommand(etid)};
    std::vector<game::PlayerCommandResult> results;
    auto video = DescribeVideo(step.Tier, isGift);
    const std::string source = step.Next->isfree() ? "whale_rv_free" : video.Placement;
    if (step.Next->isfree()) {
        results = co_await EnqueueTogether(std::move(claimCommands));
    } else {
        video.Reward = std::move(claimCommands);
        const auto videoResult = co_await game::FeatureHooks::WatchRewardedVideo(std::move(video));
        results = videoResult.Given;
        if (videoResult && ServiceLocator::Adjust) {
            ServiceLocator::Adjust->LogEvent("rewarded_ad");
            if (step.Tier == 0 && !isGift) ServiceLocator::Adjust->LogEvent("first_rewarded_ad");
        }
    }
    if (results.empty()) co_return std::vector<game::Grant>();
    const auto& grants = results[0].ad_ladder_reward().grants();
    if (isGift && !grants.empty()) Stats::Count(StatsAction::chest_opened, {{StatsProp::source, source}});
    co_return std::vector<game::Grant>(grants.begin(), grants.end());
}

// --- One step

void AdLadderCell::Describe(platform::Description& d) {
    d.Bind<&AdLadderCell::Ranklabels, &AdLadderCell::Rewards, &AdLadderCell::LockedBackground,
           &AdLadderCell::GrantedBackground, &AdLadderCell::ActiveBackground, &AdLadderCell::CostSwitch,
           &AdLadderCell::OnWatchAdClicked>();
}

void AdLadderCell::Show(int tier, const game::AdLadderTier& rewards, int currentTier) {
    for (const auto& label : Ranklabels) label->SetText(std::to_string(tier + 1));
    LockedBackground->SetActive(tier > currentTier);
    GrantedBackground->SetActive(tier < currentTier);
    ActiveBackground->SetActive(tier == currentTier);
    CostSwitch->SetState(rewards.isfree() ? "free" : "w2e");
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, rewards.grants());
}

void AdLadderCell::OnWatchAdClicked() { node->GetUpwards<AdLadderDialog>()->OnTapButton(); }

// --- The ladder

void AdLadderDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AdLadderDialog::TimerLabel>();
    d.Optional<&AdLadderDialog::cells, &AdLadderDialog::periodLabel, &AdLadderDialog::ButtonContainer,
               &AdLadderDialog::RewardsContainer, &AdLadderDialog::TeaserContainer, &AdLadderDialog::title,
               &AdLadderDialog::GiftSwitch, &AdLadderDialog::CostSwitch, &AdLadderDialog::LadderProgress,
               &AdLadderDialog::Rewards, &AdLadderDialog::FinalTierRewardTeasers, &AdLadderDialog::BarRewards,
               &AdLadderDialog::BarTicks, &AdLadderDialog::OnTapButton>();
}

platform::Task<bool> AdLadderDialog::Display(int ladderEtid, const char* layout, bool isSystemDialog) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = layout;
    parameters->IsSystemDialog = isSystemDialog;
    parameters->LadderEtid = ladderEtid;
    return ShowForAnswer(std::move(parameters));
}

void AdLadderDialog::Show() {
    WrapErrors(Enqueue(game::CreateSetFlagCommand("W2E_Viewed", int(ToUnixTime(GameTime::Now())))));
    Render();
}

void AdLadderDialog::Render() {
    const int etid = ParametersAs<Params>().LadderEtid;
    const auto* ladder = ET::Find<game::AdLadderComponent>(etid);
    if (!ladder) return;
    const auto step = GetCurrentStep(etid);
    for (int i = 0; i < std::ssize(cells); ++i) {
        cells[i]->node->SetActive(i < ladder->tiers_size());
        if (i < ladder->tiers_size()) cells[i]->Show(i, ladder->tiers(i), step.Tier);
    }
    if (IsGift()) RenderGift(*ladder, step.Tier);
    SafeSetActive(periodLabel, !step.ResetTime);
    SafeSetText(periodLabel, game::General, "ladder_period",
                {{"time", Loc::alize(game::General, "hour_amount",
                                     {{"amount", FormatNumber(int(ladder->duration_seconds() / 3600))}})}});
    TimerLabel->node->SetActive(step.ResetTime.has_value());
    if (step.ResetTime)
        TimerLabel->Show(
            {.End = *step.ResetTime, .TextKey = "ladder_resets", .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] {
                 Render();
             }});
}

void AdLadderDialog::RenderGift(const game::AdLadderComponent& ladder, int tier) {
    const int count = ladder.tiers_size();
    const bool isComplete = tier >= count;
    ButtonContainer->SetActive(!isComplete);
    RewardsContainer->SetActive(!isComplete);
    title->SetText(Loc::alize(game::General, isComplete ? "ladder_done" : "ladder_title"));
    GiftSwitch->SetState(std::to_string(std::min(tier, count - 1)));
    LadderProgress->Setup(tier, count);
    for (int i = 0; i < std::ssize(BarRewards); ++i) BarRewards[i]->SetActive(i < count);
    for (int i = 0; i < std::ssize(BarTicks); ++i) BarTicks[i]->SetActive(i < tier);
    TeaserContainer->SetActive(!isComplete);
    if (isComplete) return;
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(FinalTierRewardTeasers, ladder.tiers(count - 1).grants());
    CostSwitch->SetState(ladder.tiers(tier).isfree() ? "free" : "w2e");
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, ladder.tiers(tier).grants());
}

platform::DetachedTask<void> AdLadderDialog::ClaimStep() {
    const int etid = ParametersAs<Params>().LadderEtid;
    const auto* nextStep = GetCurrentStep(etid).Next;
    const bool isFree = nextStep && nextStep->isfree(), isGift = IsGift();
    auto grants = co_await ClaimLadderStep(etid, isGift);
    if (node) {
        answer |= !grants.empty() && !isFree;
        Render();
    }
    if (!isGift)
        AnimateGrants(grants);
    else if (!grants.empty())
        co_await ChestOpenedDialog::DisplayAsOverlay(std::move(grants), true);
}

void AdLadderDialog::Close() {
    if (!isClaiming) AnswerDialog::Close();
}

} // namespace client
