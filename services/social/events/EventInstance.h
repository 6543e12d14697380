#pragma once

#include "app/util/Json.h"
#include "services/social/events/EventRewardTier.h"
#include "services/social/events/EventType.h"
#include "state/Requirements.h"

namespace client {

/// An action that an event counts, such as "PlayWord", and the conditions under which it counts, such as a "length"
/// above four.
struct EventAction {
    std::string ActionType;
    game::RequirementList Requirements;
};

/// How the event is displayed: the keys of its texts in the sheet Events, and the names of its layouts and pictures.
struct EventPresentation {
    std::string FullNameKey, ShortNameKey, ShortRulesKey;
    std::string SplashPrefab, HudIconPrefab, ScoreIconPrefab, TutorialPrefab, DialogPrefab;
    bool UseLeaderboardHybrid = false; // whether the event opens in a dialog with several leaderboards in tabs
};

/// One run of an event, with its start, end and rules.
struct EventInstance {
    std::int64_t UniqueId = 0;
    platform::Time StartsOn, EndsOn;
    std::string TemplateName;
    EventType Type = EventType::None;
    /// Actions with which a player joins the event, and actions that earn points.
    std::vector<EventAction> Registration, Scoring;
    game::RequirementList Requirements; // requirements that a player has to meet to take part
    std::string PrimaryScoreName;
    /// Prizes for a number of points or for final positions, depending on the type of the event.
    std::vector<EventRewardTier> PrizeTiers;
    EventPresentation Presentation;
    /// The whole configuration as the service sends it. Features read their own parts of it.
    json::object Configuration;

    /// Compares only the members from which all others are derived.
    bool operator==(const EventInstance& other) const {
        return UniqueId == other.UniqueId && StartsOn == other.StartsOn && EndsOn == other.EndsOn &&
               TemplateName == other.TemplateName && Configuration == other.Configuration;
    }
    bool HasStarted() const;
    bool HasEnded() const;
    /// Whether the event ended within the last twelve hours. During this time, an event without goals keeps its button
    /// on the home screen, so that players see the result.
    bool HasRecentlyEnded() const;
    /// Whether a player joins the event with this action, such as "WordlyPointsEarned".
    bool IsJoinedBy(std::string_view action) const {
        return std::ranges::find(Registration, action, &EventAction::ActionType) != Registration.end();
    }

    /// Parses an event. Logs the reason and returns none if the event is invalid or not supported by this version of
    /// the game.
    static std::optional<EventInstance> Parse(const json::object& members);

private:
    /// Reads the event. Returns the error, or an empty text if the event is valid.
    std::string Read(const json::object& members);
    std::string ReadType(const json::object& scope);
    std::string ReadPresentation(const json::object& presentation);
};

/// For each type of event whose game mode grants prizes itself: a function that returns whether the player still has to
/// collect such a prize of the event.
inline std::map<EventType, bool (*)(const EventInstance&)> OwesEventPrize;

} // namespace client
