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

/// A task failed here, and with it those that waited for it: the log names the way.
void NoteFailure(const std::source_location& task);
/// Logs a failure that nobody handles, and the tasks that it went through.
void LogFailure(const std::exception_ptr& error);

/// How something asynchronous ended, or will end: shared by all who wait for it.
template <class T> class Outcome {
public:
    Outcome() = default;
    Outcome(const Outcome&) = delete;
    Outcome& operator=(const Outcome&) = delete;
    ~Outcome() {
        if (error && !isHeard) LogFailure(error);
    }

    bool IsReady() const { return value || error; }
    void Succeed(ValueOf<T> result) {
        value.emplace(std::move(result));
        ResumeAll();
    }
    void Fail(std::exception_ptr why) {
        error = std::move(why);
        ResumeAll();
    }
    /// The task that was to bring it has ended early: whoever still waits goes on with an empty answer, where there is
    /// one that cannot be taken for a success.
    void End() {
        if (IsReady()) return;
        if constexpr (std::default_initializable<ValueOf<T>> && !requires { typename T::unexpected_type; })
            return Succeed({});
        isHeard = true;
        Fail(std::make_exception_ptr(GoneError("the task ended before it had an answer")));
    }
    void Add(std::coroutine_handle<> waiting, const TaskLife& life) {
        waits.push_back(MainLoop::Get().Suspended(waiting, life));
    }
    const ValueOf<T>& Result() const {
        isHeard = true;
        if (error) std::rethrow_exception(error);
        return *value;
    }
    /// For the last one who holds it.
    ValueOf<T> Take() {
        Result();
        return std::move(*value);
    }

private:
    void ResumeAll() {
        for (const auto wait : std::exchange(waits, {})) MainLoop::Get().Resume(wait);
    }

    std::optional<ValueOf<T>> value;
    std::exception_ptr error;
    mutable bool isHeard = false;
    std::vector<std::uint64_t> waits;
};

/// Waits on the main thread for an outcome. Who waits goes on after the current hook or handler has returned.
template <class T> struct OutcomeAwaiter {
    std::shared_ptr<Outcome<T>> outcome;

    bool await_ready() const { return false; } // a task whose life is over ends here, whatever it waits for
    template <class P> bool await_suspend(std::coroutine_handle<P> waiting) {
        const TaskLife& life = waiting.promise().life;
        if (life.IsOver()) {
            waiting.destroy(); // and this awaiter with it
            return true;
        }
        if (outcome->IsReady()) return false;
        outcome->Add(waiting, life);
        return true;
    }
    /// An answer may be long, and pass through many tasks: it is copied only where others hold it as well.
    T await_resume() const {
        if constexpr (std::is_void_v<T>)
            outcome->Result();
        else
            return outcome.use_count() == 1 ? outcome->Take() : outcome->Result();
    }
};

/// Work that goes on over several frames. It starts at once; several may wait for it; nobody has to.
/// It belongs to the first Object that it is handed, for a member function `this`, and ends with that one, or with
/// EndTasks, where it waits: its scopes end, and whoever waits for it goes on with an empty answer.
template <class T = void> class [[nodiscard]] Task {
public:
    explicit Task(std::shared_ptr<Outcome<T>> outcome) : outcome(std::move(outcome)) {}

    bool IsReady() const { return outcome->IsReady(); }
    /// Only once it is ready; throws what the task threw.
    const ValueOf<T>& Result() const { return outcome->Result(); }
    OutcomeAwaiter<T> operator co_await() const& { return {outcome}; }
    OutcomeAwaiter<T> operator co_await() && { return {std::move(outcome)}; }

private:
    std::shared_ptr<Outcome<T>> outcome;
};

/// A task that belongs to nobody and always finishes: for what must not be lost when the player leaves. It asks whether
/// its object is still there before it touches the screen.
template <class T = void> class [[nodiscard]] Errand : public Task<T> {
public:
    using Task<T>::Task;
};

/// An answer that somebody gives later, exactly once: what comes after the first is ignored.
template <class T = void> class Promise {
public:
    /// Whether this was the first answer.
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
    bool Fail(std::exception_ptr why) {
        return Settle([&] { outcome->Fail(std::move(why)); });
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

/// R is the task itself, of values T.
template <class R, class T, class... Args> struct TaskPromise : TaskResult<T> {
    std::vector<std::shared_ptr<const Object>> held;
    TaskLife life;

    template <class... P> explicit TaskPromise(P&... parameters) {
        (Hold(parameters), ...); // the object itself comes first
        if constexpr (std::is_same_v<R, Task<T>>)
            if (!held.empty()) life = TaskLife(held.front().get());
    }
    TaskPromise(const TaskPromise&) = delete;
    TaskPromise& operator=(const TaskPromise&) = delete;
    ~TaskPromise() { this->outcome->End(); } // nobody waits for ever
    R get_return_object() {
        static_assert((isSafeInTask<Args> && ...),
                      "a task takes its parameters by value, and its class derives from Object");
        return R(this->outcome);
    }
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception(const std::source_location& task = std::source_location::current()) {
        NoteFailure(task);
        this->outcome->Fail(std::current_exception());
    }

private:
    template <class P> void Hold(P& parameter) {
        if constexpr (std::derived_from<std::remove_cvref_t<P>, Object>) held.push_back(parameter.shared_from_this());
    }
};

// --- Everyday waits.

/// Real time, in whole milliseconds; ends in the first frame at or after its time.
Task<void> Wait(std::chrono::milliseconds time);
Task<void> NextFrame();
Task<void> EndOfFrame();

/// Runs a task that nobody waits for: its failure is logged.
template <class T> void WrapErrors(const Task<T>&) {}

/// Ends when all have ended; the first failure, in the order given, is the whole's.
template <class T> Task<void> AllOf(std::vector<Task<T>> tasks) {
    for (const auto& task : tasks) {
        try {
            co_await task;
        } catch (...) {
        } // told below
    }
    for (const auto& task : tasks) (void)task.Result();
}

/// Whether the task ended in time. It goes on if not, and nothing waits for it here any more.
template <class T> Task<bool> EndsWithin(Task<T> task, std::chrono::milliseconds limit) {
    Promise<bool> first;
    const auto watcher = std::make_shared<Object>();
    WrapErrors([](Object&, Task<T> whole, Promise<bool> answer) -> Task<void> {
        try {
            co_await whole;
        } catch (...) {
        } // whoever holds the task sees its failure
        answer.Resolve(true);
    }(*watcher, task, first));
    MainLoop::Get().After(limit, [first]() mutable { first.Resolve(false); });
    const bool isInTime = co_await first;
    if (!isInTime) EndTasks(std::array{watcher.get()});
    co_return isInTime;
}

/// Computes on another thread, which sees nothing of the game, and ends here.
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
template <class T, class... Args> struct std::coroutine_traits<platform::Errand<T>, Args...> {
    using promise_type = platform::TaskPromise<platform::Errand<T>, T, Args...>;
};
