#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <utility>

namespace platform {

/// Limits how long a frame waits for its SVG pictures to be rasterised.
class RasterBudget {
    using Clock = std::chrono::steady_clock;

public:
    explicit RasterBudget(Clock::duration limit) : remaining(limit), outer(std::exchange(current, this)) {}
    ~RasterBudget() { current = outer; }
    RasterBudget(const RasterBudget&) = delete;

    static bool IsLimited() { return current; }
    /// Runs `work` on the thread that rasterises pictures, after all earlier work.
    static void RasteriseInBackground(std::move_only_function<void()> work);
    /// Waits until a picture is rasterised, but not longer than the time that this frame has left. Returns whether the
    /// picture is ready.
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
