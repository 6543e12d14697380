#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Task.h"
#include "platform/scene/Signal.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/leagues/LeagueConfiguration.h"

namespace client {

struct OutboxRequest;
struct LeagueReward;
class PlayerProfile;

/// The leagues: their rules, the player's league and standings, and the end of the season. Points count here at once,
/// even if the service gets them later.
class LeagueManager : public platform::Object {
public:
    /// Reads the service's answer from the beginning of the session.
    void Init(const json::object& initResponse);
    /// Starts without a connection, with the last known rules. Points wait until the service can be reached.
    void InitOffline(json::object lastRules);
    /// Whether the game started without a connection, so that the player's current league and position are unknown.
    bool IsOffline() const { return isOffline; }

    /// Null if there are no leagues.
    const LeagueConfiguration* Rules() const { return rules ? &*rules : nullptr; }
    /// Whether the player is in a league, or will be once the service has got the waiting requests.
    bool IsRegistered() const;
    /// Counted from 1; -1 if there are no leagues.
    int CurrentSeason() const;
    platform::Time SeasonEnd() const;
    /// The player's league; null without one.
    const LeagueTier* CurrentTier() const;
    /// The player's results in past seasons.
    const std::vector<LeagueReward>& Rewards() const;

    /// The player's group, with all points of the player. None before the season's first points, or until it is loaded.
    std::optional<EventLeaderboard> Standings() const;
    /// The player's points in this season.
    int Points() const;

    // --- Sent as soon as possible, even if that takes days.
    void Register();
    void AddPoints(int points);

    /// Whether the standings should be loaded again: they are old, or a new season has begun.
    bool IsOutdated() const;
    /// Loads the standings, after sending all points. Simultaneous calls share one request.
    platform::Task<bool> Refresh();
    /// Performs an action for developers.
    platform::Task<bool> AdminAction(std::string type);
    /// An answer has updated the player's data or the standings.
    platform::Signal<> changed;

private:
    bool IsRefreshing() const { return refreshing && !refreshing->IsReady(); }
    platform::Task<bool> LoadStandings();
    void OnAnswered(const OutboxRequest& request, const ServiceResponse& answer);
    void ReadPlayer(const ServiceResponse& answer);
    platform::Task<bool> SendAction(std::string action, json::object members);

    std::optional<LeagueConfiguration> rules;
    std::optional<EventLeaderboard> board;
    int boardSeason = 0, requestedSeason = 0; // seasons of the loaded and of the last requested standings
    platform::Seconds nextRefresh{}, nextRegistration{};
    int playerAnswers =
        0; // number of answers with player data so far, to detect an answer that arrives after a newer one
    std::optional<platform::Task<bool>> refreshing;
    bool isOffline = false;
};

} // namespace client
