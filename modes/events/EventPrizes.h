#pragma once

#include "services/social/events/EventManager.h"
#include "state/Commands.h"

namespace game {

/// Creates the command that grants a prize of an event. Each prize is granted only once. `threshold` is the number of
/// the reached goal, from 1; -1 if the prize is for the place in the ranking.
PlayerCommand CreateLogEventRewardClaimedCommand(std::int64_t eventId, const std::vector<Grant>& grants,
                                                 std::string description, int threshold = -1);
void AddEventPrizeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Functions for the prizes of events. Screens must claim a prize before they show it, so that the player keeps it even
/// if the game is closed meanwhile.

// --- Places in a ranking

/// Returns the ended events that give prizes for places in a ranking, if the player has taken part and not claimed the
/// prize yet. The latest event comes first.
std::vector<EventInstance> FindUnclaimedEvents();
/// The player's result in an ended event.
struct EventResult {
    EventInstance Event;
    int Place = 0;                    // place in the ranking, from 1; 0 if the player has none
    std::vector<game::Grant> Rewards; // the rewards that this claim granted
    bool IsNew = false;               // false if the prize was already claimed earlier
};
/// Grants the prize and returns the result to show. Returns nullopt if the service does not answer; the event then
/// stays unclaimed.
platform::DetachedTask<std::optional<EventResult>> ClaimEventPrize(EventInstance event);

// --- Goals in points, for events without a ranking

struct EventGoals {
    std::vector<EventRewardTier> Tiers;     // sorted, lowest first
    std::vector<int> Points;                // points needed for each tier; higher for frequent players
    int ReachedTiers = 0, ClaimedTiers = 0; // number of tiers reached, and number of tiers whose reward is granted

    bool HasReward() const { return ClaimedTiers < ReachedTiers; }
    bool AreAllClaimed() const { return ClaimedTiers >= int(Tiers.size()); }
    /// Returns the points needed for the next reward, or for the last one if all are reached.
    int NextPoints() const;
    /// Returns the points at which the progress bar is full: those of the last reached goal while a reward is
    /// unclaimed, otherwise NextPoints().
    int ShownPoints() const { return HasReward() ? Points[std::size_t(ReachedTiers - 1)] : NextPoints(); }
};
/// Returns the player's progress towards the event's goals. `Tiers` is empty if the event has no such goals, for
/// example because it has a ranking.
EventGoals GoalsOf(const EventInstance& event);
/// Stores how many points the goals of started events require, since these numbers must not rise during an event.
void FreezeEventGoals();
/// Returns events with a reached goal whose reward is not granted yet, including ended events.
std::vector<EventInstance> FindEventsWithUnclaimedGoals();
/// Grants the rewards of the event's reached goals, except those already granted. Returns the granted rewards.
platform::DetachedTask<std::vector<game::Grant>> ClaimEventGoals(EventInstance event);

/// Reports ended events to the service as settled if the player has nothing left to claim in them.
void ReportSettledEvents();

} // namespace client
