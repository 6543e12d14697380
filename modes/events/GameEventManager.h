#pragma once

#include "services/social/events/EventManager.h"

namespace client {

struct Features;
void RegisterGameEvents(Features& features);

/// Tells the events that run what the player does. They take part in the game by themselves: whoever does what one asks
/// for has joined it.
class GameEventManager : public platform::Object {
public:
    /// What of an action may count, such as the "length" of a word.
    using Values = std::map<std::string, int>;

    /// Those that he may take part in. The one that ends first comes first.
    std::vector<EventInstance> GetActiveEvents() const;
    /// Whether it would count in that event.
    bool CanLogAction(const EventInstance& event, const std::string& action, const Values& values) const;
    /// Whether it counts in any; that shows at once, and the service hears of it soon.
    bool LogAction(const std::string& action, const Values& values, int amount);
    /// Counts in this event alone, whatever that asks for.
    void ForceRegisterAndScore(const EventInstance& event, int amount);

    /// Of events that pay for points: so many are needed for the next prize; none without prizes.
    std::optional<int> NextGoal(const EventInstance& event, int score) const;
    bool HasClaimedAllThresholdRewards(const EventInstance& event) const;
};

} // namespace client
