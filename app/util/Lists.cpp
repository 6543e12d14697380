#include "app/util/Lists.h"

namespace client {

Random& Random::Shared() {
    static Random shared;
    return shared;
}

int Random::Next(int bound) { return int(NextBelow(std::uint32_t(bound))); }

std::uint32_t Random::NextBelow(std::uint32_t bound) {
    if (bound == 0) throw std::invalid_argument("cannot choose from an empty list");
    // Draws again if the number is less than 2^32 % bound, so that the modulo is not biased.
    const std::uint32_t firstUnbiased = -bound % bound;
    while (true) {
        const std::uint32_t drawn = generator();
        if (drawn >= firstUnbiased) return drawn % bound;
    }
}

} // namespace client
