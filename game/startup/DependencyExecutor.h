#pragma once

#include "game/startup/DependencyAction.h"

#include <set>

namespace client {

/// The state of a run, and its result.
struct DependencyExecutionResults {
    bool ExecutionSucceeded = true;
    int TasksRequested = 0;
    platform::Seconds TotalTime{};
    std::vector<std::shared_ptr<BaseDependencyAction>> SuccessfulActions; // in the order in which they ended
    std::shared_ptr<BaseDependencyAction> FirstFailedAction;
    PanicReport Failure; // report of the first step that failed

    float PercentageComplete() const { return TasksRequested ? float(SuccessfulActions.size()) / TasksRequested : 0; }
};

/// Runs steps in the order in which they were added, each as soon as its dependencies are complete. At most one begins
/// per frame, but several may run at once. The run ends early if a required step fails or times out. An executor can
/// only run once.
class ParallelDependencyExecutor : public platform::Object {
public:
    using Results = std::shared_ptr<DependencyExecutionResults>;
    using ProgressCallback =
        std::function<void(const BaseDependencyAction& started, const DependencyExecutionResults&)>;

    void AddDependency(std::shared_ptr<BaseDependencyAction> step);
    /// Begins the run; the first step starts with the next Update.
    platform::Task<Results> Execute(ProgressCallback progress = {});
    /// Called once per frame. Throws if no step runs and none can begin: then a dependency is missing or circular.
    void Update();

protected:
    friend class BaseDependencyAction;
    using Step = std::shared_ptr<BaseDependencyAction>;

    /// The maximum number of steps that run at the same time.
    virtual std::size_t MaxConcurrentSteps() const { return std::numeric_limits<std::size_t>::max(); }
    virtual void RunStep(Step step);
    virtual void OnCompleted(BaseDependencyAction& step);
    void OnFailed(BaseDependencyAction& step, PanicReport failure);

    void Start(Step step);
    bool IsInProgress(const BaseDependencyAction& step) const;
    /// Records the end of a step, and returns its duration. The last step ends the run.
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

/// Runs one step after the other.
class DependencyExecutor final : public ParallelDependencyExecutor {
    std::size_t MaxConcurrentSteps() const override { return 1; }
};

/// Simulates the same steps without running them, so that the loading screen can cover something else.
class FakeDependencyExecutor final : public ParallelDependencyExecutor {
public:
    FakeDependencyExecutor() { checksTimeOuts = false; }
    /// Completes all remaining steps after a delay.
    platform::Task<void> EndFakeLoad(std::chrono::milliseconds delay);

private:
    void RunStep(Step step) override;
    void OnCompleted(BaseDependencyAction& step) override;

    std::chrono::milliseconds timePerStep{50};
};

} // namespace client
