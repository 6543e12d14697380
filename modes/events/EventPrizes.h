#pragma once

#include "services/social/events/EventManager.h"
#include "state/Commands.h"

namespace game {

/// Grants an event's prize once, even if the command is resent. `threshold` is the goal reached, from 1; below 1, the
/// prize is for the player's place.
PlayerCommand CreateLogEventRewardClaimedCommand(std::int64_t eventId, const std::vector<Grant>& grants,
                                                 std::string description, int threshold = -1);
void AddEventPrizeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Only the player's record decides what has been paid. Dialogs claim a prize first and then show it.

// --- Places in a ranking

/// Returns ended events that the player joined and whose prize is unclaimed, latest first.
std::vector<EventInstance> FindUnclaimedEvents();
/// The player's result in an ended event.
struct EventResult {
    EventInstance Event;
    int Place = 0;                    // from 1; 0 if none or unknown
    std::vector<game::Grant> Rewards; // granted by this claim
    bool IsNew = false;               // false if claimed before
};
/// Grants the prize and returns the result to show. Returns nullopt if the service does not answer; the event then
/// stays unclaimed.
platform::Errand<std::optional<EventResult>> ClaimEventPrize(EventInstance event);

// --- Goals in points, for events without a ranking

struct EventGoals {
    std::vector<EventRewardTier> Tiers; // lowest first
    std::vector<int> Points;            // needed for each tier; higher for frequent players
    int Reached = 0, Paid = 0;          // how many tiers are reached, and paid

    bool HasReward() const { return Paid < Reached; }
    bool IsComplete() const { return Paid >= int(Tiers.size()); }
    /// Returns the points needed for the next reward, or for the last one if all are reached.
    int NextPoints() const;
    /// Returns the end of the progress bar: the last goal reached if a reward is unclaimed, else NextPoints().
    int ShownPoints() const { return HasReward() ? Points[std::size_t(Reached - 1)] : NextPoints(); }
};
/// Returns the player's progress towards the event's goals; no tiers for an event with a ranking.
EventGoals GoalsOf(const EventInstance& event);
/// Fixes the goals of events that have started, so that they do not rise while the player is close to them.
void FreezeEventGoals();
/// Returns events with a reached but unpaid reward, even if they have ended.
std::vector<EventInstance> FindReachedEvents();
/// Grants all reached rewards without asking the service. Returns what was granted.
platform::Errand<std::vector<game::Grant>> ClaimEventGoals(EventInstance event);

/// Reports ended events to the service if nothing is left to claim.
void ReportSettledEvents();

} // namespace client
