#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "lobby/home/LobbyScene.h"
#include "platform/core/Dates.h"
#include "progression/seasons/SampleSeason.h"
#include "progression/seasons/SeasonViews.h"
#include "social/ranking/SampleRanking.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

/// Whatever the date, somebody who has collected for some days.
platform::Task<bool> Open(SeasonDialogState state) {
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_season_winter");
    auto& goal = (*GameState::Player->record.mutable_achievement_states())[record->entity_template_id()];
    goal.set_score(21);
    goal.set_tier_index(1);
    goal.set_next_claimable_tier_index(0);
    const auto now = GameTime::Now();
    return SeasonalAchievementDialog::Display({record, 2026, now, now + std::chrono::hours(130)}, state);
}

/// One with a ranking.
platform::Task<bool> OpenRanking() {
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_season_hearts");
    const EventInstance event = RunSampleEvent("season_hearts",
                                               {{"Registration", {{"Ruleset", "{}"}}},
                                                {"Scope", {{"Global", {{"Type", "Seasonal"}}}}},
                                                {"Scoring", {{"PrimaryScoreName", "points"}}},
                                                {"Presentation", json::object()},
                                                {"RewardStructure", {{"Tiers", json::array()}}}},
                                               30, 369);
    return SeasonalLeaderboardDialog::Display({record, 2026, event.StartsOn, event.EndsOn});
}

/// With its items on the board.
platform::Task<void> OpenBoard() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).PlayNewMatch("sample");
}

void IsInSeason(game::LivePlayer& player) {
    const auto* record = player.Templates().GetEntityTemplateByNameThisIsExpensive("e_season_winter");
    game::IncTurnsCompletedForFeatures(player, 60);
    (*player.record.mutable_flags())[game::Flag_FTUEComplete] = 1;
    (*player.record.mutable_flags())["freecash_status"] = 2; // no offer over the board
    game::HaveMetTheSeason(player);
    auto& goal = (*player.record.mutable_achievement_states())[record->entity_template_id()];
    goal.set_score(12);
    goal.set_next_claimable_tier_index(0);
    goal.set_last_claimed_tier_index(-1);
}

const Samples samples("progression/seasons",
                      {
                          {"SeasonalAchievementDialog", [] { return Open(SeasonDialogState::Intro); }},
                          {"Board", &OpenBoard, &IsInSeason},
                          {"SeasonalLeaderboardDialog", &OpenRanking},
                          {"SeasonalAchievementDialog-ended", [] { return Open(SeasonDialogState::Ended); }},
                          {"SeasonalAchievementDialog-more-time", [] { return Open(SeasonDialogState::LastChance); }},
                      });

} // namespace
} // namespace client
