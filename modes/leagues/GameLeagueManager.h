#pragma once

#include "modes/leagues/LeagueBonus.h"
#include "services/social/LeagueReward.h"
#include "services/social/leagues/LeagueManager.h"
#include "ui/ShownRun.h"

namespace client {

/// How often screens refresh their countdowns.
constexpr std::chrono::milliseconds leagueTickInterval(500);

/// Scores the player's actions in the league, and provides the player's standing to screens.
class GameLeagueManager : public platform::Object {
public:
    void Init();
    /// Joins a league as soon as possible, and refreshes outdated standings.
    void Update();

    /// Whether leagues are unlocked and the service can be reached.
    static bool IsOpen();
    /// Whether leagues are unlocked, even if the service is unreachable.
    static bool IsUnlocked();
    /// Whether points count. They do even while the service is unreachable and no standings can be shown.
    static bool CanEarn();
    /// Returns the current season; an empty Run while leagues are not open.
    static Run CurrentRun();
    /// Returns the service's LeagueManager. Its rules are null if the service runs no leagues.
    static LeagueManager& Service();
    /// Returns the player's place in the group, from 1; -1 for none.
    int Position() const;
    /// Returns the result of the oldest ended season that the player has not claimed.
    std::optional<LeagueReward> GetFirstUnclaimedReward() const;
    /// Returns the league to show for a bot.
    std::string GetBotLeague(std::int64_t playerId) const;

    CurrentLeagueBonus BonusFor(std::string_view action) const { return FindLeagueBonus(bonuses, action); }
    /// Returns the points for `count` actions; 0 if the action brings none.
    int GetLeaguePointsForAction(const std::string& action, int count, bool withBooster) const;
    /// Scores the player's actions. Returns whether they brought points.
    bool LogLeagueAction(const std::string& action, int count);
    /// Gives points, raised by a running booster. `source` is for analytics.
    void GivePoints(int points, const std::string& source);
    /// Adds points that already include the booster.
    void AddPoints(int points);

private:
    void OnStandingsChanged();

    std::vector<LeagueBonus> bonuses;
    platform::Seconds nextUpdate{};
    int announcedSeason = 0;  // last season whose end opened a prompt
    std::string scoredLeague; // last league reported to achievements
};

} // namespace client
