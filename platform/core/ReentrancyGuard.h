#pragma once

#include <utility>

namespace platform {

/// Prevents a function from running again before its first call has finished, such as on a second tap:
///
///     const ReentrancyGuard guard(isBusy);
///     if (!guard) co_return;
class ReentrancyGuard {
public:
    explicit ReentrancyGuard(bool& isRunning) : isRunning(std::exchange(isRunning, true) ? nullptr : &isRunning) {}
    ~ReentrancyGuard() {
        if (isRunning) *isRunning = false;
    }
    ReentrancyGuard(const ReentrancyGuard&) = delete;
    /// False if another call is still running.
    explicit operator bool() const { return isRunning; }

private:
    bool* isRunning;
};

} // namespace platform

namespace client {
using platform::ReentrancyGuard;
}
