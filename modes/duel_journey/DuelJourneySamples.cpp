#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/duel_journey/DuelJourneyDialogs.h"
#include "modes/duel_journey/DuelJourneyView.h"
#include "modes/ModeSamples.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;
using DuelConfiguration = DuelJourneyConfiguration;

constexpr int levels = 7;

struct SampleJourney {
    int progress = 3, lives = 2;
    bool isHard = false;
};

/// Starts a journey with the given progress.
void StartSampleJourney(SampleJourney sample) {
    const auto now = GameTime::Now();
    DuelJourneyEvent event{
        .uniqueId = 7, .startsOn = now - std::chrono::days(2), .endsOn = now + std::chrono::hours(53)};
    event.config.levelRules.levels = {
        {100, levels, {{{1, 3}, game::KnownETs::BotDifficultyEasy}, {{4, 0}, game::KnownETs::BotDifficultyHard}}}};
    event.config.reviveCosts = {{{1, 0}, 5}};
    auto next = event;
    next.uniqueId = 8;
    next.startsOn = event.endsOn;
    next.endsOn = event.endsOn + std::chrono::days(7);
    ServiceLocator::DuelJourney->SetEvents({event, next});
    auto& journey = *GameState::Player->record.mutable_duel_journey_local_state();
    journey.set_event_id(event.uniqueId);
    journey.set_progress(sample.progress);
    journey.set_lives_total(3);
    journey.set_lives_left(sample.lives);
    journey.set_hard_mode(sample.isHard);
}

Task<void> ShowJourneyMap(SampleJourney sample) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    StartSampleJourney(sample);
    co_await DuelJourneyView::Open("sample");
}

Task<void> OpenJourneyCard(SampleJourney sample) {
    StartSampleJourney(sample);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ShowEventsCard("DuelJourneyEventView");
}

Task<bool> ShowBosses() {
    auto& counts = *GameState::Player->record.mutable_duel_journey_boss_counts();
    for (const auto& [boss, times] : std::map<std::string, int>{
             {"captain_owl", 2}, {"madam_fox", 1}, {"madam_fox_hard", 1}, {"robo_9", 0}, {"lady_tiger", 12}})
        counts[boss] = times;
    return DuelJourneyBossStatsDialog::Display(PlayerProfile::CreateOfflinePlayer());
}

template <auto Show> Task<bool> ShowDuringJourney(SampleJourney sample) {
    StartSampleJourney(sample);
    return Show();
}

const Samples duelJourneySamples(
    "duel_journey",
    {{"BossDefeated", [] { return ShowDuringJourney<&DuelJourneyNewsDialog::DisplayBossDefeated>({}); },
      &UnlockAllFeatures},
     {"Bosses", &ShowBosses, &UnlockAllFeatures},
     {"Card", [] { return OpenJourneyCard({}); }, &UnlockAllFeatures},
     {"Card-done", [] { return OpenJourneyCard({levels, 1}); }, &UnlockAllFeatures},
     {"Concede", [] { return ShowDuringJourney<&DuelJourneyConceedMatchDialog::Display>({}); }, &UnlockAllFeatures},
     {"First", [] { return ShowDuringJourney<&DuelJourneyNewsDialog::DisplayFirstJourney>({}); }, &UnlockAllFeatures},
     {"First-done", [] { return ShowDuringJourney<&DuelJourneyNewsDialog::DisplayFirstJourneyComplete>({}); },
      &UnlockAllFeatures},
     {"HardMode", [] { return ShowDuringJourney<&DuelJourneyNewsDialog::DisplayHardMode>({0, 1, true}); },
      &UnlockAllFeatures},
     {"HowTo", [] { return HowToPlayDialog::Display("UI/DuelJourney/DuelJourneyTutorialDialog"); }},
     {"Map", [] { return ShowJourneyMap({}); }, &UnlockAllFeatures},
     {"Map-begin", [] { return ShowJourneyMap({0, 3}); }, &UnlockAllFeatures},
     {"Map-boss", [] { return ShowJourneyMap({levels - 1, 1, true}); }, &UnlockAllFeatures},
     {"OutOfLives", [] { return ShowDuringJourney<&DuelJourneyOutOfLivesDialog::Display>({3, 0}); },
      &UnlockAllFeatures},
     {"Row",
      []() -> Task<void> {
          StartSampleJourney({});
          co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
      },
      &UnlockAllFeatures}});

} // namespace
} // namespace client
