#pragma once

#include "app/util/SeededRandom.h"
#include "state/LivePlayer.h"

namespace game {

/// The random streams for all that a player can win. Each has a name, is saved with the player, and continues exactly
/// where it stopped. Use `player.Get<RandomManager>()`.
class RandomManager {
public:
    static constexpr const char* DefaultStream = "Default";

    explicit RandomManager(LivePlayer& player);
    /// Creates streams that are not saved, and always the same for one seed: for levels that all players of an event
    /// share.
    explicit RandomManager(std::uint32_t seed);

    std::uint32_t RollRaw(const std::string& stream);
    int RollExclusive(const std::string& stream, int minInclusive, int maxExclusive);
    int RollInclusive(const std::string& stream, int minInclusive, int maxInclusive);
    int RollExclusive(int minInclusive, int maxExclusive) {
        return RollExclusive(DefaultStream, minInclusive, maxExclusive);
    }
    int RollInclusive(int minInclusive, int maxInclusive) {
        return RollInclusive(DefaultStream, minInclusive, maxInclusive);
    }

    /// Returns the absolute value of the signed remainder. Saved streams depend on this formula. With a range of 0,
    /// returns the absolute value of the roll.
    static std::uint32_t Reduce(std::uint32_t roll, std::int32_t range);

private:
    client::Xorshift& Stream(const std::string& name);
    std::uint32_t SeedOf(const std::string& name);

    LivePlayer* player = nullptr;
    client::Xorshift global;      // seeds the player's new streams
    std::uint32_t customSeed = 0; // the seed of the latest stream that is not saved
    std::map<std::string, client::Xorshift> streams;
};

} // namespace game
