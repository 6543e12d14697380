#include "ads/ladder/AdLadderDialog.h"

#include "ads/ladder/AdLadder.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "platform/core/Dates.h"
#include "services/reporting/AdjustManager.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

struct Params : AnswerDialogParams<bool> {
    int LadderEtid = 0;
};

game::AdLadderStep StepOf(int etid) { return game::GetAdLadderStep(*GameState::Player, etid, GameTime::Now()); }

/// Pays the next step, after a video where it costs one. What the player was given.
platform::Errand<std::vector<game::Grant>> ClaimNext(int etid, bool isFree, int tier) {
    std::vector claim{game::CreateClaimAdLadderRewardCommand(etid)};
    std::vector<game::PlayerCommandResult> results;
    const std::string source = isFree ? "whale_rv_free" : fmt::format("whale_rv_{}", tier);
    if (isFree) {
        results = co_await EnqueueTogether(std::move(claim));
    } else {
        const auto watched = co_await game::FeatureHooks::WatchRewardedVideo(
            {fmt::format("W2E Tier {}", tier), source, "W2ELadder", tier, std::move(claim)});
        results = watched.Given;
        if (watched && ServiceLocator::Adjust) {
            ServiceLocator::Adjust->LogEvent("rewarded_ad");
            if (tier == 0) ServiceLocator::Adjust->LogEvent("first_rewarded_ad");
        }
    }
    if (results.empty()) co_return std::vector<game::Grant>();
    const auto& grants = results[0].ad_ladder_reward().grants();
    if (!grants.empty()) Stats::Count(StatsAction::chest_opened, {{StatsProp::source, source}});
    co_return std::vector<game::Grant>(grants.begin(), grants.end());
}

} // namespace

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
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, rewards.grants(), {.includeX = true});
}

void AdLadderCell::OnWatchAdClicked() { node->GetUpwards<AdLadderDialog>()->OnTapButton(); }

// --- The ladder

void AdLadderDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AdLadderDialog::TimerLabel>();
    d.Optional<&AdLadderDialog::cells, &AdLadderDialog::periodLabel, &AdLadderDialog::ButtonContainer,
               &AdLadderDialog::RewardsContainer, &AdLadderDialog::doneText, &AdLadderDialog::GiftSwitch,
               &AdLadderDialog::CostSwitch, &AdLadderDialog::LadderProgress, &AdLadderDialog::Rewards,
               &AdLadderDialog::OnTapButton>();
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
    const auto step = StepOf(etid);
    const int count = ladder->tiers_size();
    for (int i = 0; i < std::ssize(cells); ++i) {
        cells[i]->node->SetActive(i < count);
        if (i < count) cells[i]->Show(i, ladder->tiers(i), step.Tier);
    }
    SafeSetActive(TimerLabel, step.Resets.has_value());
    SafeSetActive(periodLabel, !step.Resets);
    SafeSetText(periodLabel, game::General, "ladder_period",
                {{"amount", std::to_string(ladder->duration_seconds() / 3600)}});
    if (step.Resets)
        TimerLabel->Show(
            {.End = *step.Resets, .TextKey = "ladder_resets", .Format = &TimeLeftLabel::TwoParts, .OnOver = [this] {
                 Render();
             }});

    SafeSetActive(ButtonContainer, step.Next != nullptr);
    SafeSetActive(RewardsContainer, step.Next != nullptr);
    SafeSetActive(doneText, !step.Next);
    if (GiftSwitch) GiftSwitch->SetState(step.Next ? "closed" : "open");
    if (CostSwitch && step.Next) CostSwitch->SetState(step.Next->isfree() ? "free" : "w2e");
    if (LadderProgress) LadderProgress->Setup(step.Tier, count);
    if (step.Next)
        ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Rewards, step.Next->grants(), {.includeX = true});
}

platform::Errand<void> AdLadderDialog::Climb() {
    const int etid = ParametersAs<Params>().LadderEtid;
    const auto step = StepOf(etid);
    if (!step.Next || isBusy) co_return;
    const std::shared_ptr<bool> busy(shared_from_this(), &isBusy);
    const BusyScope scope(*busy);
    const bool isFree = step.Next->isfree();
    auto given = co_await ClaimNext(etid, isFree, step.Tier);
    if (node) {
        answer |= !given.empty() && !isFree;
        Render();
    }
    if (!given.empty()) co_await ChestOpenedDialog::DisplayAsOverlay(std::move(given), true);
}

void AdLadderDialog::Close() {
    if (!isBusy) AnswerDialog::Close();
}

} // namespace client
