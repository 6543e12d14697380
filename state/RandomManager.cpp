#include "state/RandomManager.h"

namespace game {

namespace {
/// Creates a generator. Replaces a seed of 0, for which Xorshift would return only zeros.
client::Xorshift Generator(std::uint32_t seed) { return client::Xorshift(seed ? seed : client::Xorshift::DefaultSeed); }
} // namespace

RandomManager::RandomManager(LivePlayer& player)
    : player(&player), global(Generator(player.record.global_rng_seed())) {}

RandomManager::RandomManager(std::uint32_t seed) : customSeed(seed) { streams[DefaultStream] = Generator(seed); }

std::uint32_t RandomManager::SeedOf(const std::string& name) {
    if (!player) return ++customSeed;
    auto& states = *player->record.mutable_rng_state();
    if (const auto saved = states.find(name); saved != states.end()) return saved->second;
    const std::uint32_t drawn = global.Generate();
    player->record.set_global_rng_seed(drawn);
    return states[name] = drawn + 1;
}

client::Xorshift& RandomManager::Stream(const std::string& name) {
    const auto existing = streams.find(name);
    return existing != streams.end() ? existing->second : streams[name] = Generator(SeedOf(name));
}

std::uint32_t RandomManager::RollRaw(const std::string& stream) {
    const std::uint32_t roll = Stream(stream).Generate();
    if (player) (*player->record.mutable_rng_state())[stream] = roll;
    return roll;
}

std::uint32_t RandomManager::Reduce(std::uint32_t roll, std::int32_t range) {
    const std::int64_t remainder = range ? std::int64_t(std::int32_t(roll)) % range : std::int32_t(roll);
    return std::uint32_t(std::abs(remainder));
}

int RandomManager::RollExclusive(const std::string& stream, int minInclusive, int maxExclusive) {
    const auto low = std::uint32_t(minInclusive), range = std::uint32_t(maxExclusive) - low;
    return int(low + Reduce(RollRaw(stream), std::int32_t(range)));
}

int RandomManager::RollInclusive(const std::string& stream, int minInclusive, int maxInclusive) {
    return RollExclusive(stream, minInclusive, int(std::uint32_t(maxInclusive) + 1));
}

} // namespace game
