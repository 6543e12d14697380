#pragma once

#include <functional>

namespace client {

struct Features;

/// Set in builds with the developer tools; null in releases.
struct DeveloperHook {
    static inline void (*Register)(Features&) = nullptr;
    static inline void (*Open)() = nullptr;
};

} // namespace client
