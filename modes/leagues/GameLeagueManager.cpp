#include "modes/leagues/GameLeagueManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/net/ServiceClient.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/leagues/LeagueBooster.h"
#include "modes/leagues/SeasonPrizes.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

using namespace std::chrono_literals;

namespace {

constexpr platform::Seconds updateInterval = 3s;

bool HasRules() {
    const auto& social = ServiceLocator::Social;
    return social && social->Leagues && social->Leagues->Rules();
}

int Round(double points) { return int(std::nearbyint(points)); }

std::string_view FirstLeagueWithoutBots(int season) {
    switch (season) {
    case 12: return "Rookie3";
    case 13: return "Pro1";
    case 14:
    case 15: return "Pro2";
    default: return "Genius";
    }
}

} // namespace

void GameLeagueManager::Init() {
    bonuses = LeagueBonus::ParseAll(ServiceLocator::Social->InitResponse());
    Service().changed.Add(*this, &GameLeagueManager::OnStandingsChanged);
}

bool GameLeagueManager::IsOpen() { return CanEarn() && !Service().IsOffline(); }

bool GameLeagueManager::IsUnlocked() {
    return GameState::Player && Feature::IsUnlocked(game::KnownETs::FeatureLeagues) &&
           (HasRules() || !UnreachableHost().empty());
}

bool GameLeagueManager::CanEarn() { return IsUnlocked() && HasRules(); }

Run GameLeagueManager::CurrentRun() { return IsOpen() ? Run{Service().CurrentSeason()} : Run(); }

LeagueManager& GameLeagueManager::Service() { return *ServiceLocator::Social->Leagues; }

void GameLeagueManager::Update() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (now < nextUpdate) return;
    nextUpdate = now + updateInterval;
    if (!IsOpen()) return;
    Service().Register();
    if (Service().IsOutdated()) WrapErrors(Service().Refresh());
}

/// Reports a change of league to achievements, and triggers the prompt for an ended season.
void GameLeagueManager::OnStandingsChanged() {
    const auto reward = GetFirstUnclaimedReward();
    const std::string& league = ServiceLocator::Social->Me().CurrentLeague;
    if (std::exchange(scoredLeague, league) != league)
        WrapErrors(game::FeatureHooks::ScoreAchievements(game::LeagueAchievementScoreAction,
                                                         {{game::LeagueDivisionAchievementScoreRequirement, league}}));
    if (reward && std::exchange(announcedSeason, reward->Season) != reward->Season)
        HomeEntries::Get().promptBecameDue();
}

// --- The player's standing

int GameLeagueManager::Position() const {
    const auto board = IsOpen() ? Service().Standings() : std::nullopt;
    return board && board->Me ? board->Me->Rank + 1 : -1;
}

std::optional<LeagueReward> GameLeagueManager::GetFirstUnclaimedReward() const {
    if (!IsOpen()) return std::nullopt;
    auto seasons = FindUnclaimedSeasons();
    return seasons.empty() ? std::nullopt : std::optional(std::move(seasons.back()));
}

std::string GameLeagueManager::GetBotLeague(std::int64_t playerId) const {
    const std::string& ownLeague = ServiceLocator::Social->Me().CurrentLeague;
    const auto* rules = Service().Rules();
    if (!rules || !rules->FindTier(ownLeague)) return ownLeague;
    const auto isInGroup = [&](const std::optional<EventLeaderboard>& group) {
        return group && std::ranges::count(group->Members, playerId, &EventLeaderboardMember::PlayerId);
    };
    const auto wasInLastGroup = [&](const LeagueReward& season) {
        return season.Season == Service().CurrentSeason() - 1 && isInGroup(season.FinalLeaderboard);
    };
    if (isInGroup(Service().Standings()) || std::ranges::any_of(Service().Rewards(), wasInLastGroup)) return ownLeague;
    int tier = rules->IndexOf(ownLeague);
    const std::string_view firstLeagueWithoutBots = FirstLeagueWithoutBots(Service().CurrentSeason());
    for (int steps = int(std::abs(playerId % 5)) - 2; steps != 0; steps -= steps > 0 ? 1 : -1)
        if (steps < 0)
            tier = std::max(tier - 1, 0);
        else if (tier + 1 < int(rules->Tiers.size()) && rules->Tiers[size_t(tier) + 1].Id != firstLeagueWithoutBots)
            ++tier;
    return rules->Tiers[size_t(tier)].Id;
}

// --- Points

int GameLeagueManager::GetLeaguePointsForAction(const std::string& action, int count, bool withBooster) const {
    if (!CanEarn() || count < 1) return 0;
    const int points = Round(BonusFor(action).Factor * Service().Rules()->PointsFor(action) * count);
    return withBooster ? game::BoostLeaguePoints(GameState::Player->record, points, GameTime::Now()) : points;
}

bool GameLeagueManager::LogLeagueAction(const std::string& action, int count) {
    const int points = GetLeaguePointsForAction(action, count, false);
    if (points > 0) GivePoints(points, action);
    return points > 0;
}

void GameLeagueManager::GivePoints(int points, const std::string& source) {
    if (!CanEarn() || points < 1) return;
    const int boosted = game::BoostLeaguePoints(GameState::Player->record, points, GameTime::Now());
    Stats::Count(StatsAction::leagues_add_points, {{StatsProp::quantity, points},
                                                   {StatsProp::source, source},
                                                   {StatsProp::leagues_booster_quantity, boosted - points}});
    AddPoints(boosted);
}

void GameLeagueManager::AddPoints(int points) {
    if (!CanEarn() || points < 1) return;
    Service().AddPoints(points);
    if (!game::CheckFlag(*GameState::Player, "league_points_updated"))
        WrapErrors(Enqueue(game::CreateSetFlagCommand("league_points_updated", 1)));
    WrapErrors(game::FeatureHooks::ScoreAchievements(game::LeagueAchievementScoreAction,
                                                     {{game::LeaguePointsAchievementScoreRequirement, points}}));
}

} // namespace client
