#pragma once

#include "app/util/Lists.h"

#include <functional>

namespace client {

class World;

/// An event that may happen in a simulated evening.
struct SimulatedEvent {
    const char* name;
    int weight; ///< relative frequency
    void (*run)(World& world, Random& dice);
};

extern const std::vector<SimulatedEvent> robinEvents, friendEvents, accidents;

/// `seed` seeds all random numbers of the step, so that the step stays the same if others are left out.
struct Step {
    const SimulatedEvent* event;
    int seed;
};
using Steps = std::vector<Step>;

inline Steps GenerateSteps(int seed, int length) {
    Random dice(seed);
    // A random half of all events, each repeated by its weight. With fewer kinds, two given events meet more often.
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

/// Reduces a failing evening to the few steps that it needs to fail: leaves out half of them, then a quarter, down to
/// single ones.
inline Steps MinimizeFailure(Steps steps, const std::function<bool(const Steps&)>& fails) {
    for (std::size_t size = std::max<std::size_t>(steps.size() / 2, 1); size > 0; size /= 2)
        for (std::size_t end = steps.size(); end > 0;) { // backwards, because the last steps are needed least
            const std::size_t begin = end - std::min(size, end);
            Steps shorter = steps;
            shorter.erase(shorter.begin() + std::ptrdiff_t(begin), shorter.begin() + std::ptrdiff_t(end));
            if (fails(shorter)) steps = std::move(shorter);
            end = begin;
        }
    return steps;
}

} // namespace client
