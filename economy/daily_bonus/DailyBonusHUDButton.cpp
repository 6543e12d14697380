#include "economy/daily_bonus/DailyBonusHUDButton.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusRandomCardsDialog.h"
#include "economy/daily_bonus/DailyBonusRvLadderDialog.h"
#include "economy/daily_bonus/DailyBonusTurnsDialog.h"
#include "economy/daily_bonus/DailyLadder.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "state/RequirementValues.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"
#include "ui/Reminders.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using namespace std::chrono_literals;
using namespace game::KnownETs;

namespace {

constexpr int CardsEtid = MainDailyBonusEtid;

bool IsUnlocked(int etid) {
    return GameState::Player && game::IsDailyBonusUnlocked(*GameState::Player, etid, GameTime::Now());
}

bool IsFreeCardAvailable() {
    return GameState::Player && game::IsFreeCardAvailable(*GameState::Player, CardsEtid, GameTime::Now());
}

/// Whether the free card is available and the player has taken 5 turns without opening the daily cards.
bool IsFreeCardForgotten() {
    return IsFreeCardAvailable() && game::GetFlag(*GameState::Player, "TurnsSinceDailyBonusViewed", -1) >= 5;
}

/// Whether there is a reward that the player can claim now. A reward that costs a video counts only if a video is
/// available, or if the player is a subscriber, who needs none.
bool HasRewardToClaim(int etid) {
    const game::LivePlayer& player = *GameState::Player;
    const auto now = GameTime::Now();
    if (!game::HasClaimableReward(player, etid, now)) return false;
    if (game::IsSubscriber(player) || game::FeatureHooks::IsRewardedVideoAvailable()) return true;
    return etid == CardsEtid ? game::CanPickCard(*game::FindDailyBonusState(player, etid))
                             : game::IsFreeLadderGiftReady(player, etid, now);
}

/// Starts the next period of each daily bonus as soon as it is due, on any screen. Does nothing while the dialog with
/// the daily cards is open, because the cards must not change under the player's finger.
void StartDuePeriods() {
    static platform::Seconds nextCheck{0};
    const auto now = platform::MainLoop::Get().RealTime();
    if (now < nextCheck && nextCheck - now < 1s) return;
    nextCheck = now + 500ms;
    if (!GameState::Player || ServiceLocator::UI->IsDialogOpen<DailyBonusRandomCardsDialog>()) return;
    for (const int etid : {CardsEtid, DailyBonusTurns, DailyBonusRvLadder})
        if (IsUnlocked(etid) && game::DailyBonusUpdateRequired(*GameState::Player, etid, GameTime::Now()))
            WrapErrors(Enqueue(game::CreateUpdateDailyBonusStateCommand(etid)));
}

/// Schedules a notification for when the next daily cards are available. If the player has not used the current free
/// card, the notification is repeated each day, 30 times in total.
void ScheduleCardReminders(const ScheduleReminder& schedule) {
    if (!IsUnlocked(CardsEtid)) return;
    const auto now = GameTime::Now();
    const auto next = now + game::TimeUntilClaimable(*GameState::Player, CardsEtid, now);
    for (int day = 0; day < (IsFreeCardAvailable() ? 30 : 1); ++day)
        schedule(next + std::chrono::days(day), "", Loc::alize(game::Notifications, "daily_bonus_ready"));
}

void ScheduleLadderReminder(const ScheduleReminder& schedule) {
    if (!IsUnlocked(DailyBonusRvLadder)) return;
    const auto now = GameTime::Now();
    const auto timeLeft = game::TimeUntilClaimable(*GameState::Player, DailyBonusRvLadder, now);
    if (timeLeft > TimeSpan{})
        schedule(now + timeLeft, "", Loc::alize(game::Notifications, "daily_bonus_rv_ladder_ready"));
}

} // namespace

void DailyBonusHUDButton::Describe(platform::Description& d) {
    using Button = DailyBonusHUDButton;
    d.Bind<&Button::EntityTemplateId, &Button::ActiveState, &Button::OnClick>();
    d.Optional<&Button::InactiveState, &Button::BadgeState, &Button::CollectInLabel>();
}

void DailyBonusHUDButton::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTick > 500ms) Render();
}

