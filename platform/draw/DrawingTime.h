#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <utility>

namespace platform {

/// While one lives, drawings become pixels on another thread, and the frame waits so long for all of them together.
/// Those that take longer come with the next frames, and what changes its size keeps its pixels until then: no screen
/// holds the game up. Without one each drawing is there at once.
class DrawingTime {
    using Clock = std::chrono::steady_clock;

public:
    explicit DrawingTime(Clock::duration limit) : left(limit), outer(std::exchange(current, this)) {}
    ~DrawingTime() { current = outer; }
    DrawingTime(const DrawingTime&) = delete;

    static bool IsLimited() { return current; }
    /// On the other thread, after what was asked for before.
    static void DrawElsewhere(std::move_only_function<void()> work);
    /// Whether it is ready, or becomes so in the time that is left.
    template <class T> static bool Brings(const std::future<T>& drawing) {
        const auto start = Clock::now();
        const auto status = drawing.wait_for(std::max(current->left, Clock::duration::zero()));
        current->left -= Clock::now() - start;
        return status == std::future_status::ready;
    }

private:
    static inline DrawingTime* current = nullptr;
    Clock::duration left;
    DrawingTime* outer;
};

} // namespace platform
