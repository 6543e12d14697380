#pragma once

#include "app/util/Lists.h"

#include <functional>

namespace client {

class World;

/// Something that may happen in an evening: a row of a table.
struct Deed {
    const char* name;
    int weight; ///< how often it happens, beside the others
    void (*happen)(World& world, Random& dice);
};

extern const std::vector<Deed> robinsDeeds, friendsDeeds, accidents;

/// The number is all that chance has to say in it, so it is the same whatever else is left out.
struct Step {
    const Deed* deed;
    int chance;
};
using Steps = std::vector<Step>;

inline Steps DrawEvening(int seed, int length) {
    Random dice(seed);
    std::vector<const Deed*> hat; // half of all, each as often as it weighs: they meet more often so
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

/// The few steps without which it no longer goes wrong: half of them are left out, then a quarter, down to single ones.
inline Steps Shorten(Steps steps, const std::function<bool(const Steps&)>& stillFails) {
    for (std::size_t size = std::max<std::size_t>(steps.size() / 2, 1); size > 0; size /= 2)
        for (std::size_t end = steps.size(); end > 0;) { // what came last is needed least of all
            const std::size_t begin = end - std::min(size, end);
            Steps fewer = steps;
            fewer.erase(fewer.begin() + std::ptrdiff_t(begin), fewer.begin() + std::ptrdiff_t(end));
            if (stillFails(fewer)) steps = std::move(fewer);
            end = begin;
        }
    return steps;
}

} // namespace client