void DailyBonusHUDButton::Render() {
    lastTick = platform::MainLoop::Get().RealTime();
    if (!GameState::Player || !IsUnlocked(EntityTemplateId)) return;
    const bool isActive = HasRewardToClaim(EntityTemplateId);
    ActiveState->SetActive(isActive);
    SafeSetActive(InactiveState, !isActive);
    SafeSetActive(BadgeState, EntityTemplateId == CardsEtid ? IsFreeCardAvailable() : isActive);
    const auto now = GameTime::Now();
    SafeSetText(CollectInLabel,
                isActive ? "" : FormatTimeLeft(game::TimeUntilClaimable(*GameState::Player, EntityTemplateId, now), 2));
    if (isActive && !std::exchange(HasLoggedEligible, true)) Stats::Count(StatsAction::daily_bonus_eligible);
}

platform::Task<void> DailyBonusHUDButton::Open(int etid) {
    if (!IsUnlocked(etid)) co_return;
    const auto now = GameTime::Now();
    const bool isNewPeriodDue = game::DailyBonusUpdateRequired(*GameState::Player, etid, now);
    if (!isNewPeriodDue && !HasRewardToClaim(etid)) {
        const auto timeLeft = game::TimeUntilClaimable(*GameState::Player, etid, now);
        co_await AlertDialog::Display(
            Loc::alize(game::General, "daily_bonus_cooldown_header"),
            Loc::alize(game::General, "daily_bonus_cooldown_body", {{"time", FormatTimeLeft(timeLeft, 2)}}), {}, true);
        co_return;
    }
    Stats::Count(StatsAction::daily_bonus_claim);
    if (etid == CardsEtid)
        co_await DailyBonusRandomCardsDialog::Display(etid);
    else
        co_await DailyBonusRvLadderDialog::Display(etid);
}

void RegisterDailyBonuses(Features& features) {
    game::AddDailyBonusCommands(*features.commands);
    features.At(LifecycleEvent::EveryFrame, &StartDuePeriods);
    game::FeatureHooks::IsDailyBonusAvailable = &IsFreeCardAvailable;
    game::RegisterRequirement(
        game::DailyBonusUnlockedAndReadyRequirement,
        [](const game::LivePlayer& player, const game::Requirement& requirement, platform::Time now) {
            return int(game::HasClaimableReward(player, requirement.check_subject_id(), now));
        });

    features.Widget<DailyBonusRandomCard>();
    features.Widget<DailyBonusRvLadderItem>();
    features.Widget<DailyTurnsButton>();
    features.Layout<DailyBonusRandomCardsDialog>("UI/Dialogs/DailyBonus/DailyBonusRandomCardsDialog");
    features.Layout<DailyBonusTurnsDialog>("UI/Dialogs/DailyBonus/DailyBonusTurnsDialog");
    features.Layout<DailyBonusRvLadderDialog>("UI/Dialogs/DailyBonus/DailyBonusRvLadderDialog");

    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<DailyBonusHUDButton>(HomeShortcut::DailyBonus, "UI/Lobby/DailyBonusHUDButton",
                                       [] { return IsUnlocked(CardsEtid); });
    home.AddEntry<DailyBonusHUDButton>(HomeShortcut::SecondDailyBonus, "UI/Lobby/DailyBonusRvLadderButton",
                                       [] { return IsUnlocked(DailyBonusRvLadder); });
    home.AddEntry<DailyBonusHUDButton>(HomeReminder::DailyBonus, "UI/Lobby/DailyBonusHUDButton", &IsFreeCardForgotten);
    home.AddDestination(CardsEtid, [](auto&) { WrapErrors(DailyBonusHUDButton::Open(CardsEtid)); });
    PlannedPrompts::Get().Add(CardsEtid, {.isAvailable = [](auto&) { return IsFreeCardForgotten(); },
                                          .show = [] { return DailyBonusRandomCardsDialog::Display(CardsEtid); }});
    LocalNotifManager::Get().Add({.StatsId = "daily_bonus", .Schedule = &ScheduleCardReminders, .Feature = CardsEtid});
    LocalNotifManager::Get().Add({.StatsId = "daily_bonus_rv_ladder", .Schedule = &ScheduleLadderReminder});
}

} // namespace client
