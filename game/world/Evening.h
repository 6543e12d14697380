#pragma once

#include "app/util/Lists.h"

#include <functional>

namespace client {

class World;

/// An event that may happen in a simulated evening.
struct Deed {
    const char* name;
    int weight; ///< relative frequency
    void (*happen)(World& world, Random& dice);
};

extern const std::vector<Deed> robinsDeeds, friendsDeeds, accidents;

/// `chance` seeds all random numbers of the step, so that the step stays the same if others are left out.
struct Step {
    const Deed* deed;
    int chance;
};
using Steps = std::vector<Step>;

inline Steps DrawEvening(int seed, int length) {
    Random dice(seed);
    // A random half of all events, each repeated by its weight. With fewer kinds, two given events meet more often.
    std::vector<const Deed*> hat;
    for (const auto* deeds : {&robinsDeeds, &friendsDeeds, &accidents})
        for (const Deed& deed : *deeds)
            if (dice.Next(2)) hat.insert(hat.end(), std::size_t(deed.weight), &deed);
    Steps steps;
    while (int(steps.size()) < length) {
        const Deed* deed = PickRandom(hat, dice);
        steps.push_back({deed, dice.Next(1 << 30)});
    }
    return steps;
}

/// Reduces a failing evening to the few steps that it needs to fail: leaves out half of them, then a quarter, down to
/// single ones.
inline Steps Shorten(Steps steps, const std::function<bool(const Steps&)>& stillFails) {
    for (std::size_t size = std::max<std::size_t>(steps.size() / 2, 1); size > 0; size /= 2)
        for (std::size_t end = steps.size(); end > 0;) { // backwards, because the last steps are needed least
            const std::size_t begin = end - std::min(size, end);
            Steps fewer = steps;
            fewer.erase(fewer.begin() + std::ptrdiff_t(begin), fewer.begin() + std::ptrdiff_t(end));
            if (stillFails(fewer)) steps = std::move(fewer);
            end = begin;
        }
    return steps;
}

} // namespace client
