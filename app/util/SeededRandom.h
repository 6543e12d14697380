#pragma once

#include <array>
#include <cstdint>

namespace client {

/// A random generator whose numbers depend only on its seed. They are the same on every device, and after a save is
/// loaded.
class IRandom {
public:
    virtual ~IRandom() = default;
    virtual void Init(std::uint32_t seed) = 0;
    virtual std::uint32_t Generate() = 0;
};

class IRandom64 : public IRandom {
public:
    virtual std::uint64_t Generate64() = 0;
    /// Returns the low 32 bits of the next 64-bit number.
    std::uint32_t Generate() override { return std::uint32_t(Generate64()); }
};

/// The xorshift32 generator. Its whole state is the number that it returned last. To continue a sequence later, save
/// this number and use it as the seed.
class Xorshift final : public IRandom {
public:
    static constexpr std::uint32_t DefaultSeed = 2463534242;

    Xorshift() = default;
    explicit Xorshift(std::uint32_t seed) { Init(seed); }
    /// Throws if the seed is 0, because the generator would then return only 0.
    void Init(std::uint32_t seed) override;
    std::uint32_t Generate() override;

private:
    std::uint32_t y = DefaultSeed;
};

class SplitMix64 final : public IRandom64 {
public:
    SplitMix64() = default;
    explicit SplitMix64(std::uint32_t seed) : x(seed) {}
    void Init(std::uint32_t seed) override { x = seed; }
    std::uint64_t Generate64() override;

private:
    std::uint64_t x = 0;
};

/// xoroshiro128+ in its first version, with the shifts 55, 14 and 36.
class Xoro128 final : public IRandom64 {
public:
    void Init(std::uint32_t seed) override;
    /// Throws if both seeds are 0.
    void Init(std::uint64_t seed0, std::uint64_t seed1);
    std::uint64_t Generate64() override;
    /// Skips 2^64 numbers, to create streams that do not overlap.
    void Jump();

private:
    static constexpr std::array<std::uint64_t, 2> jump = {0xBEAC0467EBA5FACB, 0xD86B048B86AA9922};

    std::uint64_t state0 = jump[0];
    std::uint64_t state1 = jump[1];
};

} // namespace client
