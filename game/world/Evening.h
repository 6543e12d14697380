#pragma once

#include "app/util/Lists.h"

#include <functional>

namespace client {

class World;

/// Something that can happen in an evening that `World` simulates: an action of a player, or an accident such as a
/// crash of the game.
struct SimulatedEvent {
    const char* name;
    int weight; ///< relative probability
    void (*run)(World& world, Random& dice);
};

extern const std::vector<SimulatedEvent> robinEvents, friendEvents, accidents;

/// One event of a simulated evening. `seed` determines all random numbers of the event. So the event stays the same
/// when MinimizeFailure removes other steps.
struct Step {
    const SimulatedEvent* event;
    int seed;
};
using Steps = std::vector<Step>;

inline Steps GenerateSteps(int seed, int length) {
    Random dice(seed);
    // Uses a random half of the event types in each evening. Some faults occur only if two particular events follow
    // each other, which is more likely with fewer types. Adds each type `weight` times, so that its weight determines
    // its probability.
    std::vector<const SimulatedEvent*> weightedEvents;
    for (const auto* events : {&robinEvents, &friendEvents, &accidents})
        for (const SimulatedEvent& event : *events)
            if (dice.Next(2)) weightedEvents.insert(weightedEvents.end(), std::size_t(event.weight), &event);
    Steps steps;
    while (int(steps.size()) < length) {
        const SimulatedEvent* event = PickRandom(weightedEvents, dice);
        steps.push_back({event, dice.Next(1 << 30)});
    }
    return steps;
}

/// Reduces a failing evening to the few steps that cause the failure. Tries to remove half of the steps, then a
/// quarter, and finally single steps.
inline Steps MinimizeFailure(Steps steps, const std::function<bool(const Steps&)>& fails) {
    for (std::size_t size = std::max<std::size_t>(steps.size() / 2, 1); size > 0; size /= 2)
        for (std::size_t end = steps.size(); end > 0;) {
            // Starts at the end, because steps after the failure are not needed.
            const std::size_t begin = end - std::min(size, end);
            Steps shorter = steps;
            shorter.erase(shorter.begin() + std::ptrdiff_t(begin), shorter.begin() + std::ptrdiff_t(end));
            if (fails(shorter)) steps = std::move(shorter);
            end = begin;
        }
    return steps;
}

} // namespace client
