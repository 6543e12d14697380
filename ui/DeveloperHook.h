#pragma once

#include <functional>

namespace client {

struct Features;

/// Filled in programs that have the developer's tools; the one that players get has neither.
struct DeveloperHook {
    static inline void (*Register)(Features&) = nullptr;
    static inline void (*Open)() = nullptr;
};

} // namespace client
