#pragma once

#include "services/social/events/EventManager.h"

namespace client {

struct Features;
void RegisterGameEvents(Features& features);

class GameEventManager : public platform::Object {
public:
    /// Properties of an action that an event may check, such as the "length" of a word.
    using Values = std::map<std::string, int>;

    // --- Events open to the player
    /// Returns all events that the player may join or has joined: past, running and future ones, sorted by end. The
    /// pointers are valid only until the service sends a changed event, so do not keep them across a `co_await`.
    std::vector<const EventInstance*> FindEligibleEvents() const;
    /// Returns those events from FindEligibleEvents() that are running now.
    std::vector<EventInstance> GetActiveEvents() const;

    /// Whether the action earns points in the event or, if the player has not joined yet, makes the player join.
    bool CanLogAction(const EventInstance& event, const std::string& action, const Values& values) const;
    /// Counts an action in each running event in which it earns points or makes the player join. Returns false if there
    /// is no such event.
    bool LogAction(const std::string& action, const Values& values, int amount);
    /// Adds points to this event only, without checking whether an action earns them.
    void ForceRegisterAndScore(const EventInstance& event, int amount);

    platform::Task<void> OnSessionStart(bool isNewDay);
    /// Updates the events and their leaderboards every 15 seconds. Call this every frame.
    void Update();

private:
    void UpdateTopicSubscriptions();
    platform::Seconds nextUpdate{0};
};

/// Returns the service's EventManager, which must exist.
EventManager& EventService();

} // namespace client
