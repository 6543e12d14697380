#pragma once

#include "platform/scene/Engine.h"

namespace client {

/// What this thread has worked so far: other programs on the machine do not count.
inline double WorkedMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// What the whole program holds.
inline double ResidentKilobytes() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return double(resident * sysconf(_SC_PAGESIZE)) / 1024;
}

/// In milliseconds.
inline double LongestFrame(platform::Engine& engine, int frames) {
    double longest = 0;
    for (int i = 0; i < frames; ++i) {
        const double start = WorkedMilliseconds();
        engine.Step();
        longest = std::max(longest, WorkedMilliseconds() - start);
    }
    return longest;
}

} // namespace client
