#pragma once

#include "content/KnownETs.h"

namespace client {

/// The type of an event. Each type needs an entry in `eventTypes`; otherwise the code does not compile.
enum class EventType {
    None,
    Solo,
    League,
    Global,
    Journey,
    Seasonal,
    RewardPass,
    WordlyGlobalDaily,
    SurvivorMode,
    WackyMode,
    Draft,
    TeamEventBest,
    TeamEventTotal,
    End // not a type, but the number of types; has to be the last entry
};

/// What prizes are given for: final positions in the leaderboard, or reaching a number of points.
enum class PrizesFor { Unspecified, Places, Goals };
/// Which code grants the prizes: the general code for events, or the event's game mode. A mode that grants prizes must
/// register a function in `OwesEventPrize`.
enum class PaidBy { Unspecified, Events, Mode };

/// The properties of a type of event.
struct EventTypeRules {
    EventType Type;
    std::string_view Name; // the name that the service uses
    /// Entity template id of the feature that must be unlocked for these events.
    int Feature;
    PrizesFor Prizes;
    PaidBy Payer;
};

constexpr auto eventTypes = std::to_array<EventTypeRules>({
    {EventType::None, "None", game::KnownETs::FeatureEvents, PrizesFor::Places, PaidBy::Events},
    {EventType::Solo, "Solo", game::KnownETs::FeatureEventsSolo, PrizesFor::Goals, PaidBy::Events},
    {EventType::League, "League", game::KnownETs::FeatureWeekendPointsTourney, PrizesFor::Places, PaidBy::Events},
    {EventType::Global, "Global", game::KnownETs::FeatureEvents, PrizesFor::Places, PaidBy::Events},
    {EventType::Journey, "Journey", game::KnownETs::FeatureEvents, PrizesFor::Goals, PaidBy::Mode},
    {EventType::Seasonal, "Seasonal", game::KnownETs::FeatureSeasonalAchievements, PrizesFor::Places, PaidBy::Mode},
    {EventType::RewardPass, "RewardPass", game::KnownETs::FeatureRewardPass, PrizesFor::Goals, PaidBy::Mode},
    {EventType::WordlyGlobalDaily, "WordlyGlobalDaily", game::KnownETs::FeatureWordly, PrizesFor::Places,
     PaidBy::Events},
    {EventType::SurvivorMode, "SurvivorMode", game::KnownETs::FeatureSurvivorMode, PrizesFor::Places, PaidBy::Events},
    {EventType::WackyMode, "WackyMode", game::KnownETs::FeatureWackyMode, PrizesFor::Places, PaidBy::Events},
    {EventType::Draft, "Draft", game::KnownETs::FeatureDuelJourney, PrizesFor::Places, PaidBy::Events},
    {EventType::TeamEventBest, "TeamEventBest", game::KnownETs::FeatureTeams, PrizesFor::Places, PaidBy::Events},
    {EventType::TeamEventTotal, "TeamEventTotal", game::KnownETs::FeatureTeams, PrizesFor::Places, PaidBy::Events},
});

static_assert(eventTypes.size() == std::size_t(EventType::End), "each type of event needs a row in eventTypes");
static_assert(
    [] {
        for (std::size_t i = 0; i < eventTypes.size(); ++i) {
            const auto& row = eventTypes[i];
            if (row.Type != EventType(i) || row.Name.empty() || row.Feature == 0 ||
                row.Prizes == PrizesFor::Unspecified || row.Payer == PaidBy::Unspecified)
                return false;
        }
        return true;
    }(),
    "the rows of eventTypes are whole, and in the order of EventType");

constexpr const EventTypeRules& RulesOf(EventType type) { return eventTypes[std::size_t(type)]; }

} // namespace client
