#pragma once

#include <functional>

namespace client {

struct Features;

/// Functions that register the developer tools and open their page. Both are null in releases, which do not contain the
/// tools.
struct DeveloperHook {
    static inline void (*Register)(Features&) = nullptr;
    static inline void (*Open)() = nullptr;
};

} // namespace client
