#pragma once

#include "modes/leagues/LeagueBonus.h"
#include "services/social/LeagueReward.h"
#include "services/social/leagues/LeagueManager.h"
#include "ui/ObservedRun.h"

namespace client {

/// The interval at which screens refresh their countdowns.
constexpr std::chrono::milliseconds leagueTickInterval(500);

/// Adds league points for the player's actions, and provides the player's standing to screens.
class GameLeagueManager : public platform::Object {
public:
    void Init();
    /// Joins a league as soon as the player can, and refreshes outdated standings.
    void Update();

    /// Whether leagues are unlocked and the service can be reached.
    static bool IsOpen();
    /// Whether leagues are unlocked, even if the service is unreachable. False if the service has no leagues.
    static bool IsUnlocked();
    /// Whether the player can earn league points. This is possible even while the service is unreachable and no
    /// standings can be shown.
    static bool CanEarn();
    /// Returns the current season; an empty Run if IsOpen() returns false.
    static Run CurrentRun();
    /// Returns the LeagueManager, the client of the service's leagues. Its rules are null if the service has no
    /// leagues.
    static LeagueManager& Service();
    /// Returns the player's place in the league's group, from 1; -1 if the player has no place.
    int Position() const;
    /// Returns the result of the oldest ended season that the player has not claimed.
    std::optional<LeagueReward> GetFirstUnclaimedReward() const;
    /// Returns the league to show for a bot: the player's own league, or one that is at most two leagues away.
    std::string GetBotLeague(std::int64_t playerId) const;

    CurrentLeagueBonus BonusFor(std::string_view action) const { return FindLeagueBonus(bonuses, action); }
    /// Returns the points for `count` actions; 0 if this action earns none, or if the leagues are not available to the
    /// player.
    int GetLeaguePointsForAction(const std::string& action, int count, bool withBooster) const;
    /// Adds the points for `count` actions. Returns whether the action earned points.
    bool LogLeagueAction(const std::string& action, int count);
    /// Adds points, increased by the booster if one is active. `source` is for analytics.
    void GivePoints(int points, const std::string& source);
    /// Adds points that already include the effect of the booster.
    void AddPoints(int points);

private:
    void OnStandingsChanged();

    std::vector<LeagueBonus> bonuses;
    platform::Seconds nextUpdate{};
    int announcedSeason = 0;  // the last ended season whose prompt was reported as due
    std::string scoredLeague; // the league that was last reported to the achievements
};

} // namespace client
