#pragma once

#include "analytics/Stats.h"
#include "app/util/Json.h"
#include "platform/core/Task.h"
#include "services/social/EventLeaderboard.h"
#include "services/social/events/EventRewardTier.h"
#include "services/social/Outbox.h"
#include "state/Requirements.h"

namespace client {

/// Something that a player does, such as "PlayWord", and what of it counts: a word's "length" above four.
struct EventAction {
    std::string ActionType;
    game::RequirementList Requirements;
};

/// One run of something that many players do during the same days.
struct EventInstance {
    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    /// What kind of event it is, such as "WordlyGlobalDaily".
    std::string Scope;
    std::vector<EventAction> Registration, Scoring; // what a player does to take part, and what brings points
    game::RequirementList Requirements;             // who may take part
    std::string PrimaryScoreName;
    /// All that the service says of it; features read what is theirs.
    json::object Configuration;

    /// For those who reach so many points, or end in these places.
    std::vector<EventRewardTier> PrizeTiers() const;
    /// Whether that is how one takes part: "WordlyPointsEarned".
    bool IsJoinedBy(std::string_view action) const {
        return std::ranges::find(Registration, action, &EventAction::ActionType) != Registration.end();
    }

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
    /// He takes part from his first points on.
    bool HasRegistered(std::int64_t eventId) const;
    struct EventState {
        std::map<std::string, int> Scores;
        int HighestThresholdClaimed = 0; // prizes that he has had
    };
    /// Null until he has joined.
    const EventState* GetEventState(std::int64_t eventId) const;
    /// With what he has earned here, though the service may not know of it yet.
    int GetScore(const EventInstance& event) const;
    /// They count at once, and the service hears of them as soon as it can. Whoever has not joined joins with them.
    /// With a name of their own, however often they are told, they count once.
    void Earn(const EventInstance& event, int points, std::string name = {});
    struct Claim {
        int Rank = 0; // 0 is the first place
        std::optional<EventRewardTier> Prize;
    };
    /// His place in an event that has ended, the same each time that it is asked. None without an answer.
    platform::Task<std::optional<Claim>> ClaimPlace(EventInstance event);
    /// The best players now; the last known ones when the service does not answer, none without any.
    platform::Task<std::shared_ptr<const EventLeaderboard>> GetLeaderboardForEvent(EventInstance event);

    /// What analytics know an event by, and how the player stands in it.
    StatsProps GetEventProperties(const EventInstance& event) const;

private:
    void AddLoadedLeaderboard(const json::object& raw);
    void ReadStates(const json::object& participant);
    void OnAnswered(const Letter& letter, const ServiceAnswer& answer);

    std::vector<EventInstance> catalog;
    std::map<std::int64_t, EventState> states; // by event, as are those below; without what still waits in the outbox
    std::map<std::int64_t, std::shared_ptr<const EventLeaderboard>> leaderboards; // by event
};

} // namespace client
