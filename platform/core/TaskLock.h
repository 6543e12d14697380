#pragma once

#include "platform/core/Task.h"

namespace platform {

/// A mutex for tasks. Waiting tasks acquire it in the order of their requests:
///
///     const TaskLock lock(queue);
///     co_await lock.Acquired(); // held until the end of the scope
class TaskLock {
public:
    using Queue = std::optional<Task<void>>; // completes when the lock that was requested last is released

    explicit TaskLock(Queue& queue) : previous(std::exchange(queue, released.Wait())) {}
    ~TaskLock() { released.Resolve(); }
    TaskLock(const TaskLock&) = delete;
    TaskLock& operator=(const TaskLock&) = delete;

    Task<void> Acquired() const {
        if (previous) return *previous;
        Promise<void> acquired;
        acquired.Resolve();
        return acquired.Wait();
    }

private:
    Promise<void> released;
    Queue previous;
};

} // namespace platform
