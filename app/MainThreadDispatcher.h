#pragma once

#include "platform/core/Task.h"

namespace client {

/// Runs actions on the main thread. Any thread can call these functions.
class MainThreadDispatcher {
public:
    using Action = std::move_only_function<void()>;

    /// Runs the action as soon as the main thread is free. If such an action calls this function itself, the new action
    /// runs in the next frame.
    static void executeInUpdate(Action action);
    /// Runs the action at the end of the frame.
    static void executeInLateFrame(Action action);
    /// Runs the action at the next fixed time step, of which there are 50 per second.
    static void executeInFixedStep(Action action);
    /// Starts a coroutine on the main thread.
    static void executeRoutine(std::move_only_function<platform::Task<void>()> action);
};

} // namespace client
