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

/// Loads the player's league data from the service, and sends the points that the player earns. New points count here
/// immediately, even if the service receives them later.
class LeagueManager : public platform::Object {
public:
    /// Reads the leagues from the service's response to signing in.
    void Init(const json::object& initResponse);
    void InitOffline(json::object lastRules);
    /// Whether the game started without a connection, so that the player's current league and position are unknown.
    bool IsOffline() const { return isOffline; }

    /// Returns the rules of the leagues; null if there are no leagues.
    const LeagueConfiguration* Rules() const { return rules ? &*rules : nullptr; }
    /// Whether the player is in a league, or will be as soon as the pending requests have reached the service.
    bool IsRegistered() const;
    /// Returns the number of the current season, counted from 1. Returns -1 if there are no leagues.
    int CurrentSeason() const;
    platform::Time SeasonEnd() const;
    /// Returns the player's current league; null if the player is in none.
    const LeagueTier* CurrentTier() const;
    /// The player's results in past seasons.
    const std::vector<LeagueReward>& Rewards() const;

    /// Returns the leaderboard of the player's group; none if it has not been loaded or the player has no points yet.
    std::optional<EventLeaderboard> Standings() const;
    /// The player's points in this season.
    int Points() const;

    // --- These requests are sent as soon as possible, and are stored until then.
    void Register();
    void AddPoints(int points);

    /// Whether the standings have to be loaded again, because they are old or a new season has begun. False while they
    /// are being loaded.
    bool IsOutdated() const;
    /// Whether the standings are being loaded.
    bool IsRefreshing() const { return refreshing && !refreshing->IsReady(); }
    /// Sends all pending points, then loads the standings. Simultaneous calls share one request.
    platform::Task<bool> Refresh();
    /// For developers: makes the service perform an action of this type.
    platform::Task<bool> AdminAction(std::string type);
    /// Emitted after each response that contains the player's league data.
    platform::Signal<> changed;

private:
    platform::Task<bool> LoadStandings();
    void OnAnswered(const OutboxRequest& request, const ServiceResponse& response);
    void ReadMyLeague(const ServiceResponse& response);
    platform::Task<bool> SendAction(std::string action, json::object members);

    std::optional<LeagueConfiguration> rules;
    std::optional<EventLeaderboard> leaderboard;
    /// The season of the loaded standings, and the season for which standings were last requested.
    int leaderboardSeason = 0, requestedSeason = 0;
    platform::Seconds nextRefresh{}, nextRegistration{};
    LatestResponse latestLeagueResponse;
    std::optional<platform::Task<bool>> refreshing;
    bool isOffline = false;
};

} // namespace client
