#include "app/util/SeededRandom.h"

namespace client {

void Xorshift::Init(std::uint32_t seed) {
    if (seed == 0) throw std::invalid_argument("RNG seed may not be all zero");
    y = seed;
}

std::uint32_t Xorshift::Generate() {
    y ^= y << 13;
    y ^= y >> 17;
    y ^= y << 5;
    return y;
}

std::uint64_t SplitMix64::Generate64() {
    std::uint64_t z = x += 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return z ^ (z >> 31);
}

void Xoro128::Init(std::uint32_t seed) {
    SplitMix64 seeds(seed);
    state0 = seeds.Generate64();
    state1 = seeds.Generate64();
}

void Xoro128::Init(std::uint64_t seed0, std::uint64_t seed1) {
    if (seed0 == 0 && seed1 == 0) throw std::invalid_argument("Seed values cannot be both zero");
    state0 = seed0;
    state1 = seed1;
}

std::uint64_t Xoro128::Generate64() {
    const std::uint64_t result = state0 + state1;
    const std::uint64_t mixed = state0 ^ state1;
    state0 = std::rotl(state0, 55) ^ mixed ^ (mixed << 14);
    state1 = std::rotl(mixed, 36);
    return result;
}

void Xoro128::Jump() {
    std::uint64_t next0 = 0, next1 = 0;
    for (const std::uint64_t word : jump) {
        for (int bit = 0; bit < 64; ++bit) {
            if (word >> bit & 1) {
                next0 ^= state0;
                next1 ^= state1;
            }
            Generate64();
        }
    }
    state0 = next0;
    state1 = next1;
}

} // namespace client
