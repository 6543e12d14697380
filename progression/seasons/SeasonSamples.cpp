#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "lobby/home/LobbyScene.h"
#include "platform/core/TestDate.h"
#include "platform/widgets/Button.h"
#include "progression/seasons/SampleSeason.h"
#include "progression/seasons/SeasonViews.h"
#include "social/ranking/SampleRanking.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

/// Opens the dialog for a player who has collected items for some days. Also works outside the season.
platform::Task<bool> OpenSeasonDialog(SeasonDialogState state, const char* season = "e_season_winter") {
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(season);
    auto& goal = (*GameState::Player->record.mutable_achievement_states())[record->entity_template_id()];
    goal.set_score(21);
    goal.set_tier_index(1);
    goal.set_next_claimable_tier_index(0);
    const auto now = GameTime::Now();
    return SeasonalAchievementDialog::Display({record, 2026, now, now + std::chrono::hours(130)}, state);
}

platform::Task<bool> OpenRanking(std::optional<SeasonalLeaderboardDialog::Result> result) {
    const EventInstance event = StartSampleEvent("season_hearts", 30, 369);
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_season_hearts");
    if (result) result->Rewards = event.PrizeTiers.back().Rewards;
    return SeasonalLeaderboardDialog::Display(*record, event, std::move(result));
}

/// Opens the season's card on the achievements page.
platform::Task<void> OpenCard() {
    platform::SetTestDate(platform::StartOf(std::chrono::year(2027) / 2 / 10) + std::chrono::hours(12));
    const auto event = StartSampleEvent("season_hearts", 30, 369);
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_season_hearts");
    auto& seasons = *GameState::Player->record.mutable_seasonal_achievement_state();
    seasons.mutable_active_state()->set_etid(record->entity_template_id());
    seasons.mutable_active_state()->set_start_date_year(2027);
    (*seasons.mutable_leaderboards())[record->entity_template_id()].set_event_instance_id(event.UniqueId);
    (*GameState::Player->record.mutable_flags())["has_seen_achievements_tutorial"] = 1;
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    HomeEntries::Get().tabRequested("ACHIEVEMENTS", "sample");
}

/// Starts a turn on a board that contains items of the season.
platform::Task<void> OpenBoard() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    auto& home = dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene());
    co_await home.PlayNewMatch("sample");
    for (int second = 0; second < 60; ++second) { // waits for the player's turn, since the computer may begin
        co_await platform::Wait(std::chrono::seconds(1));
        platform::Node* start = home.node->Find("StartGameBtn");
        if (start && start->IsActiveInTree()) co_return start->Get<platform::Button>()->tapped();
    }
}

void PrepareSeason(game::LivePlayer& player) {
    const auto* record = player.Templates().GetEntityTemplateByNameThisIsExpensive("e_season_winter");
    game::IncTurnsCompletedForFeatures(player, 60);
    (*player.record.mutable_flags())[game::Flag_FTUEComplete] = 1;
    game::MarkSeasonSeen(player);
    auto& goal = (*player.record.mutable_achievement_states())[record->entity_template_id()];
    goal.set_score(12);
    goal.set_next_claimable_tier_index(0);
    goal.set_last_claimed_tier_index(-1);
}

const Samples seasonSamples(
    "progression/seasons",
    {
        {"SeasonalAchievementDialog", [] { return OpenSeasonDialog(SeasonDialogState::Intro); }},
        {"SeasonalAchievementDialog-ranking",
         [] { return OpenSeasonDialog(SeasonDialogState::Intro, "e_season_hearts"); }},
        {"Board", &OpenBoard, &PrepareSeason},
        {"Card-ranking", &OpenCard, &PrepareSeason},
        {"SeasonalLeaderboardDialog", [] { return OpenRanking({}); }},
        {"SeasonalLeaderboardDialog-won", [] { return OpenRanking(SeasonalLeaderboardDialog::Result{.Place = 4}); }},
        {"SeasonalAchievementDialog-ended", [] { return OpenSeasonDialog(SeasonDialogState::Ended); }},
        {"SeasonalAchievementDialog-more-time", [] { return OpenSeasonDialog(SeasonDialogState::LastChance); }},
    });

} // namespace
} // namespace client
