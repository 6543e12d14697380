#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "lobby/events/EventsNewFeatureDialog.h"
#include "modes/ModeSamples.h"
#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"
#include "modes/solo/dialogs/SoloGameMetaReplayDialog.h"
#include "modes/solo/dialogs/SoloGameOverDialog.h"
#include "modes/solo/dialogs/SoloGamePowerupUpsellDialog.h"
#include "modes/solo/journey/SoloJourneyDialogs.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "modes/solo/journey/SoloJourneyView.h"
#include "modes/solo/rules/SoloLetters.h"
#include "modes/solo/rules/SoloMonth.h"
#include "modes/solo/SoloModeManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenBoard(std::string difficulty, int filledPercent) {
    // Until the player has started some matches, the game does not show how many power-ups the player has.
    game::SetCounter(*GameState::Player, "MatchesStarted", 5);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    const int day = game::LocalDayNumber(GameTime::Now());
    auto& solo = *GameState::Player->record.mutable_solo_game_state();
    auto& board = (*solo.mutable_day_states())[day] = *CreateSoloLevel(difficulty).Result();
    board.set_day_index(day);
    board.set_num_fillable_cells(CountFillableCells(board));
    const game::SoloBoardId id{game::SoloBoard::Normal, day};
    for (int i = 0; i < board.cell_states_size() * filledPercent / 100; ++i)
        if (const auto& cell = game::CellAt(board, i); game::IsLetterCell(cell))
            co_await Enqueue(game::CreateSoloGameEnterLetterCommand(id, i, cell.correct_letter(), false));
    co_await BeginSoloGame(id, false);
}

/// Opens the calendar of a month that has missed days, unfinished boards, and boards with fewer than three stars.
platform::Task<void> OpenMonth() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    const int today = game::LocalDayNumber(GameTime::Now());
    auto& solo = *GameState::Player->record.mutable_solo_game_state();
    game::OpenSoloMonth(solo, today);
    auto& meta = *solo.mutable_meta_state();
    const int dayOfMonth = int(unsigned(std::chrono::year_month_day(platform::DayOf(GameTime::NowLocal())).day()));
    for (int daysAgo = dayOfMonth - 1; daysAgo > 0; --daysAgo) {
        if (daysAgo % 7 == 3) continue;
        co_await platform::NextFrame(); // creates only one board per frame, so that the game does not freeze
        auto& board = (*solo.mutable_day_states())[today - daysAgo] = *CreateSoloLevel("Easy").Result();
        board.set_day_index(today - daysAgo);
        board.set_num_fillable_cells(CountFillableCells(board));
        board.set_cells_filled(board.num_fillable_cells() / 2);
        if (daysAgo % 5 == 2) continue;
        board.set_is_complete(true);
        board.set_stars_earned(1 + daysAgo % 3);
        board.set_time_played_ms((5 - daysAgo % 3) * 49'000);
        (*meta.mutable_stars_earned_per_day())[today - daysAgo] = board.stars_earned();
        meta.set_current_month_stars(meta.current_month_stars() + board.stars_earned());
    }
    meta.set_prev_seen_stars(meta.current_month_stars());
    meta.set_is_rewarded_first_chest(true);
    meta.set_current_streak(4);
    meta.set_last_played_day_in_streak(today - 1);
    *meta.mutable_streak_expires_after() =
        game::FromDateTime(GameTime::NowToday() + std::chrono::days(1), game::DateType_Local);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("SoloMetaView");
}

