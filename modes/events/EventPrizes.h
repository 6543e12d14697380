#pragma once

#include "services/social/events/EventManager.h"
#include "state/Commands.h"

namespace game {

/// Gives an event's prize once, however often it is sent, and notes that he has had it: that of his place, or without
/// a threshold below 1 the one of so many that he reached by points.
PlayerCommand CreateLogEventRewardClaimedCommand(std::int64_t eventId, const std::vector<Grant>& grants,
                                                 std::string description, int threshold = -1);
void AddEventPrizeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// The player's record alone says what was paid. Who shows a prize claims it first, and pays nothing by itself.

// --- Places in a ranking

/// Events that have ended with the player among them and whose prize he has not had. The latest first.
std::vector<EventInstance> FindUnclaimedEvents();
/// How one ended for the player.
struct EventResult {
    EventInstance Event;
    int Place = 0;                    // from 1; 0 for who is in none, or when nobody knows
    std::vector<game::Grant> Rewards; // that he has got by this
    bool IsNew = false;               // he has not heard of it before
};
/// The player has his prize when this ends, and whoever asked only shows it. None without an answer of the service:
/// then the event stays unclaimed.
platform::Errand<std::optional<EventResult>> ClaimEventPrize(EventInstance event);

// --- Goals in points: events that one plays for oneself have them

struct EventGoals {
    std::vector<EventRewardTier> Tiers; // from the first
    std::vector<int> Points;            // needed for each; who plays much needs more
    int Reached = 0, Paid = 0;          // so many, from the first

    bool HasReward() const { return Paid < Reached; }
    bool IsComplete() const { return Paid >= int(Tiers.size()); }
    /// Of the reward that comes next, or of the last one.
    int NextPoints() const;
    /// What a bar counts to: the same, but for what was reached and waits to be taken.
    int ShownPoints() const { return HasReward() ? Points[std::size_t(Reached - 1)] : NextPoints(); }
};
/// Without tiers for an event whose prizes are places.
EventGoals GoalsOf(const EventInstance& event);
/// From its start on an event's goals stay the same: what he has reached today is not out of reach tomorrow.
void KeepEventGoals();
/// Events with a reward that is reached and not paid, also after their end.
std::vector<EventInstance> FindReachedEvents();
/// Pays all that is reached, without asking the service. What was really given.
platform::Errand<std::vector<game::Grant>> ClaimEventGoals(EventInstance event);

/// Lets the service know of which events nothing is left to be had.
void NoteSettledEvents();

} // namespace client
