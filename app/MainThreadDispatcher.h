#pragma once

#include "platform/core/Task.h"

namespace client {

/// Lets any thread leave work for the main one, which does it in the order in which it came. What is left while such
/// work runs has its turn at the next moment of its kind.
class MainThreadDispatcher {
public:
    using Action = std::move_only_function<void()>;

    /// In the next frame.
    static void executeInUpdate(Action action);
    /// After all else of the frame.
    static void executeInLateFrame(Action action);
    /// With the next of the even steps of time, fifty a second.
    static void executeInFixedStep(Action action);
    /// Begins a task there.
    static void executeRoutine(std::move_only_function<platform::Task<void>()> action);
};

} // namespace client
