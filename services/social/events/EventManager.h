#pragma once

#include "analytics/Stats.h"
#include "platform/core/Task.h"
#include "platform/scene/Signal.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/events/EventInstance.h"
#include "services/social/Outbox.h"

namespace client {

/// The events that the service runs, and their rankings.
class EventManager : public platform::Object {
public:
    /// From what the service told when the session began.
    void Init(const json::object& initAnswer);

    /// All events that the service told, also those that have ended or come next.
    const std::vector<EventInstance>& Catalog() const { return catalog; }
    /// The owner has moved one of them, or taken it out: for whoever has read them into something of his own.
    platform::Signal<> changed;
    /// The events that run now; the one that ends first comes first.
    std::vector<EventInstance> GetCurrentActiveEvents() const;
    /// He takes part from his first points on.
    bool HasRegistered(std::int64_t eventId) const;
    struct EventState {
        std::map<std::string, int> Scores;
        int HighestThresholdClaimed = 0; // prizes that he has had, as far as the service knows; his record decides
    };
    /// Null until he has joined.
    const EventState* GetEventState(std::int64_t eventId) const;
    /// With what he has earned here, though the service may not know of it yet.
    int GetScore(const EventInstance& event) const;
    /// Points count at once, and the service hears of them as soon as it can. Whoever has not joined joins with them.
    /// With a name of their own, however often they are told, they count once.
    void Earn(const EventInstance& event, int points, std::string name = {});
    struct Claim {
        int Rank = 0; // 0 is the first place
        std::optional<EventRewardTier> Prize;
    };
    /// His place in an event that has ended, the same each time that it is asked. None without an answer.
    platform::Task<std::optional<Claim>> ClaimPlace(EventInstance event);
    /// Tells the service that he has had so many of the event's prizes, from the first: an event of which all are
    /// settled is no longer shown to him.
    void NoteClaimed(const EventInstance& event, int prizes);
    using Board = std::shared_ptr<const EventLeaderboard>;
    /// The best players, at most a minute ago and with all of one's own points; the last known ones when the service
    /// does not answer, none without any.
    platform::Task<Board> GetLeaderboardForEvent(EventInstance event);
    /// The ranking of teams, as it came with the last one of players; none for an event in which they don't compete.
    Board FindTeamLeaderboard(std::int64_t eventId) const;
    /// Whether the service has told its ranking since it began. Right after that it has not yet.
    bool HasLeaderboard(const EventInstance& event) const;
    /// The player's place when it was last asked for, from 1.
    std::optional<int> GetKnownPlace(const EventInstance& event) const;

    /// He takes part in events at all; told once, ever.
    void RegisterIfRequired();

    /// What analytics know an event by, and how the player stands in it.
    StatsProps GetEventProperties(const EventInstance& event) const;

private:
    using Boards = std::map<std::int64_t, Board>; // by event
    static void AddLoadedLeaderboard(const json::object& raw, Boards& boards);
    bool IsFresh(const EventInstance& event) const;
    platform::Task<void> Refresh(EventInstance event);
    void ReadStates(const json::object& participant);
    /// The owner may change events until they begin, and the answer says how this one is now.
    void Follow(const ServiceAnswer& answer);
    void OnAnswered(const Letter& letter, const ServiceAnswer& answer);

    std::vector<EventInstance> catalog;
    std::map<std::int64_t, EventState> states; // by event; without what still waits in the outbox
    Boards leaderboards, teamLeaderboards;
    std::map<std::int64_t, platform::Task<void>> refreshes; // that run, by event
    bool hasRegistered = true;                              // unless the service says no
};

} // namespace client
