#pragma once

#include "platform/core/Task.h"

namespace platform {

/// A mutex for tasks. Waiting tasks acquire it in the order of their requests:
///
///     const Turn turn(queue);
///     co_await turn.Begins(); // and it lasts to the end of the scope
class Turn {
public:
    using Queue = std::optional<Task<void>>; // completes when the latest turn ends

    explicit Turn(Queue& queue) : before(std::exchange(queue, over.Wait())) {}
    ~Turn() { over.Resolve(); }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    Task<void> Begins() const {
        if (before) return *before;
        Promise<void> now;
        now.Resolve();
        return now.Wait();
    }

private:
    Promise<void> over;
    Queue before;
};

} // namespace platform
