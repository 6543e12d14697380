#include "app/util/Guid.h"

namespace client {

std::string NewGuid() {
    // Draws all bits from the random device. With a generator that has a 32-bit seed, two devices could create the same
    // id.
    static std::random_device source;
    const auto draw = [] { return std::uint64_t(source()) << 32 | source(); };
    const std::uint64_t a = draw(), b = draw();
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:012x}", a >> 32, a >> 16 & 0xffff, a & 0xfff,
                       (b >> 48 & 0x3fff) | 0x8000, b & 0xffffffffffff);
}

} // namespace client
