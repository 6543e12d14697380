#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <utility>

namespace platform {

/// While a DrawingTime exists, drawings are rasterised on another thread, and the frame waits at most `limit` for all
/// of them together. Late ones appear in the next frames; a drawing that changes its size keeps its old pixels until
/// then. Without a DrawingTime, each drawing is rasterised at once.
class DrawingTime {
    using Clock = std::chrono::steady_clock;

public:
    explicit DrawingTime(Clock::duration limit) : left(limit), outer(std::exchange(current, this)) {}
    ~DrawingTime() { current = outer; }
    DrawingTime(const DrawingTime&) = delete;

    static bool IsLimited() { return current; }
    /// Runs `work` on the other thread, after all earlier work.
    static void DrawElsewhere(std::move_only_function<void()> work);
    /// Waits for a drawing, at most for the time that is left. Returns whether it is ready.
    template <class T> static bool WaitForDrawing(const std::future<T>& drawing) {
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
