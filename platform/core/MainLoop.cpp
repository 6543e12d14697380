#include "platform/core/MainLoop.h"

#include "platform/core/Log.h"
#include "platform/core/Object.h"

namespace platform {

namespace {

struct Timer {
    Seconds dueTime;
    long sequence;
    std::shared_ptr<MainLoop::Callback> callback;
    bool operator>(const Timer& other) const {
        return std::tie(dueTime, sequence) > std::tie(other.dueTime, other.sequence);
    }
};

struct OpenWait {
    std::coroutine_handle<> coroutine;
    TaskLife life;
};
} // namespace

struct MainLoop::State {
    Seconds realTime{0}, frameTime{0}, delta{0};
    long frames = 0;

    std::deque<Callback> readyCallbacks;
    std::unordered_map<std::uint64_t, OpenWait> openWaits;
    std::uint64_t latestWaitId = 0;
    std::vector<Timer> timers; // a heap with the earliest timer on top
    long timerOrder = 0;
    std::vector<Callback> nextTimerRun, endOfFrame;
    // Callbacks that AtNextFrame received before the timers of the current frame have run. In `nextTimerRun`, they
    // would still run in the current frame.
    std::vector<Callback> timerRunAfterNext;
    bool areTimersPending = false;
    bool isRunning = false, isCancelling = false, isReporting = false;
    int guardDepth = 0; // while above 0, posted callbacks wait; raised by RunGuarded and DestroyTasks
    std::function<void(const std::string&)> errorHandler;

    void ReportError(const std::string& error) {
        logger.Error("{}", error);
        if (!errorHandler || std::exchange(isReporting, true)) return; // errors inside the handler are only logged
        errorHandler(error);
        isReporting = false;
    }

    /// Destroys waiting tasks, the youngest first. Older tasks await younger ones, so the innermost scopes end first.
    void DestroyTasks(std::vector<OpenWait> waits) {
        std::ranges::sort(waits, [](const auto& a, const auto& b) { return a.life.IsYoungerThan(b.life); });
        ++guardDepth; // callbacks that destructors post run only after all these tasks are destroyed
        for (const auto& wait : waits) wait.coroutine.destroy();
        --guardDepth;
    }

