#include "app/util/Guid.h"

namespace client {

std::string NewGuid() {
    static std::mt19937_64 source{std::random_device{}()};
    const std::uint64_t a = source(), b = source();
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:012x}", a >> 32, a >> 16 & 0xffff, a & 0xfff,
                       (b >> 48 & 0x3fff) | 0x8000, b & 0xffffffffffff);
}

} // namespace client
