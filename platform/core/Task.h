#pragma once

#include "platform/core/MainLoop.h"
#include "platform/core/Object.h"

#include <coroutine>
#include <exception>
#include <optional>
#include <source_location>
#include <string_view>
#include <type_traits>
#include <vector>

namespace platform {

struct Nothing {};
template <class T> using ValueOf = std::conditional_t<std::is_void_v<T>, Nothing, T>;

/// Records the source location of a failed task for LogFailure. Each task that awaits the failed one fails as well, and
/// adds its own location.
void RecordFailure(const std::source_location& task);
/// Logs a failure that no code has handled, and the tasks that it went through.
void LogFailure(const std::exception_ptr& error);

/// The result or error of an asynchronous operation, shared by all tasks that await it. Empty until the operation ends.
template <class T> class Outcome {
public:
    Outcome() = default;
    Outcome(const Outcome&) = delete;
    Outcome& operator=(const Outcome&) = delete;
    ~Outcome() {
        if (error && !isHandled) LogFailure(error);
    }

    bool IsReady() const { return value || error; }
    void Succeed(ValueOf<T> result) {
        value.emplace(std::move(result));
        ResumeAll();
    }
    void Fail(std::exception_ptr exception) {
        error = std::move(exception);
        ResumeAll();
    }
    /// Ends the task without a result. Waiting tasks then get a default-constructed result. If the result type is
    /// std::expected or has no default constructor, they get a DestroyedObjectError instead.
    void EndEarly() {
        if (IsReady()) return;
        if constexpr (std::default_initializable<ValueOf<T>> && !requires { typename T::unexpected_type; })
            return Succeed({});
        isHandled = true;
        Fail(std::make_exception_ptr(DestroyedObjectError("the task ended without a result")));
    }
    void AddWaitingTask(std::coroutine_handle<> waiting, const TaskLife& life) {
        waitIds.push_back(MainLoop::Get().AddWait(waiting, life));
    }
    const ValueOf<T>& Result() const {
        isHandled = true;
        if (error) std::rethrow_exception(error);
        return *value;
    }
    /// Moves the result out. Call this only if no other code holds the outcome.
    ValueOf<T> Take() {
        Result();
        return std::move(*value);
    }

private:
    void ResumeAll() {
        for (const auto wait : std::exchange(waitIds, {})) MainLoop::Get().Resume(wait);
    }

    std::optional<ValueOf<T>> value;
    std::exception_ptr error;
    mutable bool isHandled = false;
    std::vector<std::uint64_t> waitIds;
};

/// Lets a task wait for an outcome. The task resumes in a later callback of the main loop, never inside the code that
/// provides the outcome.
template <class T> struct OutcomeAwaiter {
    std::shared_ptr<Outcome<T>> outcome;

    // Always false, so that `await_suspend` can destroy a task that was cancelled.
    bool await_ready() const { return false; }
    template <class P> bool await_suspend(std::coroutine_handle<P> waiting) {
        const TaskLife& life = waiting.promise().life;
        if (life.IsOver()) {
            // Also destroys this awaiter, which is part of the coroutine. So no member may be used after this line.
            waiting.destroy();
            return true;
        }
        if (outcome->IsReady()) return false;
        outcome->AddWaitingTask(waiting, life);
        return true;
    }
    /// Returns the result. Moves it if no other code holds it, because it may be large and pass through many tasks.
    /// Otherwise copies it.
    T await_resume() const {
        if constexpr (std::is_void_v<T>)
            outcome->Result();
        else
            return outcome.use_count() == 1 ? outcome->Take() : outcome->Result();
    }
};

/// A coroutine that ends early if its owner is destroyed. In a member function, the owner is `this`; otherwise, it is
/// the first Object among the parameters.
template <class T = void> class [[nodiscard]] Task {
public:
    explicit Task(std::shared_ptr<Outcome<T>> outcome) : outcome(std::move(outcome)) {}

    bool IsReady() const { return outcome->IsReady(); }
    /// Returns the result of the task, or throws the exception with which the task ended. Call it only if IsReady() is
    /// true.
    const ValueOf<T>& Result() const { return outcome->Result(); }
    OutcomeAwaiter<T> operator co_await() const& { return {outcome}; }
    OutcomeAwaiter<T> operator co_await() && { return {std::move(outcome)}; }

private:
    std::shared_ptr<Outcome<T>> outcome;
};

/// A task that continues after its owner is destroyed. Before it touches the screen, it has to check that the owner
/// still exists.
template <class T = void> class [[nodiscard]] DetachedTask : public Task<T> {
public:
    using Task<T>::Task;
};

/// A result that code sets later, for tasks that await it. Only the first value counts.
template <class T = void> class Promise {
public:
    /// Sets the result. Returns false if it was already set.
    bool Resolve(ValueOf<T> value = {})
        requires std::default_initializable<ValueOf<T>>
    {
        return Settle([&] { outcome->Succeed(std::move(value)); });
    }
    bool Resolve(ValueOf<T> value)
        requires(!std::default_initializable<ValueOf<T>>)
    {
        return Settle([&] { outcome->Succeed(std::move(value)); });
    }
    bool Fail(std::exception_ptr exception) {
        return Settle([&] { outcome->Fail(std::move(exception)); });
    }
    bool IsResolved() const { return outcome->IsReady(); }
    Task<T> Wait() const { return Task<T>(outcome); }
    OutcomeAwaiter<T> operator co_await() const { return {outcome}; }

private:
    template <class F> bool Settle(F&& settle) {
        if (outcome->IsReady()) return false;
        settle();
        return true;
    }

    std::shared_ptr<Outcome<T>> outcome = std::make_shared<Outcome<T>>();
};

// --- The coroutine machinery: a task keeps the objects it works on in memory until it ends.

template <class A> constexpr bool isSafeInTask = !std::is_lvalue_reference_v<A> ||
                                                 std::derived_from<std::remove_cvref_t<A>, Object> ||
                                                 std::is_empty_v<std::remove_cvref_t<A>>;

template <class T> struct TaskResult {
    std::shared_ptr<Outcome<T>> outcome = std::make_shared<Outcome<T>>();
    template <class U> void return_value(U&& value) { outcome->Succeed(std::forward<U>(value)); }
};
template <> struct TaskResult<void> {
    std::shared_ptr<Outcome<void>> outcome = std::make_shared<Outcome<void>>();
    void return_void() { outcome->Succeed({}); }
};

/// The coroutine promise of a task. `R` is the type of the task, and `T` the type of its result.
template <class R, class T, class... Args> struct TaskPromise : TaskResult<T> {
    std::vector<std::shared_ptr<const Object>> keptAlive;
    TaskLife life;

    template <class... P> explicit TaskPromise(P&... parameters) {
        // Keeps all parameters of type Object alive. The first one becomes the owner of a Task; in a member function,
        // that is the object itself. A DetachedTask has no owner.
        (KeepAlive(parameters), ...);
        if constexpr (std::is_same_v<R, Task<T>>)
            if (!keptAlive.empty()) life = TaskLife(keptAlive.front().get());
    }
    TaskPromise(const TaskPromise&) = delete;
    TaskPromise& operator=(const TaskPromise&) = delete;
    ~TaskPromise() { this->outcome->EndEarly(); } // if the task ended early, resumes the tasks that await it
    R get_return_object() {
        static_assert((isSafeInTask<Args> && ...),
                      "a task must take its parameters by value, and its class must derive from Object");
        return R(this->outcome);
    }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception(const std::source_location& task = std::source_location::current()) {
        RecordFailure(task);
        this->outcome->Fail(std::current_exception());
    }

private:
    template <class P> void KeepAlive(P& parameter) {
        if constexpr (std::derived_from<std::remove_cvref_t<P>, Object>)
            keptAlive.push_back(parameter.shared_from_this());
    }
};

// --- Common waits.

/// Completes in the first frame after this much real time.
Task<void> Wait(std::chrono::milliseconds time);
Task<void> NextFrame();
Task<void> EndOfFrame();

/// Marks a task that is deliberately not awaited. Its failure is logged.
template <class T> void WrapErrors(const Task<T>&) {}

/// Waits until all tasks have ended. If some have failed, rethrows the exception of the first of them in the list.
template <class T> Task<void> AllOf(std::vector<Task<T>> tasks) {
    for (const auto& task : tasks) {
        try {
            co_await task;
        } catch (...) {
        } // rethrown below
    }
    for (const auto& task : tasks) (void)task.Result();
}

/// Waits for the task, but no longer than `limit`. Returns whether the task ended in time. After a timeout, the task
/// continues to run.
template <class T> Task<bool> EndsWithin(Task<T> task, std::chrono::milliseconds limit) {
    Promise<bool> endedInTime;
    const auto watcher = std::make_shared<Object>();
    WrapErrors([](Object&, Task<T> awaitedTask, Promise<bool> endedInTime) -> Task<void> {
        // Ignores errors, since this coroutine only reports that the task has ended. Other coroutines that await `task`
        // still get the exception.
        try {
            co_await awaitedTask;
        } catch (...) {
        }
        endedInTime.Resolve(true);
    }(*watcher, task, endedInTime));
    MainLoop::Get().After(limit, [endedInTime]() mutable { endedInTime.Resolve(false); });
    const bool isInTime = co_await endedInTime;
    if (!isInTime) CancelTasks(std::array{watcher.get()});
    co_return isInTime;
}

/// Runs `work` on another thread, then returns its result on the main thread. `work` must not touch objects of the
/// game.
template <class F> auto InBackground(F work) -> Task<std::invoke_result_t<F>> {
    using T = std::invoke_result_t<F>;
    auto outcome = std::make_shared<Outcome<T>>();
    auto finish = std::make_shared<std::move_only_function<void()>>();
    MainLoop::Get().InBackground(
        [work = std::move(work), outcome, finish]() mutable {
            try {
                if constexpr (std::is_void_v<T>) {
                    work();
                    *finish = [outcome] { outcome->Succeed({}); };
                } else {
                    *finish = [outcome, result = std::make_shared<T>(work())] { outcome->Succeed(std::move(*result)); };
                }
            } catch (...) {
                *finish = [outcome, error = std::current_exception()] { outcome->Fail(error); };
            }
        },
        [finish] { (*finish)(); });
    return Task<T>(outcome);
}

} // namespace platform

template <class T, class... Args> struct std::coroutine_traits<platform::Task<T>, Args...> {
    using promise_type = platform::TaskPromise<platform::Task<T>, T, Args...>;
};
template <class T, class... Args> struct std::coroutine_traits<platform::DetachedTask<T>, Args...> {
    using promise_type = platform::TaskPromise<platform::DetachedTask<T>, T, Args...>;
};
