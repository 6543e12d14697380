#pragma once

#include "platform/core/Task.h"

#include <functional>
#include <optional>

namespace client {

/// What a wait ends with whose answer is no longer wanted.
struct TaskCancelled : std::runtime_error {
    TaskCancelled() : std::runtime_error("A task was canceled.") {}
};

/// Ends a pending promise, if there is one. Whether it was still pending.
template <class T> bool SafeCancelTask(std::optional<platform::Promise<T>>& promise) {
    return promise && promise->Fail(std::make_exception_ptr(TaskCancelled()));
}

/// Runs routines batch by batch: all of one priority together, the lowest number first. A batch starts at the end of a
/// frame, once the batch before has ended.
class EnumeratorQueue {
public:
    static constexpr int RemoveTaskPriority = 1, TaskObjectPriority = 2, AddTaskPriority = 5, TutorialPriority = 6,
                         FinalPriority = 999;

    static void StartEnumarator(std::function<platform::Task<>()> routine, int priority);
};

} // namespace client
