#pragma once

#include "platform/core/Task.h"

#include <functional>
#include <optional>

namespace client {

/// Thrown in the task that awaits a cancelled promise.
struct TaskCancelled : std::runtime_error {
    TaskCancelled() : std::runtime_error("A task was canceled.") {}
};

/// Cancels a pending promise, if there is one. Returns whether it was still pending.
template <class T> bool SafeCancelTask(std::optional<platform::Promise<T>>& promise) {
    return promise && promise->Fail(std::make_exception_ptr(TaskCancelled()));
}

/// Runs coroutines in batches: all of one priority together, the lowest number first. The first batch starts at the end
/// of the frame, each further one when the batch before it has ended.
class EnumeratorQueue {
public:
    static constexpr int RemoveTaskPriority = 1, TaskObjectPriority = 2, AddTaskPriority = 5, TutorialPriority = 6,
                         FinalPriority = 999;

    static void StartEnumarator(std::function<platform::Task<>()> routine, int priority);
};

} // namespace client
