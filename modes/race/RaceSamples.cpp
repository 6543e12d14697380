#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/race/RaceModeDialog.h"
#include "modes/race/RaceModeRewardDialog.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerNames.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

void UnlockRace(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 200);
    (*player.record.mutable_flags())[game::Flag_FTUEComplete] = 1;
}

/// Moves the clock to the next time at which a race is open, or at which none is.
void MoveClock(bool toOpenRace) {
    // Simulates a development build, because the clock cannot be moved in a release build.
    OverrideHookInSample(GameConstants::IsReleaseBuild, false);
    TimeSpan offset{};
    while ((game::FindOpenRace(*GameState::Player, GameTime::Now() + offset) >= 0) != toOpenRace)
        offset += std::chrono::hours(6);
    if (offset > TimeSpan()) ServiceLocator::Time->SetTimeOffset(offset);
}

/// Puts the player into a race with this score and place.
void StartSampleRace(int score, int place) {
    const char *names[] = {"Wilhelmina", "Max", "Jo", "Oksana"}, *avatars[] = {"Owl", "Bear", "Cat", "Frog"};
    MoveClock(true);
    auto& race = *GameState::Player->record.mutable_race_mode_state();
    const auto now = GameTime::Now();
    *race.mutable_started_at() = game::ToTimestamp(now - std::chrono::hours(5));
    *race.mutable_ends_at() = game::ToTimestamp(now + std::chrono::hours(19));
    race.set_expected_player_rank(place);
    race.set_last_player_score(score);
    for (int i = 0; i < 4; ++i) {
        race.add_bot_ids(100 + i);
        race.add_last_bot_scores(score > 45 ? i < place ? 50 : 44 - i : std::max(score + 5 - 3 * i, 0));
        ServiceLocator::Social->CacheProfile(json::object{{"PlayerId", 100 + i},
                                                          {"AppId", 1},
                                                          {"ScreenName", names[i]},
                                                          {"AvatarUrl", fmt::format("Avatar:{}", avatars[i])}});
    }
    const auto* content =
        game::FindComponent<game::RaceModeComponent>(*GameState::Player, game::KnownETs::FeatureRaceMode);
    const int goal = content->configs(0).achievement_etid();
    (*GameState::Player->record.mutable_achievement_states())[goal].set_score(score);
}

/// Shows a race that can be started.
Task<bool> ShowRaceStart() {
    StartSampleRace(0, 0);
    GameState::Player->record.clear_race_mode_state();
    OverrideHookInSample(game::FindRaceRivals, [] { return std::vector<std::int64_t>{100, 101, 102, 103}; });
    return RaceModeDialog::Display("sample");
}

Task<bool> ShowRaceRules() {
    StartSampleRace(0, 0);
    return HowToPlayDialog::Display("UI/RaceMode/RaceModeTutorialDialog");
}

/// Shows when the next race starts.
Task<bool> ShowRulesWithoutRace() {
    MoveClock(false);
    return RaceModeDialog::Display("sample");
}

/// Shows the race's card on the events page.
Task<void> ShowRaceCard() {
    StartSampleRace(23, 1);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ShowEventsCard("RaceModeCarouselItem");
}

Task<bool> ShowSampleRace(int score, int place) {
    StartSampleRace(score, place);
    return RaceModeDialog::Display("sample");
}

/// Shows a race that ran out of time.
Task<bool> ShowTimedOutRace() {
    StartSampleRace(16, 1);
    auto& race = *GameState::Player->record.mutable_race_mode_state();
    *race.mutable_ends_at() = game::ToTimestamp(GameTime::Now());
    return RaceModeDialog::Display("sample");
}

Task<bool> ShowWonChest() {
    StartSampleRace(50, 1);
    return RaceModeRewardDialog::Display(RaceModeManager::Standing(),
                                         {game::MakeGrant(game::ResourceGrant, game::KnownETs::Coins, 5)});
}

const Samples raceSamples("race", {
                                      {"HowToPlay", &ShowRaceRules, &UnlockRace},
                                      {"HowToPlay-no-race", &ShowRulesWithoutRace, &UnlockRace},
                                      {"Race-0-start", &ShowRaceStart, &UnlockRace},
                                      {"Race-1-running", [] { return ShowSampleRace(23, 1); }, &UnlockRace},
                                      {"Race-2-first", [] { return ShowSampleRace(50, 0); }, &UnlockRace},
                                      {"Race-3-third", [] { return ShowSampleRace(50, 2); }, &UnlockRace},
                                      {"Race-4-lost", [] { return ShowSampleRace(46, 3); }, &UnlockRace},
                                      {"Race-4-late", &ShowTimedOutRace, &UnlockRace},
                                      {"Race-5-chest", &ShowWonChest, &UnlockRace},
                                      {"Race-6-events", &ShowRaceCard, &UnlockRace},
                                  });

} // namespace
} // namespace client
