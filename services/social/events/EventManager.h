#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"
#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"

namespace client {

/// One run of something that many players do during the same days.
struct EventInstance {
    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    /// What kind of event it is, such as "WordlyGlobalDaily".
    std::string Scope;
    /// What a player does to take part, such as "WordlyPointsEarned".
    std::vector<std::string> RegistrationActions;
    std::string PrimaryScoreName;
    /// All that the service says of it; features read what is theirs.
    json::object Configuration;

    static std::optional<EventInstance> Parse(const json::object& members);
};

/// The events that the service runs, and their rankings.
class EventManager : public platform::Object {
public:
    /// From what the service told when the session began.
    void Init(const json::object& initAnswer);

    /// Also those that have ended or come next.
    const std::vector<EventInstance>& Catalog() const { return catalog; }
    /// Those that run now; the one that ends first comes first.
    std::vector<EventInstance> GetCurrentActiveEvents() const;
    bool HasRegistered(std::int64_t eventId) const { return registered.contains(eventId); }
    platform::Task<bool> Register(EventInstance event);
    /// Whoever has not joined joins first. Points with a name that were counted already count no more, so they may be
    /// sent again when no answer came.
    platform::Task<bool> AddScore(EventInstance event, int points, std::string name);
    /// The best players now; the last known ones when the service does not answer, none without any.
    platform::Task<std::shared_ptr<const EventLeaderboard>> GetLeaderboardForEvent(EventInstance event);

    /// What analytics know an event by, and how the player stands in it.
    StatsProps GetEventProperties(const EventInstance& event) const;

private:
    void AddLoadedLeaderboard(const json::object& raw);

    std::vector<EventInstance> catalog;
    std::set<std::int64_t> registered;
    std::map<std::int64_t, std::shared_ptr<const EventLeaderboard>> leaderboards; // by event
};

} // namespace client
