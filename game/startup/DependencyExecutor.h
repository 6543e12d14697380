#pragma once

#include "game/startup/DependencyAction.h"

#include <set>

namespace client {

/// The progress and the result of a startup.
struct DependencyExecutionResults {
    bool ExecutionSucceeded = true;
    int TasksRequested = 0;
    platform::Seconds TotalTime{};
    // The steps that have ended, in this order. Despite the name, they include optional steps that have failed.
    std::vector<std::shared_ptr<BaseDependencyAction>> SuccessfulActions;
    std::shared_ptr<BaseDependencyAction> FirstFailedAction;
    PanicReport Failure; // the error that ended the startup

    float PercentageComplete() const { return TasksRequested ? float(SuccessfulActions.size()) / TasksRequested : 0; }
};

/// Starts each step as soon as its dependencies are complete. An executor can be used only once.
class ParallelDependencyExecutor : public platform::Object {
public:
    using Results = std::shared_ptr<DependencyExecutionResults>;
    using ProgressCallback =
        std::function<void(const BaseDependencyAction& started, const DependencyExecutionResults&)>;

    void AddDependency(std::shared_ptr<BaseDependencyAction> step);
    /// Begins the startup. The first step runs in the next call of Update. The task completes when the startup has
    /// ended.
    platform::Task<Results> Execute(ProgressCallback progress = {});
    /// Starts the next step that can run. If a step has timed out, ends the startup, or continues without the step if
    /// it is optional. Call this once per frame. Throws an exception if no step is running and none can start, because
    /// a dependency is missing or circular.
    void Update();

protected:
    friend class BaseDependencyAction;
    using Step = std::shared_ptr<BaseDependencyAction>;

    /// Returns how many steps can run at the same time.
    virtual std::size_t MaxConcurrentSteps() const { return std::numeric_limits<std::size_t>::max(); }
    virtual void RunStep(Step step);
    virtual void OnCompleted(BaseDependencyAction& step);
    void OnFailed(BaseDependencyAction& step, PanicReport failure);

    void Start(Step step);
    bool IsInProgress(const BaseDependencyAction& step) const;
    /// Records that a step has ended, and returns its duration. After the last step, ends the startup.
    platform::Seconds CompleteStep(BaseDependencyAction& step);

    std::vector<Step> queue, inProgress;
    bool checksTimeOuts = true;

private:
    void FinishRun();
    bool CanRun(const BaseDependencyAction& step) const;

    std::set<std::type_index> completed;
    Results results;
    platform::Promise<Results> runFinished;
    platform::Seconds startTime{};
    ProgressCallback progressCallback;
    bool started = false, hasRunEnded = false;
};

/// Runs only one step at a time.
class DependencyExecutor final : public ParallelDependencyExecutor {
    std::size_t MaxConcurrentSteps() const override { return 1; }
};

/// Simulates a startup without running its steps. The loading screen then shows progress while it covers something
/// else, such as an ad.
class FakeDependencyExecutor final : public ParallelDependencyExecutor {
public:
    FakeDependencyExecutor() { checksTimeOuts = false; }
    /// Completes all remaining simulated steps after this delay.
    platform::Task<void> EndFakeLoad(std::chrono::milliseconds delay);

private:
    void RunStep(Step step) override;
    void OnCompleted(BaseDependencyAction& step) override;

    std::chrono::milliseconds timePerStep{50};
};

} // namespace client
