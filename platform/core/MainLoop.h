#pragma once

#include <chrono>
#include <coroutine>
#include <functional>
#include <memory>

namespace platform {

class TaskLife;

using Seconds = std::chrono::duration<double>;

/// The main thread's event loop: ready callbacks, timers, and a clock. In each frame its driver (the engine, or a test)
/// calls Advance, RunTimers and RunEndOfFrame.
class MainLoop {
public:
    using Callback = std::move_only_function<void()>;

    static MainLoop& Get();

    // --- The clock. Real time goes on while the app is suspended, frame time does not.
    Seconds RealTime() const;
    Seconds FrameTime() const;
    Seconds FrameDelta() const;
    long FrameCount() const;
    /// Advances real time and frame time.
    void Advance(Seconds delta);
    /// Advances real time only, by the length of a suspension.
    void AdvanceSuspended(Seconds delta);
    /// Resets real time, frame time and the frame count to 0. Called before each test, so that a test's rounding errors
    /// do not depend on how long earlier tests ran.
    void ResetClock();

    // --- Ready callbacks, which run in the order in which they were posted.
    void Post(Callback callback);
    /// Posts from any thread; the callback runs at the main thread's next RunReady.
    void PostFromThread(Callback callback);
    /// Runs all ready callbacks, including those that are posted while it runs.
    void RunReady();
    /// Runs a callback, such as an event handler, and logs its exceptions. Then runs the ready callbacks, unless this
    /// call is nested in another one. `what` describes the callback in the log.
    void RunGuarded(const char* what, const std::function<void()>& callback);
    /// The handler receives uncaught errors of callbacks after they were logged.
    void SetErrorHandler(std::function<void(const std::string& error)> handler);

    // --- Timers and frame callbacks.
    void After(Seconds realTimeFromNow, Callback callback);
    void AtNextFrame(Callback callback);
    void AtEndOfFrame(Callback callback);
    void RunTimers();
    void RunEndOfFrame();
    /// Whether a timer or a callback for the next frame is pending.
    bool HasTimers() const;

    /// Runs `work` on another thread, then `done` on the main thread.
    void InBackground(Callback work, Callback done);
    /// Whether InBackground has work whose `done` has not been called yet.
    bool HasBackgroundWork() const;

    /// Drops all callbacks and timers, and destroys all waiting tasks. Called before a restart and after each test.
    /// Callbacks that other threads have posted may still run.
    void CancelAllWaits();
    /// Destroys the waiting tasks whose owner was destroyed, or that were cancelled with CancelTasks. Begins with the
    /// youngest.
    void DestroyEndedTasks();
    int CountWaitingTasks() const;

    // --- For the coroutines of Task.h.
    /// Registers a waiting coroutine and returns its id for Resume. The coroutine's address is no safe id: when a late
    /// result arrives, another task may have reused the memory.
    std::uint64_t AddWait(std::coroutine_handle<> coroutine, const TaskLife& life);
    /// Posts a callback that resumes the task, or destroys it if its TaskLife is over. `wait` is the id from AddWait.
    void Resume(std::uint64_t wait);

private:
    struct State;
    MainLoop();
    ~MainLoop();
    std::unique_ptr<State> state;
};

} // namespace platform
