#pragma once

#include "platform/scene/Engine.h"

namespace client {

/// Returns the CPU time that this thread has used, in milliseconds. Unlike real time, it does not depend on other
/// programs.
inline double CpuMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// Returns the physical memory that the process uses, in kB.
inline double ResidentKilobytes() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return double(resident * sysconf(_SC_PAGESIZE)) / 1024;
}

/// Runs `frames` frames and returns the longest CPU time of one, in milliseconds.
inline double LongestFrame(platform::Engine& engine, int frames) {
    double longest = 0;
    for (int i = 0; i < frames; ++i) {
        const double start = CpuMilliseconds();
        engine.Step();
        longest = std::max(longest, CpuMilliseconds() - start);
    }
    return longest;
}

} // namespace client
