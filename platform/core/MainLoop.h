#pragma once

#include <chrono>
#include <coroutine>
#include <functional>
#include <memory>

namespace platform {

class TaskLife;

using Seconds = std::chrono::duration<double>;

/// The one main thread: what is ready to go on, what waits for its time, and the clock that both live by.
/// Whoever drives the program (the engine, a test) calls Advance for each step of time and RunReady after every
/// callback.
class MainLoop {
public:
    using Callback = std::move_only_function<void()>;

    static MainLoop& Get();

    // --- The clock. Real time goes on while the app is suspended, frame time does not.
    Seconds RealTime() const;
    Seconds FrameTime() const;
    Seconds FrameDelta() const;
    long FrameCount() const;
    /// One frame: moves both times on.
    void Advance(Seconds delta);
    /// A suspension: moves real time alone.
    void AdvanceSuspended(Seconds delta);
    /// Both times begin at 0 again: before each test, so that sums of frame times do not depend on earlier tests.
    void ResetClock();

    // --- What goes on next, first come, first served.
    void Post(Callback callback);
    /// From any thread; runs when the main thread next comes by.
    void PostFromThread(Callback callback);
    /// Runs what is ready, and what that makes ready.
    void RunReady();
    /// Runs a callback from outside (a hook, an event handler): logs what it throws, then goes on with what it made
    /// ready.
    void Guard(const char* what, const std::function<void()>& callback);
    /// Is told what callbacks threw and nobody caught, after it was logged.
    void SetErrorHandler(std::function<void(const std::string& error)> handler);

    // --- What waits for its time.
    void After(Seconds realTimeFromNow, Callback callback);
    void AtNextFrame(Callback callback);
    void AtEndOfFrame(Callback callback);
    void RunDue();
    void RunEndOfFrame();
    /// Whether anything still waits for its time or for the next frame.
    bool HasTimers() const;

    /// Computes or reads a file on another thread; `done` runs here afterwards.
    void InBackground(Callback work, Callback done);
    /// Whether another thread still works for us, so that a test knows there is more to wait for.
    bool IsBusyElsewhere() const;

    /// Ends every open wait quietly, without running what comes after it: before a restart and after each test.
    void EndAllWaits();
    /// Ends the waits of tasks whose life is over quietly, the youngest task first.
    void EndTasksThatAreOver();
    int OpenWaits() const;

    // --- For the awaiting machinery of Task.h.
    /// The wait's number, for Resume. An answer may come after all waits have ended, when another task has taken the
    /// memory of the one that waited.
    std::uint64_t Suspended(std::coroutine_handle<> waiting, const TaskLife& life);
    /// Ends the task instead when its life is over.
    void Resume(std::uint64_t wait);

private:
    struct State;
    MainLoop();
    ~MainLoop();
    std::unique_ptr<State> state;
};

} // namespace platform
