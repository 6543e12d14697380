#pragma once

#include "app/util/Json.h"
#include "services/social/events/EventRewardTier.h"
#include "services/social/events/EventType.h"
#include "state/Requirements.h"

namespace client {

/// Something that a player does, such as "PlayWord", and what of it counts: a word's "length" above four.
struct EventAction {
    std::string ActionType;
    game::RequirementList Requirements;
};

/// What an event is called, in the sheet Events, and the layouts that show it.
struct EventPresentation {
    std::string FullNameKey, ShortNameKey, ShortRulesKey;
    std::string SplashPrefab, HudIconPrefab, ScoreIconPrefab, TutorialPrefab, DialogPrefab;
    bool UseLeaderboardHybrid = false; // its ranking stands among the others
};

/// One run of something that many players do during the same days.
struct EventInstance {
    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    EventType Type = EventType::None;
    std::vector<EventAction> Registration, Scoring; // what a player does to take part, and what brings points
    game::RequirementList Requirements;             // who may take part
    std::string PrimaryScoreName;
    /// For those who reach so many points where one plays for oneself, else for who ends in these places.
    std::vector<EventRewardTier> PrizeTiers;
    EventPresentation Presentation;
    /// All that the service says of it; features read what is theirs.
    json::object Configuration;

    /// The rest is read from these.
    bool operator==(const EventInstance& other) const {
        return UniqueId == other.UniqueId && StartsOn == other.StartsOn && EndsOn == other.EndsOn &&
               TemplateName == other.TemplateName && Configuration == other.Configuration;
    }
    bool HasStarted() const;
    bool HasEnded() const;
    /// So that a player who comes back still sees how it went.
    bool HasRecentlyEnded() const;
    /// Whether that is how one takes part: "WordlyPointsEarned".
    bool IsJoinedBy(std::string_view action) const {
        return std::ranges::find(Registration, action, &EventAction::ActionType) != Registration.end();
    }

    /// None for one that this game cannot run, with a line in the log that says why: an action, a reward, a text or a
    /// picture that it does not know.
    static std::optional<EventInstance> Parse(const json::object& members);

private:
    /// What is wrong; nothing for a good one.
    std::string Read(const json::object& members);
    std::string ReadType(const json::object& scope);
    std::string ReadPresentation(const json::object& presentation);
};

/// Whether the player has still to fetch the prize of an event whose mode pays it: `PaidBy::Mode`.
inline std::map<EventType, bool (*)(const EventInstance&)> OwesEventPrize;

} // namespace client
