#pragma once

#include <functional>

namespace client {

struct Features;

/// Registers the developer tools. Null in releases, which do not contain them.
struct DeveloperHook {
    static inline void (*Register)(Features&) = nullptr;
    static inline void (*Open)() = nullptr;
};

} // namespace client
