#pragma once

#include "app/util/SeededRandom.h"
#include "state/LivePlayer.h"

namespace game {

/// The dice behind everything a player can win. Each stream has a name and numbers of its own, and goes on after a save
/// exactly where it stopped: the player's record keeps the last number of each. `player.Get<RandomManager>()`
class RandomManager {
public:
    static constexpr const char* DefaultStream = "Default";

    explicit RandomManager(LivePlayer& player);
    /// Streams that nobody saves, always the same for one seed: for levels that all players of an event share.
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

    /// The distance from 0 of a roll's remainder, as all streams have always computed it. A range of 0 leaves the roll
    /// as it is.
    static std::uint32_t Reduce(std::uint32_t roll, std::int32_t range);

private:
    client::Xorshift& Stream(const std::string& name);
    std::uint32_t SeedOf(const std::string& name);

    LivePlayer* player = nullptr;
    client::Xorshift global;      // seeds the player's new streams
    std::uint32_t customSeed = 0; // counts on for the streams that are not saved
    std::map<std::string, client::Xorshift> streams;
};

} // namespace game
