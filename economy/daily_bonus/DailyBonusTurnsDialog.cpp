#include "economy/daily_bonus/DailyBonusTurnsDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using game::KnownETs::DailyBonusTurns;

namespace {

/// Returns the most that a grant can give. For a loot table, this is the largest amount of each resource in the table.
std::vector<game::Grant> PossibleGrants(const game::Grant& grant) {
    if (grant.grant_type() != game::LootTableGrant) return {grant};
    std::vector<game::Grant> possible;
    const auto* table = game::FindComponent<game::LootTableComponent>(*GameState::Player, grant.grant_subject_id());
    if (!table) return possible;
    for (const auto& roll : table->rolls())
        for (const auto& outcome : roll.outcomes())
            for (const game::Grant& candidate : outcome.grants()) {
                if (candidate.grant_type() != game::ResourceGrant &&
                    candidate.grant_type() != game::RandomResourceGrant)
                    continue;
                const auto existing =
                    std::ranges::find(possible, candidate.grant_subject_id(), &game::Grant::grant_subject_id);
                if (existing == possible.end())
                    possible.push_back(candidate);
                else if (candidate.grant_amount() > existing->grant_amount())
                    *existing = candidate;
            }
    return possible;
}

bool AreDailyTurnsUnlocked() {
    return GameState::Player && game::IsDailyBonusUnlocked(*GameState::Player, DailyBonusTurns, GameTime::Now()) &&
           game::FindDailyTurnSteps(*GameState::Player);
}
bool CanCollect() { return game::HasClaimableReward(*GameState::Player, DailyBonusTurns, GameTime::Now()); }

/// Returns the next step to claim; null if all are claimed.
const game::DailyBonusTurnProgress::Item* NextStep() {
    const auto& steps = game::FindDailyTurnSteps(*GameState::Player)->items();
    const int claimed = game::CountClaimedDailyTurnSteps(*GameState::Player);
    return claimed < steps.size() ? &steps[claimed] : nullptr;
}

} // namespace

void DailyBonusTurnsDialog::Describe(platform::Description& d) {
    using Dialog = DailyBonusTurnsDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::resetsInTime, &Dialog::descText, &Dialog::barFill, &Dialog::stateSwitch, &Dialog::itemUIs>();
}

platform::Task<bool> DailyBonusTurnsDialog::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/DailyBonus/DailyBonusTurnsDialog");
}

platform::DetachedTask<void> DailyBonusTurnsDialog::CollectOrShow() {
    // If a dialog is open, this is a second tap, and the reward of the first tap is still shown.
    if (!AreDailyTurnsUnlocked() || ServiceLocator::UI->IsDialogOpen()) co_return;
    if (CanCollect())
        co_await Enqueue(game::CreateClaimDailyBonusCommand(DailyBonusTurns));
    else
        WrapErrors(Display());
}

void DailyBonusTurnsDialog::Show() {
    if (!AreDailyTurnsUnlocked()) return;
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    const auto timeLeft = game::TimeUntilClaimable(player, DailyBonusTurns, now);
    const auto showNewDay = [this] {
        WrapErrors(Enqueue(game::CreateUpdateDailyBonusStateCommand(DailyBonusTurns)));
        Show();
    };
    resetsInTime->Show({.End = now + timeLeft,
                        .TextKey = "daily_turns_resets",
                        .Format = &TimeLeftLabel::TwoParts,
                        .OnEnd = timeLeft > platform::TimeSpan() ? std::function<void()>(showNewDay) : nullptr});
    const auto* next = NextStep();
    stateSwitch->SetState(next ? "rewards" : "done");
    const int neededTurns = (next ? *next : *game::FindDailyTurnSteps(player)->items().rbegin()).turns();
    barFill->Setup(next ? std::min(game::CountDailyTurns(player), neededTurns) : neededTurns, neededTurns);
    SafeSetText(descText, game::General, next ? "daily_turns_play" : "daily_turns_done",
                {{"turns", FormatNumber(neededTurns)}});
    if (!next) return;
    std::vector<game::Grant> rewards;
    for (const game::Grant& grant : next->rewards())
        std::ranges::move(PossibleGrants(grant), std::back_inserter(rewards));
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(itemUIs, rewards);
}

// --- The home screen's button

void DailyTurnsButton::Describe(platform::Description& d) {
    d.Bind<&DailyTurnsButton::stateSwitch, &DailyTurnsButton::progressText,
           &DailyTurnsButton::OnCollectMatchesClicked>();
}

bool DailyTurnsButton::HasPrize() { return AreDailyTurnsUnlocked() && CanCollect(); }

void DailyTurnsButton::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTick > platform::Seconds(.5)) Render();
}

void DailyTurnsButton::Render() {
    lastTick = platform::MainLoop::Get().RealTime();
    if (!AreDailyTurnsUnlocked()) return stateSwitch->SetState("none");
    const auto* next = NextStep();
    stateSwitch->SetState(CanCollect() ? "collect" : next ? "progress" : "done");
    if (next) progressText->SetText(fmt::format("{}/{}", game::CountDailyTurns(*GameState::Player), next->turns()));
}

} // namespace client
