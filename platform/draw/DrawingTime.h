#pragma once

#include <chrono>
#include <utility>

namespace platform {

/// What a frame has for turning drawings into pixels while one lives. Once it is used up, drawings that are seen for
/// the first time come with the next frames, and those that change their size keep their pixels until then: no screen
/// holds the game up. Without one each drawing is there at once.
class DrawingTime {
    using Clock = std::chrono::steady_clock;

public:
    explicit DrawingTime(Clock::duration limit) : left(limit), outer(std::exchange(current, this)) {}
    ~DrawingTime() { current = outer; }
    DrawingTime(const DrawingTime&) = delete;

    static bool IsOver() { return current && current->left <= Clock::duration::zero(); }

    /// Counts from now on.
    class Use {
    public:
        Use() = default;
        ~Use() {
            if (current) current->left -= Clock::now() - start;
        }
        Use(const Use&) = delete;

    private:
        const Clock::time_point start = Clock::now();
    };

private:
    static inline DrawingTime* current = nullptr;
    Clock::duration left;
    DrawingTime* outer;
};

} // namespace platform
