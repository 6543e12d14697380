#include "modes/duel_journey/DuelJourney.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/game_over/DuelJourneyEnd.h"
#include "match/rules/DuelJourneyHooks.h"
#include "match/rules/MatchHooks.h"
#include "modes/duel_journey/DuelJourneyDialogs.h"
#include "modes/duel_journey/DuelJourneyEntries.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "modes/duel_journey/DuelJourneyView.h"
#include "modes/duel_journey/JourneyRedirects.h"
#include "progression/achievements/AchievementsManager.h"
#include "services/social/events/EventInstance.h"
#include "social/profile/PlayerCard.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

bool HasJourney() {
    return ServiceLocator::DuelJourney && DuelJourneys().IsUnlocked() && DuelJourneys().GetEventInstance();
}
bool IsActive() { return HasJourney() && DuelJourneys().HasPlayableDuelJourney(); }

std::optional<DuelJourneyStanding> FindStanding() {
    if (!ServiceLocator::DuelJourney || !DuelJourneys().GetEventInstance()) return std::nullopt;
    DuelJourneyStanding standing{.State = DuelJourneys().GetState(),
                                 .Levels = int(DuelJourneys().GetLevels().size()),
                                 .TotalLives = DuelJourneys().GetTotalLives(),
                                 .CanClaimRewards = DuelJourneys().CanClaimRewards()};
    standing.BossIcon.set_path(DuelJourneys().GetBossCharacter().view_icon());
    return standing;
}

void SetMatchHooks() {
    DuelJourneyHooks::FindStanding = &FindStanding;
    DuelJourneyHooks::ShouldStartFtue = [] {
        return ServiceLocator::DuelJourney && DuelJourneys().IsUnlocked() && DuelJourneys().ShouldStartFtue();
    };
    DuelJourneyHooks::CreateMatchEndCommands = [](bool playerWon, bool draw) {
        return std::vector{
            game::CreateDuelJourneyMatchFinishedCommand(DuelJourneys().GetEventInstanceId(), playerWon, draw)};
    };
    DuelJourneyHooks::BeginDuelsJourneyMatch = []() -> Task<std::string> {
        co_return co_await DuelJourneys().BeginDuelsJourneyMatch();
    };
    DuelJourneyHooks::ClaimRewards = []() -> Task<DuelJourneyHooks::Grants> {
        co_return co_await DuelJourneys().ClaimRewards();
    };
    // Warns the player before leaving a match, which costs a life. A match of an ended journey costs none, so it needs
    // no warning.
    MatchHooks::LeaveConfirmations[game::LocalMatchType::DuelsJourney] = [](Match match) -> Task<bool> {
        if (JourneyIdOf(match) != DuelJourneys().GetEventInstanceId()) co_return true;
        co_return co_await DuelJourneyConceedMatchDialog::Display();
    };
    MatchHooks::ScreensAfterMatch[game::LocalMatchType::DuelsJourney] = [] {
        return DuelJourneys().ScreenAfterMatch();
    };
}

void RegisterJourneyHomeEntries() {
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<DuelJourneyEventView>(EventsCard::DuelJourney, "UI/DuelJourney/DuelJourneyEventView", &HasJourney);
    home.AddEntry<DuelJourneyLobbyItem>(MatchListRow::DuelJourney, "UI/DuelJourney/DuelJourneyLobbyItem", &IsActive);
    home.AddBadge(HomeBadge::NewEvent, [] { return IsActive() && !DuelJourneys().SeenCurrentEvent(); });
    home.AddBadge(HomeBadge::ClaimableEvent, [] { return HasJourney() && DuelJourneys().CanClaimRewards(); });
    home.AddPrompt(HomePrompt::DuelJourney,
                   [](HomeArrival) -> Task<bool> { co_return RedirectToJourney(JourneyRedirect::Start); });
    AddDueRewards(HomePrompt::DuelJourneyIntro, &FindJourneyReward, &PromptDuelJourney);
    home.AddScreen<DuelJourneyView>("DuelJourney", "UI/DuelJourney/DuelJourneyView");
    home.AddDestination(game::KnownETs::FeatureDuelJourney, [](const std::string& source) {
        if (IsActive())
            WrapErrors(DuelJourneyView::Open(source));
        else
            HomeEntries::Get().tabRequested("EVENTS", source);
    });
}

void AddReminder(const char* kind, void (DuelJourneyManager::*schedule)(const ScheduleReminder&),
                 std::chrono::hours validFor) {
    LocalNotifManager::Get().Add({"duel_journey", kind,
                                  [schedule](const ScheduleReminder& scheduler) {
                                      if (ServiceLocator::DuelJourney) (DuelJourneys().*schedule)(scheduler);
                                  },
                                  game::KnownETs::FeatureDuelJourney, validFor});
}

} // namespace

void RegisterDuelJourney(Features& features) {
    game::AddDuelJourneyCommands(*features.commands);
    features.Manager(ServiceLocator::DuelJourney);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::DuelJourney, &DuelJourneyManager::Update);
    game::FeatureHooks::IsDuelJourneyActive = &IsActive;
    AchievementsManager::JourneyTimeLeft = [] {
        return IsActive() ? std::optional(DuelJourneys().GetEventInstance()->endsOn - GameTime::Now()) : std::nullopt;
    };
    OwesEventPrize[EventType::Journey] = [](const EventInstance& event) {
        const auto& journey = GameState::Player->record.duel_journey_local_state();
        return journey.event_id() == event.UniqueId && !journey.rewards_claimed();
    };
    SetMatchHooks();
    RegisterJourneyHomeEntries();
    AddReminder("ending", &DuelJourneyManager::ScheduleEndReminder, std::chrono::hours(2));
    AddReminder("new", &DuelJourneyManager::ScheduleStartReminder, std::chrono::hours(24));
    PlayerCard::Bosses = {
        .IsShown = [](const PlayerProfile&) { return ServiceLocator::DuelJourney && DuelJourneys().IsUnlocked(); },
        .Open =
            [](const PlayerProfile& profile) { platform::WrapErrors(DuelJourneyBossStatsDialog::Display(profile)); },
        .HasUnseenItems = [] { return game::CheckFlag(*GameState::Player, game::DuelJourneyBossBadge); }};

    features.Widget<DuelJourneyBoss>();
    features.Widget<DuelJourneyBossBadge>();
    features.Widget<DuelJourneyBossStatsCellItem>();
    features.Widget<DuelJourneyListItem>();
    features.Layout<DuelJourneyBossStatsDialog>("UI/DuelJourney/DuelJourneyBossStatsDialog");
    features.Layout<DuelJourneyConceedMatchDialog>("UI/DuelJourney/DuelJourneyConceedMatchDialog");
    features.Layout<DuelJourneyNewsDialog>("UI/DuelJourney/DuelJourneyBossDefeatedDialog");
    features.Layout<DuelJourneyNewsDialog>("UI/DuelJourney/DuelJourneyFtueCompleteDialog");
    features.Layout<DuelJourneyNewsDialog>("UI/DuelJourney/DuelJourneyFtueDialog");
    features.Layout<DuelJourneyNewsDialog>("UI/DuelJourney/DuelJourneyHardModeDialog");
    features.Layout<DuelJourneyOutOfLivesDialog>("UI/DuelJourney/DuelJourneyOutOfLivesDialog");
    features.Layout<HowToPlayDialog>("UI/DuelJourney/DuelJourneyTutorialDialog");
}

} // namespace client
