#pragma once

#include <random>

namespace platform {

/// Random numbers for effects only: sparks, shaking, the order of confetti. Never for game rules. Tests may seed it.
inline std::mt19937& CosmeticRandom() {
    static std::mt19937 random{std::random_device{}()};
    return random;
}

} // namespace platform
