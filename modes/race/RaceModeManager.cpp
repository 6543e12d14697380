#include "modes/race/RaceModeManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"

namespace client {

using platform::Task;

void RaceModeManager::Init() {
    GameState::Player->events.On<game::AchievementScoredModelEvent>(*this,
                                                                    [this](const auto& scored) { OnScored(scored); });
}

bool RaceModeManager::IsUnlocked() { return GameState::Player && Feature::IsUnlocked(game::KnownETs::FeatureRaceMode); }

game::RaceStanding RaceModeManager::Standing() { return game::GetRaceStanding(*GameState::Player, GameTime::Now()); }

const game::AchievementPresentation& RaceModeManager::PresentationOf(const game::RaceModeConfig& race) {
    const auto* goal = GameState::Player->Templates().GetEntityTemplateById(race.achievement_etid());
    return goal ? goal->components().achievement().presentation() : game::AchievementPresentation::default_instance();
}

Run RaceModeManager::CurrentRun() {
    const auto standing = Standing();
    if (!standing.Config) return {};
    if (standing.Round == game::RacePhase::NotStarted) return {.id = -1};
    return {standing.StartedAt.time_since_epoch().count(), standing.Round != game::RacePhase::Active};
}

bool RaceModeManager::CanStart() {
    return IsUnlocked() && game::FindOpenRace(*GameState::Player, GameTime::Now()) >= 0 &&
           game::FindRaceRivals().size() >= 4;
}

bool RaceModeManager::IsActive() {
    if (!IsUnlocked()) return false;
    const auto standing = Standing();
    return standing.Config && (standing.Round != game::RacePhase::NotStarted || CanStart());
}

/// Updates the rivals' scores whenever the player's score changes.
void RaceModeManager::OnScored(const game::AchievementScoredModelEvent& scored) {
    const auto standing = Standing();
    const auto& race = GameState::Player->record.race_mode_state();
    if (!standing.Config || standing.Config->achievement_etid() != scored.entity_template_id() ||
        !race.has_started_at() || race.last_player_score() == standing.Score)
        return;
    auto scores = game::CalculateRivalScores(race, *standing.Config, standing.Score, standing.Goal, GameTime::Now());
    WrapErrors(Enqueue(game::CreateRaceModeSaveBotScoresCommand(scores, standing.Score)));
}

Task<void> RaceModeManager::StartNewRace() {
    const ReentrancyGuard guard(isStarting);
    if (!guard || !CanStart()) co_return;
    co_await Enqueue(game::CreateRaceModeStartRoundCommand());
    if (const auto standing = Standing(); standing.Config)
        Stats::Count(StatsAction::race_start, {{StatsProp::id, standing.Config->id()}});
}

platform::DetachedTask<std::vector<game::Grant>> RaceModeManager::Claim() {
    const auto result = co_await Enqueue(game::CreateRaceModeClaimRewardsCommand());
    const auto& rewards = result.generic_grants_command_result().grants();
    co_return std::vector<game::Grant>(rewards.begin(), rewards.end());
}

} // namespace client
