#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <utility>

namespace platform {

/// While a RasterBudget exists, drawings are rasterised on another thread, and the frame waits at most `limit` for all
/// of them together. Late ones appear in the next frames; a drawing that changes its size keeps its old pixels until
/// then. Without a RasterBudget, each drawing is rasterised at once.
class RasterBudget {
    using Clock = std::chrono::steady_clock;

public:
    explicit RasterBudget(Clock::duration limit) : remaining(limit), outer(std::exchange(current, this)) {}
    ~RasterBudget() { current = outer; }
    RasterBudget(const RasterBudget&) = delete;

    static bool IsLimited() { return current; }
    /// Runs `work` on the other thread, after all earlier work.
    static void RasteriseInBackground(std::move_only_function<void()> work);
    /// Waits for a drawing, at most for the time that is remaining. Returns whether it is ready.
    template <class T> static bool WaitForDrawing(const std::future<T>& drawing) {
        const auto start = Clock::now();
        const auto status = drawing.wait_for(std::max(current->remaining, Clock::duration::zero()));
        current->remaining -= Clock::now() - start;
        return status == std::future_status::ready;
    }

private:
    static inline RasterBudget* current = nullptr;
    Clock::duration remaining;
    RasterBudget* outer;
};

} // namespace platform
