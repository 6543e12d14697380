#pragma once

#include "app/util/Json.h"
#include "services/social/events/EventRewardTier.h"
#include "services/social/events/EventType.h"
#include "state/Requirements.h"

namespace client {

/// Something that players do, such as "PlayWord", and the conditions under which it counts, such as a "length" above
/// four.
struct EventAction {
    std::string ActionType;
    game::RequirementList Requirements;
};

/// The event's texts, as keys of the sheet Events, and its layouts.
struct EventPresentation {
    std::string FullNameKey, ShortNameKey, ShortRulesKey;
    std::string SplashPrefab, HudIconPrefab, ScoreIconPrefab, TutorialPrefab, DialogPrefab;
    bool UseLeaderboardHybrid = false; // shows its leaderboard among the others
};

/// One run of an event.
struct EventInstance {
    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    EventType Type = EventType::None;
    std::vector<EventAction> Registration, Scoring; // what a player does to take part, and what brings points
    game::RequirementList Requirements;             // who may take part
    std::string PrimaryScoreName;
    /// Prizes for points in events with `PrizesFor::Goals`, otherwise for final places.
    std::vector<EventRewardTier> PrizeTiers;
    EventPresentation Presentation;
    /// The whole configuration from the service. Features read their own parts.
    json::object Configuration;

    /// Compares only these members, as all others are read from them.
    bool operator==(const EventInstance& other) const {
        return UniqueId == other.UniqueId && StartsOn == other.StartsOn && EndsOn == other.EndsOn &&
               TemplateName == other.TemplateName && Configuration == other.Configuration;
    }
    bool HasStarted() const;
    bool HasEnded() const;
    /// Whether the event ended within the last twelve hours, so that returning players still see the result.
    bool HasRecentlyEnded() const;
    /// Whether players join the event with this action, such as "WordlyPointsEarned".
    bool IsJoinedBy(std::string_view action) const {
        return std::ranges::find(Registration, action, &EventAction::ActionType) != Registration.end();
    }

    /// None if the event has an action, reward, text or picture that this version of the game does not know. The log
    /// says which.
    static std::optional<EventInstance> Parse(const json::object& members);

private:
    /// Returns what is wrong; empty for a valid event.
    std::string Read(const json::object& members);
    std::string ReadType(const json::object& scope);
    std::string ReadPresentation(const json::object& presentation);
};

/// Whether the player still has to collect the prize of an event whose mode pays it (`PaidBy::Mode`).
inline std::map<EventType, bool (*)(const EventInstance&)> OwesEventPrize;

} // namespace client
