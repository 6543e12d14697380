#pragma once

#include <random>

namespace platform {

/// For what only looks random: sparks, trembling, the order of confetti. Seeded by chance; tests may seed it.
/// Never for anything that counts in a game.
inline std::mt19937& CosmeticRandom() {
    static std::mt19937 random{std::random_device{}()};
    return random;
}

} // namespace platform
