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
    std::vector<game::Grant> rewards;
};

constexpr const char* timer = "welcome_back_pack"; // when he got the last one

bool IsLongAway() { return game::TimeSinceLastSession >= days(30); }

/// Whether there are packs for him at all.
bool CanHavePacks(const game::Player& player) {
    return GetExperimentVariant("welcome_back_pack") > 0 && player.turns_completed() >= 20;
}

bool IsDue(const game::Player& player) {
    const auto lastPack = game::TryGetTimerDateTime(player, timer);
    // Given since this session began; a timer keeps whole seconds.
    const bool hasHadIt = lastPack && *lastPack > game::ToTime(player.last_seen_date()) - days(1);
    return CanHavePacks(player) && game::TimeSinceLastSession >= days(7) && !hasHadIt;
}

void RemindAfter(int away) {
    LocalNotifManager::Get().Add({.StatsId = timer,
                                  .StatsAdditional = fmt::format("days_{}", away),
                                  .Schedule = [away](const ScheduleReminder& schedule) {
                                      if (!CanHavePacks(GameState::Player->record)) return;
                                      schedule(NextClockTime(GameTime::Now() + days(away), std::chrono::hours(9)), "",
                                               Loc::alize(game::Notifications, "welcome_back_pack"));
                                  }});
}

} // namespace

void WelcomeBackPackDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&WelcomeBackPackDialog::items>();
}

/// Gives the pack that is due, and says what was in it.
static platform::Errand<std::vector<game::Grant>> ClaimPack() {
    std::vector<game::Grant> rewards;
    if (!IsDue(GameState::Player->record)) co_return rewards;
    const int etid =
        IsLongAway() ? game::KnownETs::WelcomeBackPackGrants30Days : game::KnownETs::WelcomeBackPackGrants7Days;
    const auto* pack = game::FindComponent<game::GrantListComponent>(*GameState::Player, etid);
    if (!pack) throw std::runtime_error(fmt::format("there is no pack {}", etid));
    rewards.assign(pack->grants().begin(), pack->grants().end());
    co_await EnqueueTogether({game::CreateRewardGrantsCommand(rewards, game::GrantContextType::WelcomeBackPack),
                              game::CreateSetTimerCommand(timer, GameTime::Now())});
    co_return rewards;
}

platform::Task<bool> WelcomeBackPackDialog::TryDisplay() {
    auto parameters = std::make_shared<WelcomeBackPackDialogParams>();
    parameters->AssetName = "UI/Dialogs/WelcomeBackPackDialog";
    parameters->rewards = co_await ClaimPack();
    if (parameters->rewards.empty()) co_return false;
    co_return co_await ShowForAnswer(std::move(parameters));
}

void WelcomeBackPackDialog::Show() {
    const auto& rewards = ParametersAs<WelcomeBackPackDialogParams>().rewards;
    Stats::Count(
        StatsAction::welcome_back_view_ui,
        {{StatsProp::days_of_inactivity, int(std::chrono::duration_cast<days>(game::TimeSinceLastSession).count())},
         {StatsProp::type, IsLongAway() ? "B" : "A"}});
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(items, rewards);
}

void WelcomeBackPackDialog::Close() {
    Stats::Count(StatsAction::welcome_back_claim);
    answer = true;
    AnswerDialog::Close();
}

void RegisterWelcomeBackPack(Features& features) {
    features.Layout<WelcomeBackPackDialog>("UI/Dialogs/WelcomeBackPackDialog");
    for (const int away : {7, 30}) RemindAfter(away);
    AddDueRewards(HomePrompt::WelcomeBack, [] {
        std::vector<DueReward> due;
        if (IsDue(GameState::Player->record))
            due.push_back({"Art/Icons/Heart", Loc::alize("welcome_back_header"), &ClaimPack,
                           [] { return WelcomeBackPackDialog::TryDisplay(); }});
        return due;
    });
}

} // namespace client
