#include "lobby/welcome_back/WelcomeBackPackDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/due_rewards/DueRewards.h"
#include "platform/core/Dates.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/PlayerLifecycle.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/Reminders.h"

namespace client {

using std::chrono::days;

namespace {

struct WelcomeBackPackDialogParams : AnswerDialogParams<bool> {
    int daysAway = 0;
    std::vector<game::Grant> rewards;
};

constexpr const char* statsId = "welcome_back_pack";

/// Whether the player gets a pack after an absence. Beginners and players outside the experiment do not.
bool IsEligibleForPacks(const game::Player& player) {
    return GetExperimentVariant(ExperimentNames::WelcomeBackPack) > 0 && player.turns_completed() >= 20;
}

int DaysAway() { return game::GetFlag(*GameState::Player, game::longAbsenceFlag, 0); }
bool IsLongAbsence(int daysAway) { return daysAway >= 30; }
bool IsDue() { return IsEligibleForPacks(*GameState::Player) && DaysAway() > 0; }

void ScheduleNotificationAfter(int daysAway) {
    LocalNotifManager::Get().Add({.StatsId = statsId,
                                  .StatsAdditional = fmt::format("days_{}", daysAway),
                                  .Schedule = [daysAway](const ScheduleReminder& schedule) {
                                      if (!IsEligibleForPacks(GameState::Player->record)) return;
                                      schedule(NextClockTime(GameTime::Now() + days(daysAway), std::chrono::hours(9)),
                                               "", Loc::alize(game::Notifications, "welcome_back_pack"));
                                  }});
}

} // namespace

void WelcomeBackPackDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WelcomeBackPackDialog::items>();
}

/// Gives the player the pack for the last absence, and returns its contents. Returns an empty list if none is due.
static platform::DetachedTask<std::vector<game::Grant>> ClaimPack() {
    std::vector<game::Grant> rewards;
    if (!IsDue()) co_return rewards;
    const int etid = IsLongAbsence(DaysAway()) ? game::KnownETs::WelcomeBackPackGrants30Days
                                               : game::KnownETs::WelcomeBackPackGrants7Days;
    const auto* pack = game::FindComponent<game::GrantListComponent>(*GameState::Player, etid);
    if (!pack) throw std::runtime_error(fmt::format("there is no pack {}", etid));
    rewards.assign(pack->grants().begin(), pack->grants().end());
    co_await EnqueueTogether({game::CreateRewardGrantsCommand(rewards, game::GrantContextType::WelcomeBackPack),
                              game::CreateSetFlagCommand(game::longAbsenceFlag, 0)});
    co_return rewards;
}

platform::Task<bool> WelcomeBackPackDialog::TryDisplay() {
    auto parameters = std::make_shared<WelcomeBackPackDialogParams>();
    parameters->AssetName = "UI/Dialogs/WelcomeBackPackDialog";
    parameters->daysAway = DaysAway();
    parameters->rewards = co_await ClaimPack();
    if (parameters->rewards.empty()) co_return false;
    co_return co_await ShowForAnswer(std::move(parameters));
}

void WelcomeBackPackDialog::Show() {
    const auto& pack = ParametersAs<WelcomeBackPackDialogParams>();
    Stats::Count(StatsAction::welcome_back_view_ui, {{StatsProp::days_of_inactivity, pack.daysAway},
                                                     {StatsProp::type, IsLongAbsence(pack.daysAway) ? "B" : "A"}});
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(items, pack.rewards);
}

void WelcomeBackPackDialog::Close() {
    Stats::Count(StatsAction::welcome_back_claim);
    answer = true;
    AnswerDialog::Close();
}

void RegisterWelcomeBackPack(Features& features) {
    features.Layout<WelcomeBackPackDialog>("UI/Dialogs/WelcomeBackPackDialog");
    for (const int daysAway : {7, 30}) ScheduleNotificationAfter(daysAway);
    features.AtSessionStart([](bool) -> platform::Task<void> {
        // Beginners and players outside the experiment get no pack. Reset the absence, so that they do not get a pack
        // for it later.
        if (DaysAway() > 0 && !IsEligibleForPacks(*GameState::Player))
            co_await Enqueue(game::CreateSetFlagCommand(game::longAbsenceFlag, 0));
    });
    AddDueRewards(HomePrompt::WelcomeBack, [] {
        std::vector<DueReward> due;
        if (IsDue())
            due.push_back({"Art/Icons/Heart", Loc::alize("welcome_back_header"), &ClaimPack,
                           [] { return WelcomeBackPackDialog::TryDisplay(); }});
        return due;
    });
}

} // namespace client
