#pragma once

#include "analytics/Stats.h"
#include "platform/core/Task.h"
#include "platform/scene/Signal.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/events/EventInstance.h"
#include "services/social/Outbox.h"

namespace client {

/// The events that the service runs, and their leaderboards.
class EventManager : public platform::Object {
public:
    /// Reads the service's answer from the beginning of the session.
    void Init(const json::object& initResponse);

    /// All events that the service has sent, including past and future ones.
    const std::vector<EventInstance>& Catalog() const { return catalog; }
    /// Emitted after the service has moved or removed an event.
    platform::Signal<> changed;
    /// The events that run now; the one that ends first comes first.
    std::vector<EventInstance> GetCurrentActiveEvents() const;
    /// Whether the player takes part, which begins with the first points.
    bool HasRegistered(std::int64_t eventId) const;
    struct EventState {
        std::map<std::string, int> Scores;
        int HighestThresholdClaimed = 0; // claimed prizes that the service knows of; the player's record decides
    };
    /// Null until the player has joined.
    const EventState* GetEventState(std::int64_t eventId) const;
    /// Includes points that have not reached the service yet.
    int GetScore(const EventInstance& event) const;
    /// Counts points at once, and sends them as soon as possible. Joins the event if necessary. Points with a name
    /// count once, however often they are sent.
    void AddPoints(const EventInstance& event, int points, std::string name = {});
    struct Claim {
        int Rank = 0; // 0 is the first place
        std::optional<EventRewardTier> Prize;
    };
    /// Returns the player's final place in an event that has ended, which does not change any more. None without an
    /// answer.
    platform::Task<std::optional<Claim>> ClaimPlace(EventInstance event);
    /// Reports how many of the event's prizes the player has got, from the first. The service lists a past event until
    /// all are claimed, and for at least two weeks.
    void ReportClaimed(const EventInstance& event, int prizes);
    using Board = std::shared_ptr<const EventLeaderboard>;
    /// Returns the best players, from at most a minute ago and with all points of this player. Without an answer, the
    /// last known ones, or null.
    platform::Task<Board> GetLeaderboardForEvent(EventInstance event);
    /// The teams' leaderboard, as loaded with the last one of players; null if the event has none.
    Board FindTeamLeaderboard(std::int64_t eventId) const;
    /// Whether the leaderboard was loaded after the event began.
    bool HasLeaderboard(const EventInstance& event) const;
    /// The player's position in the last loaded leaderboard, from 1.
    std::optional<int> GetKnownPlace(const EventInstance& event) const;

    /// Registers the player for events in general, once and for all.
    void RegisterIfRequired();

    /// The event's properties in analytics, with the player's place and points.
    StatsProps GetEventProperties(const EventInstance& event) const;

private:
    using Boards = std::map<std::int64_t, Board>; // by event
    static void AddLoadedLeaderboard(const json::object& raw, Boards& boards);
    bool IsFresh(const EventInstance& event) const;
    platform::Task<void> Refresh(EventInstance event);
    void ReadStates(const json::object& participant);
    /// Updates the event from an answer, as the owner may change events until they begin.
    void UpdateCatalog(const ServiceResponse& answer);
    void OnAnswered(const OutboxRequest& request, const ServiceResponse& answer);

    std::vector<EventInstance> catalog;
    std::map<std::int64_t, EventState> states; // by event; without points that still wait in the outbox
    Boards leaderboards, teamLeaderboards;
    std::map<std::int64_t, platform::Task<void>> refreshes; // running requests, by event
    bool hasRegistered = true; // false if the service reports that the player is not registered
};

} // namespace client