    std::mutex mutex; // guards fromThreads
    std::vector<Callback> fromThreads;
    std::atomic<bool> hasFromThreads = false; // while false, RunReady does not lock the mutex
    std::atomic<int> backgroundTasks = 0;
};

MainLoop::MainLoop() : state(std::make_unique<State>()) {}
MainLoop::~MainLoop() = default;

MainLoop& MainLoop::Get() {
    static auto* loop = [] {
        // Holds the mutex during fork(). Otherwise another thread could hold it at that moment, and it would stay
        // locked in the child process.
        const auto unlock = [] { Get().state->mutex.unlock(); };
        pthread_atfork([] { Get().state->mutex.lock(); }, unlock, unlock);
        return new MainLoop; // never destroyed, because static objects may still use it at exit
    }();
    return *loop;
}

Seconds MainLoop::RealTime() const { return state->realTime; }
Seconds MainLoop::FrameTime() const { return state->frameTime; }
Seconds MainLoop::FrameDelta() const { return state->delta; }
long MainLoop::FrameCount() const { return state->frames; }

void MainLoop::Advance(Seconds delta) {
    state->realTime += delta;
    state->frameTime += delta;
    state->delta = delta;
    ++state->frames;
    state->areTimersPending = true;
}

void MainLoop::AdvanceSuspended(Seconds delta) { state->realTime += delta; }

void MainLoop::ResetClock() {
    state->realTime = state->frameTime = state->delta = Seconds(0);
    state->frames = 0;
    state->areTimersPending = false;
}

void MainLoop::Post(Callback callback) {
    if (!state->isCancelling) state->readyCallbacks.push_back(std::move(callback));
}

void MainLoop::PostFromThread(Callback callback) {
    const std::lock_guard lock(state->mutex);
    state->fromThreads.push_back(std::move(callback));
    state->hasFromThreads = true;
}

void MainLoop::RunReady() {
    if (state->hasFromThreads) {
        const std::lock_guard lock(state->mutex);
        for (auto& callback : state->fromThreads) state->readyCallbacks.push_back(std::move(callback));
        state->fromThreads.clear();
        state->hasFromThreads = false;
    }
    if (state->isRunning) return; // this call is nested; the outer one runs the remaining callbacks
    state->isRunning = true;
    while (!state->readyCallbacks.empty()) {
        auto callback = std::move(state->readyCallbacks.front());
        state->readyCallbacks.pop_front();
        try {
            callback();
        } catch (const std::exception& error) {
            state->ReportError(fmt::format("Uncaught error: {}", error.what()));
        }
    }
    state->isRunning = false;
}

void MainLoop::RunGuarded(const char* what, const std::function<void()>& callback) {
    ++state->guardDepth;
    try {
        callback();
    } catch (const std::exception& error) {
        state->ReportError(fmt::format("Uncaught error in {}: {}", what, error.what()));
    }
    if (--state->guardDepth == 0) RunReady(); // in nested calls, only the outermost one runs the waiting callbacks
}

void MainLoop::SetErrorHandler(std::function<void(const std::string&)> handler) {
    state->errorHandler = std::move(handler);
}

void MainLoop::After(Seconds realTimeFromNow, Callback callback) {
    if (state->isCancelling) return;
    state->timers.push_back(
        {state->realTime + realTimeFromNow, state->timerOrder++, std::make_shared<Callback>(std::move(callback))});
    std::ranges::push_heap(state->timers, std::greater());
}

void MainLoop::AtNextFrame(Callback callback) {
    if (!state->isCancelling)
        (state->areTimersPending ? state->timerRunAfterNext : state->nextTimerRun).push_back(std::move(callback));
}
void MainLoop::AtEndOfFrame(Callback callback) {
    if (!state->isCancelling) state->endOfFrame.push_back(std::move(callback));
}

void MainLoop::RunTimers() {
    state->areTimersPending = false;
    for (auto& callback : std::exchange(state->nextTimerRun, std::exchange(state->timerRunAfterNext, {})))
        Post(std::move(callback));
    RunReady();
    while (!state->timers.empty() && state->timers.front().dueTime <= state->realTime) {
        std::ranges::pop_heap(state->timers, std::greater());
        const auto callback = std::move(state->timers.back().callback);
        state->timers.pop_back();
        RunGuarded("a timer callback", [&] { (*callback)(); });
    }
}

void MainLoop::RunEndOfFrame() {
    for (auto& callback : std::exchange(state->endOfFrame, {})) Post(std::move(callback));
    RunReady();
}

void MainLoop::InBackground(Callback work, Callback done) {
    ++state->backgroundTasks;
    std::thread([this, work = std::move(work), done = std::move(done)]() mutable {
        work();
        work = nullptr; // destroys what `work` has captured before the main thread gets the result
        PostFromThread([this, done = std::move(done)]() mutable {
            --state->backgroundTasks;
            done();
        });
    }).detach();
}

bool MainLoop::HasTimers() const {
    return !state->timers.empty() || !state->nextTimerRun.empty() || !state->timerRunAfterNext.empty();
}
bool MainLoop::HasBackgroundWork() const { return state->backgroundTasks > 0; }

std::uint64_t MainLoop::AddWait(std::coroutine_handle<> coroutine, const TaskLife& life) {
    state->openWaits.emplace(++state->latestWaitId, OpenWait{coroutine, life});
    return state->latestWaitId;
}

void MainLoop::Resume(std::uint64_t wait) {
    Post([this, wait] {
        const auto open = state->openWaits.extract(wait);
        if (!open) return;
        const auto& [coroutine, life] = open.mapped();
        life.IsOver() ? coroutine.destroy() : coroutine.resume();
    });
}

void MainLoop::CancelAllWaits() {
    state->isCancelling = true;
    state->readyCallbacks.clear();
    state->timers.clear();
    state->nextTimerRun.clear();
    state->timerRunAfterNext.clear();
    state->endOfFrame.clear();
    while (!state->openWaits.empty()) {
        std::vector<OpenWait> remaining;
        for (const auto& [number, wait] : std::exchange(state->openWaits, {})) remaining.push_back(wait);
        state->DestroyTasks(std::move(remaining));
    }
    state->isCancelling = false;
}

void MainLoop::DestroyEndedTasks() {
    std::vector<OpenWait> ended;
    std::erase_if(state->openWaits, [&ended](const auto& entry) {
        const bool isOver = entry.second.life.IsOver();
        if (isOver) ended.push_back(entry.second);
        return isOver;
    });
    if (!ended.empty()) state->DestroyTasks(std::move(ended));
}

void CancelTasks(std::span<Object* const> owners) {
    for (Object* owner : owners) ++owner->generation;
    MainLoop::Get().DestroyEndedTasks();
}

int MainLoop::CountWaitingTasks() const { return int(state->openWaits.size()); }

} // namespace platform
