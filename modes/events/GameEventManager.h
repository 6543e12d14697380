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

    // --- Those that are open to him.
    /// All that the service has told of, whenever they run; the one that ends first comes first. They live as long as
    /// the session.
    std::vector<const EventInstance*> FindOpenEvents() const;
    /// The events that run.
    std::vector<EventInstance> GetActiveEvents() const;

    /// Whether it would count in that event.
    bool CanLogAction(const EventInstance& event, const std::string& action, const Values& values) const;
    /// Whether it counts in any; that shows at once, and the service hears of it soon.
    bool LogAction(const std::string& action, const Values& values, int amount);
    /// Counts in this event alone, whatever that asks for.
    void ForceRegisterAndScore(const EventInstance& event, int amount);

    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Keeps the places of the player fresh.
    void Update();

private:
    void FollowTopics();
    platform::Seconds nextLook{0};
};

/// The service's side; for code that runs only while there is one.
EventManager& EventService();

} // namespace client
