#pragma once

#include "analytics/Stats.h"
#include "platform/core/Task.h"
#include "platform/scene/Signal.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/events/EventInstance.h"
#include "services/social/Outbox.h"

namespace client {

/// The events that the service runs, with the player's points and the leaderboards.
class EventManager : public platform::Object {
public:
    /// Reads the events from the service's response to signing in. From then on, also updates them from later
    /// responses.
    void Init(const json::object& initResponse);

    /// The known events of the service, including past and future ones.
    const std::vector<EventInstance>& Catalog() const { return catalog; }
    /// Emitted when the service has changed the data of an event, or has removed an event.
    platform::Signal<> changed;
    /// Returns the events that are running now, sorted by their end.
    std::vector<EventInstance> GetCurrentActiveEvents() const;
    /// Whether the player takes part in the event. The first call of AddPoints for an event makes the player join.
    bool HasRegistered(std::int64_t eventId) const;
    struct EventState {
        std::map<std::string, int> Scores;
        /// Number of prizes that were reported to the service as claimed. It may be too low, so use the player's record
        /// to decide whether a prize is still unclaimed.
        int HighestThresholdClaimed = 0;
    };
    /// Returns the player's state in the event; null until the service has confirmed that the player has joined.
    const EventState* GetEventState(std::int64_t eventId) const;
    /// Returns the player's points, including those that have not reached the service yet.
    int GetScore(const EventInstance& event) const;
    /// Adds points to the player's score in the event. If the player has not joined the event yet, joins it first. If
    /// several calls pass the same `name`, the service counts only one.
    void AddPoints(const EventInstance& event, int points, std::string name = {});
    struct Claim {
        int Rank = 0; // counted from 0, which is the first place
        std::optional<EventRewardTier> Prize;
    };
    /// Returns the player's final place and prize in an event that has ended. Returns none if the result cannot be
    /// loaded yet, or if this version of the game does not support the prize.
    platform::Task<std::optional<Claim>> ClaimPlace(EventInstance event);
    /// Tells the service how many of the event's prizes the player has received so far.
    void ReportClaimed(const EventInstance& event, int prizes);
    using LeaderboardPtr = std::shared_ptr<const EventLeaderboard>;
    /// Returns the event's leaderboard, and reloads it first if it is outdated. If the service does not respond,
    /// returns the last loaded leaderboard; null if there is none.
    platform::Task<LeaderboardPtr> GetLeaderboardForEvent(EventInstance event);
    /// Returns the leaderboard of teams, which is loaded together with that of players. Returns null if the event has
    /// none.
    LeaderboardPtr FindTeamLeaderboard(std::int64_t eventId) const;
    /// Whether a leaderboard has been loaded since the event began.
    bool HasLeaderboard(const EventInstance& event) const;
    /// Returns the player's position in the last loaded leaderboard, counted from 1. Returns none if it is unknown.
    std::optional<int> GetKnownPlace(const EventInstance& event) const;

    /// Registers the player at the service, which is required once before the player can take part in events.
    void RegisterIfRequired();

    /// Returns the properties of the event for analytics, with the player's position and points.
    StatsProps GetEventProperties(const EventInstance& event) const;

private:
    using LeaderboardsById = std::map<std::int64_t, LeaderboardPtr>; // leaderboards by event id
    static void AddLoadedLeaderboard(const json::object& raw, LeaderboardsById& target);
    bool IsFresh(const EventInstance& event) const;
    platform::Task<void> Refresh(EventInstance event);
    void ReadStates(const json::object& participant);
    /// If the response contains the configuration of an event in `catalog`, updates that event.
    void UpdateCatalog(const ServiceResponse& response);
    void OnAnswered(const OutboxRequest& request, const ServiceResponse& response);

    std::vector<EventInstance> catalog;
    std::map<std::int64_t, EventState> states; // key: event id; does not include points that are still in the outbox
    LeaderboardsById leaderboards, teamLeaderboards;
    std::map<std::int64_t, platform::Task<void>> refreshes; // latest request for each event; key: event id
    bool hasRegistered = true; // false if the service has reported that the player is not registered for events
};

} // namespace client
