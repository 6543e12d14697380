#pragma once

#include "app/util/SeededRandom.h"
#include "state/LivePlayer.h"

namespace game {

/// Named streams of random numbers. `player.Get<RandomManager>()` returns those of a player, which are saved in the
/// player's record.
class RandomManager {
public:
    static constexpr const char* DefaultStream = "Default";

    explicit RandomManager(LivePlayer& player);
    /// Creates streams that are not saved and depend only on the seed. Used for levels that are the same for all
    /// players of an event.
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

    /// Reduces a random number to less than `range`. Do not change the formula: players with saved streams would get
    /// other prizes.
    static std::uint32_t Reduce(std::uint32_t roll, std::int32_t range);

private:
    client::Xorshift& Stream(const std::string& name);
    std::uint32_t SeedOf(const std::string& name);

    LivePlayer* player = nullptr;
    client::Xorshift global;      // provides the seeds for new streams of the player
    std::uint32_t customSeed = 0; // seed of the newest stream; used only if there is no player
    std::map<std::string, client::Xorshift> streams;
};

} // namespace game
