#include "game/startup/DependencyExecutor.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "platform/core/Log.h"

#include <cxxabi.h>

namespace client {

using platform::Seconds;
using platform::Task;

namespace {

const platform::Log executorLog("client.ParallelDependencyExecutor");

Seconds Now() { return platform::MainLoop::Get().RealTime(); }
/// Returns the time for timeouts. This clock stops while the game is suspended.
Seconds ReadTimeoutClock() { return platform::MainLoop::Get().FrameTime(); }
double Milliseconds(Seconds time) { return time.count() * 1000; }

} // namespace

// --- BaseDependencyAction

std::string BaseDependencyAction::FullName() const {
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr), &std::free);
    return name ? name.get() : typeid(*this).name();
}
std::string BaseDependencyAction::Name() const {
    const std::string full = FullName();
    return full.substr(full.rfind(':') + 1);
}

void BaseDependencyAction::OnComplete() { executor->OnCompleted(*this); }
void BaseDependencyAction::OnFailed(std::string message, PanicSolution solution) {
    OnFailed({}, {}, std::move(message), solution);
}
void BaseDependencyAction::OnFailed(std::string header, std::string body, std::string message, PanicSolution solution) {
    executor->OnFailed(*this, {std::move(header), std::move(body), std::move(message), solution});
}

// --- ParallelDependencyExecutor

void ParallelDependencyExecutor::AddDependency(Step step) {
    step->executor = this;
    queue.push_back(std::move(step));
}

Task<ParallelDependencyExecutor::Results> ParallelDependencyExecutor::Execute(ProgressCallback progress) {
    progressCallback = std::move(progress);
    results = std::make_shared<DependencyExecutionResults>();
    results->TasksRequested = int(queue.size());
    startTime = Now();
    started = true;
    GameState::LoadDebugBuffer.clear();
    return runFinished.Wait();
}

bool ParallelDependencyExecutor::CanRun(const BaseDependencyAction& step) const {
    return std::ranges::all_of(step.GetDependencies(),
                               [&](std::type_index other) { return completed.contains(other); });
}

void ParallelDependencyExecutor::Update() {
    if (!started || hasRunEnded) return;
    if (checksTimeOuts) {
        const auto overdue = std::ranges::find_if(inProgress, [](const Step& step) {
            return (ReadTimeoutClock() - step->timeoutStart).count() > step->TimeOutSeconds();
        });
        if (overdue != inProgress.end()) {
            const Step step = *overdue;
            return OnFailed(*step, {.message = step->GetDescription() + " timed out"});
        }
    }
    if (inProgress.size() >= MaxConcurrentSteps()) return;
    const auto next = std::ranges::find_if(queue, [&](const Step& step) { return CanRun(*step); });
    if (next != queue.end()) {
        const Step step = *next;
        queue.erase(next);
        return Start(step);
    }
    if (!inProgress.empty()) return;
    hasRunEnded = true;
    results->ExecutionSucceeded = false;
    results->Failure.message = "Failed to find a new action to execute";
    throw std::logic_error("Failed to find a new action to execute, likely an error with wiring of actions");
}

void ParallelDependencyExecutor::Start(Step step) {
    inProgress.push_back(step);
    if (progressCallback) progressCallback(*step, *results);
    step->startTime = Now();
    step->timeoutStart = ReadTimeoutClock();
    step->exactStartTime = std::chrono::steady_clock::now();
    RunStep(std::move(step));
}

void ParallelDependencyExecutor::RunStep(Step step) {
    WrapErrors([](Step step) -> Task<void> {
        std::string failure;
        try {
            co_return co_await step->Execute();
        } catch (const std::exception& error) {
            failure = error.what();
        }
        executorLog.Error("Dependency action {} threw an exception {}", step->Name(), failure);
        step->OnFailed(failure, PanicSolution::Restart);
    }(std::move(step)));
}

Seconds ParallelDependencyExecutor::CompleteStep(BaseDependencyAction& step) {
    const auto found = std::ranges::find(inProgress, &step, [](const Step& one) { return one.get(); });
    step.completeTime = Now();
    results->SuccessfulActions.push_back(std::static_pointer_cast<BaseDependencyAction>(step.shared_from_this()));
    if (found != inProgress.end()) inProgress.erase(found);
    completed.insert(typeid(step));
    if (queue.empty() && inProgress.empty() && !hasRunEnded) FinishRun();
    return step.completeTime - step.startTime;
}

bool ParallelDependencyExecutor::IsInProgress(const BaseDependencyAction& step) const {
    return std::ranges::any_of(inProgress, [&](const Step& one) { return one.get() == &step; });
}

void ParallelDependencyExecutor::OnCompleted(BaseDependencyAction& step) {
    if (!IsInProgress(step)) return; // the step has already timed out, and the startup has continued without it
    const double milliseconds = Milliseconds(std::chrono::steady_clock::now() - step.exactStartTime);
    const std::string name = step.FullName();
    executorLog.Info("{} completed after {:.1f} ms", name, milliseconds);
    GameState::LoadDebugBuffer += fmt::format("{} {:.1f}ms \n", name, milliseconds);
    Trace::Log(fmt::format("Init Complete - {} Took {:.1f} ms ", name, milliseconds));
    Stats::Count(StatsAction::load_step_complete, {{StatsProp::action, name}});
    CompleteStep(step);
}

void ParallelDependencyExecutor::OnFailed(BaseDependencyAction& step, PanicReport failure) {
    const std::string name = step.FullName();
    executorLog.Error("{} Failed {}", name, failure.message);
    Trace::Log(fmt::format("Init FAILED - {} - {}", name, failure.message));
    Stats::Count(StatsAction::load_step_failed, {{StatsProp::action, name}, {StatsProp::message, failure.message}});
    if (hasRunEnded || !IsInProgress(step)) return; // the startup has already failed, or this step has already ended
    if (step.IsOptionalAfter(failure)) {
        CompleteStep(step);
        return;
    }
    results->ExecutionSucceeded = false;
    results->FirstFailedAction = std::static_pointer_cast<BaseDependencyAction>(step.shared_from_this());
    results->Failure = std::move(failure);
    FinishRun();
}

void ParallelDependencyExecutor::FinishRun() {
    hasRunEnded = true;
    results->TotalTime = Now() - startTime;
    runFinished.Resolve(results);
}

// --- FakeDependencyExecutor

void FakeDependencyExecutor::RunStep(Step step) {
    WrapErrors([](FakeDependencyExecutor& self, Step step) -> Task<void> {
        if (self.timePerStep.count() > 0) co_await platform::Wait(self.timePerStep);
        self.OnCompleted(*step);
    }(*this, std::move(step)));
}

void FakeDependencyExecutor::OnCompleted(BaseDependencyAction& step) {
    if (IsInProgress(step)) CompleteStep(step);
}

Task<void> FakeDependencyExecutor::EndFakeLoad(std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    timePerStep = std::chrono::milliseconds(0);
    for (const Step& step : std::vector(inProgress)) OnCompleted(*step);
    for (const Step& step : std::exchange(queue, {})) Start(step);
}

} // namespace client