/// Completes today's board with two stars.
void FinishToday() {
    const int day = game::LocalDayNumber(GameTime::Now());
    auto& solo = *GameState::Player->record.mutable_solo_game_state();
    game::OpenSoloMonth(solo, day);
    auto& board = (*solo.mutable_day_states())[day] = *CreateSoloLevel("Medium").Result();
    board.set_day_index(day);
    board.set_is_complete(true);
    board.set_stars_earned(2);
    board.set_time_played_ms(254'000);
    auto& meta = *solo.mutable_meta_state();
    meta.set_current_streak(4);
    meta.set_last_played_day_in_streak(day);
    *meta.mutable_streak_expires_after() =
        game::FromDateTime(GameTime::NowToday() + std::chrono::days(2), game::DateType_Local);
}

/// Starts a journey of six levels with `progress` of them completed.
void BeginJourney(int progress) {
    SoloJourneyEvent event{.uniqueId = 7,
                           .startsOn = GameTime::Now() - std::chrono::days(2),
                           .endsOn = GameTime::Now() + std::chrono::days(5)};
    event.config.configs.push_back({.levelCounts = {{100, 6}}, .boardDifficulties = {{100, "Easy"}}});
    event.rewards = {game::MakeGrant(game::ResourceGrant, KnownETs::Coins, 25)};
    auto& journey = *GameState::Player->record.mutable_solo_journey_state();
    journey.set_event_id(7);
    journey.set_progress(progress);
    for (int level = 0; level < progress; ++level) journey.add_completed_level_stars(1 + level % 3);
    // SetEvents also adds the prize to the player's pending rewards if the last level is completed.
    ServiceLocator::SoloJourney->SetEvents({event});
}
platform::Task<void> OpenJourney(int progress) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    BeginJourney(progress);
    co_await SoloJourneyView::Open("sample");
}

void UnlockAllOfSolo(game::LivePlayer& player) {
    UnlockAllFeatures(player);
    for (const char* flag : {"has_seen_solo_journey_new_feature", "has_seen_solo_journey_tutorial"})
        (*player.record.mutable_flags())[flag] = 1;
}
platform::Task<void> OpenEvents() {
    FinishToday();
    BeginJourney(3);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    HomeEntries::Get().tabRequested("EVENTS", "sample");
}

const Samples soloSamples(
    "solo",
    {
        {"Board-easy", [] { return OpenBoard("Easy", 30); }},
        {"Board-hard", [] { return OpenBoard("Hard", 60); }},
        {"Events", &OpenEvents, &UnlockAllOfSolo},
        {"EventsIntroduction", &EventsNewFeatureDialog::Display},
        {"GameOver",
         [] {
             FinishToday();
             return SoloGameOverDialog::Display({game::SoloBoard::Normal, game::LocalDayNumber(GameTime::Now())});
         }},
        {"GameOver-journey",
         [] {
             BeginJourney(6);
             auto& board = *GameState::Player->record.mutable_solo_journey_state()->mutable_game_state();
             board.set_type(game::SoloBoard::SoloJourney);
             board.set_stars_earned(3);
             board.set_time_played_ms(83'000);
             return SoloGameOverDialog::Display({game::SoloBoard::SoloJourney});
         }},
        {"Journey", [] { return OpenJourney(3); }, &UnlockAllOfSolo},
        {"Journey-done", [] { return OpenJourney(6); }, &UnlockAllOfSolo},
        {"JourneyHowTo", &SoloJourneyTutorialDialog::Display},
        {"JourneyIntroduction", &SoloJourneyNewFeatureDialog::Display},
        {"JourneyReminder",
         [] {
             BeginJourney(3);
             return SoloJourneyReminderDialog::Display();
         },
         &UnlockAllOfSolo},
        {"Month", &OpenMonth, &UnlockAllOfSolo},
        {"Replay", [] { return SoloGameMetaReplayDialog::Display(game::LocalDayNumber(GameTime::Now()) - 1); }},
        {"HowToPlay",
         [] {
             OverrideHookInSample(game::FeatureHooks::GetLeaguePointsForAction,
                                  [](const std::string& action, int) { return 5 * (action.back() - '0'); });
             return SoloGameHowToPlayDialog::Display();
         }},
        {"HowToPlay-journey", [] { return SoloGameHowToPlayDialog::Display(game::SoloBoard::SoloJourney); }},
        {"HowToPlay-quest", [] { return SoloGameHowToPlayDialog::Display(game::SoloBoard::ProgressionQuest); }},
        {"Upsell",
         [] {
             return SoloGamePowerupUpsellDialog::Display(
                 {{KnownETs::SoloPowerupRevealHint, false}, {KnownETs::SoloPowerupRevealLetters5, true}},
                 SoloModeManager::FormatDay(game::LocalDayNumber(GameTime::Now())));
         }},
    });

} // namespace
} // namespace client
